import type { ReplayPage } from '../page';
import { BoatEdits } from './boats';
import { SailCuts } from './cuts';
import { Rights } from './rights';
import { Turns } from './turns';
import { makeWindEditing } from './wind';

/** What a coach or an administrator may change from the replay. On a share link and in the app nobody may. */
export function makeEditing(page: ReplayPage): void {
  if (page.viewMode.readOnly) return;
  const turns = new Turns();
  const rights = new Rights(page);
  const boats = new BoatEdits(page, turns);
  page.editing = {
    get rights() {
      return rights.may;
    },
    canRename: () =>
      rights.may && page.url.prefs.names !== 'fun' && !!page.signIn.user && !!page.signIn.token(),
    rename: (id, name) => boats.rename(id, name),
    saveType: (id, key) => boats.saveType(id, key),
    hideBoat: (id) => boats.hide(id),
    showBoat: (id) => boats.show(id),
    cuts: new SailCuts(page, turns),
    wind: makeWindEditing(page, turns),
  };
}
