import { clamp } from './numbers';
import type { Point } from './outlines';

/** From a point to the nearest point between two ends. */
export function distanceToSegment(x: number, y: number, a: Point, b: Point): number {
  const dx = b[0] - a[0];
  const dy = b[1] - a[1];
  const length2 = dx * dx + dy * dy;
  const share = length2 > 0 ? clamp(((x - a[0]) * dx + (y - a[1]) * dy) / length2, 0, 1) : 0;
  const offX = x - a[0] - share * dx;
  const offY = y - a[1] - share * dy;
  return Math.sqrt(offX * offX + offY * offY);
}
