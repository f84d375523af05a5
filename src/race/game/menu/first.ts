/*
 * Draws the first screen, with two ways on: the big button sails at once with the prefs as they
 * stand, the small one opens the whole menu. Both save the prefs before they leave. A friend's
 * link is answered above the button, and outside the app there are links to the rest of the site.
 */
import './menu.css';

import { make } from '#base/elements';
import { langRow } from '#texts/langrow';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import type { Game } from '../game';
import { pickLanguage } from '../language';
import { friendLine } from './friendline';

const SITE = 'Ventrello';
const HOME = '../';
const REPLAYS = '../3dnew/';

/** One big button: for whoever has never sailed here. */
export function drawFirst(game: Game, card: HTMLElement): void {
  const sail = () => {
    game.savePrefs();
    void game.sail();
  };
  const more = () => {
    game.savePrefs();
    void game.sheets.show('menu');
  };
  // `friendLine` appends to what it is given, so it gets a holder that is then put between tagline
  // and button. Without a link in the address the holder stays empty.
  const note = make('div');
  friendLine(note, game);
  card.append(
    make(
      'div',
      { className: 'first' },
      make(
        'h1',
        {},
        make('i', { className: 'boat-icon', textContent: '⛵' }),
        ' ',
        make('em', { textContent: 'Ventrello' }),
        ' Race',
      ),
      make('p', { textContent: t('tagline') }),
      note,
      make('button', {
        id: 'goBtn',
        type: 'button',
        className: 'big',
        textContent: t('play'),
        onclick: sail,
      }),
      make('small', { textContent: t('firstHint') }),
      Object.assign(chipBtn(t('moreChoices'), false, more), { id: 'moreBtn' }),
    ),
  );
  // The app has screens of its own for them.
  if (!game.address.app)
    card.append(
      make(
        'nav',
        { className: 'links' },
        make('a', { href: HOME, textContent: SITE }),
        make('a', { href: REPLAYS, textContent: t('linkReplays') }),
      ),
    );
  langRow(card, { current: game.lang, onPick: (id) => void pickLanguage(game, id) });
}
