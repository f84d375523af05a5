/** Longest time (ms) and way (px) between the two taps of a double tap. */
const DOUBLE_MS = 350;
const DOUBLE_PX = 30;

/** When (ms) and where (px) something was tapped. */
export interface Tap {
  t: number;
  x: number;
  y: number;
}

export function isDoubleTap(
  prev: Tap | null | undefined,
  cur: Tap | null | undefined,
  ms = DOUBLE_MS,
  px = DOUBLE_PX,
): boolean {
  if (!prev || !cur) return false;
  const wait = cur.t - prev.t;
  return wait >= 0 && wait < ms && Math.hypot(cur.x - prev.x, cur.y - prev.y) < px;
}
