/*
 * Checks both time formats where rounding changes the result.
 */
import { expect, test } from 'vitest';
import { fmtClock, fmtTime } from './format';

// 59.96 s rounds to 600 tenths before minutes are split off, so never "0:60.0".
test.each([
  [65.34, '1:05.3'],
  [59.96, '1:00.0'],
  [-8.04, '−0:08.0'],
  [-0.04, '0:00.0'],
  [null, '–'],
])('a race time of %s s reads %s', (seconds, text) => expect(fmtTime(seconds)).toBe(text));

test.each([
  [29.2, '0:30'],
  [0.04, '0:01'],
  [60, '1:00'],
  [-3, '0:00'],
])('with %s s to go the countdown reads %s', (seconds, text) => expect(fmtClock(seconds)).toBe(text));
