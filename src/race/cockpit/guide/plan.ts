import { clamp } from '#base/numbers';
import { across, along } from '#race/sim/course';
import type { BoatClass, BoatProgress, Course, Point, VmgAngles } from '#race/sim/types';
import type { GuidedBoat, Steering } from './steer';
import type { Traffic } from './traffic';

/** The player's boat and its race. */
export interface GuideInput {
  st: GuidedBoat;
  p: Pick<BoatProgress, 'leg' | 'ocs' | 'finished'>;
  course: Course;
  cls: BoatClass;
  /** The class's best angles in the present wind. */
  vmg: VmgAngles;
  /** Race seconds, and when the gun goes. */
  t: number;
  gunT?: number;
  /** Whom to keep clear of. */
  traffic?: Traffic | null;
}

/** Where to go and what to say about it. */
export interface Plan {
  target: Point;
  /** The text's key. */
  key: string;
  vars?: { m: string };
  /** The helm, where it is not simply steered to the target. */
  steering?: Steering;
}

/** So far from the line's ends a boat can cross it in comfort, hull lengths. */
const CLEAR_OF_ENDS = 2;
/** From here on it is beside the line rather than below it, hull lengths inside the end. */
const NEAR_END = 0.6;
const BELOW = 3;
const ABOVE = 1.5;

/** A spot on the water by its metres upwind of the line and to starboard of its middle. */
export function spotAt({ origin, u, c }: Course, up: number, right: number): Point {
  return { x: origin.x + up * u[0] + right * c[0], z: origin.z + up * u[1] + right * c[1] };
}

/** A place across the course, brought well inside the line's ends. */
export function insideLine({ lineM }: Course, { length }: GuideInput['cls'], right: number): number {
  const most = Math.max(0, lineM / 2 - CLEAR_OF_ENDS * length);
  return clamp(right, -most, most);
}

/** Where to aim to cross the line from below: a spot beyond it, at the `chosen` place across the course if there is
 *  one. From outside the line's ends, first a spot below it. */
export function throughLine({ course, cls, st }: GuideInput, chosen: number | null = null): Point {
  const right = across(course, st.x, st.z);
  return isBeside(course, cls, right)
    ? belowLine(course, cls, right)
    : spotAt(course, ABOVE * cls.length, chosen ?? insideLine(course, cls, right / 2));
}

/** Whether a place across the course is outside the line's ends, or too close to one to cross there. */
export function isBeside({ lineM }: Course, { length }: GuideInput['cls'], right: number): boolean {
  return Math.abs(right) > lineM / 2 - NEAR_END * length;
}

export function belowLine(course: Course, cls: GuideInput['cls'], right: number): Point {
  return spotAt(course, -BELOW * cls.length, insideLine(course, cls, right));
}

export function metresUp({ course, st }: GuideInput): number {
  return along(course, st.x, st.z);
}
