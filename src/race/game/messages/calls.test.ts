/*
 * Checks which calls come due as the race clock runs or jumps. A helper steps the clock as the
 * game's frames would and gathers the texts.
 */
import { expect, test } from 'vitest';
import { callBetween } from './calls';

/** All that is called while a clock runs, looked at every tenth of a second. */
function calls(from: number, to: number, seq: number): string[] {
  const texts: string[] = [];
  let before = from - 1e-3;
  // Counting in whole tenths keeps rounding errors from adding up.
  for (let tenth = Math.round(10 * from); tenth <= 10 * to; tenth++) {
    const call = callBetween(before, tenth / 10, seq);
    if (call) texts.push(call.text);
    before = tenth / 10;
  }
  return texts;
}

test('the countdown is called once each, and only what is still ahead', () => {
  expect(calls(-30, 5, 30)).toEqual(['m_half', 'm_tenSec', 'm_go']);
  expect(calls(-60, 5, 60)).toEqual(['m_minute', 'm_tenSec', 'm_go']);
  expect(calls(-20, 5, 30)).toEqual(['m_tenSec', 'm_go']);
  expect(calls(40, 60, 30)).toEqual([]);
});

// From -30 to 12 the gun is 12 s old, past the 5 s limit. From -11 to 1 two calls came due, and
// the later one wins.
test('a clock that has jumped calls nothing that is long over', () => {
  expect(callBetween(-30, 12, 30)).toBeUndefined();
  expect(callBetween(-11, 1, 30)?.text).toBe('m_go');
});
