import { across, along } from '#race/sim/course';
import type { CourseLeg } from '#race/sim/types';
import type { GuideInput, Plan } from './plan';

/** A spot that a boat passes when it leaves a mark to port: its angle round the mark in degrees, 0 to the right of it
 *  looking upwind and 90 upwind of it; and its distance in units of `clearance`. */
interface Spot {
  angle: number;
  off: number;
}

const SPOTS: readonly Spot[] = [
  { angle: 20, off: 1.9 },
  { angle: 80, off: 1.9 },
  { angle: 150, off: 1.9 },
  { angle: 235, off: 3.4 },
];
/** Where a boat from afar aims: beside the mark and a little above it, in units of `clearance`. */
const FROM_AFAR = { up: 0.3, aside: 1.9 };
/** A spot less than so many degrees ahead counts as reached. */
const REACHED = 12;
/** Room to keep from a mark: the greater of both. */
const CLEARANCE = { hulls: 1.6, metres: 4 };
const NEAR_ZONES = 2.5;
/** A boat farther downwind of the mark is still on its way there, in units of `clearance`. */
const BELOW = 0.6;
const DEGREES = 180 / Math.PI;

/** Sails to a mark and round it, through spots on the side where it is left. */
export function planRounding(
  { course, cls, st }: GuideInput,
  { mark: id, target, side }: CourseLeg,
): Plan | null {
  const mark = course.marks[id ?? target];
  if (!mark) return null;
  // A rounding to starboard is one to port seen in a mirror.
  const toRight = side === 'stbd' ? -1 : 1;
  const suffix = side === 'stbd' ? 'R' : '';
  const up = along(course, st.x, st.z) - along(course, mark.x, mark.z);
  const aside = toRight * (across(course, st.x, st.z) - across(course, mark.x, mark.z));
  const clearance = Math.max(CLEARANCE.metres, CLEARANCE.hulls * cls.length);
  const isNear = Math.hypot(up, aside) < NEAR_ZONES * course.zoneR + clearance && up > -BELOW * clearance;

  const next = isNear ? nextSpot(Math.atan2(up, aside) * DEGREES) : null;
  const toUp = clearance * (next ? next.off * Math.sin(next.angle / DEGREES) : FROM_AFAR.up);
  const toAside = toRight * clearance * (next ? next.off * Math.cos(next.angle / DEGREES) : FROM_AFAR.aside);
  const { u, c } = course;
  return {
    target: { x: mark.x + toUp * u[0] + toAside * c[0], z: mark.z + toUp * u[1] + toAside * c[1] },
    key: (isNear ? 'gd_round' : 'gd_mark') + suffix,
    vars: { m: mark.name },
  };
}

/** The spot that lies the least way ahead of a boat at this angle round the mark. */
function nextSpot(angle: number): Spot {
  const ahead = (spot: Spot) => (spot.angle - angle + 720) % 360;
  const left = SPOTS.filter((spot) => ahead(spot) > REACHED);
  return left.reduce((best, spot) => (ahead(spot) < ahead(best) ? spot : best));
}
