import './page.css';
import './overlay/overlay.css';
import { byId, make } from '#base/elements';
import { awaitDictionary, t } from '#texts/lang';
import { NothingToShow, openSession } from './opening';
import { reloadAfter } from './reload';
import { startShow } from './show';

/** The broadcast finds models and venues as the replay does, from the replay's address. */
document.head.append(make('base', { href: '/3dnew/' }));

/** One sentence in place of the show, with the way out that the viewer has. */
function sayWhy(error: unknown): void {
  const message = byId('message');
  if (error instanceof NothingToShow) {
    message.replaceChildren(
      error.message,
      make('a', { href: error.replay, textContent: t('Open the replay') }),
    );
    // Tries again after a sign-in in another tab, and after a while, as boats may have joined.
    window.addEventListener('storage', () => location.reload());
    void reloadAfter(RETRY_MS.nothing);
    return;
  }
  console.error(error);
  message.textContent = t('Could not load the session.');
  void reloadAfter(RETRY_MS.failed);
}

const RETRY_MS = { failed: 15_000, nothing: 60_000 };

void awaitDictionary();
openSession().then(startShow).catch(sayWhy);
