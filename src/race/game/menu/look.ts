/*
 * Draws one row of swatches for the hull and one for the accent colour, with the current choice
 * marked, and then the row for the sail. A press hands choose a change to a single preference.
 */
import { make } from '#base/elements';
import { t } from '#texts/strings';
import { choose, row, section, swatch } from '../chrome/choices';
import type { Game } from '../game';
import { sailRow } from '../settings/sailrow';
import { ACCENTS, HULLS } from './catalog';

/**
 * The key names the row's text, the field names the preference that it changes; the two differ for
 * the sail, whose colour is kept as accent.
 */
const COLOURS = [
  { key: 'hullColour', field: 'hull', colours: HULLS },
  { key: 'sailColour', field: 'accent', colours: ACCENTS },
] as const;

/** How the player's boat looks. */
export function lookSection(card: HTMLElement, game: Game): void {
  section(card, t('customise'));
  for (const { key, field, colours } of COLOURS) {
    row(card).append(
      make('span', { className: 'row-name', textContent: t(key) }),
      ...colours.map((colour) =>
        swatch(colour, colour === game.prefs[field], () => choose(game, { [field]: colour })),
      ),
    );
  }
  sailRow(card, game);
}
