/*
 * Runs the heading series, the recorded crossings and the frame counter on made-up clocks, so no
 * real time passes. Headings and FrameRate keep state between calls, so the order of the calls
 * matters.
 */
import { expect, test } from 'vitest';
import type { JumpRecord } from '#session/types';
import { FrameRate } from './framerate';
import { fromJolts, Headings } from './manoeuvres';

test('a tack is seen in the headings while it is news, and forgotten when the clock goes back', () => {
  const headings = new Headings();
  // Straight on, a quarter turn from 20 to 25 s, straight on.
  const hdgAt = (s: number) => 45 + 90 * Math.min(1, Math.max(0, (s - 20) / 5));
  const seen = [];
  for (let s = 0; s < 40; s++) {
    const { now, tacks } = headings.manoeuvre('a', 1000 * s, hdgAt(s));
    if (now) seen.push(s);
    for (const { t0, t1 } of tacks) expect(t0 <= 21_000 && t1 >= 25_000).toBe(true);
  }
  expect(seen[0]).toBeGreaterThanOrEqual(23);
  expect(seen.at(-1)).toBeLessThanOrEqual(28);
  // Both calls lie before the newest sample, so each starts the series anew, and a lone heading
  // makes no turn.
  headings.manoeuvre('a', 24_000, hdgAt(24));
  expect(headings.manoeuvre('a', 10_000, 180).now).toBe(false);
});

test("a crew's crossing is known just before it, a roll is no manoeuvre", () => {
  const crossing = { kind: 'tack', w0: 10_000, mid: 12_000, w1: 14_000 } as JumpRecord;
  const at = (t: number) => fromJolts([crossing], t);
  expect([8000, 8600, 14_000, 14_100].map((t) => at(t).now)).toEqual([false, true, true, false]);
  // The middle, 12000, must lie less than 4000 ahead: 4100 is too far, 3900 isn't, and at 12100 it
  // has passed.
  expect([7900, 8100, 12_100].map((t) => at(t).tacks.length)).toEqual([0, 1, 0]);
  expect(fromJolts([{ ...crossing, kind: 'roll' }], 12_000)).toEqual({ now: false, tacks: [] });
});

test('frames are too slow after more than five slow seconds, where coarser boats can’t help', () => {
  const rate = new FrameRate(0);
  // At 100 ms a frame the rate is about 10, between the limits of 5 and 20; at 400 ms it is 2.5,
  // below both.
  const sail = (from: number, seconds: number, canDrawCoarser = false, frameMs = 100) => {
    const told = [];
    for (let now = from; now < from + 1000 * seconds; now += frameMs) {
      if (rate.count(now) && rate.isTooSlow(now, canDrawCoarser)) told.push(now - from);
    }
    return told;
  };
  expect(sail(0, 20, true)).toEqual([]);
  expect(sail(20_000, 20, true, 400).length).toBeGreaterThan(0);
  rate.restart(40_000);
  // The first slow second ends at 1000, so more than 5000 ms have gone by only at 7000.
  expect(sail(40_000, 8).length).toBeGreaterThan(0);
  rate.restart(100_000);
  expect(sail(100_000, 5)).toEqual([]);
});
