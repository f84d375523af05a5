/*
 * Pins down how a wind's text is read, normalised and turned into simulation options, how
 * strengths and forces are graded, and how a time of day becomes a moment of the sun. The sun
 * tests run on an invented sky of straight lines, so the expected hours can be worked out by hand.
 */
import { describe, expect, test } from 'vitest';
import { beaufort, formatWind, parseWind, strengthOf, sunFor, toWindOpts, windKey } from './envparams';

describe('the text of a wind', () => {
  // Direction wraps round the circle and speed is held to 2 to 30, so 400 becomes 40 and 45
  // becomes 30. Wrong case, inner spaces, a sign, a fourth digit or a lacking field gives null.
  test.each([
    ['u,10,n,n', 'u,10,n,n'],
    [' 007,05,c,x ', '7,5,c,x'],
    ['360,0,g,s', '0,2,g,s'],
    ['400,45,n,n', '40,30,n,n'],
    ['U,10,n,n', null],
    ['1000,10,n,n', null],
    ['10,100,n,n', null],
    ['10, 10,n,n', null],
    ['10,10,n', null],
    ['-5,10,n,n', null],
    [10, null],
    [null, null],
  ])('%j reads as %j', (text, canonical) => {
    expect(formatWind(parseWind(text))).toBe(canonical);
  });

  test('is written from any numbers', () => {
    const rest = { gust: 'normal', shift: 'shifty' } as const;
    expect(formatWind({ dir: -90, kn: 12.4, ...rest })).toBe('270,12,n,x');
    // 359.7 rounds to 360, which must be written as 0.
    expect(formatWind({ dir: 359.7, kn: 1, ...rest })).toBe('0,2,n,x');
    expect([windKey(null), windKey('u,10,n,n')]).toEqual(['', '|wu,10,n,n']);
  });

  test('makes the options of a wind', () => {
    expect(toWindOpts(null)).toEqual({});
    expect(toWindOpts(parseWind('u,10,g,s'))).toEqual({ tws: 5.14444, gustK: 1.6, shiftK: 0.3 });
    // Direction 0 is a real direction and must stay in the options; only `u` leaves `twd` out.
    expect(toWindOpts(parseWind('0,10,c,x'))).toEqual({ twd: 0, tws: 5.14444, gustK: 0.35, shiftK: 1.7 });
  });
});

test('strengths have names and forces', () => {
  expect([7, 7.5, 13, 19, 19.5].map(strengthOf)).toEqual(['light', 'medium', 'medium', 'fresh', 'strong']);
  expect([0.9, 1, 10, 11, 70].map(beaufort)).toEqual([0, 1, 3, 4, 12]);
});

describe('the sun for a time of day', () => {
  const LON = 30;
  const NOW = Date.UTC(2025, 1, 3, 22);
  /** Highest at local noon and `low` below that at midnight. */
  const sun = (high: number, low: number) => (ms: number) => {
    const hour = (ms / 3_600_000 + LON / 15) % 24;
    return {
      azimuthDeg: hour * 15,
      elevationDeg: high - (Math.abs(hour - 12) / 12) * low,
      declinationDeg: 0,
    };
  };
  /** Local hour of the first of July. */
  const hourOf = (tod: string, sunPosition: ReturnType<typeof sun>, now = NOW) =>
    (sunFor(tod, 55, LON, sunPosition, now).ms - Date.UTC(2025, 6, 1)) / 3_600_000 + LON / 15;

  test('rises and sets with the day', () => {
    const hours = ['dawn', 'morning', 'noon', 'afternoon', 'sunset', 'dusk', 'now', '?'].map((tod) =>
      hourOf(tod, sun(60.01, 120)),
    );
    // This sun sinks 10 degrees an hour from 60.01, so it is just above the horizon at 6 and 18.
    // `NOW` is local midnight, so 'now' falls back to the hour of dusk.
    expect(hours).toEqual(
      [6 + 5 / 12, 8.5, 12, 15.5, 17 + 7 / 12, 17 + 10 / 12, 17 + 10 / 12, 13].map((h) =>
        expect.closeTo(h, 6),
      ),
    );
    expect(sunFor('now', 55, LON, sun(60.01, 120), NOW).now).toBe(true);
    const byDay = Date.UTC(2025, 1, 3, 9);
    expect(sunFor('now', 55, LON, sun(60.01, 120), byDay)).toMatchObject({ ms: byDay });
  });

  test('is found where it never sets or hardly rises', () => {
    // At 40 less 30 the sun is still 10 degrees up at midnight, so the day runs from 0 to 24. At 3
    // it is up for about 1.2 hours either side of noon, and both ends become noon.
    expect(['dawn', 'sunset'].map((tod) => hourOf(tod, sun(40, 30)))).toEqual([0, 24]);
    expect(['dawn', 'sunset'].map((tod) => hourOf(tod, sun(3, 30)))).toEqual([12, 12]);
  });
});
