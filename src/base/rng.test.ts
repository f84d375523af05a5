/*
 * Checks that seeded draws repeat, differ by label and stay below 1.
 */
import { expect, test } from 'vitest';
import { mulberry32, subSeed } from './rng';

test('a seed gives the same numbers each time, and other ones for each label', () => {
  const draw = (seed: number) => Array.from({ length: 5 }, mulberry32(seed));
  expect(draw(7)).toEqual(draw(7));
  expect(draw(subSeed(7, 'wind'))).not.toEqual(draw(subSeed(7, 'spawn')));
  expect(draw(0).every((n) => n >= 0 && n < 1)).toBe(true);
  // Another generator could pass the checks above; this number pins the algorithm.
  expect(mulberry32(1)()).toBeCloseTo(0.6270739405881613, 12);
});
