/*
 * Checks the slot arithmetic of tails at its borders: times outside the session, the head's buffer
 * limit and which head points survive a move.
 */
import { describe, expect, test } from 'vitest';
import { HEAD_N, headFixed, headShift, headSlot, tailRange } from './grid';

describe('tail grid', () => {
  test('range stays inside the session', () => {
    expect(tailRange('2', -5000, 0, 600_000)).toEqual([0, 0]);
    expect(tailRange('all', 900_000, 0, 600_000)).toEqual([0, 600]);
    expect(tailRange('0', 300_500, 0, 600_000)).toEqual([300, 300]);
    expect(tailRange('2', 300_500, 0, 600_000)).toEqual([180, 300]);
  });

  test('the head follows the boat and fits its buffer', () => {
    expect(headSlot(0, 300)).toBe(180);
    expect(headFixed(10_130, 0, 10)).toBe(1);
    expect(headFixed(9_999, 0, 10)).toBe(-1);
    // The last index, HEAD_N − 1, stays free for the live point.
    expect(headFixed(900_000, 0, 10)).toBe(HEAD_N - 2);
  });

  // Two slots on is 2 × 8 = 16 points, leaving 84 of 100; moving back, or by as many points as
  // there are, keeps none.
  test.each([
    [10, 100, 12, 16, 84],
    [10, 100, 10, 0, 100],
    [10, 100, 9, 0, 0],
    [10, 16, 12, 0, 0],
    [-1, 100, 0, 0, 0],
  ])('shift from slot %d with %d points to slot %d', (from, count, to, d, keep) =>
    expect(headShift(from, count, to)).toEqual({ d, keep }),
  );
});
