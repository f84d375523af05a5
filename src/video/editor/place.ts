/** Where the panel may stand, CSS px: the window, and what else stands in it. */
export interface Room {
  width: number;
  height: number;
  /** The top bar's lower edge. */
  top: number;
  /** The bottom bars' upper edge. */
  bottom: number;
  /** The player's sides, while one is open. */
  player: { left: number; right: number } | null;
}

export interface Place {
  left: number;
  width: number;
  maxHeight: number;
  /** It hangs from the top, or stands on the bottom: one of the two. */
  top: number | null;
  bottom: number | null;
}

const MARGIN = 8;
const NARROW = 600;
const WIDTH = 360;
const LEAST_WIDTH = 280;
const LEAST_HEIGHT = 160;
/** Nearer to the player than this, it moves to the player's left. */
const CLEARANCE = 6;

export function placeIn({ width, height, top, bottom, player }: Room): Place {
  const maxHeight = Math.max(LEAST_HEIGHT, bottom - top - 2 * MARGIN);
  if (width < NARROW) {
    return { left: MARGIN, width: width - 2 * MARGIN, maxHeight, top: top + MARGIN, bottom: null };
  }
  const right = width - WIDTH - MARGIN;
  // It lies over the bars before it leaves the window.
  const above = Math.min(height - bottom + MARGIN, height - top - MARGIN - maxHeight);
  const place = { maxHeight, top: null, bottom: Math.max(MARGIN, above) };
  const isInTheWay = player && player.left - CLEARANCE < right + WIDTH && player.right > right;
  if (!isInTheWay) return { ...place, left: right, width: WIDTH };
  const beside = Math.min(WIDTH, Math.max(LEAST_WIDTH, player.left - 2 * MARGIN));
  return { ...place, left: Math.max(MARGIN, player.left - beside - MARGIN), width: beside };
}
