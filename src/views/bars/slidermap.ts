import { clamp } from '#base/numbers';
import type { Span } from '#base/span';

/** The slider's thumb, px: its middle reaches no further than half of it to the slider's ends. */
export const THUMB_WIDTH = 12;

/** Where a moment stands in a slider `width` px wide that shows `window`. */
export function sliderX(t: number, width: number, [from, to]: Span): number {
  return THUMB_WIDTH / 2 + ((width - THUMB_WIDTH) * (t - from)) / Math.max(1, to - from);
}

/** The moment at an x of such a slider, kept inside the window. */
export function sliderTime(x: number, width: number, [from, to]: Span): number {
  const share = (x - THUMB_WIDTH / 2) / Math.max(1, width - THUMB_WIDTH);
  return clamp(from + (to - from) * share, from, to);
}
