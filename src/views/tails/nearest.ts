import { clamp } from '#base/numbers';

export interface TrackHit {
  /** ms */
  t: number;
  /** px */
  d: number;
  x: number;
  y: number;
}

/** The place of a drawn track nearest to a tap. `points` is flat: x px, y px, t ms; a NaN x breaks the line. */
export function nearestOnTrack(
  points: ArrayLike<number>,
  tapX: number,
  tapY: number,
  maxPx: number,
): TrackHit | null {
  let best = maxPx * maxPx;
  let hit: TrackHit | null = null;
  for (let i = 0; i + 2 < points.length; i += 3) {
    const x = points[i]!;
    const y = points[i + 1]!;
    const t = points[i + 2]!;
    if (Number.isNaN(x)) continue;
    const toPoint = (x - tapX) ** 2 + (y - tapY) ** 2;
    if (toPoint <= best) {
      best = toPoint;
      hit = { t, d: 0, x, y };
    }
    if (i + 5 >= points.length) break;
    const dx = points[i + 3]! - x;
    const dy = points[i + 4]! - y;
    const length2 = dx * dx + dy * dy;
    if (!(length2 > 0)) continue;
    const f = clamp(((tapX - x) * dx + (tapY - y) * dy) / length2, 0, 1);
    const footX = x + dx * f;
    const footY = y + dy * f;
    const toFoot = (footX - tapX) ** 2 + (footY - tapY) ** 2;
    if (toFoot < best) {
      best = toFoot;
      hit = { t: t + (points[i + 5]! - t) * f, d: 0, x: footX, y: footY };
    }
  }
  if (hit) hit.d = Math.sqrt(best);
  return hit;
}
