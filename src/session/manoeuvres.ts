import { angDiff, wrap360 } from '#base/geo';
import { lastAtOrBefore } from '#base/search';
import { t as text } from '#texts/lang';
import type { Tracks } from './tracks';
import { tackSide } from './tracks/colors';
import type { TrackSample } from './types';

export type ManoeuvreKind = 'tack' | 'gybe' | 'turn';

export interface Manoeuvre {
  t: number;
  x: number;
  z: number;
  kind: ManoeuvreKind;
  /** Metres of ground lost; null where the track is too thin to tell. */
  lossM: number | null;
}

/** A sample counts from this speed over ground on, m/s. */
export const MOVING_MPS = 0.8;
/** A boat has turned when its heading is further than this from the reference, its heading after the last turn;
 *  degrees. */
export const TURN_DEG = 50;
/** Another change of heading this soon and this near belongs to the same turn. */
export const SAME_MS = 25_000;
export const SAME_M = 30;
/** After a longer pause without a moving sample, setting off in another direction is no turn. */
export const GAP_MS = 30_000;

/** The headings that tell the kind are taken this long before and after. */
const SETTLED_MS = 8000;
const LOSS_BEFORE_MS = 3000;
const LOSS_AFTER_MS = 5000;
const LOSS_MIN_SAMPLES = 4;
const LOSS_MAX_GAP_MS = 2000;

interface MovingSample {
  t: number;
  x: number;
  z: number;
  heading: number;
}

type WindDirection = (t: number) => number | null;

/** Tacks, gybes and other turns in one boat's series, in time order. */
export function findManoeuvres(
  samples: readonly TrackSample[],
  twdAt: WindDirection = () => null,
): Manoeuvre[] {
  const moving = movingSamples(samples);
  return turnsIn(moving).map(({ t, x, z }) => ({
    t,
    x,
    z,
    kind: classify(headingNear(moving, t - SETTLED_MS), headingNear(moving, t + SETTLED_MS), twdAt(t)),
    lossM: lossAround(samples, t),
  }));
}

/** Without the wind, tacks and gybes cannot be told apart: each is a 'turn'. */
export function classify(
  before: number | null,
  after: number | null,
  twd: number | null | undefined,
): ManoeuvreKind {
  if (before === null || after === null || twd === null || twd === undefined) return 'turn';
  if (tackSide(before, twd) === tackSide(after, twd)) return 'turn';
  if (arcPasses(before, after, twd)) return 'tack';
  return arcPasses(before, after, wrap360(twd + 180)) ? 'gybe' : 'turn';
}

/** Whether turning the shorter way from one heading to another crosses a direction. */
export function arcPasses(from: number, to: number, direction: number): boolean {
  const turn = angDiff(from, to);
  const toDirection = angDiff(from, direction);
  return turn >= 0 ? toDirection >= 0 && toDirection <= turn : toDirection <= 0 && toDirection >= turn;
}

/** Metres lost by a manoeuvre at t, against sailing on at the best speed of the seconds around it. */
export function lossAround(
  samples: readonly TrackSample[],
  t: number,
  before = LOSS_BEFORE_MS,
  after = LOSS_AFTER_MS,
): number | null {
  const from = t - before;
  const around = samples
    .slice(Math.max(0, lastAtOrBefore(samples, from, timeOf)), lastAtOrBefore(samples, t + after, timeOf) + 1)
    .filter((sample) => sample.t >= from && Number.isFinite(sample.sog));
  if (around.length < LOSS_MIN_SAMPLES) return null;
  const best = Math.max(...around.map(({ sog }) => sog!));
  let loss = 0;
  for (const [i, sample] of around.entries()) {
    const next = around[i + 1];
    const lasts = next ? next.t - sample.t : 1000;
    if (lasts > LOSS_MAX_GAP_MS) return null;
    loss += ((best - sample.sog!) * lasts) / 1000;
  }
  return loss;
}

export function countUpTo(
  manoeuvres: readonly Manoeuvre[],
  t: number,
): { tacks: number; gybes: number; turns: number } {
  const counts = { tacks: 0, gybes: 0, turns: 0 };
  for (const manoeuvre of manoeuvres) {
    if (manoeuvre.t > t) break;
    if (manoeuvre.kind === 'tack') counts.tacks++;
    else if (manoeuvre.kind === 'gybe') counts.gybes++;
    else counts.turns++;
  }
  return counts;
}

const KIND_LABELS: Record<ManoeuvreKind, () => string> = {
  tack: () => text('tack'),
  gybe: () => text('gybe'),
  turn: () => text('turn'),
};

export function lossLabel({ kind, lossM }: Pick<Manoeuvre, 'kind' | 'lossM'>): string {
  if (lossM === null) return KIND_LABELS[kind]();
  return lossM < 0.5 ? '~0 m' : `−${Math.round(lossM)} m`;
}

/** Each boat's manoeuvres, found again only after new samples or new wind. */
export class ManoeuvreStore {
  private readonly found = new Map<string, { tracks: number; weather: number; list: Manoeuvre[] }>();

  constructor(
    private readonly tracks: Pick<Tracks, 'series' | 'version'>,
    private readonly weather: { windAt(t: number): { twd: number } | null; readonly version: number },
  ) {}

  of(boat: string): Manoeuvre[] {
    const { tracks, weather } = this;
    const held = this.found.get(boat);
    if (held && held.tracks === tracks.version && held.weather === weather.version) return held.list;
    const versions = { tracks: tracks.version, weather: weather.version };
    const list = findManoeuvres(tracks.series(boat), (t) => weather.windAt(t)?.twd ?? null);
    this.found.set(boat, { ...versions, list });
    return list;
  }
}

function timeOf({ t }: { t: number }): number {
  return t;
}

function movingSamples(samples: readonly TrackSample[]): MovingSample[] {
  const moving: MovingSample[] = [];
  for (const { t, x, z, sog, hdg, cog } of samples) {
    const heading = Number.isFinite(hdg) ? hdg : cog;
    if (sog !== null && sog >= MOVING_MPS && Number.isFinite(heading)) {
      moving.push({ t, x, z, heading: heading! });
    }
  }
  return moving;
}

/** The sample at which each turn begins. A slow turn leaves the reference heading several times, and counts once. */
function turnsIn(moving: readonly MovingSample[]): MovingSample[] {
  const turns: MovingSample[] = [];
  let reference = moving[0]?.heading ?? 0;
  let crossing: MovingSample | null = null;
  for (let i = 1; i < moving.length; i++) {
    const sample = moving[i]!;
    if (sample.t - moving[i - 1]!.t > GAP_MS) {
      reference = sample.heading;
      continue;
    }
    if (Math.abs(angDiff(reference, sample.heading)) <= TURN_DEG) continue;
    reference = sample.heading;
    if (!crossing || !isSameTurn(crossing, sample)) turns.push(sample);
    crossing = sample;
  }
  return turns;
}

function isSameTurn(previous: MovingSample, next: MovingSample): boolean {
  return next.t - previous.t <= SAME_MS && Math.hypot(next.x - previous.x, next.z - previous.z) <= SAME_M;
}

function headingNear(moving: readonly MovingSample[], t: number): number | null {
  const i = lastAtOrBefore(moving, t, timeOf);
  const before = moving[i];
  const after = moving[i + 1];
  if (!before || !after) return (before ?? after)?.heading ?? null;
  return (t - before.t <= after.t - t ? before : after).heading;
}
