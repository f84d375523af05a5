/*
 * Opens the sessions sheet at once, tied to the title button and a fresh `SignIn`, and rewrites
 * its texts when the language changes.
 */
import { SignIn } from '#account/signin';
import { byId } from '#base/elements';
import { onTexts } from '../language';
import { SessionsSheet } from '../othersessions/sheet';

/** Has the viewer choose what to watch. */
export function offerSessions(): void {
  const button = byId<HTMLButtonElement>('title');
  const sheet = new SessionsSheet(button, { signIn: new SignIn() });
  onTexts(() => sheet.relang());
  button.disabled = false;
  sheet.panel.open();
}
