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

/** So is a penalty turned, unless there are too many: who fouls again and again must be rescued all the same. */
export function excuseTurn({ wd }: RaceBoat): void {
  if (wd.excused >= EXCUSED_TURNS) return;
  wd.best = Number.POSITIVE_INFINITY;
  wd.excused++;
}
