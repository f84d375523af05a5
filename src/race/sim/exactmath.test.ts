/*
 * Measures the plain-arithmetic functions against the platform's own from −40 to 40, then checks
 * underflow, overflow, zeros and a huge angle.
 */
import { expect, test } from 'vitest';
import { atan2, cos, exp, log, pow, sin } from './exactmath';

test('agrees with the platform to the last digits', () => {
  let worst = 0;
  const compare = (ours: number, theirs: number) => {
    // Relative above 1 and absolute below, so that results near zero do not inflate the error.
    worst = Math.max(worst, Math.abs(ours - theirs) / Math.max(1, Math.abs(theirs)));
  };
  for (let x = -40; x <= 40; x += 0.0137) {
    compare(sin(x), Math.sin(x));
    compare(cos(x), Math.cos(x));
    compare(exp(x), Math.exp(x));
    compare(log(Math.abs(x)), Math.log(Math.abs(x)));
    compare(pow(Math.abs(x), 1.3), Math.abs(x) ** 1.3);
    compare(atan2(Math.sin(x), Math.cos(x)), Math.atan2(Math.sin(x), Math.cos(x)));
  }
  expect(worst).toBeLessThan(2e-15);
});

test('the ends of the range', () => {
  expect([exp(-1e4), exp(1e4), pow(0, 1.3), atan2(0, 0), atan2(0, -1)]).toEqual([
    0,
    Number.POSITIVE_INFINITY,
    0,
    0,
    Math.PI,
  ]);
  // No digit of so large an angle's sine is checked, only its bound.
  expect(Math.abs(sin(1e300))).toBeLessThanOrEqual(1);
});
