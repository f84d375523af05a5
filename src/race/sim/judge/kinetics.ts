import { angDiff } from '#base/geo';
import { sgn } from '../angles';
import type { BoatState, KineticsBreach, KineticsState, KineticsVerdict } from '../types';

/** What the judge sees of the helm and the body in one step; defaults in brackets. */
export interface KineticsControls {
  pump?: boolean;
  /** The held hike and helm, −1…1 [0]. */
  hike?: number;
  rudder?: number;
  /** Turning below this wind angle (degrees) and speed (m/s) is no propulsion [45, 0.8]. */
  closeTwa?: number;
  slowV?: number;
}

/** Windows and pauses in seconds, `slack` in units of the control, `heel` and `spread` in degrees. */
const JUDGE = {
  /** Least time between two reports. */
  pause: 8,
  pump: { window: 10, count: 2, legalEvery: 2.4 },
  rock: { window: 4, count: 4, slack: 0.5, afterCrossing: 3, heel: 4 },
  scull: { window: 3, count: 6, slack: 1.5, spread: 50 },
};
/** A held clock lets nothing grow old, so the headings are bounded by steps too. */
const MOST_HEADINGS = 60 * JUDGE.scull.window + 1;

const LONG_AGO = -1e9;

export function makeKinetics(): KineticsState {
  return {
    pumps: [],
    lastLegal: LONG_AGO,
    hExt: 0,
    hDir: 0,
    swings: [],
    rExt: 0,
    rDir: 0,
    wags: [],
    hdgs: [],
    cool: LONG_AGO,
    n: 0,
  };
}

/** Judges one step of a boat, after its physics: only wind and water may move it. */
export function kineticsStep(
  kin: KineticsState,
  st: BoatState,
  controls: KineticsControls,
  t: number,
): KineticsVerdict | null {
  const pumped = controls.pump === true && st.lastPump?.t === st.t;
  const legalPump = pumped && startsSurf(kin, st, t);
  const pumping = pumped && !legalPump && pumpsAgain(kin, t) ? report(kin, 'pump', t) : null;
  const rocking = rocks(kin, st, controls, t) ? report(kin, 'rock', t) : null;
  const sculling = sculls(kin, st, controls, t) ? report(kin, 'scull', t) : null;
  return pumping ?? rocking ?? sculling ?? (legalPump ? { kind: 'pumpOk' } : null);
}

function report(kin: KineticsState, what: KineticsBreach, t: number): KineticsVerdict | null {
  if (t - kin.cool < JUDGE.pause) return null;
  kin.cool = t;
  kin.n++;
  kin.pumps.length = 0;
  kin.swings.length = 0;
  kin.wags.length = 0;
  return { kind: 'breach', what, n: kin.n };
}

/** One pump may start a surf, on each wave. */
function startsSurf(kin: KineticsState, { lastPump }: BoatState, t: number): boolean {
  const legal = lastPump?.starts === true && t - kin.lastLegal > JUDGE.pump.legalEvery;
  if (legal) kin.lastLegal = t;
  return legal;
}

/**
 * Counts a pump. It is a breach at once or never: one made in the pause after a report isn't called when the pause
 * ends.
 */
function pumpsAgain(kin: KineticsState, t: number): boolean {
  kin.pumps.push(t);
  forget(kin.pumps, t - JUDGE.pump.window);
  return kin.pumps.length >= JUDGE.pump.count;
}

function rocks(kin: KineticsState, st: BoatState, { hike = 0 }: KineticsControls, t: number): boolean {
  const { window, count, slack, afterCrossing } = JUDGE.rock;
  if (reverses(kin, 'hExt', 'hDir', hike, slack) && !flattens(kin, st)) kin.swings.push(t);
  forget(kin.swings, t - window);
  return kin.swings.length >= count && t - st.lastCross > afterCrossing;
}

/** Moving out on a boat that heels to leeward, or in on one that heels to windward, stops a roll. */
function flattens({ hDir }: KineticsState, { heel, awa }: BoatState): boolean {
  return -sgn(awa) * heel * hDir > JUDGE.rock.heel;
}

function sculls(kin: KineticsState, st: BoatState, controls: KineticsControls, t: number): boolean {
  const { window, count, slack, spread } = JUDGE.scull;
  const { rudder = 0, closeTwa = 45, slowV = 0.8 } = controls;
  if (reverses(kin, 'rExt', 'rDir', rudder, slack)) kin.wags.push(t);
  forget(kin.wags, t - window);
  if (st.irons || (Math.abs(st.twa) < closeTwa && Math.abs(st.v) < slowV)) kin.wags.length = 0;
  keepHeading(kin.hdgs, t, st.hdg, t - window);
  return kin.wags.length >= count && headingSpread(kin.hdgs) < spread;
}

/** Follows a control to its extreme; true when it has swung back from there by `slack`. */
function reverses(
  kin: KineticsState,
  ext: 'hExt' | 'rExt',
  dir: 'hDir' | 'rDir',
  value: number,
  slack: number,
): boolean {
  const rising = kin[dir] >= 0;
  const beyond = rising ? value - kin[ext] : kin[ext] - value;
  const reversed = beyond <= -slack;
  if (reversed) kin[dir] = rising ? -1 : 1;
  if (reversed || beyond > 0) kin[ext] = value;
  return reversed;
}

/** Drops the times before `since` from a list in order of time. */
function forget(times: number[], since: number): void {
  while (times.length > 0 && times[0]! < since) times.shift();
}

/** The oldest entry dropped serves for the new one, so that a running judge makes no garbage. */
function keepHeading(hdgs: KineticsState['hdgs'], t: number, hdg: number, since: number): void {
  let entry: [number, number] | undefined;
  while (hdgs.length > 0 && (hdgs[0]![0] < since || hdgs.length >= MOST_HEADINGS)) entry = hdgs.shift();
  entry ??= [t, hdg];
  entry[0] = t;
  entry[1] = hdg;
  hdgs.push(entry);
}

/** Degrees between the farthest headings to either side of the oldest one. */
function headingSpread(hdgs: KineticsState['hdgs']): number {
  const first = hdgs[0]![1];
  let least = 0;
  let most = 0;
  for (const [, hdg] of hdgs) {
    const off = angDiff(first, hdg);
    if (off < least) least = off;
    if (off > most) most = off;
  }
  return most - least;
}
