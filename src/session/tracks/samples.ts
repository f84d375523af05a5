import type { Projector } from '#base/geo';
import { clamp, finiteNumber, median } from '#base/numbers';
import type { TrackSample, TrackWindow, WindowPoint } from '../types';
import { lastIndexAt, MOVING_MPS } from './poses';

/** Length of a detail chunk, ms. */
export const CHUNK_MS = 600_000;

/** Beyond these a measured attitude is a loose phone's, degrees. */
const MAX_HEEL = 100;
const MAX_PITCH = 45;
/** A speed from here on is an error of measurement, m/s. */
const TOO_FAST_MPS = 30;
/** In a chunk's first minute the chunk before it is wanted too, ms. */
const CHUNK_HEAD_MS = 60_000;
/** The chunks to have, in this order, counted from the one under the playhead. */
const WANTED: Record<'playing' | 'chunkHead' | 'soughtBack', readonly number[]> = {
  playing: [0, 1],
  chunkHead: [0, 1, -1],
  soughtBack: [0, -1, 1],
};
const METRES_PER_DEGREE = 111_195;

/** Positions in a point as the service writes it. */
const AT = { t: 0, lon: 1, lat: 2, sog: 3, cog: 4, heel: 5, pitch: 6, calibratedHeel: 7, hdg: 8 } as const;

/** Whether the point lies anywhere on Earth; one that does not would drag the scene along with its boat. */
export function hasPlace(point: WindowPoint): boolean {
  return isWithin(point[AT.lat], 90) && isWithin(point[AT.lon], 180);
}

function isWithin(degrees: unknown, limit: number): boolean {
  return typeof degrees === 'number' && Math.abs(degrees) <= limit;
}

/** `mountFixed`: the service has turned the phone's heel and pitch into the boat's frame. */
export function toSample(point: WindowPoint, proj: Projector, mountFixed: boolean): TrackSample {
  const [x, z] = proj.toXZ(point[AT.lat]!, point[AT.lon]!);
  const heel = finiteNumber(point[AT.calibratedHeel]) ?? (mountFixed ? finiteNumber(point[AT.heel]) : null);
  const pitch = mountFixed ? finiteNumber(point[AT.pitch]) : null;
  const loose = Math.abs(heel ?? 0) > MAX_HEEL || Math.abs(pitch ?? 0) > MAX_PITCH;
  const sog = finiteNumber(point[AT.sog]);
  const cog = finiteNumber(point[AT.cog]);
  return {
    t: point[AT.t],
    x,
    z,
    sog,
    cog,
    // A slow boat's course is noise, not a heading.
    hdg: finiteNumber(point[AT.hdg]) ?? (sog !== null && sog >= MOVING_MPS ? cog : null),
    heel: loose ? null : heel,
    pitch: loose ? null : pitch,
  };
}

type Timed = { t: number };

function byTime(a: Timed, b: Timed): number {
  return a.t - b.t;
}

/** Both series as one in time order; of equal times the held sample stays. */
export function joinSeries<Sample extends Timed>(
  held: readonly Sample[],
  added: readonly Sample[],
): Sample[] {
  // The sort is stable, and quick on two runs that are in order.
  const joined = held.concat(added).sort(byTime);
  let kept = 0;
  for (const sample of joined) {
    if (kept === 0 || sample.t !== joined[kept - 1]!.t) joined[kept++] = sample;
  }
  joined.length = kept;
  return joined;
}

/** `old` with everything from `from` on replaced by `add`. */
export function mergeTail<Sample extends Timed>(
  old: readonly Sample[] | null | undefined,
  add: readonly Sample[] | null | undefined,
  from: number,
): Sample[] {
  const held = old ?? [];
  let kept = held.length;
  while (kept > 0 && held[kept - 1]!.t >= from) kept--;
  const merged = held.slice(0, kept);
  for (const sample of [...(add ?? [])].sort(byTime)) {
    if (sample.t >= from && sample.t !== merged.at(-1)?.t) merged.push(sample);
  }
  return merged;
}

/** Which detail chunk to read next: the one under the playhead, then the one it is moving into. */
export function chunkToFetch(
  t: number,
  start: number,
  end: number,
  have: { has(chunk: number): boolean },
  back = false,
  chunkMs = CHUNK_MS,
): number | null {
  const here = start + Math.floor((t - start) / chunkMs) * chunkMs;
  let wanted = WANTED.playing;
  if (back) wanted = WANTED.soughtBack;
  else if (t - here < CHUNK_HEAD_MS) wanted = WANTED.chunkHead;
  for (const away of wanted) {
    const chunk = here + away * chunkMs;
    if (chunk + chunkMs > start && chunk < end && !have.has(chunk)) return chunk;
  }
  return null;
}

/** Sums from a series' first sample up to each of its samples. */
export interface CumStats {
  /** metres */
  dist: number[];
  /** seconds under way */
  moving: number[];
  /** m/s */
  top: number[];
}

/** Answers for a time whether the step that starts there is not sailing. */
export type StepSkip = (t: number) => boolean;

/** `capMs`: a step counts for no longer, so that a hole in the data makes no long leg. */
export function cumStats(series: readonly TrackSample[], capMs: number, skip?: StepSkip): CumStats {
  const sums: CumStats = { dist: [], moving: [], top: [] };
  let dist = 0;
  let moving = 0;
  let top = 0;
  let previous: TrackSample | null = null;
  for (const sample of series) {
    const seconds = previous ? Math.min(capMs, sample.t - previous.t) / 1000 : 0;
    if (previous && seconds > 0 && !skip?.(previous.t)) {
      const sog = meanKnown(previous.sog, sample.sog);
      if (sog > 0 && sog < TOO_FAST_MPS) dist += sog * seconds;
      if (sog >= MOVING_MPS && sog < TOO_FAST_MPS) moving += seconds;
      if (sample.sog !== null && sample.sog < TOO_FAST_MPS) top = Math.max(top, sample.sog);
    }
    sums.dist.push(dist);
    sums.moving.push(moving);
    sums.top.push(top);
    previous = sample;
  }
  return sums;
}

export function cumDistance(series: readonly TrackSample[], capMs: number, skip?: StepSkip): number[] {
  return cumStats(series, capMs, skip).dist;
}

function meanKnown(a: number | null, b: number | null): number {
  return a !== null && b !== null ? (a + b) / 2 : (a ?? b ?? 0);
}

/** From the start of the session to a moment. */
export interface BoatStats {
  /** metres */
  dist: number;
  /** seconds under way */
  moving: number;
  /** m/s */
  top: number;
}

export function statsIn(series: readonly TrackSample[], sums: CumStats, t: number): BoatStats {
  const i = lastIndexAt(series, t);
  if (i < 0) return { dist: 0, moving: 0, top: 0 };
  const next = Math.min(i + 1, series.length - 1);
  const f = clamp((t - series[i]!.t) / Math.max(1, series[next]!.t - series[i]!.t), 0, 1);
  return {
    dist: sums.dist[i]! + (sums.dist[next]! - sums.dist[i]!) * f,
    moving: sums.moving[i]! + (sums.moving[next]! - sums.moving[i]!) * f,
    top: sums.top[i]!,
  };
}

interface Berth {
  lat: number;
  lon: number;
  fixes: number;
}

/** Where the fleet is, [lat, lon]: the place with the most boats within the radius, however far a lone station lies. */
export function fleetCentre(
  win: TrackWindow,
  ids?: { has(id: string): boolean } | null,
  radiusM = 5000,
): [number, number] | null {
  const berths: Berth[] = [];
  for (const [id, points] of Object.entries(win.boats)) {
    const placed = ids && !ids.has(id) ? [] : points.filter(hasPlace);
    if (placed.length === 0) continue;
    berths.push({
      lat: median(placed.map((point) => point[AT.lat]!)),
      lon: median(placed.map((point) => point[AT.lon]!)),
      fixes: placed.length,
    });
  }
  let best: Berth[] = [];
  for (const berth of berths) {
    const group = berths.filter((other) => metresApart(berth, other) <= radiusM);
    if (group.length > best.length || (group.length === best.length && fixesOf(group) > fixesOf(best)))
      best = group;
  }
  const fixes = fixesOf(best);
  if (fixes === 0) return null;
  return [
    best.reduce((sum, berth) => sum + berth.lat * berth.fixes, 0) / fixes,
    best.reduce((sum, berth) => sum + berth.lon * berth.fixes, 0) / fixes,
  ];
}

function fixesOf(group: readonly Berth[]): number {
  return group.reduce((sum, berth) => sum + berth.fixes, 0);
}

function metresApart(a: Berth, b: Berth): number {
  const north = (b.lat - a.lat) * METRES_PER_DEGREE;
  const east = (b.lon - a.lon) * METRES_PER_DEGREE * Math.cos((a.lat * Math.PI) / 180);
  return Math.hypot(north, east);
}
