/*
 * Gathers a boat's track into parallel arrays, turns it into a finished ghost and finds that
 * ghost's pose at a given race time. Only the first sample's time is kept: a later one is its
 * index divided by the rate, so `push` has to be called evenly, `RATE` times a second.
 */
import { wrap360 } from '#base/geo';
import { shortWay } from './ghost/code';
import type { Ghost, GhostMeta, GhostPose, GhostRecorder } from './types';

export { decode, shareCode } from './ghost/code';
export { type GhostEntry, GhostStore, ghostKey } from './ghost/store';

/** Samples per second. */
export const RATE = 5;

/** Gathers the player's track while a race is sailed. */
export function makeRecorder(meta: GhostMeta): GhostRecorder {
  const recorder: GhostRecorder = {
    meta: { ...meta },
    t0: null,
    x: [],
    z: [],
    h: [],
    heel: [],
    boom: [],
    push(t, { x, z, hdg, heel, boom }) {
      // Only the first push sets the start; a time of 0 counts as set.
      recorder.t0 ??= t;
      recorder.x.push(x);
      recorder.z.push(z);
      recorder.h.push(hdg);
      recorder.heel.push(heel);
      recorder.boom.push(boom);
    },
  };
  return recorder;
}

export function ghostFrom(recorder: GhostRecorder, finish?: number | null): Ghost {
  const { meta, t0, x, z, h, heel, boom } = recorder;
  // The arrays are copied, so later pushes to the recorder leave this ghost as it is.
  return {
    ...meta,
    rate: RATE,
    t0: t0 ?? 0,
    finish: finish ?? null,
    x: [...x],
    z: [...z],
    h: [...h],
    heel: [...heel],
    boom: [...boom],
  };
}

/** Where a ghost is at a race time; null before it set off. Written into `result` when one is given. */
export function sampleGhost(
  ghost: Ghost,
  t: number,
  result: GhostPose = { x: 0, z: 0, hdg: 0, heel: 0, boom: 0, ended: false },
): GhostPose | null {
  const { x, z, h, heel, boom } = ghost;
  const last = x.length - 1;
  // The time as a fractional index: 0.3 seconds after the start at rate 5 is 1.5, half way between
  // samples 1 and 2.
  const at = (t - ghost.t0) * ghost.rate;
  // Written as a negation so that NaN is turned away too.
  if (!(at >= 0) || last < 0) return null;
  result.ended = at >= last;
  const i = result.ended ? last : Math.floor(at);
  const next = Math.min(last, i + 1);
  const share = result.ended ? 0 : at - i;
  result.x = x[i]! + share * (x[next]! - x[i]!);
  result.z = z[i]! + share * (z[next]! - z[i]!);
  // From 350 to 10 the difference of −340 becomes 20, so half way is 360, wrapped to 0.
  result.hdg = wrap360(h[i]! + share * shortWay(h[next]! - h[i]!, 360));
  result.heel = result.ended ? 0 : heel[i]! + share * (heel[next]! - heel[i]!);
  result.boom = boom[i]! + share * (boom[next]! - boom[i]!);
  return result;
}
