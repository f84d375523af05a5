/*
 * Checks where the boom's ends land when it swings, and how far a pose bends to clear it.
 */
import { expect, test } from 'vitest';
import { boomEnds, guardPose, minClearance } from './clearance';

test('a boom swung out to starboard ends at negative x', () => {
  // At a quarter turn an end's distance along z from the mast becomes its distance along x.
  const [front, aft] = boomEnds(Math.PI / 2);
  expect(aft).toEqual([expect.closeTo(-2.04), expect.closeTo(0.635), expect.closeTo(0.65)]);
  expect(front[0]).toBeCloseTo(0.02);
});

test.each([
  { name: 'hiked out', lat: 0.47, hipY: 0.29, booms: [0], fold: 0, tuck: 0, gap: 0.265 },
  { name: 'upright under the boom', lat: 0, hipY: 0.29, booms: [0], fold: 1.35, tuck: 0.25, gap: 0.083 },
  {
    name: 'the boom comes over',
    lat: 0.47,
    hipY: 0.29,
    booms: [-0.3, 0, 0.3],
    fold: 1.2,
    tuck: 0,
    gap: 0.083,
  },
])('the body bends as far as the boom asks: $name', ({ lat, hipY, booms, fold, tuck, gap }) => {
  // Bending goes in steps of 0.05 and stops once the gap reaches 0.08, hence gaps of 0.083.
  const pose = guardPose({ lat, hipY, fold: 0 }, booms);
  expect(pose).toEqual({ lat, hipY, fold: expect.closeTo(fold), tuck: expect.closeTo(tuck) });
  expect(minClearance(pose, booms)).toBeCloseTo(gap, 3);
});
