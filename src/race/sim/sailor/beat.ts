import { angDiff, dirOf, sgn } from '../angles';
import { across } from '../course';
import { markAhead } from './marks';
import type { AiContext, AiState, BoatClass, BoatState, Pair } from '../types';
import { bearingTo, distanceTo, headingAt } from './heading';

const BEAT = {
  /** Degrees outside close-hauled from which it points straight at the target, against flip-flopping. */
  margin: 6,
  /** Degrees by which it overstands, since its track lies below its heading. */
  overstand: 3,
  /** Least seconds between tacks near a mark. */
  roundingCool: 6,
  /** How far off the course's axis it goes, in windward legs. */
  edge: 0.42,
};

const CROWDED = { hulls: 2.5, behind: 0.5 };
const SHORE = { hulls: 4, metres: 15 };

const scratchDir: Pair = [0, 0];

/** The heading of a beat toward a point, tacks chosen by laylines, shifts, edges and shores. */
export function upwindTo(
  ai: AiState,
  c: AiContext,
  twd: number,
  side: 1 | -1,
  up: number,
  tx: number,
  tz: number,
  rounding: boolean,
  cool = rounding ? BEAT.roundingCool : ai.S.cool,
): number {
  const { st, t } = c;
  const target = bearingTo(st, tx, tz);
  const rel = angDiff(twd, target);
  if (Math.abs(rel) >= up + BEAT.margin) {
    if (X.includes('g') && sgn(-rel) !== side && Math.abs(st.twa) < 90 && Math.abs(rel) < 100 && blocked({ ...ai, side }, c, twd, up)) return headingAt(twd, up, side);
    ai.side = sgn(-rel);
    return target;
  }
  ai.side ||= side;
  if (
    t - ai.lastTack > cool &&
    wantsTack(ai, c, twd, up, rel) &&
    !crowded(c, st, c.cls) &&
    !(X.includes('d') && blocked(ai, c, twd, up))
  ) {
    ai.side = ai.side > 0 ? -1 : 1;
    ai.lastTack = t;
  }
  return headingAt(twd, up, ai.side);
}

const X = (globalThis as any).process?.env?.X ?? '';
function blocked(ai: AiState, { others, st, cls, vmg }: AiContext, twd: number, up: number): boolean {
  if (!others) return false;
  const v = 0.7 * vmg.up.v;
  const [dx, dz] = dirOf(headingAt(twd, up, -ai.side), scratchDir);
  for (const o of others) {
    const [ox, oz] = dirOf(o.hdg);
    const wx = ox * o.v - dx * v,
      wz = oz * o.v - dz * v;
    const rx = o.x - st.x,
      rz = o.z - st.z;
    const w2 = wx * wx + wz * wz;
    const t = w2 > 1e-4 ? Math.max(0, Math.min(8, -(rx * wx + rz * wz) / w2)) : 0;
    const cx = rx + wx * t,
      cz = rz + wz * t;
    if (rx * wx + rz * wz >= 0) continue;
    if (cx * cx + cz * cz < ((X.includes('G') ? 0.8 : 1.2) * cls.length) ** 2) return true;
  }
  return false;
}

function wantsTack(ai: AiState, c: AiContext, twd: number, up: number, rel: number): boolean {
  const { st, p, course, cls } = c;
  const { side, S } = ai;
  const onLayline = side * rel >= up + BEAT.overstand + ai.layErr;
  const headed = -side * angDiff(ai.meanTwd ?? twd, twd) > S.shift;
  const atEdge = p.leg > 0 && -side * across(course, st.x, st.z) > BEAT.edge * course.L;
  if (X.includes('n') && p.leg > 0 && markAhead(c, headingAt(twd, up, side))) return true;
  return onLayline || headed || atEdge || shoreAhead(c, st, cls.length);
}

/** A tack now would end in another boat's way. */
export function crowded({ others }: AiContext, st: BoatState, { length }: BoatClass): boolean {
  if (!others) return false;
  const [dirX, dirZ] = dirOf(st.hdg, scratchDir);
  for (const { x, z } of others) {
    if (distanceTo(st, x, z) >= CROWDED.hulls * length) continue;
    if ((x - st.x) * dirX + (z - st.z) * dirZ > -CROWDED.behind * length) return true;
  }
  return false;
}

export function shoreAhead({ isWater }: AiContext, st: BoatState, hull: number): boolean {
  if (!isWater) return false;
  const ahead = SHORE.hulls * hull + SHORE.metres;
  const [dirX, dirZ] = dirOf(st.hdg, scratchDir);
  return !isWater(st.x + dirX * ahead, st.z + dirZ * ahead);
}
