import { wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import { atan2, cos, sin } from './exactmath';
import type { Pair } from './types';

export const RADIANS = Math.PI / 180;

/** −1 for a negative value, else +1: a tack or side of 0 counts as starboard. */
export function sgn(value: number): 1 | -1 {
  return value < 0 ? -1 : 1;
}

/** Unit vector toward a compass direction. */
export function dirOf(bearingDeg: number, result: Pair = [0, 0]): Pair {
  const angle = bearingDeg * RADIANS;
  result[0] = sin(angle);
  result[1] = -cos(angle);
  return result;
}

/** Compass direction of a scene vector. */
export function bearing(x: number, z: number): number {
  return wrap360(atan2(x, -z) / RADIANS);
}

/** Between the points of a line, its end values outside them. */
export function interp(xs: readonly number[], ys: readonly number[], x: number): number {
  const last = xs.length - 1;
  if (x <= xs[0]!) return ys[0]!;
  for (let i = 1; i <= last; i++) {
    if (x > xs[i]!) continue;
    const share = (x - xs[i - 1]!) / (xs[i]! - xs[i - 1]!);
    return ys[i - 1]! + share * (ys[i]! - ys[i - 1]!);
  }
  return ys[last]!;
}

/** One step of a value that moves toward a target at a limited rate. */
export function approach(value: number, target: number, most: number): number {
  return value + clamp(target - value, -most, most);
}
