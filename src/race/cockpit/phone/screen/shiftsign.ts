/*
 * Words and paints the sign for a wind shift, where an empty text stands for no shift and paints
 * nothing.
 */
import { DP_W, INK, lineAround, MARGIN, sans } from './look';
import type { Pen } from './pen';
import type { Scene } from './scene';

const FONT = sans(35, 700);
const PADDING = 12;
const W = DP_W - 2 * MARGIN;
export const SHIFT_SIGN_H = 48;

/**
 * The sign of the shift picks the word and the colour, so the number goes without it: -6.4 gives
 * the `header` text and 6°.
 */
export function shiftText({ shift, t }: Scene): string {
  return shift ? `${t(shift > 0 ? 'lift' : 'header')} ${Math.round(Math.abs(shift))}°` : '';
}

/** A coloured sign for a lift or a header, to be seen before it is read. */
export function paintShift(pen: Pen, scene: Scene, top: number): void {
  const text = shiftText(scene);
  if (!text) return;
  pen.rrect(MARGIN, top, W, SHIFT_SIGN_H, SHIFT_SIGN_H / 2);
  pen.fill(scene.shift > 0 ? INK.lift : INK.gold);
  const look = { font: FONT, color: INK.onGold, align: 'center', maxWidth: W - 2 * PADDING } as const;
  pen.text(text, DP_W / 2, lineAround(top + SHIFT_SIGN_H / 2, FONT), look);
}
