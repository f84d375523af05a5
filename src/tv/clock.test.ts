/*
 * Runs the clock on fake timers, as a replay and as a live session that ends.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TvClock } from './clock';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const pass = (seconds: number) => vi.advanceTimersByTime(1000 * seconds);

test('a replay plays, faster too, stands still, and stops at its end', () => {
  const clock = new TvClock({ from: () => 0, to: () => 100_000, serverNow: null });
  clock.seek(10_000);
  pass(5);
  clock.change(1);
  pass(5);
  // 10 000 + 5 s at speed 1 + 5 s at speed 2 = 25 000.
  expect(clock.now()).toBe(25_000);
  clock.toggle();
  pass(60);
  expect(clock.now()).toBe(25_000);
  clock.toggle();
  clock.step(-60);
  pass(500);
  // A minute back from 25 000 is held at 0; then 500 s at speed 2 would reach 1 000 000, but `to`
  // caps it.
  expect([clock.now(), clock.shown()]).toEqual([100_000, 100_000]);
});

test('a live session is shown as far as its newest fix; when it ends, it can be moved about in', () => {
  let newest = 50_000;
  const clock = new TvClock({ from: () => 0, to: () => newest, serverNow: () => 60_000 });
  clock.seek(1000);
  // The seek is ignored while live, and 60 000 − 2500 is past the newest fix.
  expect([clock.now(), clock.shown()]).toEqual([60_000, 50_000]);
  newest = 59_000;
  expect(clock.shown()).toBe(57_500);
  clock.endLive();
  expect(clock.now()).toBe(57_500);
  clock.step(-10);
  expect(clock.now()).toBe(47_500);
});
