/*
 * Checks which values make a span, and how later moments wrap.
 */
import { expect, test } from 'vitest';
import { loopSpan, validSpan } from './span';

test('a looped span is checked and kept', () => {
  expect(validSpan('2', '8', 0, 10)).toEqual([2, 8]);
  for (const [a, b] of [
    ['', 8],
    [4, 4],
    [2, 11],
    [null, 8],
    ['x', 8],
    [-1, 8],
  ])
    expect(validSpan(a, b, 0, 10)).toBeNull();
  // 15 is 7 past the end, 7 % 6 is 1, and 2 + 1 = 3.
  expect([1, 7, 8, 15].map((t) => loopSpan(t, [2, 8]))).toEqual([1, 7, 2, 3]);
  expect(loopSpan(99, null)).toBe(99);
});
