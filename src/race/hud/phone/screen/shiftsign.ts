/*
 * Puts the wind shift into words with whole degrees and paints them on a rounded sign, whose
 * colour tells a lift from a header. Without a shift the text is empty and nothing is painted.
 */
import { INK, sans } from './look';
import type { Pen } from './pen';
import type { Scene } from './scene';

const FONT = sans(32, 700);
const PADDING = 18;
export const SHIFT_SIGN_H = 46;

export function shiftText({ shift, t }: Scene): string {
  return shift ? `${t(shift > 0 ? 'lift' : 'header')} ${Math.round(Math.abs(shift))}°` : '';
}

/** A coloured sign for a lift or a header, to be seen before it is read. */
export function paintShift(pen: Pen, scene: Scene, middle: number, top: number, maxWidth: number): void {
  const text = shiftText(scene);
  if (!text) return;
  // The padding is taken off first, so that the whole sign keeps to maxWidth: with 200, the text
  // gets at most 164.
  const inner = Math.min(pen.width(text, FONT), maxWidth - 2 * PADDING);
  pen.rrect(middle - inner / 2 - PADDING, top, inner + 2 * PADDING, SHIFT_SIGN_H, SHIFT_SIGN_H / 2);
  pen.fill(scene.shift > 0 ? INK.lift : INK.gold);
  const look = { font: FONT, color: INK.onGold, align: 'center', maxWidth: inner } as const;
  pen.text(text, middle, top + SHIFT_SIGN_H / 2 + 0.36 * FONT.size, look);
}
