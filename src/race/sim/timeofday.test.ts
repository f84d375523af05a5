/*
 * Feeds sunFor an artificial sun whose height falls evenly on both sides of local noon, so that
 * each expected hour can be worked out by hand.
 */
import { describe, expect, test } from 'vitest';
import { sunFor } from './timeofday';

describe('the sun for a time of day', () => {
  const LON = 30;
  // 22:00 UTC is midnight at 30° east, so 'now' finds no sun and falls back to dusk.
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
    // This sun loses 10° per hour from 60.01° at noon. It passes 4° at 6.399 h, and the next
    // five-minute sample is 6:25.
    const hours = ['dawn', 'morning', 'noon', 'afternoon', 'sunset', 'dusk', 'now', '?'].map((tod) =>
      hourOf(tod, sun(60.01, 120)),
    );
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
    // The sun stays at 10° or more, so the first and last samples of the day are taken.
    expect(['dawn', 'sunset'].map((tod) => hourOf(tod, sun(40, 30)))).toEqual([0, 24]);
    // A peak of 3° misses the 4° limit, and noon stands in for both.
    expect(['dawn', 'sunset'].map((tod) => hourOf(tod, sun(3, 30)))).toEqual([12, 12]);
  });
});
