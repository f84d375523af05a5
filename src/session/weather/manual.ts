import { number as isFiniteNumber } from '#base/checks';
import { wrap360 } from '#base/geo';
import { finiteNumber } from '#base/numbers';
import { makeUnits, speedFactor } from '#base/units';
import type { CurrentReading } from '../types';

/** One hand-set change: it holds from its moment on, for the parts it carries. Directions in degrees. */
export interface ManualWindEntry {
  /** Null holds from the beginning. */
  from_ms: number | null;
  /** Where the wind comes from. */
  twd?: number | null;
  mps?: number | null;
  /** Where the water flows to. */
  cur_dir?: number | null;
  cur_mps?: number | null;
}

export interface ManualWind {
  twd: number;
  /** Null: only the direction was set. */
  mps: number | null;
  from_ms: number | null;
}

export interface ManualValues {
  wind: ManualWind | null;
  current: CurrentReading | null;
}

/** What the service takes to set values. */
export interface ManualWindBody {
  from_ms: number | null;
  twd?: number;
  mps?: number;
  cur_dir?: number;
  cur_mps?: number;
}

/** The editor's fields as typed. */
export interface ManualWindForm {
  windDir?: string | null;
  windSpeed?: string | null;
  curDir?: string | null;
  curSpeed?: string | null;
}

/** Later than this after the start, the editor must say whether a change is for the whole session. */
export const ASK_AFTER_MS = 15 * 60_000;

/** A slower current changes nothing worth showing, m/s. */
const STILL_WATER = 0.01;
const RADIANS = Math.PI / 180;

export function needsScopeChoice(t: number | null | undefined, start: number | null | undefined): boolean {
  return isFiniteNumber(t) && isFiniteNumber(start) && t > start + ASK_AFTER_MS;
}

/** How many entries of the time-sorted list are in force at t. */
export function entriesInForce(entries: readonly ManualWindEntry[], t: number): number {
  let count = 0;
  for (const { from_ms } of entries) {
    if (from_ms === undefined || (from_ms ?? 0) > t) break;
    count++;
  }
  return count;
}

/** The hand-set wind and current at t, each from the last entry in force that carries it. */
export function manualAt(entries: readonly ManualWindEntry[] | null | undefined, t: number): ManualValues {
  const values: ManualValues = { wind: null, current: null };
  if (!entries) return values;
  for (const { from_ms, twd, mps, cur_dir, cur_mps } of entries.slice(0, entriesInForce(entries, t))) {
    if (isFiniteNumber(twd)) values.wind = { twd, mps: isFiniteNumber(mps) ? mps : null, from_ms };
    if (isFiniteNumber(cur_dir)) {
      values.current = { dir: cur_dir, mps: isFiniteNumber(cur_mps) ? cur_mps : 0, from_ms };
    }
  }
  return values;
}

/** A typed speed in m/s; null for an empty field or one that is no speed. */
export function speedToMps(text: string | null | undefined, kind: string): number | null {
  const speed = finiteNumber(typedNumber(text));
  return speed !== null && speed >= 0 ? speed / speedFactor(kind) : null;
}

export function mpsToText(mps: number | null | undefined, kind: string): string {
  return isFiniteNumber(mps) ? makeUnits(kind).speed(mps) : '';
}

export function buildBody(
  form: ManualWindForm,
  kind: string,
  fromMs: number | null,
): { body: ManualWindBody; error?: undefined } | { error: 'dir' | 'empty' | 'speed'; body?: undefined } {
  const twd = direction(form.windDir);
  const curDir = direction(form.curDir);
  if (twd === 'bad' || curDir === 'bad') return { error: 'dir' };
  if (twd === null && curDir === null) return { error: 'empty' };

  const body: ManualWindBody = { from_ms: fromMs === null ? null : Math.round(fromMs) };
  if (twd !== null) {
    const mps = bodySpeed(form.windSpeed, kind);
    if (mps === 'bad') return { error: 'speed' };
    body.twd = twd;
    if (mps !== null) body.mps = mps;
  }
  if (curDir !== null) {
    const mps = bodySpeed(form.curSpeed, kind);
    if (mps === 'bad') return { error: 'speed' };
    body.cur_dir = curDir;
    if (mps !== null) body.cur_mps = mps;
  }
  return { body };
}

/** Takes the current off a speed (m/s) and course (degrees) over the ground. */
export function throughWater(
  sog: number | null,
  cog: number | null,
  current: CurrentReading | null,
): { sog: number | null; cog: number | null; through: boolean } {
  const flows =
    current && isFiniteNumber(current.dir) && isFiniteNumber(current.mps) && current.mps > STILL_WATER;
  if (!flows || !isFiniteNumber(sog) || !isFiniteNumber(cog)) return { sog, cog, through: false };
  const course = cog * RADIANS;
  const flow = current.dir * RADIANS;
  const east = sog * Math.sin(course) - current.mps * Math.sin(flow);
  const north = sog * Math.cos(course) - current.mps * Math.cos(flow);
  return {
    sog: Math.hypot(east, north),
    cog: wrap360(Math.atan2(east, north) / RADIANS),
    through: true,
  };
}

function typedNumber(text: string | null | undefined): string {
  return (text ?? '').trim().replace(',', '.');
}

function direction(text: string | null | undefined): number | null | 'bad' {
  const typed = typedNumber(text);
  if (!typed) return null;
  const degrees = finiteNumber(typed);
  return degrees === null ? 'bad' : wrap360(degrees);
}

function bodySpeed(text: string | null | undefined, kind: string): number | null | 'bad' {
  if (!typedNumber(text)) return null;
  const mps = speedToMps(text, kind);
  return mps === null ? 'bad' : Math.round(mps * 100) / 100;
}
