/*
 * Checks where a mark lies on a slider 600 px wide; each case gives the stretch's two ends, then
 * the expected left edge and width.
 */
import { expect, test } from 'vitest';
import { markBox } from './box';

test.each([
  ['a stretch', [100, 180], [100, 80]],
  ['a short one, around its middle', [300, 300.2], [297.1, 6]],
  ['one that began before the window', [-40, 50], [0, 50]],
  ['one that goes on behind it', [590, 700], [590, 10]],
  ['the first moment', [0, 0], [0, 3]],
  ['the last bit of one', [-20, 0.2], [0, 1]],
])('%s has its place on the slider', (_what, [from, to], [left, width]) => {
  // For 300 to 300.2, 2.9 px are added on either side, hence 297.1 and 6.
  const box = markBox(from!, to!, 600);
  expect(box.left).toBeCloseTo(left!);
  expect(box.width).toBeCloseTo(width!);
});
