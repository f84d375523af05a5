import type { Manoeuvre } from '#session/manoeuvres';
import type { PlayableClip } from '../types';

/** A tack, gybe or turn beside a clip. Only the debrief knows how long it lasts and the slowest speed. */
export interface ClipManoeuvre extends Pick<Manoeuvre, 't' | 'kind' | 'lossM'> {
  lastsMs?: number | null;
  slowestMps?: number | null;
}

/** A manoeuvre counts as under way from this long before its moment `t`. */
const LEAD_IN_MS = 2000;
const USUAL_MS = 8000;

/** The manoeuvres that a clip shows, be it only their end or their beginning. */
export function manoeuvresIn<Some extends ClipManoeuvre>(
  all: readonly Some[],
  { t0_ms, dur_s }: Pick<PlayableClip, 't0_ms' | 'dur_s'>,
): Some[] {
  const end = t0_ms + dur_s * 1000;
  return all.filter((one) => endOf(one) >= t0_ms && one.t - LEAD_IN_MS <= end);
}

/** The one that is under way at a moment, or else the nearest. `all` are in time order. */
export function manoeuvreAt<Some extends ClipManoeuvre>(
  all: readonly Some[],
  t: number,
): { manoeuvre: Some; isUnderWay: boolean } | null {
  let nearest: Some | null = null;
  for (let i = all.length - 1; i >= 0; i--) {
    const one = all[i]!;
    if (one.t - LEAD_IN_MS <= t && t <= endOf(one)) return { manoeuvre: one, isUnderWay: true };
    if (!nearest || Math.abs(one.t - t) <= Math.abs(nearest.t - t)) nearest = one;
  }
  return nearest && { manoeuvre: nearest, isUnderWay: false };
}

function endOf({ t, lastsMs }: ClipManoeuvre): number {
  return t + (lastsMs || USUAL_MS);
}
