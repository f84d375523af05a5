import { angDiff } from '#base/geo';
import { clamp, median } from '#base/numbers';

export interface HeadingSample {
  t: number;
  hdg: number;
}

export interface Turn {
  /** Where it begins and ends, ms. */
  t0: number;
  t1: number;
  /** Whole degrees. */
  turn: number;
}

/** Speeds in m/s. */
export interface TackScore {
  /** The share of the speed that was left at the slowest moment. */
  kept: number;
  before: number;
  min: number;
}

type SailingAt = (t: number) => { hdg?: number | null; sog?: number | null } | null | undefined;

/** A boat that turns less from one sample to the next sails straight, degrees. */
const STRAIGHT = 10;
/** Where the speed before a turn is read, ms from its start. */
const BEFORE = { from: -6000, to: -1000 };
/** How long a turn still slows the boat: after its end, and after its start where the end isn't known; ms. */
const SLOWED_MS = { afterEnd: 4000, afterStart: 8000 };
const SAMPLE_MS = 1000;
const LEAST_SAMPLES = { before: 3, after: 5 };
/** A slower boat has no speed to lose, m/s. */
const UNDER_WAY_MPS = 0.5;
/** Steady sailing about a tack: the share of the usual speed, so long of it to each side, and where the tack's own turn
 *  begins and ends, ms from its start; degrees by which nobody sails straight. */
const STEADY = { ofUsual: 0.8, ms: 10_000, turnsBefore: -3000, turnsAfter: 6000, degrees: 35 };
/** What follows a tack is known so long after its start, ms. */
export const FAIR_AFTER_MS = STEADY.turnsAfter + STEADY.ms;

/** The turns of at least `minTurn` degrees within `maxMs`; a sample a second, oldest first. */
export function turnsIn(series: readonly HeadingSample[], minTurn = 60, maxMs = 12_000): Turn[] {
  const turns: Turn[] = [];
  for (let i = 0; i < series.length; i++) {
    const reached = turnedAt(series, i, minTurn, maxMs);
    if (reached < 0) continue;
    const start = lastStraight(series, i, reached);
    const end = settledAt(series, reached, series[start]!.t + maxMs);
    const turn = Math.round(turned(series, start, end));
    turns.push({ t0: series[start]!.t, t1: series[end]!.t, turn });
    i = end;
  }
  return turns;
}

/** Null when a speed is missing before or after, or the boat hardly moved. */
export function tackScore(
  series: readonly { t: number; sog?: number | null }[],
  { t0, t1 }: Pick<Turn, 't0' | 't1'>,
): TackScore | null {
  const speeds = (from: number, to: number) =>
    series.flatMap(({ t, sog }) => (sog != null && t >= from && t <= to ? [sog] : []));
  const during = speeds(t0, t1 + SLOWED_MS.afterEnd);
  const before = mean(speeds(t0 + BEFORE.from, t0 + BEFORE.to));
  if (!during.length || !(before > UNDER_WAY_MPS)) return null;
  const min = Math.min(...during);
  return { kept: clamp(min / before, 0, 1), before, min };
}

/** The speed that a tack costs, m/s; null when too little is known. */
export function tackLoss(speedAt: (t: number) => number | null | undefined, t0: number): number | null {
  const before = sampled(speedAt, t0 + BEFORE.from, t0 + BEFORE.to);
  const after = sampled(speedAt, t0, t0 + SLOWED_MS.afterStart);
  if (before.length < LEAST_SAMPLES.before || after.length < LEAST_SAMPLES.after) return null;
  const usual = mean(before);
  return usual > UNDER_WAY_MPS ? Math.max(0, usual - Math.min(...after)) : null;
}

/** Whether a tack tells how well a crew tacks: it breaks off steady sailing, and steady sailing follows. `usual` is the
 *  boat's speed under way, m/s. */
export function isFairTack(sample: SailingAt, t0: number, usual: number): boolean {
  const before = sampled((t) => sample(t)?.sog, t0 + BEFORE.from, t0 + BEFORE.to);
  return (
    mean(before) >= STEADY.ofUsual * usual &&
    isStraight(sample, t0 - STEADY.ms, t0 + STEADY.turnsBefore) &&
    isStraight(sample, t0 + STEADY.turnsAfter, t0 + FAIR_AFTER_MS)
  );
}

/** The boat's speed when it sails, m/s; NaN when it lies still. */
export function usualSpeed(speeds: readonly (number | null | undefined)[]): number {
  return median(speeds.filter((speed) => speed! > UNDER_WAY_MPS) as number[]);
}

/** Each boat's best, the best first. */
export function bestTacks<T extends { id: string; loss: number }>(tacks: Iterable<T>, most = 3): T[] {
  const best = new Map<string, T>();
  for (const tack of tacks) {
    const { id, loss } = tack;
    if (!id || !Number.isFinite(loss) || loss < 0) continue;
    if (loss < (best.get(id)?.loss ?? Infinity)) best.set(id, tack);
  }
  return [...best.values()].sort((a, b) => a.loss - b.loss).slice(0, most);
}

/** The first sample after `from` by which the boat has turned so far, or −1. */
function turnedAt(series: readonly HeadingSample[], from: number, minTurn: number, maxMs: number): number {
  const latest = series[from]!.t + maxMs;
  for (let i = from + 1; i < series.length && series[i]!.t <= latest; i++)
    if (turned(series, from, i) >= minTurn) return i;
  return -1;
}

function lastStraight(series: readonly HeadingSample[], from: number, before: number): number {
  let i = before - 1;
  while (i > from && turned(series, from, i) >= STRAIGHT) i--;
  return i;
}

function settledAt(series: readonly HeadingSample[], from: number, latest: number): number {
  let i = from;
  while (i + 1 < series.length && series[i + 1]!.t <= latest && turned(series, i, i + 1) > STRAIGHT) i++;
  return i;
}

function turned(series: readonly HeadingSample[], from: number, to: number): number {
  return Math.abs(angDiff(series[from]!.hdg, series[to]!.hdg));
}

function isStraight(sample: SailingAt, from: number, to: number): boolean {
  const headings = sampled((t) => sample(t)?.hdg, from, to);
  return headings.every((hdg) => Math.abs(angDiff(headings[0]!, hdg)) < STEADY.degrees);
}

function sampled(speedAt: (t: number) => number | null | undefined, from: number, to: number): number[] {
  const speeds: number[] = [];
  for (let t = from; t <= to; t += SAMPLE_MS) {
    const speed = speedAt(t);
    if (speed != null) speeds.push(speed);
  }
  return speeds;
}

/** NaN for no values. */
function mean(values: readonly number[]): number {
  return values.reduce((sum, value) => sum + value, 0) / values.length;
}
