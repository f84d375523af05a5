/*
 * Tests the pacing of the governor with made-up frame times, and the sharing out of a tier's
 * budget among ranked boats. Time is a plain number handed from one `run` to the next, so nothing
 * waits.
 */
import { expect, test } from 'vitest';
import { HIGH, type Level, LOW, MID } from '../types';
import { Governor } from './governor';
import { assignLevels, rankBoats } from './levels';

/** Runs half-second windows at a frame rate; answers the wall time at the end. */
function run(governor: Governor, from: number, seconds: number, fps: number): number {
  let now = from;
  for (let window = 0; window < 2 * seconds; window++) {
    for (const end = now + 500; now < end; now += 1000 / fps) governor.measure(now, false);
    // No boat was ever built, so a slow window is never excused.
    governor.govern(now, Number.NEGATIVE_INFINITY);
    governor.emptyWindow();
  }
  return now;
}

test('detail falls after a second of slow frames and rises after a long good time', () => {
  const governor = new Governor(false);
  let now = run(governor, 1000, 5, 20);
  // The first four seconds do not count.
  expect(governor.tier).toBe(4);
  now = run(governor, now, 3, 20);
  expect(governor.tier).toBeLessThan(4);
  const low = governor.tier;
  // Four good seconds fall short of the five that the first rise needs; the two after them
  // complete it.
  now = run(governor, now, 4, 60);
  expect(governor.tier).toBe(low);
  now = run(governor, now, 2, 60);
  expect(governor.tier).toBe(low + 1);
  // A rise that fails makes the next one wait twice as long.
  now = run(governor, now, 1.5, 20);
  expect(governor.tier).toBe(low);
  // The drop came within ten seconds of the rise, so the wait is now 10 s: 8 s are too few, 11 s
  // enough.
  now = run(governor, now, 8, 60);
  expect(governor.tier).toBe(low);
  run(governor, now, 3, 60);
  expect(governor.tier).toBe(low + 1);
});

test('hitches and idle frames are not slow frames', () => {
  const governor = new Governor(true);
  const now = run(governor, 1, 5, 60);
  // Gaps of 300 ms exceed the 250 ms limit for a hitch. The 100 ms gaps below would count if they
  // were not idle.
  for (let i = 1; i <= 20; i++) governor.measure(now + 300 * i, false);
  for (let i = 1; i <= 20; i++) governor.measure(now + 6000 + 100 * i, true);
  expect(governor.win.n).toBe(0);
});

test('the budget goes to my boat, then to the longest on screen', () => {
  const boats = [
    { id: 'small', px: 8, mine: false, lvl: LOW },
    { id: 'held', px: 50, mine: false, lvl: HIGH },
    { id: 'large', px: 70, mine: false, lvl: LOW },
    { id: 'mine', px: 13, mine: true, lvl: LOW },
    { id: 'middling', px: 60, mine: false, lvl: LOW },
    { id: 'kept', px: 7, mine: false, lvl: MID },
  ].map((b) => ({ ...b, lvl: b.lvl as Level, rank: 0 }));
  const levels: Record<string, Level> = {};
  rankBoats(boats);
  assignLevels(boats, { hi: 2, mid: 3 }, (b, level) => {
    levels[b.id] = level;
  });
  // Held ranks at 50 * 1.5 = 75, ahead of large at 70, and stays high as 50 is over 64 * 0.75 =
  // 48. Kept ranks at 8.75, just ahead of small at 8, and its 7 px pass 9 * 0.75 = 6.75.
  expect(levels).toEqual({ mine: HIGH, held: HIGH, large: MID, middling: MID, kept: MID, small: LOW });
});
