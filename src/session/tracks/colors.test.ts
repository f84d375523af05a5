/*
 * Pins exact colour strings and tack signs at stops, band edges and out-of-range input.
 */
import { expect, test } from 'vitest';
import { accColor, spdColor, tackSide } from './colors';

// 0.6 is halfway from 0 to 1.2, so green is 93 + (217 − 93) × 0.5 = 155.
test.each([
  [-1, 'rgb(255,93,93)'],
  [0.6, 'rgb(255,155,77)'],
  [1.2, 'rgb(255,217,61)'],
  [1.7, 'rgb(181,210,90)'],
  [3.2, 'rgb(67,232,216)'],
  [5, 'rgb(67,232,216)'],
])('speed %s m/s is drawn %s', (mps, colour) => {
  expect(spdColor(mps)).toBe(colour);
});

test.each([
  [null, '#5b7683'],
  [-1, '#5b7683'],
  [Number.NaN, '#5b7683'],
  [0.35, '#43e8a0'],
  [0.36, '#9fe870'],
  [100, '#ff5d5d'],
])('accuracy %s m is drawn %s', (metres, colour) => {
  expect(accColor(metres)).toBe(colour);
});

test('the tack is the side the wind comes over', () => {
  expect([90, 270, 0, 180, null].map((twd) => tackSide(0, twd))).toEqual([1, -1, 1, -1, 0]);
});
