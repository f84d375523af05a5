import { make } from '#base/elements';
import { clamp } from '#base/numbers';
import { t } from '#texts/lang';
import { coachPageUrl } from './links';
import { scriptLoader } from './script';
import { ask } from './service';

/** The part of Google's sign-in script that is used here. */
interface GoogleAccounts {
  initialize(options: { client_id: string; callback(response: { credential: string }): void }): void;
  renderButton(place: HTMLElement, look: Record<string, string | number>): void;
}

const SCRIPT = String(import.meta.env?.VITE_GOOGLE_SCRIPT || 'https://accounts.google.com/gsi/client');
/** On a site that it does not know, Google draws no button and reports no error: after this time a link stands in. */
const DRAWN_AFTER_MS = 1500;
const WIDTH = { least: 200, usual: 280, most: 300 };

const loadScript = scriptLoader(SCRIPT);
let config: Promise<{ google_client_id?: string | null } | null> | null = null;

/** Puts Google's button into `place`, which stands on the page; when none comes, the node that `elsewhere` makes. */
export async function mountGoogle(
  place: HTMLElement,
  elsewhere: () => Node,
  onCredential: (credential: string) => void,
): Promise<void> {
  const fallBack = () => {
    if (place.isConnected && !place.hasChildNodes()) place.append(elsewhere());
  };
  try {
    config ??= ask<{ google_client_id?: string }>('/v1/auth/config').catch(() => {
      config = null;
      return null;
    });
    const client_id = (await config)?.google_client_id;
    const google = client_id ? await loadGoogle() : undefined;
    if (!google || !client_id || !place.isConnected) return fallBack();
    google.initialize({ client_id, callback: ({ credential }) => onCredential(credential) });
    google.renderButton(place, {
      theme: 'filled_blue',
      size: 'large',
      text: 'signin_with',
      width: clamp(place.clientWidth || WIDTH.usual, WIDTH.least, WIDTH.most),
    });
    setTimeout(fallBack, DRAWN_AFTER_MS);
  } catch {
    fallBack();
  }
}

async function loadGoogle(): Promise<GoogleAccounts | undefined> {
  const client = () =>
    (globalThis as { google?: { accounts?: { id?: GoogleAccounts } } }).google?.accounts?.id;
  if (!client()) await loadScript();
  return client();
}

/** A link to the coach page, which has a Google button of its own. */
export function coachPageLink(session: string): HTMLElement {
  return make('a', {
    href: coachPageUrl(session),
    target: '_blank',
    rel: 'noopener',
    textContent: t('Google sign-in: on the coach page ↗'),
  });
}
