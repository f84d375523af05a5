/*
 * Checks the texts for speeds, distances, offsets and durations, above all where rounding matters.
 */
import { expect, test } from 'vitest';
import { fmtDuration, fmtOffset, makeUnits } from './units';

test('speeds and distances read in the chosen unit', () => {
  expect(makeUnits('furlongs').speed(2.5)).toBe('4.9');
  expect(makeUnits('kmh').speed(2.5)).toBe('9.0');
  // 999.5 would round to 1000 m, so kilometres begin there.
  expect([999.4, 999.5, 12345].map(makeUnits('ms').dist)).toEqual(['999 m', '1.0 km', '12.3 km']);
});

test('offset text', () =>
  expect([0, -400, -125_000, 40_000, 3_725_000].map(fmtOffset)).toEqual([
    '+0:00',
    '−0:00',
    '−2:05',
    '+0:40',
    '+1:02:05',
  ]));

test('durations', () => {
  // 59.6 s is rounded before it is split, hence 1:00 and not 0:60.
  expect([2480, 59.6, 3600, 0, -3].map(fmtDuration)).toEqual(['41:20', '1:00', '1:00:00', '0:00', '0:00']);
});
