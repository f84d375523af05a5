/*
 * Pins down how numbers become texts, above all at the edges of rounding, sign and unit.
 */
import { expect, test } from 'vitest';
import { compass8, fmtClock, fmtSpeed, hudFmt } from './format';

// The sign is taken before rounding, so -0.04 keeps its minus, and 359.7 is wrapped first and then
// rounds to 360.
test.each([
  ['speed', 4, '4.0 kn'],
  ['speed', 4.25, '4.3 kn'],
  ['vmg', -0.04, '-0.0 kn'],
  ['vmg', 0, '+0.0 kn'],
  ['heading', 359.7, '360 °'],
  ['heading', -10, '350 °'],
  ['heel', 0.49, '0 °'],
  ['heel', 0.5, '1 ° S'],
  ['heel', -12.6, '13 ° P'],
  ['pitch', 3.2, '+3 °'],
  ['dist', 999.6, '1000 m'],
  ['dist', 1000, '1.00 km'],
  ['time', 59.9, '0:59 '],
  ['time', 3725, '62:05 '],
  ['burn', null, '— '],
  ['wind', Number.NaN, '— '],
] as const)('%s of %s reads %s', (metric, value, text) => {
  // An empty unit leaves the space at the end.
  expect(hudFmt(metric, value).join(' ')).toBe(text);
});

test('speeds in every unit', () => {
  const units = ['knots', 'kmh', 'mph', 'ms'] as const;
  expect(units.map((unit) => fmtSpeed(10, unit).join(' '))).toEqual([
    '10.0 kn',
    '18.5 km/h',
    '11.5 mph',
    '5.1 m/s',
  ]);
});

test('a direction between two points of the compass goes to the next one clockwise', () => {
  // 22.5 / 45 = 0.5 rounds up to NE; 337.5 / 45 = 7.5 rounds to 8, which wraps to N.
  expect([22.4, 22.5, 337.5, -90, null].map(compass8)).toEqual(['N', 'NE', 'N', 'W', '—']);
});

test('a race clock shows hours only when there are any', () => {
  expect([-3, 59, 3599, 3723].map(fmtClock)).toEqual(['0:00', '0:59', '59:59', '1:02:03']);
});
