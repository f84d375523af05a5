import type { Placement } from '../placement';

/** Where the lens ties the pairs, in px of its picture. */
export interface LensPlan {
  /** A yarn's length. */
  k: number;
  x: number;
  /** Of each pair, in the placement's order. */
  y: readonly number[];
}

/** How far yarns get from their tie, aft and up in yarn lengths, but for a few wild moments: the picture would be small for
 *  their sake. */
export const REACH = { x0: -0.32, x1: 1.05, y0: -0.68, y1: 0.52 };

/** Between two pairs, in yarn lengths. */
const LANE = 0.75;
/** What the yarns may fill, as shares of the picture: beside the mast, between the tag and the caption. */
const AREA = { x0: 0.17, x1: 0.93, y0: 0.1, y1: 0.88 };

/** Lays the pairs out, evenly and in the order of their heights. */
export function lensFrame({ pairs }: Placement, size: number): LensPlan {
  const heights = pairs.map(({ v }) => v).sort((a, b) => a - b);
  const width = (AREA.x1 - AREA.x0) * size;
  const height = (AREA.y1 - AREA.y0) * size;
  const wide = REACH.x1 - REACH.x0;
  const high = (heights.length - 1) * LANE + REACH.y1 - REACH.y0;
  const k = Math.min(width / wide, height / high);
  const lowest = AREA.y0 * size + (height + high * k) / 2 + REACH.y0 * k;
  return {
    k,
    x: AREA.x0 * size + (width - wide * k) / 2 - REACH.x0 * k,
    y: pairs.map(({ v }) => lowest - heights.indexOf(v) * LANE * k),
  };
}
