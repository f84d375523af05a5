/*
 * Checks the search for the largest free rectangle, first in single layouts without an earlier
 * result, then with one passed back in as `last`.
 */
import { expect, test } from 'vitest';
import { type Box, largestFree } from './largest';

const box = (left: number, top: number, right: number, bottom: number): Box => ({ left, top, right, bottom });
const phone = box(0, 0, 390, 664);
const bars = [box(0, 0, 390, 60), box(0, 540, 390, 664)];

test.each<[what: string, bounds: Box, boxes: Box[], free: Box]>([
  ['an empty window', phone, [], phone],
  ['between the bars', phone, bars, box(0, 60, 390, 540)],
  ['above a sheet that covers a bar', phone, [...bars, box(0, 300, 390, 664)], box(0, 60, 390, 300)],
  ['beside a card in a corner', phone, [...bars, box(0, 60, 120, 400)], box(120, 60, 390, 540)],
  ['not in the longest strip', box(0, 0, 1200, 400), [box(0, 60, 900, 400)], box(900, 0, 1200, 400)],
  ['in a picture beside a pane', box(0, 0, 500, 600), [box(480, 0, 1000, 600)], box(0, 0, 480, 600)],
])('the free room is %s', (_, bounds, boxes, free) => {
  expect(largestFree(bounds, boxes)).toEqual(free);
});

test('the free room stays where it is while another place is hardly better', () => {
  const card = (right: number) => [box(0, 0, right, 300)];
  const window = box(0, 0, 600, 600);
  const beside = largestFree(window, card(290));
  expect(beside.left).toBe(290);
  // The strip below is now larger, 180000 to 174000 px², but overlap with `beside` lifts the
  // column's worth to about 206600 against 192300.
  expect(largestFree(window, card(310), beside).left).toBe(310);
  expect(largestFree(window, card(310))).toEqual(box(0, 300, 600, 600));
  // Here the column is down to 180 × 600, about 120500 even with its bonus, so the strip below
  // wins.
  expect(largestFree(window, card(420), beside)).toEqual(box(0, 300, 600, 600));
});
