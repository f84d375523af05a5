/*
 * Pins the numbers of the sail plan, the boom's direction of swing and the sailor's ducking, so
 * that a change to the geometry shows up here.
 */
import { expect, test } from 'vitest';
import { boomEnds, guardPose, leechKnuckle, minClearance, SAIL, sailStats, sailYZ } from './shape';

test('the sail has the class measurements and its corners', () => {
  const stats = sailStats();
  expect(stats.luff).toBeCloseTo(1.73, 3);
  expect(stats.head).toBeCloseTo(1.242, 3);
  expect(stats.leech).toBeCloseTo(2.805, 3);
  expect(stats.leechRun).toBeCloseTo(2.83, 3);
  expect(stats.area).toBeCloseTo(3.578, 3);
  // Without the roach the sail loses 0.252 of its area.
  expect(sailStats({ ...SAIL, ROACH: 0 }).area).toBeCloseTo(3.326, 3);
  const [, y, z] = leechKnuckle();
  expect([y, z]).toEqual([expect.closeTo(2.1833, 4), expect.closeTo(-1.4108, 4)]);
  expect(sailYZ(1, 1)).toEqual([expect.closeTo(SAIL.PEAK[1]), expect.closeTo(SAIL.PEAK[2])]);
});

test('a boom swung out to starboard ends at negative x', () => {
  // At a right angle the boom lies straight across the boat, so both ends share one z and only x
  // tells the side.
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
  // Each case starts unfolded. Hiked out, the body already has a gap of 0.265 and stays as it is;
  // the other two bend until 0.083 is left.
  const pose = guardPose({ lat, hipY, fold: 0 }, booms);
  expect(pose).toEqual({ lat, hipY, fold: expect.closeTo(fold), tuck: expect.closeTo(tuck) });
  expect(minClearance(pose, booms)).toBeCloseTo(gap, 3);
});
