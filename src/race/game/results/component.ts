import type { Component } from '../component';
import type { Game } from '../game';
import { Later } from '../later';

declare module '../game' {
  interface Game {
    /** The race that was finished last is the best on its course. */
    isNewBest?: boolean;
  }
}

/** Long enough to see the boat through the finish, seconds. */
const SHOW_AFTER = 1.8;

/** Keeps the player's track as a ghost, and opens the results. */
export function makeResults(game: Game): Component {
  const later = new Later();
  return {
    raceLeft: () => later.clear(),
    sail: (_, { dt }) => later.pass(dt),
    raceEvent({ kind, mine }, { key, ghost }) {
      if (kind === 'placed' && game.sheets.open === 'results') game.sheets.redraw();
      if (kind !== 'finished' || !mine) return false;
      // Saved at once, as the player may leave before the results open.
      game.isNewBest = Boolean(key && ghost && game.ghosts.save(key, ghost));
      later.add(SHOW_AFTER, () => {
        game.input.enabled = false;
        void game.sheets.show('results');
      });
      return false;
    },
  };
}
