import { smooth } from '#base/numbers';
import { lastAtOrBefore } from '#base/search';
import type { JumpRecord } from '../types';

/** At each edge of a jump's window the track's heel and the measured one blend for this long. */
export const FADE_MS = 600;
/** On a dead run a flip sets the boom's side this long before and after its middle. */
export const HOLD_MS = 30_000;
/** Apparent wind angle from which a course is a dead run, degrees. */
export const DEAD_RUN = 150;

/** Neighbouring windows can overlap: this many records before the last one started may still hold t. */
const OVERLAPPING = 2;
/** The boom stands out at least this far on the side a jump gives it, radians. */
const BOOM_MIN = 0.35;
/** A figure that sat elsewhere before the jump glides over with this time constant, s. */
const SETTLE_S = 0.25;

/** The jump whose window holds t. */
export function jumpAt(jumps: readonly JumpRecord[], t: number): JumpRecord | null {
  const last = lastAtOrBefore(jumps, t, windowStart);
  let found: JumpRecord | null = null;
  for (let i = last; i >= 0 && i >= last - OVERLAPPING; i--) {
    const jump = jumps[i]!;
    if (t <= jump.w1 && (!found || Math.abs(t - jump.mid) < Math.abs(t - found.mid))) found = jump;
  }
  return found;
}

/** The measured heel at t, degrees. */
export function heelAt({ w0, step, h }: JumpRecord, t: number): number {
  const at = (t - w0) / step;
  if (!(at > 0)) return h[0]!;
  if (at >= h.length - 1) return h[h.length - 1]!;
  const i = Math.floor(at);
  return h[i]! + (h[i + 1]! - h[i]!) * (at - i);
}

/** The heel to draw at t: `base`, the track's, at the window's edges and the measured one inside. */
export function joltHeel(jump: JumpRecord, t: number, base: number | null | undefined, off = 0): number {
  const heel = base || 0;
  const weight = smooth(0, FADE_MS, t - jump.w0) * smooth(0, FADE_MS, jump.w1 - t);
  return heel + (heelAt(jump, t) + (off || 0) - heel) * weight;
}

/** The boom's side for which the crew sits (between the two while crossing), and the seconds to ease toward it. */
export interface Helm {
  hs: number;
  tau: number;
}

/** For a jump that flips the boom. */
export function helmAt({ c0, c1, from, to }: JumpRecord, t: number, result: Helm = { hs: 0, tau: 0 }): Helm {
  result.hs = from! + (to! - from!) * smooth(c0, Math.max(c0 + 1, c1), t);
  result.tau = t < c0 ? SETTLE_S : 0;
  return result;
}

/** The side a jump gives the boom at t, or null where the trim decides. `jump` is what `jumpAt` found. */
export function boomSideAt(
  jumps: readonly JumpRecord[],
  jump: JumpRecord | null,
  t: number,
  awa: number | null | undefined,
): 1 | -1 | null {
  if (jump?.flip) return sideAt(jump, t);
  // Only on a dead run is the wind's direction too uncertain to place the boom.
  if (awa === null || awa === undefined || !(Math.abs(awa) >= DEAD_RUN)) return null;
  const middle = Math.max(0, lastAtOrBefore(jumps, t, middleOf));
  let nearest: JumpRecord | null = null;
  let best = HOLD_MS;
  for (let i = Math.max(0, middle - 2); i <= middle + 2 && i < jumps.length; i++) {
    const candidate = jumps[i]!;
    const distance = Math.abs(t - candidate.mid);
    if (candidate.flip && distance <= best) {
      best = distance;
      nearest = candidate;
    }
  }
  return nearest && sideAt(nearest, t);
}

/** The wanted boom angle (radians, starboard positive) brought to side s. */
export function boomWant(s: 1 | -1, want: number | null | undefined): number {
  const angle = want || 0;
  return Math.sign(angle) === s ? angle : s * Math.max(Math.abs(angle), BOOM_MIN);
}

function sideAt({ from, to, mid }: JumpRecord, t: number): 1 | -1 | null {
  return t < mid ? from : to;
}

function windowStart({ w0 }: JumpRecord): number {
  return w0;
}

function middleOf({ mid }: JumpRecord): number {
  return mid;
}
