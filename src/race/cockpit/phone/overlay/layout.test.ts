/*
 * Pins the arithmetic of the hint and dock layouts to whole pixels, on upright and wide pages that
 * start at 0, 0.
 */
import { expect, test } from 'vitest';
import { dockLayout, hintLayout } from './layout';

/**
 * The ratio of the screen's pixels turned into that of the whole frame, about 0.477: the screen
 * fills 0.968 of its height and 0.936 of its width.
 */
const ASPECT = ((540 / 1170) * 0.968) / 0.936;
const page = (w: number, h: number) => ({ x: 0, y: 0, w, h });
const rounded = (place: object) =>
  Object.fromEntries(Object.entries(place).map(([key, value]) => [key, Math.round(value)]));

test('a hint stands under the phone on an upright page, and beside it on a wide one', () => {
  const upright = hintLayout(page(390, 844), ASPECT, 200);
  expect(rounded(upright.phone)).toEqual({ left: 63, top: 66, width: 263, height: 552 });
  expect(rounded(upright.card)).toEqual({ left: 12, top: 632 });
  const wide = hintLayout(page(1280, 720), ASPECT, 200);
  expect(rounded(wide.phone)).toEqual({ left: 253, top: 16, width: 330, height: 692 });
  expect(rounded(wide.card)).toEqual({ left: 647, top: 210 });
});

// In the fourth row the phone must end at 232, so 228 is cut to 72 to keep the least height of
// 160, and the top is 72 + 48 = 120.
test.each([
  [390, 844, 200, { left: 196, top: 248, width: 140, height: 294 }],
  [390, 844, 0, { left: 196, top: 112, width: 140, height: 294 }],
  [844, 390, 0, { left: 710, top: 112, width: 80, height: 168 }],
  [844, 390, 228, { left: 714, top: 120, width: 76, height: 160 }],
  [1280, 800, 228, { left: 1028, top: 276, width: 198, height: 414 }],
])('beside a race on %d × %d with instruments down to %d', (w, h, cardEnd, place) => {
  expect(dockLayout(page(w, h), ASPECT, cardEnd)).toEqual(place);
});
