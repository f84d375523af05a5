import { angDiff } from '#base/geo';
import { median } from '#base/numbers';
import type { JumpRecord } from '../types';
import { FILE_SOURCE, PHONE_SOURCE } from './file';
import { heelAt } from './pose';

/** Degrees between course and wind: below the first a tack, above the second a gybe. */
export const UPWIND_MAX = 75;
export const DOWNWIND_MIN = 105;

/** The measured and the drawn heel are compared this far inside a window's edges. */
const PROBE_MS = 500;
/** A smaller heel says nothing about its side, degrees. */
const CLEAR_HEEL = 3;
/** Fewer comparisons than this decide nothing. */
const MIN_PROBES = 4;

/** The heel at t by the boat's track, which has one sample a second; degrees. */
type BaseHeel = (t: number) => number | null;

interface Calibration {
  /** Whether both heels lean to the same side; null when undecided. */
  sign: boolean | null;
  /** What brings the measured heel to the drawn one, degrees. */
  offset: number;
}

/** By source, for diagnostics: what was kept, 'sign' when it was left out, true when it was turned around. */
export type CalibrationInfo = Record<string, { n: number; off: number } | 'sign' | true>;

/** A boat's jumps that agree with its drawn heel, each with its source's offset. */
export function calibrateBoat(
  jumps: readonly JumpRecord[],
  base: BaseHeel,
): { list: JumpRecord[]; info: CalibrationInfo } {
  const info: CalibrationInfo = {};
  const list: JumpRecord[] = [];
  for (const [source, group] of bySource(jumps)) {
    let verdict = calibrate(group, base);
    if (verdict.sign === false && source === PHONE_SOURCE) {
      group.forEach(flipHeel);
      verdict = calibrate(group, base);
      info[`${source}-flipped`] = true;
    }
    if (verdict.sign === false) {
      info[source] = 'sign';
      continue;
    }
    for (const jump of group) jump.off = verdict.offset;
    list.push(...group);
    info[source] = { n: group.length, off: Math.round(verdict.offset * 10) / 10 };
  }
  list.sort((a, b) => a.w0 - b.w0);
  return { list, info };
}

/** Compares one source's jumps with the heel drawn beside them. */
export function calibrate(jumps: readonly JumpRecord[], base: BaseHeel): Calibration {
  const differences: number[] = [];
  let agree = 0;
  let disagree = 0;
  for (const jump of jumps) {
    for (const t of [jump.w0 + PROBE_MS, jump.w1 - PROBE_MS]) {
      const measured = heelAt(jump, t);
      const drawn = base(t);
      if (drawn === null || !Number.isFinite(drawn)) continue;
      differences.push(drawn - measured);
      if (Math.abs(measured) < CLEAR_HEEL || Math.abs(drawn) < CLEAR_HEEL) continue;
      if (measured * drawn > 0) agree++;
      else disagree++;
    }
  }
  return {
    sign: agree + disagree < MIN_PROBES ? null : agree >= disagree,
    offset: differences.length < MIN_PROBES ? 0 : median(differences),
  };
}

/** Swaps port and starboard in a jump's heel. The boom's sides are not worked out from it, and stay. */
export function flipHeel(jump: JumpRecord): void {
  for (let i = 0; i < jump.h.length; i++) jump.h[i] = -jump.h[i]!;
  jump.heelFrom = jump.heelFrom === 1 ? -1 : 1;
  jump.heelTo = jump.heelTo === 1 ? -1 : 1;
  if (jump.peak !== undefined) jump.peak = -jump.peak;
  jump.flipped = !jump.flipped;
}

/** Works out a phone jump's boom sides once course and wind are known; true when it is settled by this call. */
export function resolveBoom(
  jump: JumpRecord | null | undefined,
  cog: number | null | undefined,
  twd: number | null | undefined,
): boolean {
  if (!jump?.needBoom) return false;
  if (!Number.isFinite(cog) || !Number.isFinite(twd) || jump.turn === null) return false;
  jump.needBoom = false;
  const offWind = Math.abs(angDiff(twd!, cog!));
  if (offWind >= UPWIND_MAX && offWind <= DOWNWIND_MIN) return true;
  const tacks = offWind < UPWIND_MAX;
  jump.kind = tacks ? 'tack' : 'gybe';
  jump.to = jump.turn > 0 === tacks ? 1 : -1;
  jump.from = jump.to === 1 ? -1 : 1;
  jump.flip = true;
  return true;
}

function bySource(jumps: readonly JumpRecord[]): Map<string, JumpRecord[]> {
  const groups = new Map<string, JumpRecord[]>();
  for (const jump of jumps) {
    const source = jump.src || FILE_SOURCE;
    const group = groups.get(source);
    if (group) group.push(jump);
    else groups.set(source, [jump]);
  }
  return groups;
}
