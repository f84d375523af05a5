import type { Span } from '#base/span';

export interface Photo {
  /** When it was taken, epoch ms. */
  t: number;
  url: string;
}

/** When a photo floats before the boat, ms before and after it was taken. */
const SHOWN = { from: 8000, fullFrom: 3000, fullTo: 7000, to: 13_000 };
const MOST_SHOWN = 3;

/** Where a jump to a photo lands: the photo stands there in full, and its moment is still to come. */
export function momentBefore(photo: Photo): number {
  return photo.t - SHOWN.fullFrom;
}

/** How much of a photo is to be seen at a moment, 0 to 1. */
export function opacityAt(photo: Photo, t: number): number {
  const since = t - photo.t;
  const coming = (since + SHOWN.from) / (SHOWN.from - SHOWN.fullFrom);
  const going = (SHOWN.to - since) / (SHOWN.to - SHOWN.fullTo);
  return Math.max(0, Math.min(1, coming, going));
}

/** Which of the photos, sorted by time, float at a moment: from one index up to another. */
export function shownAt(photos: readonly Photo[], t: number, result: Span): Span {
  let to = firstFrom(photos, t);
  let from = to;
  while (to - from < MOST_SHOWN) {
    const before = t - (photos[from - 1]?.t ?? Number.NEGATIVE_INFINITY);
    const after = (photos[to]?.t ?? Number.POSITIVE_INFINITY) - t;
    const isBefore = before <= SHOWN.to;
    const isAfter = after <= SHOWN.from;
    if (isBefore && (before <= after || !isAfter)) from--;
    else if (isAfter) to++;
    else break;
  }
  result[0] = from;
  result[1] = to;
  return result;
}

/** The photo taken nearest to a moment, the earlier one of two; undefined without photos. */
export function nearestTo(photos: readonly Photo[], t: number): Photo | undefined {
  const after = firstFrom(photos, t);
  const [earlier, later] = [photos[after - 1], photos[after]];
  return earlier && (!later || t - earlier.t <= later.t - t) ? earlier : later;
}

/** The index of the first photo taken at `t` or later. */
function firstFrom(photos: readonly Photo[], t: number): number {
  let from = 0;
  let to = photos.length;
  while (from < to) {
    const middle = (from + to) >> 1;
    if (photos[middle]!.t < t) from = middle + 1;
    else to = middle;
  }
  return from;
}
