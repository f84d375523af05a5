import { clamp } from '#base/numbers';
import type { Course, Point } from '../types';

/** Metres upwind of the start line. */
export function along({ origin, u }: Course, x: number, z: number): number {
  return (x - origin.x) * u[0] + (z - origin.z) * u[1];
}

/** Metres to starboard of the line's middle, seen sailing upwind. */
export function across({ origin, c }: Course, x: number, z: number): number {
  return (x - origin.x) * c[0] + (z - origin.z) * c[1];
}

/** The point that a leg aims at. */
export function legTarget(course: Course, leg: number): Point | null {
  const { marks, generic, origin } = course;
  const target = course.legs[clamp(leg, 0, course.legs.length - 1)]?.target ?? 'none';
  if (target === 'line') return (generic && course.finish?.mid) || origin;
  if (target === 'gate' && !generic) {
    const { G1, G2 } = marks;
    return G1 && G2 ? { x: (G1.x + G2.x) / 2, z: (G1.z + G2.z) / 2 } : null;
  }
  return marks[target] ?? null;
}
