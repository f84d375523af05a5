import type { Box } from '#base/freeroom';

/** The free part of a row around a place in it. */
export function rowIn(row: Readonly<Box>, at: number, boxes: readonly Readonly<Box>[]): Box {
  const free = { ...row };
  for (const { left, top, right, bottom } of boxes) {
    if (top >= row.bottom || bottom <= row.top) continue;
    if (left + right < 2 * at) free.left = Math.max(free.left, right);
    else free.right = Math.min(free.right, left);
  }
  return free;
}
