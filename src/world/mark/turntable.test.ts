/*
 * Drives one Turntable with given clock times: a drag of 100 pixels turns it 1.2 radians, a
 * second's step after the rest 0.25 more.
 */
import { expect, test } from 'vitest';
import { Turntable } from './turntable';

test('follows a drag, rests for a while, then turns on by itself', () => {
  const table = new Turntable();
  const start = table.yaw;
  table.press(50);
  table.step(1, 10);
  table.move(150, 10);
  table.release();
  table.move(400, 10.5);
  table.step(1, 11.4);
  expect(table.yaw - start).toBeCloseTo(1.2);
  table.step(1, 11.6);
  expect(table.yaw - start).toBeCloseTo(1.45);
});
