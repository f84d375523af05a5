/*
 * Turns a race's result into label and value pairs for the results sheet. The labels stay text
 * keys, which the caller translates, while the values are ready to show.
 */
import type { Race } from '#race/sim/race';
import type { RaceResult } from '#race/sim/types';
import { t } from '#texts/strings';
import { fmtKnots, fmtTime } from '../format';
import type { GamePrefs } from '../prefs';
import { windSummary } from '../wind/summary';

type Numbers = Pick<
  RaceResult,
  'splits' | 'vmgBest' | 'tacks' | 'tackLoss' | 'luff' | 'tight' | 'penDone' | 'unserved'
>;

/** What there is to count about a race, by its label's key. */
export function numbersOf(
  result: Numbers,
  { windParams, wind }: Pick<Race, 'windParams' | 'wind'>,
  tod: GamePrefs['tod'],
  windText = windSummary(windParams, wind, tod),
): [label: string, value: string][] {
  const { splits, vmgBest, tacks, tackLoss, luff, tight, penDone, unserved } = result;
  // After `slice(1)` the index runs one behind, so `splits[i]` is the split before. Splits of 2,
  // 62.5 and 122.5 give legs of 60.5 and 60 s; a single split gives an empty text.
  const legs = splits.slice(1).map((split, i) => fmtTime(split - splits[i]!));
  const notDone = unserved ? ` (${t('notDone', { n: unserved })})` : '';
  return [
    ['splits', legs.join(' · ')],
    ['bestVmg', `${fmtKnots(vmgBest)} kn`],
    ['tacks', String(tacks)],
    ['tackLoss', tacks ? `${Math.round(tackLoss)} m` : '–'],
    ['trimLoss', `${Math.round(luff + tight)} s`],
    ['penalties', `${penDone + unserved}${notDone}`],
    ['envWind', windText],
  ];
}
