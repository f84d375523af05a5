import './memberspage.css';

import { publicTable, readPublicSessions } from '#account/sessions/publictable';
import { SignIn } from '#account/signin';
import { byId, make } from '#base/elements';
import { AccountSheet } from '../account/sheet';
import { readUrlState } from '../address';
import { onTexts } from '../language';
import { viewMode } from './viewmode';

/** For whoever may not see the session: a way to sign in, and what everybody may watch. */
export function offerToStrangers(): void {
  const url = readUrlState();
  // The game among a session's boats is for its members, too.
  byId('sailit').hidden = true;
  if (!url.app) void showPublicSessions();
  if (viewMode(url).account) offerSignIn();
}

async function showPublicSessions(): Promise<void> {
  const rows = await readPublicSessions();
  if (!rows.length) return;
  const place = make('section', { id: 'publist', className: 'glass' });
  const write = () => place.replaceChildren(publicTable(rows));
  write();
  onTexts(write);
  byId('status').after(place);
}

/** Signed in, the viewer may see it after all. */
function offerSignIn(): void {
  const signIn = new SignIn();
  const sheet = new AccountSheet(signIn);
  signIn.onChange((user) => user && location.reload());
  onTexts(() => sheet.relang());
  sheet.panel.open();
}
