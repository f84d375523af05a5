import { wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import { RADIANS, sgn } from '../angles';
import { across, along, legTarget } from '../course';
import { atan2, cos, sin } from '../exactmath';
import { BOAT_R } from '../marks';
import type { AiContext, AiState, Point } from '../types';
import { upwindTo } from './beat';
import { bearingTo, distanceTo, placeBeside } from './heading';
import { coursePoint } from './startspot';

/** The way round a windward mark: angle from its starboard side over upwind, and the radius in offsets. */
const AROUND: readonly (readonly [angle: number, radius: number])[] = [
  [20, 1.9],
  [80, 1.9],
  [150, 1.9],
  [235, 3.4],
];
/** Degrees past which a waypoint lies ahead and not abeam. */
const AHEAD = 12;

const WINDWARD = {
  /** The offset that the way round is measured in: hull lengths, and at least so many metres. */
  offset: { hulls: 1.6, metres: 4 },
  /** Where the way round begins: zone radii from the mark, and offsets below it. */
  near: 2.5,
  below: 0.6,
  /** The end of the starboard layline, in offsets. */
  approach: { right: 1.9, up: 0.3 },
  roundingZone: 1.5,
};

/** Room kept to the line's ends at the finish: hull lengths beside the committee boat, and a share at most. */
const FINISH = { hulls: 2, most: 0.25 };

/** From the gate it goes round one of its marks, out of the way of those who come down: hull lengths. */
const GATE = { above: 0.5, beside: 1.5, exit: 3 };

/** Hull lengths below the gate from which it counts as missed. */
const MISSED_HULLS = 1;

/** The heading wanted on a leg of the course. */
export function onCourse(ai: AiState, c: AiContext, twd: number, side: 1 | -1, up: number): number {
  const { p, course } = c;
  ai.mode = 'race';
  const index = Math.min(p.leg, course.legs.length - 1);
  const leg = course.legs[index]!;
  const target = legTarget(course, index);
  if (!target) return c.st.hdg;
  if (leg.dir === 'up' && course.legs[index - 1]?.kind === 'gate' && inGate(c)) {
    const { x, z } = besideGate(c);
    return upwindTo(ai, c, twd, side, up, x, z, true);
  }
  if (leg.kind === 'round') return toWindward(ai, c, twd, side, up, target);
  if (leg.dir === 'down') return toLeeward(ai, c, twd, side, up, target);
  const { x, z } = finishPoint(c);
  return upwindTo(ai, c, twd, side, up, x, z, false);
}

/** Up to the mark along its starboard layline, then round it to port, whichever side it arrives on. */
function toWindward(ai: AiState, c: AiContext, twd: number, side: 1 | -1, up: number, mark: Point): number {
  const { st, course, cls } = c;
  const offset = Math.max(WINDWARD.offset.metres, WINDWARD.offset.hulls * cls.length);
  const away = distanceTo(st, mark.x, mark.z);
  const above = along(course, st.x, st.z) - along(course, mark.x, mark.z);
  if (away < WINDWARD.near * course.zoneR + offset && above > -WINDWARD.below * offset) {
    const right = across(course, st.x, st.z) - across(course, mark.x, mark.z);
    const [angle, radius] = nextAround(atan2(above, right) / RADIANS);
    const reach = radius * offset;
    const { x, z } = placeBeside(mark, course, sin(angle * RADIANS) * reach, cos(angle * RADIANS) * reach);
    return upwindTo(ai, c, twd, side, up, x, z, true);
  }
  const { approach, roundingZone } = WINDWARD;
  const { x, z } = placeBeside(mark, course, approach.up * offset, approach.right * offset);
  return upwindTo(ai, c, twd, side, up, x, z, away < roundingZone * course.zoneR);
}

/** The waypoint that comes next counter-clockwise, so that a wrong approach still goes on round. */
function nextAround(at: number): readonly [angle: number, radius: number] {
  let next = AROUND[0]!;
  let least = Number.POSITIVE_INFINITY;
  for (const waypoint of AROUND) {
    const on = wrap360(waypoint[0] - at);
    if (on <= AHEAD || on >= least) continue;
    least = on;
    next = waypoint;
  }
  return next;
}

/** Just through the gate, with a mark still to go round. */
function inGate({ st, course, cls }: AiContext): boolean {
  const above = along(course, st.x, st.z) - course.alongOf['gate']!;
  const right = Math.abs(across(course, st.x, st.z));
  return above < GATE.above * cls.length && right < course.gateHalf + GATE.beside * cls.length;
}

function besideGate({ st, course, cls }: AiContext): Point {
  const right = course.gateHalf + GATE.exit * cls.length;
  return coursePoint(course, course.alongOf['gate']!, sgn(across(course, st.x, st.z)) * right);
}

function finishPoint({ st, course, cls }: AiContext): Point {
  const room = Math.min(BOAT_R + FINISH.hulls * cls.length, FINISH.most * course.lineM);
  const inside = course.lineM / 2 - room;
  return coursePoint(course, 0, clamp(across(course, st.x, st.z), -inside, inside));
}

/** Straight at the gate; who has missed it beats back up to it. */
function toLeeward(ai: AiState, c: AiContext, twd: number, side: 1 | -1, up: number, gate: Point): number {
  const { st, course, cls } = c;
  const { x, z } = gate;
  const missed = along(course, st.x, st.z) < along(course, x, z) - MISSED_HULLS * cls.length;
  return missed ? upwindTo(ai, c, twd, side, up, x, z, true) : bearingTo(st, x, z);
}
