import type { Box } from '#base/freeroom';

/** Px. */
const GAP = { edge: 8, panel: 6, underPanel: 8 };

interface LensRoom {
  /** The lens's own extent across the page, and its height. */
  left: number;
  right: number;
  size: number;
  /** Where the top bar ends, and how high a session's timeline under it is; 0 without them. */
  bar: number;
  timeline: number;
  /** What else stands at the top, from the highest down. */
  panels: readonly Readonly<Box>[];
}

/** The page's row for the lens's upper edge: under the top bar, and lower where a panel is in the way. */
export function lensTop({ left, right, size, bar, timeline, panels }: LensRoom): number {
  let top = Math.max(bar + timeline, GAP.edge);
  for (const panel of panels) {
    const isInWay =
      panel.left - GAP.panel < right &&
      panel.right + GAP.panel > left &&
      panel.top - GAP.panel < top + size &&
      panel.bottom + GAP.panel > top;
    if (isInWay) top = Math.ceil(panel.bottom) + GAP.underPanel;
  }
  return Math.round(top);
}
