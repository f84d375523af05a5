import { clamp } from '#base/numbers';
import { endAt } from '#base/refill';
import type { LabelSpot, ScreenBox } from '../types';

/** Metres: full opacity up to the first, none from the second on. */
const LABEL_NEAR = 120;
const LABEL_FAR = 1600;
/** The least width and height of a tap area, CSS px. */
export const TAP = 40;
/** A longer name is cut off by the page's style. */
const LABEL_MAX_W = 140;

/** Estimated widths, px: measuring every label would cost a page layout. */
const WIDTH = { nameLetter: 7, nameRest: 26, suffixLetter: 6, suffixRest: 6 };
/** From the label's foot up to its middle. */
export const HALF_HEIGHT = 11;
const UNDER_BOX = 2;
const MY_OPACITY = 0.9;

export function labelOpacityAt(distance: number, isMine: boolean): number {
  const opacity = clamp(1 - (distance - LABEL_NEAR) / (LABEL_FAR - LABEL_NEAR), 0, 1);
  return isMine ? Math.max(MY_OPACITY, opacity) : opacity;
}

/** Puts a label's tap area around the place where its foot stands. */
export function setSpot(spot: LabelSpot, x: number, footY: number, name: string, suffix: string): void {
  const suffixWidth = suffix ? WIDTH.suffixLetter * suffix.length + WIDTH.suffixRest : 0;
  const nameWidth = Math.min(LABEL_MAX_W, WIDTH.nameLetter * name.length + WIDTH.nameRest);
  const half = Math.max((nameWidth + suffixWidth) / 2 + 2, TAP / 2);
  spot.x = x;
  spot.r[0] = x - half;
  spot.r[2] = x + half;
  moveTo(spot, footY - HALF_HEIGHT);
}

/** Moves a label that the picture's edge would cut into a picture of that width; false for one that is beyond. */
export function keepWithin(spot: LabelSpot, width: number): boolean {
  const [left, , right] = spot.r;
  if (right <= 0 || left >= width) return false;
  if (left < 0) slide(spot, -left);
  else if (right > width) slide(spot, Math.max(width - right, -left));
  return true;
}

/** Keeps the labels that have room, in order of their keys; `spots` ends up sorted, and `result` is written over.
 *  One under a box of the page may move down to just below it; my boat's also beside it, or it stays where it is instead
 *  of vanishing. */
export function layoutLabels(
  spots: LabelSpot[],
  boxes: readonly ScreenBox[],
  { width, height }: { width: number; height: number },
  myId: string | null,
  result: LabelSpot[] = [],
): LabelSpot[] {
  let count = 0;
  sortByKey(spots);
  for (let i = 0; i < spots.length; i++) {
    const spot = spots[i]!;
    const box = firstOverlap(spot.r, boxes);
    if (box) {
      const before = spot.y;
      moveTo(spot, box[3] + UNDER_BOX + TAP / 2);
      const isFree = spot.r[3] <= height && !firstOverlap(spot.r, boxes) && !overlapsAny(spot, result, count);
      if (!isFree && spot.id !== myId) continue;
      if (!isFree) {
        moveTo(spot, before);
        slideOff(spot, box, boxes, width);
      }
    }
    if (!overlapsAny(spot, result, count)) result[count++] = spot;
  }
  endAt(result, count);
  return result;
}

/** The label whose tap area holds a point; of several, the one whose middle is nearest. */
export function spotAt(spots: readonly LabelSpot[], x: number, y: number): LabelSpot | null {
  let best: LabelSpot | null = null;
  let least = Infinity;
  for (const spot of spots) {
    const [left, top, right, bottom] = spot.r;
    const distance = Math.hypot(x - spot.x, y - spot.y);
    if (x < left || x > right || y < top || y > bottom || distance >= least) continue;
    best = spot;
    least = distance;
  }
  return best;
}

function moveTo(spot: LabelSpot, y: number): void {
  spot.y = y;
  spot.r[1] = y - TAP / 2;
  spot.r[3] = y + TAP / 2;
}

function slide(spot: LabelSpot, by: number): void {
  spot.x += by;
  spot.r[0] += by;
  spot.r[2] += by;
}

/** To the nearer side of a box, if there is room. */
function slideOff(spot: LabelSpot, [left, , right]: ScreenBox, boxes: readonly ScreenBox[], width: number) {
  const { r, x } = spot;
  const by = x < (left + right) / 2 ? left - r[2] : right - r[0];
  slide(spot, by);
  if (r[0] < 0 || r[2] > width || firstOverlap(r, boxes)) slide(spot, -by);
}

/** In place: the built-in sort takes new room for it in every frame. */
function sortByKey(spots: LabelSpot[]): void {
  for (let i = 1; i < spots.length; i++) {
    const spot = spots[i]!;
    let at = i;
    for (; at > 0 && spots[at - 1]!.key > spot.key; at--) spots[at] = spots[at - 1]!;
    spots[at] = spot;
  }
}

function overlapsAny(spot: LabelSpot, others: readonly LabelSpot[], count: number): boolean {
  for (let i = 0; i < count; i++) if (overlap(spot.r, others[i]!.r)) return true;
  return false;
}

function firstOverlap(area: ScreenBox, boxes: readonly ScreenBox[]): ScreenBox | null {
  for (let i = 0; i < boxes.length; i++) if (overlap(area, boxes[i]!)) return boxes[i]!;
  return null;
}

export function overlap(a: ScreenBox, b: ScreenBox): boolean {
  return a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3];
}
