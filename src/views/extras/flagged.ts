import { lastAtOrBefore } from '#base/search';
import type { Manoeuvre } from '#session/manoeuvres';

/** More would hide one another. */
export const MAX_MARKERS = 40;

/** Writes into `result` the newest tacks and gybes of a time-ordered list that lie between two moments, the oldest of
 *  them first. */
export function newestFlagged(
  manoeuvres: readonly Manoeuvre[],
  from: number,
  to: number,
  result: Manoeuvre[],
): Manoeuvre[] {
  result.length = 0;
  for (let i = lastAtOrBefore(manoeuvres, to, timeOf); i >= 0 && result.length < MAX_MARKERS; i--) {
    const manoeuvre = manoeuvres[i]!;
    if (manoeuvre.t < from) break;
    if (manoeuvre.kind !== 'turn') result.push(manoeuvre);
  }
  return result.reverse();
}

function timeOf({ t }: Manoeuvre): number {
  return t;
}
