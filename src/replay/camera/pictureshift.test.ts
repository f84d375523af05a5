/*
 * Runs the slide in steps of a sixtieth of a second and compares where the picture stands midway
 * and at rest.
 */
import { expect, test } from 'vitest';
import { PictureShift } from './pictureshift';

test('the picture slides to the middle of what is left free, each cause at its own time', () => {
  const shift = new PictureShift();
  const slideFor = (seconds: number) => {
    for (let t = 0; t < seconds; t += 1 / 60) shift.slide(1 / 60);
  };
  shift.setShare('mast', 0, -60);
  slideFor(2);
  // The call to `slide` is one frame more: its false means that nothing was left to move.
  expect([shift.y, shift.slide(1 / 60)]).toEqual([-60, false]);
  shift.setShare('mast', 0, 0);
  shift.setShare('sheet', 100, 0);
  slideFor(0.1);
  expect(shift.x).toBeGreaterThan(30);
  expect(shift.y).toBeLessThan(-20);
  // The map takes only this part: the mast's way back must not move it.
  expect(shift.sheet.y).toBe(0);
  slideFor(2);
  expect([shift.x, shift.y]).toEqual([100, 0]);
});
