import { mulberry32, subSeed } from '#base/rng';
import type { Course, Point } from '../types';

const CANDIDATES = ['G1', 'G2', 'pin'];

/** Metres across the wind from a mark's station to where it sets off. */
const LAUNCH = { least: 60, spread: 30 };

/** The ids of a course's robotic marks: always the windward one, and one more when there is one. */
export function planAutoMarks({ marks }: Pick<Course, 'marks'>, seed: number): string[] {
  const pool = CANDIDATES.filter((id) => Object.hasOwn(marks, id));
  const draw = mulberry32(subSeed(seed, 'automark:plan'));
  return pool.length === 0 ? ['W'] : ['W', pool[Math.floor(draw() * pool.length)]!];
}

/** Where a robotic mark sets off: outside the course, on the mark's own side of it. */
export function autoMarkLaunch(
  { marks, origin, c }: Pick<Course, 'marks' | 'origin' | 'c'>,
  id: string,
  seed: number,
): Point {
  const mark = marks[id]!;
  const draw = mulberry32(subSeed(seed, `automark:launch:${id}`));
  const aside = (mark.x - origin.x) * c[0] + (mark.z - origin.z) * c[1];
  const side = Math.sign(aside) || (draw() < 0.5 ? -1 : 1);
  const metres = side * (LAUNCH.least + LAUNCH.spread * draw());
  return { x: mark.x + metres * c[0], z: mark.z + metres * c[1] };
}
