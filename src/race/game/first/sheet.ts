/*
 * Draws the title, one start button and the language choice into the card; the button stores the
 * preferences and then asks the game to sail.
 */
import { make } from '#base/elements';
import { langRow } from '#texts/langrow';
import { t } from '#texts/strings';
import type { Game } from '../game';
import { pickLanguage } from '../language';

/** One big button: for whoever has never sailed here. */
export function drawFirst(game: Game, card: HTMLElement): void {
  const sail = () => {
    game.savePrefs();
    void game.sail();
  };
  // Enter looks for the id `goBtn` in the open card: under another id, the key would no longer
  // start the race from here.
  card.append(
    make(
      'div',
      { className: 'first' },
      make('h1', {}, '⛵ ', make('em', { textContent: 'Ventrello' }), ' Race'),
      make('p', { textContent: t('tagline') }),
      make('button', {
        id: 'goBtn',
        type: 'button',
        className: 'big',
        textContent: t('play'),
        onclick: sail,
      }),
      make('small', { textContent: t('firstHint') }),
    ),
  );
  langRow(card, { current: game.lang, onPick: (id) => void pickLanguage(game, id) });
}
