/*
 * Pins the geometry behind the layers with small scenes worked out by hand. Bearings are in
 * degrees and −z is north, so with the wind from 0 a smaller z lies farther to windward.
 */
import { expect, test } from 'vitest';
import {
  bearingVec,
  gapAlongWind,
  gridSpacing,
  laylineBearings,
  legDirection,
  windwardLeeward,
  zoneRadius,
} from './layermath';

// An edge must be passed by 12%: from 25, 148 × 0.88 = 130.24 reaches the next band at 130, while
// 140 × 0.88 = 123.2 does not.
test.each([
  ['a first look', 140, 0, 50],
  ['just past the edge', 140, 25, 25],
  ['well past it', 148, 25, 50],
  ['just back', 117, 50, 50],
  ['well back', 116, 50, 25],
  ['two bands at once', 600, 25, 100],
])('grid spacing: %s', (_, distance, before, spacing) => expect(gridSpacing(distance, before)).toBe(spacing));

test('laylines leave a windward mark downwind, and a leeward one upwind', () => {
  expect(laylineBearings(0, 'up')).toEqual([135, 225]);
  expect(laylineBearings(0, 'down')).toEqual([330, 30]);
  expect(laylineBearings(350, 'up', 40)).toEqual([130, 210]);
});

test('the ends of a beat', () => {
  const mark = (z: number) => ({ x: 5, z });
  expect(windwardLeeward([], 0)).toBeNull();
  expect(windwardLeeward([mark(0)], 0)).toEqual({ wi: 0, li: -1 });
  // A span of 59 m falls just short of the 60 that a beat needs.
  expect(windwardLeeward([mark(0), mark(59)], 0)).toBeNull();
  expect(windwardLeeward([mark(20), mark(60), mark(0)], 0)).toEqual({ wi: 2, li: 1 });
  expect(windwardLeeward([mark(20), mark(60), mark(0)], 180)).toEqual({ wi: 1, li: 2 });
});

// The cosine of 75° is 0.259 and that of 76° is 0.242, on either side of the 0.25 limit.
test('a boat that reaches keeps its leg', () => {
  for (const before of [true, false]) {
    const legs = [75, 76, 104, 105].map((off) => legDirection(10, 10 - off, before));
    expect(legs).toEqual([true, before, before, false]);
  }
});

test('the gap to the leader depends on the leg', () => {
  const boats = [
    { id: 'me', x: 0, z: -30 },
    { id: 'other', x: 90, z: 0 },
  ];
  expect(gapAlongWind(0, boats, 'me')).toEqual({ leader: 'me', gap: 0, lead: 30 });
  expect(gapAlongWind(0, boats, 'me', false)).toEqual({ leader: 'other', gap: 30, lead: 0 });
  expect(gapAlongWind(0, boats, 'nobody')).toBeNull();
  expect(gapAlongWind(0, boats.slice(0, 1), 'me')).toBeNull();
});

test('zones fit the class, and point vectors the compass', () => {
  expect(zoneRadius('optimist')).toBeCloseTo(6.9);
  // A model without a hull length of its own counts as 4.2 m, times 3.
  expect(zoneRadius('motorboat')).toBeCloseTo(12.6);
  const [x, z] = bearingVec(90);
  expect([x, z]).toEqual([1, expect.closeTo(0)]);
});
