import { angDiff, wrap360 } from '#base/geo';
import { bearing } from '../angles';
import type { Course, Point } from '../types';

/** The heading at a wind angle on a tack, +1 starboard. */
export function headingAt(twd: number, angle: number, tack: number): number {
  return wrap360(twd - tack * angle);
}

export function bearingTo(from: Point, x: number, z: number): number {
  return bearing(x - from.x, z - from.z);
}

export function distanceTo(from: Point, x: number, z: number): number {
  const dx = x - from.x;
  const dz = z - from.z;
  return Math.sqrt(dx * dx + dz * dz);
}

/** Degrees between two directions, whichever way. */
export function apart(a: number, b: number): number {
  return Math.abs(angDiff(a, b));
}

/** The point so many metres upwind of another and to starboard of it, by the course's axes. */
export function placeBeside(from: Point, { u, c }: Course, up: number, right: number): Point {
  return { x: from.x + up * u[0] + right * c[0], z: from.z + up * u[1] + right * c[1] };
}
