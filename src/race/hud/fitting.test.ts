/*
 * Pins the box arithmetic behind the floating texts: what counts as an overlap, how much room is
 * left beside a text, and which moves down are worth trying.
 */
import { expect, test } from 'vitest';
import { type Box, gapAround, isClear, shiftsDown } from './fitting/boxes';

const box = (left: number, top: number, right: number, bottom: number): Box => ({ left, top, right, bottom });
const card = box(8, 60, 320, 260);
const lens = box(820, 90, 960, 230);
const hint = box(300, 100, 700, 130);

test('a text that barely touches something covers nothing', () => {
  const touching = [box(319, 100, 700, 130), box(300, 259, 700, 290)];
  // The card ends at 320, so a text from 319 overlaps it by 1 px, which still counts as clear.
  expect([hint, ...touching].map((text) => isClear(text, [card]))).toEqual([false, true, true]);
});

test('the room beside a text ends at what stands at its height', () => {
  expect(gapAround(hint, [card], 1000)).toEqual([328, 992]);
  expect(gapAround(hint, [card, lens], 1000)).toEqual([328, 812]);
  // This text starts at 300, below both obstacles, so only the window's margins of 8 limit it.
  expect(gapAround(box(300, 300, 700, 330), [card, lens], 1000)).toEqual([8, 992]);
});

test('the ways down, each once', () => {
  const twin = { ...lens, bottom: 230.8 };
  // Below the lens is 230 + 8 - 100 = 138; the twin's 138.8 is too close to that to be tried
  // again, and the box ending at 50 lies above the text.
  expect(shiftsDown(hint, [card, twin, lens, box(0, 0, 9, 50)])).toEqual([0, 138, 168]);
});
