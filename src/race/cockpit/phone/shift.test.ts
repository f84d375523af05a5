import { expect, test } from 'vitest';
import { DEMO } from './data';
import { WindShift } from './shift';

/** What is told when the wind turns from north by so many degrees, one second into a race. */
function shiftAfter(veer: number, twaDeg: number, waitS = 1): number {
  const shift = new WindShift();
  shift.see({ ...DEMO, twdDeg: 0, twaDeg, atS: 0 });
  for (let atS = 1; atS <= waitS; atS++) shift.see({ ...DEMO, twdDeg: (veer + 360) % 360, twaDeg, atS });
  return Math.round(shift.degrees);
}

test.each([
  ['a veer lifts on starboard tack', 10, 45, 10],
  ['and heads on port', 10, -45, -10],
  ['a backing wind heads on starboard', -10, 45, -10],
  ['a small shift is not told', 3, 45, 0],
  ['nor any on a reach', 10, 90, 0],
])('%s', (_, veer, twa, told) => {
  expect(shiftAfter(veer, twa)).toBe(told);
});

test('a wind that stays is the new mean after some minutes', () => {
  expect(shiftAfter(10, 45, 300)).toBe(0);
});
