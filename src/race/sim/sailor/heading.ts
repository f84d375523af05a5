import { angDiff, bearing, wrap360 } from '../angles';
import type { Point } from '../types';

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
