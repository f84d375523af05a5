import { describe, expect, test } from 'vitest';
import {
  angDiff,
  fmtOffset,
  HEAD_N,
  headFixed,
  headShift,
  headSlot,
  loopSpan,
  makeProjector,
  makeUnits,
  nearestOnTrack,
  tailRange,
  validSpan,
  wrap360,
} from './geo';

test('the projector goes there and back, north is −z', () => {
  const proj = makeProjector(55.4, 21.1);
  expect(proj.toXZ(56.4, 21.1)[1]).toBeCloseTo(-111195.08, 1);
  expect(proj.toXZ(55.4, 21.2)[0]).toBeCloseTo(6314.1, 0);
  const [lat, lon] = proj.toLatLon(...proj.toXZ(55.47, 20.9));
  expect(lat).toBeCloseTo(55.47, 10);
  expect(lon).toBeCloseTo(20.9, 10);
});

test.each([
  [350, 10, 20],
  [10, 350, -20],
  [0, 180, -180],
  [180, 0, -180],
])('turn from %d to %d is %d', (a, b, turn) => expect(angDiff(a, b)).toBe(turn));

test('wrap360', () => expect([-10, 720, 359.5].map(wrap360)).toEqual([350, 0, 359.5]));

test('speeds and distances read in the chosen unit', () => {
  expect(makeUnits('furlongs').speed(2.5)).toBe('4.9');
  expect(makeUnits('kmh').speed(2.5)).toBe('9.0');
  expect([999.4, 999.5, 12345].map(makeUnits('ms').dist)).toEqual(['999 m', '1.0 km', '12.3 km']);
});

describe('tail grid', () => {
  test('range stays inside the session', () => {
    expect(tailRange('2', -5000, 0, 600_000)).toEqual([0, 0]);
    expect(tailRange('all', 900_000, 0, 600_000)).toEqual([0, 600]);
    expect(tailRange('0', 300_500, 0, 600_000)).toEqual([300, 300]);
    expect(tailRange('2', 300_500, 0, 600_000)).toEqual([180, 300]);
  });

  test('the head follows the boat and fits its buffer', () => {
    expect(headSlot(0, 300)).toBe(180);
    expect(headFixed(10_130, 0, 10)).toBe(1);
    expect(headFixed(9_999, 0, 10)).toBe(-1);
    expect(headFixed(900_000, 0, 10)).toBe(HEAD_N - 2);
  });

  test.each([
    [10, 100, 12, 16, 84],
    [10, 100, 10, 0, 100],
    [10, 100, 9, 0, 0],
    [10, 16, 12, 0, 0],
    [-1, 100, 0, 0, 0],
  ])('shift from slot %d with %d points to slot %d', (from, count, to, d, keep) =>
    expect(headShift(from, count, to)).toEqual({ d, keep }),
  );
});

test('a looped span is checked and kept', () => {
  expect(validSpan('2', '8', 0, 10)).toEqual([2, 8]);
  for (const [a, b] of [
    ['', 8],
    [4, 4],
    [2, 11],
    [null, 8],
    ['x', 8],
    [-1, 8],
  ])
    expect(validSpan(a, b, 0, 10)).toBeNull();
  expect([1, 7, 8, 15].map((t) => loopSpan(t, [2, 8]))).toEqual([1, 7, 2, 3]);
  expect(loopSpan(99, null)).toBe(99);
});

test('a tap finds the nearest moment of a broken track', () => {
  const track = [0, 0, 0, 100, 0, 1000, Number.NaN, 0, 0, 200, 50, 5000];
  expect(nearestOnTrack(track, 50, 0, 10)).toEqual({ t: 500, d: 0, x: 50, y: 0 });
  expect(nearestOnTrack(track, 200, 60, 10)).toEqual({ t: 5000, d: 10, x: 200, y: 50 });
  expect(nearestOnTrack(track, 150, 25, 10)).toBeNull();
  expect(nearestOnTrack([], 0, 0, 10)).toBeNull();
});

test('offset text', () =>
  expect([0, -400, -125_000, 40_000, 3_725_000].map(fmtOffset)).toEqual([
    '+0:00',
    '−0:00',
    '−2:05',
    '+0:40',
    '+1:02:05',
  ]));
