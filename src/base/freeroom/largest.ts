/** Window px. */
export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** px. */
export interface Size {
  width: number;
  height: number;
}

/** A strip narrower than this shows little of a picture, however long it is. */
const STRIP: Size = { width: 160, height: 160 };
/** How much better another place must be before the picture moves there. */
const LOYALTY = 0.2;

/** The best rectangle between the boxes: the largest, though no thin strip. Near `last`, if one is given, as long as
 *  that does about as well: a picture should not jump because a number grew by a digit. */
export function largestFree(
  bounds: Box,
  boxes: readonly Box[],
  last?: Readonly<Box>,
  least: Readonly<Size> = STRIP,
): Box {
  const inside = boxes.filter((box) => overlapArea(box, bounds) > 0);
  const lefts = [bounds.left, ...inside.map(({ right }) => right)].filter((x) => x < bounds.right);
  const rights = [bounds.right, ...inside.map(({ left }) => left)].filter((x) => x > bounds.left);
  let best: Box = { ...bounds };
  let most = 0;
  for (const left of lefts) {
    for (const right of rights) {
      if (left >= right) continue;
      const box = tallest(left, right, bounds, inside, least, last);
      const worth = worthOf(box, least, last);
      if (worth <= most) continue;
      most = worth;
      best = box;
    }
  }
  return best;
}

/** The best free stretch of a column. */
function tallest(
  left: number,
  right: number,
  { top, bottom }: Box,
  boxes: readonly Box[],
  least: Size,
  last?: Box,
): Box {
  const inColumn = boxes.filter((box) => box.left < right && box.right > left).sort((a, b) => a.top - b.top);
  let best: Box = { left, right, top, bottom: top };
  let from = top;
  for (const end of [...inColumn, { top: bottom, bottom }]) {
    const stretch = { left, right, top: from, bottom: Math.min(end.top, bottom) };
    if (worthOf(stretch, least, last) > worthOf(best, least, last)) best = stretch;
    from = Math.max(from, end.bottom);
  }
  return best;
}

/** How well a picture does in a box: by its area, less what that lacks in width or height. */
export function worthOf(box: Readonly<Box>, least: Readonly<Size>, last?: Readonly<Box>): number {
  const area = areaOf(box);
  if (!area) return 0;
  const fit = Math.min(1, (box.right - box.left) / least.width, (box.bottom - box.top) / least.height);
  const worth = area * fit;
  if (!last) return worth;
  const shared = overlapArea(box, last);
  return worth * (1 + (LOYALTY * shared) / (area + areaOf(last) - shared));
}

function areaOf({ left, top, right, bottom }: Box): number {
  return Math.max(0, right - left) * Math.max(0, bottom - top);
}

function overlapArea(a: Box, b: Box): number {
  return areaOf({
    left: Math.max(a.left, b.left),
    top: Math.max(a.top, b.top),
    right: Math.min(a.right, b.right),
    bottom: Math.min(a.bottom, b.bottom),
  });
}
