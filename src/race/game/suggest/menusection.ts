import type { Game } from '../game';
import { lateHello } from '../relayline/hello';
import { Suggest } from './suggest';

declare module '../game' {
  interface Game {
    /** There once the relay has said that it takes suggestions. */
    suggest?: Suggest;
  }
}

/** A form below the menu's places, while the relay takes suggestions. The app has no accounts, and so no form. */
export function suggestSection(card: HTMLElement, game: Game): void {
  const { account, address, sheets } = game;
  if (!account || address.app) return;
  if (game.suggest) {
    game.suggest.mount(card);
    return;
  }
  void lateHello().then(({ on, stats, anon_full, cc }) => {
    if (game.suggest || !on || !stats || !anon_full) return;
    game.suggest = new Suggest(account, cc);
    if (sheets.open === 'menu') sheets.redraw();
  });
}
