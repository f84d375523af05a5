/*
 * Fills the results card from top to bottom: time, place, tips, the table of numbers and the
 * buttons. A voyage may replace the time and place with its own verdict, the wind text, and the
 * whole end of the card; whatever it leaves out falls back to what the race itself says.
 */
import './results.css';

import { make, pictured } from '#base/elements';
import type { RaceResult } from '#race/sim/types';
import { t } from '#texts/strings';
import { chipBtn } from '../chrome/chips';
import { drawnWind, row } from '../chrome/choices';
import { fmtTime } from '../format';
import type { Game } from '../game';
import { todFor } from '../start/nextrace';
import { numbersOf } from './numbers';
import { share } from './share';

export function drawResults(game: Game, card: HTMLElement): void {
  const race = game.race!;
  // The cast is not checked: this must be the result of a race, not the outcome of a practice
  // start, which `result` can hold too.
  const result = race.result as RaceResult;
  const { time, n, added, tips } = result;
  const line = (className: string, textContent: string) => make('p', { className, textContent });

  const verdict = game.voyage?.verdict?.();

  card.append(
    make('h2', { textContent: t('resultTitle') }),
    line('res-time', verdict?.time ?? fmtTime(time)),
  );
  // Who sails alone gets an empty place, but the line is still made, as the mark of a new best
  // goes on it.
  const placeLine = line(
    'res-place',
    verdict?.place ?? (n > 1 ? placeText(result, !game.voyage?.drawEnd) : ''),
  );
  if (game.isNewBest) placeLine.append('  ', ...pictured(`⭐ ${t('newBest')}`));
  card.append(placeLine);
  if (verdict) card.append(...verdict.lines);
  if (added) card.append(line('res-added', t('penaltyAdded', { s: added })));
  // One of them speaks of the player's ghost, which not every race keeps.
  const fitting = tips.filter(({ key }) => race.key || key !== 'tip_good');
  card.append(...fitting.map(({ key, vars }) => line('tip', t(key, vars))));
  game.raceUi?.results(card);

  // `flatMap` puts each term and its value side by side, as the `dl` needs them. Without a
  // voyage's wind text, undefined lets `numbersOf` make its own.
  const numbers = numbersOf(result, race, todFor(game.prefs), game.voyage?.windText).flatMap(
    ([label, value]) => [make('dt', { textContent: t(label) }), make('dd', {}, ...drawnWind(value))],
  );
  card.append(make('dl', {}, ...numbers));
  if (game.voyage?.drawEnd) game.voyage.drawEnd(card);
  else drawEnd(game, card);
}

/** Live rooms and recorded sessions list the others further down, and say there who is still awaited. */
function placeText({ place, n }: RaceResult, saysWait: boolean): string {
  if (place !== null) return t('place', { p: place, n });
  return saysWait ? t('liveWaitOthers') : '';
}

function drawEnd(game: Game, card: HTMLElement): void {
  const again = chipBtn(t('raceAgain'), true, () => void game.sailAgain());
  again.id = 'againBtn';
  const buttons = row(card);
  buttons.classList.add('go-bar');
  buttons.append(
    again,
    chipBtn(t('shareGhost'), false, () => void share(game)),
    chipBtn(t('menu'), false, () => game.toMenu()),
  );
}
