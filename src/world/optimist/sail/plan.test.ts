/*
 * Pins the default sail plan's lengths, area and corners, so that a changed coordinate fails here.
 */
import { expect, test } from 'vitest';
import { leechKnuckle, SAIL, sailStats, sailYZ } from './plan';

test('the sail has the class measurements and its corners', () => {
  const stats = sailStats();
  expect(stats.luff).toBeCloseTo(1.73, 3);
  expect(stats.head).toBeCloseTo(1.242, 3);
  expect(stats.leech).toBeCloseTo(2.805, 3);
  expect(stats.leechRun).toBeCloseTo(2.83, 3);
  expect(stats.area).toBeCloseTo(3.578, 3);
  // Without roach the knuckle falls on the straight leech; the difference, 0.252, is the triangle
  // 2.805 × 0.18 / 2.
  expect(sailStats({ ...SAIL, ROACH: 0 }).area).toBeCloseTo(3.326, 3);
  const [, y, z] = leechKnuckle();
  expect([y, z]).toEqual([expect.closeTo(2.1833, 4), expect.closeTo(-1.4108, 4)]);
  expect(sailYZ(1, 1)).toEqual([expect.closeTo(SAIL.PEAK[1]), expect.closeTo(SAIL.PEAK[2])]);
});
