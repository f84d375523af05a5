import { angDiff, clamp, RADIANS, sgn, wrap360 } from '../angles';
import { across, along, legTarget } from '../course';
import { atan2, cos, sin } from '../exactmath';
import type { AiContext, AiState, Point } from '../types';
import { shoreAhead, upwindTo } from './beat';
import { apart, bearingTo, distanceTo, headingAt } from './heading';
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

const UPWIND = { finishEnds: 4, below: 1, right: 1.2 };

const DOWNWIND = {
  /** Hull lengths below a missed gate, and from it straight at which it sails. */
  missed: 1,
  near: 6,
  /** Degrees above the best angle from which it points at the target. */
  margin: 6,
  /** Degrees short of the other gybe's layline at which it gybes. */
  early: 3,
  /** Share of the least time between tacks that a gybe needs. */
  cool: 0.6,
};

/** The heading wanted on a leg of the course. */
export function onCourse(
  ai: AiState,
  c: AiContext,
  twd: number,
  side: 1 | -1,
  up: number,
  down: number,
): number {
  const { p, course } = c;
  ai.mode = 'race';
  const index = Math.min(p.leg, course.legs.length - 1);
  const leg = course.legs[index]!;
  const target = legTarget(course, index);
  if (!target) return c.st.hdg;
  if (leg.kind === 'round') return toWindward(ai, c, twd, side, up, target);
  if (leg.dir === 'down') return toLeeward(ai, c, twd, side, up, down, target);
  const { x, z } = leg.kind === 'finish' ? finishPoint(c) : belowTarget(c, target);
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
    const { x, z } = besideMark(c, mark, sin(angle * RADIANS) * reach, cos(angle * RADIANS) * reach);
    return upwindTo(ai, c, twd, side, up, x, z, true);
  }
  const { approach, roundingZone } = WINDWARD;
  const { x, z } = besideMark(c, mark, approach.up * offset, approach.right * offset);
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

function besideMark({ course: { u, c } }: AiContext, mark: Point, up: number, right: number): Point {
  return { x: mark.x + up * u[0] + right * c[0], z: mark.z + up * u[1] + right * c[1] };
}

function finishPoint({ st, course, cls }: AiContext): Point {
  const X = (globalThis as any).process?.env?.X ?? '';
  const inside = course.lineM / 2 - (X.includes('f') ? Math.min(course.lineM / 4, 2.6 + 2 * cls.length) : UPWIND.finishEnds);
  return coursePoint(course, 0, clamp(across(course, st.x, st.z), -inside, inside));
}

function belowTarget(c: AiContext, target: Point): Point {
  return besideMark(c, target, -UPWIND.below * c.cls.length, UPWIND.right * c.cls.length);
}

function toLeeward(
  ai: AiState,
  c: AiContext,
  twd: number,
  side: 1 | -1,
  up: number,
  down: number,
  target: Point,
): number {
  const { st, course, cls, t } = c;
  const { x, z } = target;
  if (along(course, st.x, st.z) < along(course, x, z) - DOWNWIND.missed * cls.length) {
    return upwindTo(ai, c, twd, side, up, x, z, true);
  }
  const bearing = bearingTo(st, x, z);
  const free = apart(bearing, twd) >= down - DOWNWIND.margin;
  if (free || distanceTo(st, x, z) < DOWNWIND.near * cls.length) return bearing;
  const gybe = sgn(angDiff(st.hdg, twd));
  const rel = angDiff(twd + 180, bearing);
  const onLayline = -gybe * rel > 180 - down - DOWNWIND.early;
  const mayGybe = t - ai.lastTack > DOWNWIND.cool * ai.S.cool;
  if (mayGybe && (onLayline || shoreAhead(c, st, cls.length))) {
    ai.lastTack = t;
    return headingAt(twd, down, -gybe);
  }
  return headingAt(twd, down, gybe);
}
