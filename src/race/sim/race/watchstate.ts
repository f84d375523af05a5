import type { RaceBoat, WatchdogState } from '../types';

/** Penalty turns on one leg that each restart a sailor's wait for its rescue. */
const EXCUSED_TURNS = 3;

export function makeWatch(at = 0): WatchdogState {
  return { best: Number.POSITIVE_INFINITY, at, lvl: 0, excused: 0 };
}

/** A leg done is progress, however long the way to the next mark has become. */
export function restartWatch({ wd }: RaceBoat): void {
  wd.best = Number.POSITIVE_INFINITY;
  wd.excused = 0;
}

/** A penalty turn doesn't count as being stuck, but only a few times: a boat that fouls again and again is stuck. */
export function excuseTurn({ wd }: RaceBoat): void {
  if (wd.excused >= EXCUSED_TURNS) return;
  wd.best = Number.POSITIVE_INFINITY;
  wd.excused++;
}
