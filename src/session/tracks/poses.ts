import { angDiff, wrap360 } from '#base/geo';
import { smooth } from '#base/numbers';
import { lastAtOrBefore } from '#base/search';
import type { Pose, TrackSample } from '../types';

/** Beyond the ends of its data, and into a hole in them, a boat is shown at its nearest sample for this long, ms. */
export const HOLD_MS = 20_000;
/** Below this speed a boat's course is not taken for its heading, and no heel or pitch is drawn, m/s. */
export const MOVING_MPS = 0.5;
/** Length of a cross-fade between two sources, ms of wall time. */
const BLEND_MS = 500;
/** Sources closer than this switch without a cross-fade, m. */
const BLEND_MIN_M = 0.2;
/** A neighbour further away than this many segments does not bend the curve. */
const NEIGHBOUR_REACH = 2.5;
/** Shorter travel between two samples gives no heading, m. */
const TRAVEL_MIN_M = 0.3;

/** The pose at `t` in a series in time order; null beyond the holds and inside a hole wider than `maxGap` ms. */
export function sampleIn(
  series: readonly TrackSample[] | null | undefined,
  t: number,
  maxGap: number,
  result = newPose(),
): Pose | null {
  if (!series?.length) return null;
  const i = lastIndexAt(series, t);
  if (i < 0) return t >= series[0]!.t - HOLD_MS ? held(series[0]!, result) : null;
  const a = series[i]!;
  const b = series[i + 1];
  if (!b) return t <= a.t + HOLD_MS ? held(a, result) : null;
  const gap = b.t - a.t;
  if (gap > maxGap) {
    if (t - a.t <= HOLD_MS) return held(a, result);
    return b.t - t <= HOLD_MS ? held(b, result) : null;
  }
  const before = series[i - 1];
  const after = series[i + 2];
  const reach = NEIGHBOUR_REACH * gap;
  return poseBetween(
    a,
    b,
    gap > 0 ? (t - a.t) / gap : 0,
    before && a.t - before.t <= reach ? before : a,
    after && after.t - b.t <= reach ? after : b,
    result,
  );
}

/** Index of the last sample at or before `t`; −1 when there is none. */
export function lastIndexAt(series: readonly { t: number }[], t: number): number {
  return lastAtOrBefore(series, t, timeOf);
}

function timeOf(sample: { t: number }): number {
  return sample.t;
}

/** For a caller that reads a pose in every frame, to have it written into. */
export function newPose(): Pose {
  return {
    x: 0,
    z: 0,
    hdg: null,
    sog: null,
    heel: 0,
    pitch: 0,
    att: false,
    cog: null,
    // Present from the start, so that the track store's answer needs no second allocation.
    fine: undefined,
  };
}

function held(sample: TrackSample, result: Pose): Pose {
  return poseBetween(sample, sample, 0, sample, sample, result);
}

function poseBetween(
  a: TrackSample,
  b: TrackSample,
  f: number,
  before: TrackSample,
  after: TrackSample,
  result: Pose,
): Pose {
  const sog = mixKnown(a.sog, b.sog, f);
  const moving = sog !== null && sog >= MOVING_MPS;
  result.x = curve(before.x, a.x, b.x, after.x, f);
  result.z = curve(before.z, a.z, b.z, after.z, f);
  result.hdg = turnKnown(a.hdg, b.hdg, f) ?? travelHeading(a, b);
  result.sog = sog;
  result.heel = moving ? (mixKnown(a.heel, b.heel, f) ?? 0) : 0;
  result.pitch = moving ? (mixKnown(a.pitch, b.pitch, f) ?? 0) : 0;
  result.att = a.heel !== null || b.heel !== null;
  result.cog = turnKnown(a.cog, b.cog, f);
  result.fine = undefined;
  return result;
}

function travelHeading(a: TrackSample, b: TrackSample): number | null {
  const dx = b.x - a.x;
  const dz = b.z - a.z;
  if (dx * dx + dz * dz <= TRAVEL_MIN_M * TRAVEL_MIN_M) return null;
  return wrap360((Math.atan2(dx, -dz) * 180) / Math.PI);
}

function mix(a: number, b: number, f: number): number {
  return a + (b - a) * f;
}

function mixKnown(a: number | null, b: number | null, f: number): number | null {
  if (a === null) return b;
  return b === null ? a : mix(a, b, f);
}

function turn(a: number, b: number, f: number): number {
  return (a + angDiff(a, b) * f + 360) % 360;
}

function turnKnown(a: number | null, b: number | null, f: number): number | null {
  if (a === null) return b;
  return b === null ? a : turn(a, b, f);
}

/** Uniform Catmull–Rom: from b at f = 0 to c at f = 1, bent by the neighbours a and d. */
function curve(a: number, b: number, c: number, d: number, f: number): number {
  return b + 0.5 * f * (c - a + f * (2 * a - 5 * b + 4 * c - d + f * (3 * (b - c) + d - a)));
}

export interface BlendState {
  /** Whether the last pose drawn came from the detail; unknown at first. */
  src?: boolean | null;
  /** Wall time at which the running cross-fade began. */
  t0?: number | null;
}

export interface DrawnPlace {
  x: number;
  z: number;
  hdg: number | null;
}

/** Weight of the new source, `elapsed` ms after a switch. */
export function blendWeight(elapsed: number, duration = BLEND_MS): number {
  return elapsed > 0 ? smooth(0, duration, elapsed) : 0;
}

/** Where to draw a boat this frame: its true pose, or on the way there from the source it was drawn from before.
 *  `other` answers the other source's pose now and is asked only around a switch. */
export function blendStep(
  state: BlendState,
  pose: Pose,
  other: () => Pose | null,
  now: number,
  seek: boolean,
  result: DrawnPlace = { x: 0, z: 0, hdg: null },
): DrawnPlace {
  result.x = pose.x;
  result.z = pose.z;
  result.hdg = pose.hdg;
  const source = pose.fine === true;
  const switched = !seek && state.src != null && state.src !== source;
  state.src = source;
  if (seek) state.t0 = null;

  let from: Pose | null = null;
  if (switched) {
    from = other();
    state.t0 = from && Math.hypot(from.x - pose.x, from.z - pose.z) >= BLEND_MIN_M ? now : null;
  }
  if (state.t0 == null) return result;

  const weight = blendWeight(now - state.t0);
  from = weight < 1 ? (from ?? other()) : null;
  if (!from) {
    state.t0 = null;
    return result;
  }
  result.x = mix(from.x, pose.x, weight);
  result.z = mix(from.z, pose.z, weight);
  if (from.hdg !== null && pose.hdg !== null) result.hdg = turn(from.hdg, pose.hdg, weight);
  return result;
}
