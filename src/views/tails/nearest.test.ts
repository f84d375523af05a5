/*
 * Checks the tap search on a track of two pieces parted by a NaN.
 */
import { expect, test } from 'vitest';
import { nearestOnTrack } from './nearest';

test('a tap finds the nearest moment of a broken track', () => {
  const track = [0, 0, 0, 100, 0, 1000, Number.NaN, 0, 0, 200, 50, 5000];
  expect(nearestOnTrack(track, 50, 0, 10)).toEqual({ t: 500, d: 0, x: 50, y: 0 });
  expect(nearestOnTrack(track, 200, 60, 10)).toEqual({ t: 5000, d: 10, x: 200, y: 50 });
  // This tap lies midway across the break, where a joined line would pass.
  expect(nearestOnTrack(track, 150, 25, 10)).toBeNull();
  expect(nearestOnTrack([], 0, 0, 10)).toBeNull();
});
