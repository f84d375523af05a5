import { angDiff } from '#base/geo';
import { dirOf, sgn } from '../angles';
import { across } from '../course';
import type { AiContext, AiState, BoatClass, BoatState, Pair } from '../types';
import { approachOf } from './approach';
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
  /** A turn through the wind between smaller angles than this is a tack, degrees. */
  tackTwa: 95,
};

/** A tack waits for boats that the new course meets: seconds and share of speed counted on, hull lengths. */
const BLOCKED = { seconds: 8, v: 0.7, hulls: 0.8 };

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
    const tacks = sgn(-rel) !== side && Math.abs(rel) < BEAT.tackTwa && Math.abs(st.twa) < BEAT.tackTwa;
    const waits = tacks && tackBlocked(c, twd, up, side);
    // While it waits to tack, its present side is kept: the guard against pinching would else turn it over.
    ai.side = waits ? side : sgn(-rel);
    return waits ? headingAt(twd, up, side) : target;
  }
  ai.side ||= side;
  const mayTack = t - ai.lastTack > cool && !crowded(c, st, c.cls);
  if (mayTack && wantsTack(ai, c, twd, up, rel) && !tackBlocked(c, twd, up, ai.side)) {
    ai.side = ai.side > 0 ? -1 : 1;
    ai.lastTack = t;
  }
  return headingAt(twd, up, ai.side);
}

function wantsTack(ai: AiState, c: AiContext, twd: number, up: number, rel: number): boolean {
  const { st, p, course, cls } = c;
  const { side, S } = ai;
  const onLayline = side * rel >= up + BEAT.overstand + ai.layErr;
  const headed = -side * angDiff(ai.meanTwd ?? twd, twd) > S.shift;
  const atEdge = p.leg > 0 && -side * across(course, st.x, st.z) > BEAT.edge * course.L;
  return onLayline || headed || atEdge || shoreAhead(c, st, cls.length);
}

/** The course on the other tack runs into another boat. */
function tackBlocked({ others, st, cls, vmg }: AiContext, twd: number, up: number, side: 1 | -1): boolean {
  if (!others) return false;
  const heading = headingAt(twd, up, -side);
  for (const other of others) {
    const { cpa, closing } = approachOf(st, heading, BLOCKED.v * vmg.up.v, other, BLOCKED.seconds);
    if (closing < 0 && cpa < BLOCKED.hulls * cls.length) return true;
  }
  return false;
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
