import { clamp } from '#base/numbers';
import { RADIANS } from '../angles';
import { cos, exp, sin } from '../exactmath';
import type { BoatClass, Course, Point } from '../types';
import { placeBeside } from './heading';

/** Wind angle of the run to the line, and of the wait before it. */
export const RUN_TWA = 47;
/** Degrees by which a slow boat's track lies below its heading on that run. */
export const SLIP = 9;
const TRACK_TAN = tan(RUN_TWA + SLIP);

const SPOT = {
  /** How far below the line a boat holds: hull lengths, and the metres it stays between. */
  below: { hulls: 1.25, least: 2.6, most: 9 },
  pinHulls: 2,
  /** Kept free at the committee boat: the room it takes itself, m, and hull lengths. */
  boat: { metres: 2.6, hulls: 0.9 },
};

interface StartSpot {
  /** Where the run meets the line, and the holding spot that it begins at. */
  P: Point;
  H: Point;
  /** Metres from H to P, and from H up to the line. */
  run: number;
  dH: number;
}

/**
 * Where a slot waits for the gun. Every boat holds below and to starboard of its point on the line, so that
 * all runs to it are parallel starboard approaches and neighbours hold side by side.
 */
export function startSpot(course: Course, cls: BoatClass, slot: number): StartSpot {
  const { lineM } = course;
  const { length } = cls;
  const dH = clamp(SPOT.below.hulls * length, SPOT.below.least, SPOT.below.most);
  const side = dH * TRACK_TAN;
  const pinmost = -lineM / 2 + SPOT.pinHulls * length + side;
  const boatmost = Math.max(pinmost, lineM / 2 - SPOT.boat.metres - SPOT.boat.hulls * length);
  const right = (pinmost + boatmost + clamp(slot, -1, 1) * (boatmost - pinmost)) / 2;
  return {
    P: coursePoint(course, 0, right - side),
    H: coursePoint(course, -dH, right),
    run: Math.sqrt(dH * dH + side * side),
    dH,
  };
}

/** The scene point so many metres upwind of the start line and to starboard of its middle. */
export function coursePoint(course: Course, up: number, right: number): Point {
  return placeBeside(course.origin, course, up, right);
}

const NEWTON = { steps: 12, leastSlope: 0.05 };
const LEAST_TARGET_V = 0.2;

/** Seconds to sail `d` metres while the speed grows from `v0` toward `vT` with the time constant `tau`. */
export function timeToCover(d: number, v0: number, vT: number, tau: number): number {
  if (d <= 0) return 0;
  const target = Math.max(LEAST_TARGET_V, vT);
  const missing = target - clamp(v0, 0, target);
  let T = d / target;
  for (let i = 0; i < NEWTON.steps; i++) {
    const left = exp(-T / tau);
    const sailed = target * T - missing * tau * (1 - left);
    const slope = Math.max(NEWTON.leastSlope, target - missing * left);
    T = Math.max(0, T - (sailed - d) / slope);
  }
  return T;
}

export function tan(degrees: number): number {
  const angle = degrees * RADIANS;
  return sin(angle) / cos(angle);
}
