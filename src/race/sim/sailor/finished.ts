import { legTarget } from '../course';
import type { AiContext, AiState, Point } from '../types';
import { upwindTo } from './beat';
import { apart, bearingTo, distanceTo, headingAt, placeBeside } from './heading';

const CLEAR = {
  /** Below a finish at the gate: a share of the leg, and metres. */
  gate: { leg: 0.15, metres: 15 },
  /** Beside the committee boat and upwind of it: metres and hull lengths. */
  boat: { metres: 15, hulls: 4, up: 10 },
  /** Hull lengths from which it counts as there. */
  near: 4,
  waitTwa: 60,
  cool: 8,
  margin: 6,
};

/** The heading wanted after the finish: to a spot clear of it, and luffing there. */
export function afterFinish(ai: AiState, c: AiContext, twd: number, side: 1 | -1, up: number): number {
  const { st, cls } = c;
  const { x, z } = clearSpot(c);
  if (ai.mode === 'wait' || distanceTo(st, x, z) < CLEAR.near * cls.length) {
    ai.mode = 'wait';
    ai.waitSheet = 1;
    ai.back = false;
    return headingAt(twd, CLEAR.waitTwa, 1);
  }
  ai.mode = 'done';
  const bearing = bearingTo(st, x, z);
  if (apart(bearing, twd) >= up + CLEAR.margin) return bearing;
  return upwindTo(ai, c, twd, side, up, x, z, false, CLEAR.cool);
}

function clearSpot({ course, cls }: AiContext): Point {
  const { legs, marks, origin, L } = course;
  const last = legs.length - 1;
  if (legs[last]?.kind === 'gateFinish') {
    const gate = legTarget(course, last) ?? origin;
    const down = CLEAR.gate.leg * L + CLEAR.gate.metres;
    return placeBeside(gate, course, -down, 0);
  }
  const boat = marks['boat'] ?? origin;
  const right = CLEAR.boat.metres + CLEAR.boat.hulls * cls.length;
  return placeBeside(boat, course, CLEAR.boat.up, right);
}
