/*
 * Runs `busiestWindow` on made-up tracks. Their boats stay at x 0 and z 0, since the distance
 * comes from `sog` and time alone. A row gives the tracks, the session's length in minutes and the
 * window's expected start in seconds, null for none.
 */
import { expect, test } from 'vitest';
import type { TrackSample } from '#session/types';
import { busiestWindow } from './busiest';

const START = 1_000_000;
const MINUTE = 60_000;

/** One sample every 5 s; `speed` by the seconds since the start. */
function track(seconds: number, speed: (second: number) => number): TrackSample[] {
  // One more than the steps, for the sample at the very end: 1200 s give 241.
  return Array.from({ length: seconds / 5 + 1 }, (_, i) => ({
    t: START + i * 5000,
    x: 0,
    z: 0,
    sog: speed(i * 5),
    cog: null,
    hdg: null,
    heel: null,
    pitch: null,
  }));
}

const between = (from: number, to: number, speed: number) => (s: number) =>
  s >= from && s <= to ? speed : 0;

// In the first row two boats at 3 m/s make 720 m in 120 s, the single one at 5 m/s only 600 m. The
// 50 s session has five bins, so the window shrinks to those five and starts at 0.
test.each([
  [
    'many boats beat a fast one',
    [track(1200, between(120, 240, 5)), track(1200, between(600, 720, 3)), track(1200, between(600, 720, 3))],
    20,
    600,
  ],
  [
    'of equal stretches the first',
    [track(1200, (s) => between(200, 320, 2)(s) + between(800, 920, 2)(s))],
    20,
    200,
  ],
  ['drifting is no sailing', [track(1200, () => 0.4)], 20, null],
  ['a session shorter than the window', [track(50, () => 2)], 50 / 60, 0],
  ['an empty session', [], 0, null],
])('the busiest two minutes: %s', (_, tracks, minutes, second) => {
  const found = busiestWindow(tracks, START, START + minutes * MINUTE);
  expect(found === null ? null : (found - START) / 1000).toBe(second);
});
