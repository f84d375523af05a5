import { guideDefault } from '#race/cockpit/guide';
import type { Game } from '../game';

/** Whether the guide arrow would be on if a race began now. */
export function guideOnNow({ prefs, address }: Game): boolean {
  const { assist, guideBy, races } = prefs;
  return guideDefault({ assist, choice: guideBy?.[assist], races, url: address.guide });
}

/** Keeps the player's own choice for this way of steering; from now on it counts, and not the address's. */
export function wishGuide(game: Game, on: boolean): void {
  const { prefs, address } = game;
  address.guide = null;
  prefs.guideBy = { ...prefs.guideBy, [prefs.assist]: on };
  game.savePrefs();
}
