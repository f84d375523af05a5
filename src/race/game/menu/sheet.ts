/*
 * Builds the whole menu by running a fixed list of section drawers over one card. The sections
 * share nothing here but the card and the game, and each adds its own elements, so the order of
 * the list is the order on the screen. The title with the language choice comes first and the
 * button that begins the race last.
 */
import './menu.css';

import { make } from '#base/elements';
import { langRow } from '#texts/langrow';
import { t } from '#texts/strings';
import { hintLine } from '../chrome/choices';
import type { Game } from '../game';
import { pickLanguage } from '../language';
import { roomsSection } from '../liverooms/menusection';
import { sessionsSection } from '../sessionpicker/menusection';
import { settingsRows } from '../settings/rows';
import { suggestSection } from '../suggest/menusection';
import { boatSection, rigSection } from './boat';
import { friendLine } from './friendline';
import { ghostSection } from './ghosts';
import { lookSection } from './look';
import { lengthSection, modeSection, sequenceSection, steeringSection } from './race';
import { rivalsSection } from './rivals';
import { venueSection } from './venues';

/**
 * A drawer returns nothing that is used: one with nothing to show simply leaves the card as it is.
 */
type Section = (card: HTMLElement, game: Game) => void;

/** The menu from top to bottom. A section that a race of the chosen kind does not need draws nothing. */
const SECTIONS: readonly Section[] = [
  title,
  friendLine,
  roomsSection,
  sessionsSection,
  modeSection,
  boatSection,
  venueSection,
  suggestSection,
  rivalsSection,
  lengthSection,
  sequenceSection,
  steeringSection,
  rigSection,
  lookSection,
  ghostSection,
  settingsRows,
  (card, game) => game.account?.menuEntry(card),
  (card) => hintLine(card, t('credits')),
  start,
];

/**
 * Only adds to the card and does not empty it first, so the caller has to hand over a card that is
 * ready to be filled.
 */
export function drawMenu(game: Game, card: HTMLElement): void {
  for (const draw of SECTIONS) draw(card, game);
}

function title(card: HTMLElement, game: Game): void {
  card.append(
    make('h1', {}, make('em', { textContent: 'Ventrello' }), ' Race'),
    make('p', { textContent: t('tagline') }),
  );
  // Picking a language is asynchronous and nothing here waits for it.
  langRow(card, { current: game.lang, onPick: (id) => void pickLanguage(game, id) });
}

/** Always in sight, however long the menu is. */
function start(card: HTMLElement, game: Game): void {
  const { prefs, sound } = game;
  const button = make('button', { id: 'goBtn', type: 'button', className: 'big', textContent: t('play') });
  button.addEventListener('click', () => {
    // The choices are stored before the race begins. The sound is switched on inside the click
    // handler itself, ahead of sail, and only if it is wanted and not on yet, because toggle would
    // otherwise turn it off.
    game.savePrefs();
    // A browser lets sound begin with a tap only.
    if (prefs.sound && !sound.on) sound.toggle();
    void game.sail();
  });
  card.append(make('div', { className: 'go-bar' }, button));
}
