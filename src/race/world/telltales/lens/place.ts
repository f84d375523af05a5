import type { Box } from '#base/freeroom';

/** Px. */
const GAP = { edge: 8, panel: 6 };

/** The window's row for the lens's upper edge: at the top, and lower where something else is in the way. */
export function lensTop(
  { left, right, size }: { left: number; right: number; size: number },
  others: readonly Readonly<Box>[],
): number {
  let top = GAP.edge;
  for (const other of [...others].sort((a, b) => a.top - b.top)) {
    const isInWay =
      other.left - GAP.panel < right &&
      other.right + GAP.panel > left &&
      other.top - GAP.panel < top + size &&
      other.bottom + GAP.panel > top;
    if (isInWay) top = Math.ceil(other.bottom) + GAP.panel;
  }
  return top;
}
