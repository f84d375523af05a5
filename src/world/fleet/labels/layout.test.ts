/*
 * Checks how labels crowd, give way to bars and panes, take taps and fade, on a picture of 500 ×
 * 600 px. The layout functions move the spots in place, so the tests read the spots themselves as
 * well as the returned lists. The expected pixels rest on the estimated letter widths and on TAP.
 */
import { expect, test } from 'vitest';
import type { LabelSpot, ScreenBox } from '../types';
import { keepWithin, labelOpacityAt, layoutLabels, setSpot, spotAt, TAP } from './layout';

const SIZE = { width: 500, height: 600 };

/** A label whose foot stands at (x, y); the nearer the boat, the smaller its key. */
function label(id: string, x: number, y: number, key: number): LabelSpot {
  const spot: LabelSpot = { id, x, y, r: [0, 0, 0, 0], key, opacity: 1 };
  // Five letters make 7 × 5 + 26 = 61 px, so the area reaches 32.5 px to either side of x, and
  // from 31 px above the foot to 9 px below it.
  setSpot(spot, x, y, 'LTU 7', '');
  return spot;
}

function ids(spots: LabelSpot[]): string[] {
  return spots.map(({ id }) => id);
}

test('of crowded labels the nearest stay, mine before all', () => {
  const far = label('far', 210, 300, 90);
  const near = label('near', 200, 300, 30);
  const mine = label('mine', 230, 310, -1);
  const apart = label('apart', 400, 300, 500);
  expect(ids(layoutLabels([far, near, apart], [], SIZE, null))).toEqual(['near', 'apart']);
  expect(ids(layoutLabels([far, near, mine, apart], [], SIZE, 'mine'))).toEqual(['mine', 'apart']);
});

test('a label under a bar moves to just below it, or goes; mine stays', () => {
  const bars: ScreenBox[] = [
    [0, 0, 500, 60],
    [0, 560, 500, 600],
  ];
  const top = label('top', 200, 50, 10);
  const bottom = label('bottom', 350, 590, 20);
  const mine = label('mine', 100, 590, -1);
  // Below its bar, bottom would end at 642, past the picture's 600, so it goes. Mine finds no room
  // beside so wide a bar either, and returns to 590 - 11 = 579.
  expect(ids(layoutLabels([top, bottom, mine], bars, SIZE, 'mine'))).toEqual(['mine', 'top']);
  expect(top.r[1]).toBe(62);
  expect(mine.y).toBe(579);
});

test('at an edge or beside a pane my label slides to where it can be read whole', () => {
  const pane: ScreenBox = [120, 100, 500, 600];
  const left = label('left', 10, 300, 1);
  expect(keepWithin(left, SIZE.width)).toBe(true);
  expect(left.r[0]).toBe(0);
  expect(keepWithin(label('beyond', -60, 300, 1), SIZE.width)).toBe(false);

  const mine = label('mine', 100, 300, -1);
  layoutLabels([mine], [pane], SIZE, 'mine');
  // Touching is not overlapping, so a slide of 12.5 px to the pane's very edge is enough.
  expect(mine.r[2]).toBe(120);
  expect(mine.x).toBe((mine.r[0] + mine.r[2]) / 2);
});

test('a tap takes the label whose middle is nearest', () => {
  const left = label('left', 100, 100, 1);
  const right = label('right', 100 + (left.r[2] - left.r[0]), 100, 2);
  const spots = layoutLabels([left, right], [], SIZE, null);
  expect(spots).toHaveLength(2);
  const edge = left.r[2];
  // Both middles are 32.5 px away, and a tie goes to the earlier spot, here the one with the
  // smaller key.
  expect(spotAt(spots, edge, left.y)?.id).toBe('left');
  expect(spotAt(spots, edge + 0.1, left.y)?.id).toBe('right');
  expect(spotAt(spots, edge, left.y + TAP)).toBeNull();
});

test('labels fade with distance, mine hardly', () => {
  expect([100, 860, 1600, 5000].map((d) => labelOpacityAt(d, false))).toEqual([1, 0.5, 0, 0]);
  expect(labelOpacityAt(5000, true)).toBe(0.9);
});
