/*
 * Makes the two sections that lead out of the replay: a link to the session's report and a button
 * that asks for the list of sessions. Their elements are made once, and `render` only writes the
 * words.
 */
import { make, pictured, setText } from '#base/elements';
import { t } from '#texts/lang';
import { debriefUrl } from '../links';
import type { ReplayPage } from '../page';
import type { Section } from './section';

/** The session's report. */
export function debriefLink({ url }: ReplayPage): Section {
  const name = make('b');
  const line = make('span');
  return {
    element: make('a', { className: 'debrief', href: debriefUrl(url.session) }, name, line),
    render() {
      name.replaceChildren(...pictured(t('📊 Debrief ↗')));
      setText(line, t('The post-sail report of this session: tacks, speed, starts'));
    },
  };
}

/** The sessions' list, where a stranger finds the way to sign in. */
export function accountRow({ signIn, components }: ReplayPage): Section {
  const heading = make('h3');
  const button = make('button', {
    type: 'button',
    className: 'chip',
    // Only sends the notice round; showing the list is up to the components that respond to it.
    onclick: () => void components.tell('sessionsAsked'),
  });
  return {
    element: make('div', {}, heading, button),
    render() {
      setText(heading, t('Account'));
      // Read at each render, so the label follows a sign-in or sign-out.
      setText(button, signIn.user ? t('Signed in · sessions') : t('Sign in'));
    },
  };
}
