import { clamp } from '#base/numbers';

/** A shorter stretch is drawn this wide, around its middle, px. */
const NARROWEST = 6;

/** The place of a stretch between two x in a slider `width` px wide. */
export function markBox(from: number, to: number, width: number): { left: number; width: number } {
  const more = Math.max(0, NARROWEST - (to - from)) / 2;
  const left = clamp(from - more, 0, width);
  return { left, width: Math.max(1, Math.min(width, to + more) - left) };
}
