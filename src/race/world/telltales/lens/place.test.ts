/*
 * Checks that lensTop moves the lens down past boxes in its way and ignores those beside it.
 */
import { expect, test } from 'vitest';
import { lensTop } from './place';

test('the lens stands under whatever else is at the top on its side', () => {
  const lens = { left: 270, right: 382, size: 112 };
  const bar = { left: 330, right: 382, top: 8, bottom: 60 };
  const timeline = { left: 8, right: 382, top: 68, bottom: 227 };
  const card = (right: number, top: number) => ({ left: 8, right, top, bottom: top + 226 });
  // The last case goes from 8 to 66 under the bar, 233 under the timeline and 465 under the card.
  expect([
    lensTop(lens, [bar]),
    lensTop(lens, [card(250, 66), bar]),
    lensTop(lens, [card(290, 66), bar]),
    lensTop(lens, [card(290, 233), timeline, bar]),
  ]).toEqual([66, 66, 298, 465]);
});
