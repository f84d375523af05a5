/** A boat's tag; px of the screen. */
export interface TagItem {
  id: string;
  /** The point above the mast top. */
  x: number;
  y: number;
  w: number;
  h: number;
  /** The lowest is placed first. */
  prio: number;
  /** Too far off for more than a dot. */
  far?: boolean;
}

/** Its top left corner. */
export interface TagPlace {
  x: number;
  y: number;
  mode: 'tag' | 'dot' | 'hidden';
}

export type ScreenRect = readonly [x0: number, y0: number, x1: number, y1: number];

/** Where a tag may stand about its point, best first: shares of its own size, and px. */
const SPOTS = [
  { w: -0.5, h: -1, x: 0, y: -8 },
  { w: -0.5, h: -1.9, x: 0, y: -8 },
  { w: -1, h: -0.5, x: -12, y: -20 },
  { w: 0, h: -0.5, x: 12, y: -20 },
  { w: -0.5, h: 0, x: 0, y: 16 },
] as const;
const DOT_PX = 34;
const DOT_GAP_PX = 4;

const scratchOrder: TagItem[] = [];
/** The corners of all that nothing may cover, four numbers each. */
const scratchTaken: number[] = [];

/** Tags that cover neither each other nor the panels; where there is no room a dot, or nothing. Who lays out every
 *  frame hands the last `result` in again: its records are written anew, and boats that have gone stay in it. */
export function layoutTags(
  items: readonly TagItem[],
  blocked: readonly ScreenRect[],
  width: number,
  height: number,
  dot: number = DOT_PX,
  result: Map<string, TagPlace> = new Map(),
): Map<string, TagPlace> {
  scratchTaken.length = scratchOrder.length = 0;
  for (const rect of blocked) scratchTaken.push(...rect);
  scratchOrder.push(...items);
  scratchOrder.sort((a, b) => a.prio - b.prio);
  for (const item of scratchOrder) {
    const place = result.get(item.id) ?? { x: 0, y: 0, mode: 'hidden' };
    result.set(item.id, place);
    if (!item.far && placeTag(item, width, height, place)) continue;
    place.x = item.x - dot / 2;
    place.y = item.y - dot - DOT_GAP_PX;
    place.mode = take(place, dot, dot, width, height) ? 'dot' : 'hidden';
  }
  return result;
}

function placeTag({ x, y, w, h }: TagItem, width: number, height: number, place: TagPlace): boolean {
  place.mode = 'tag';
  for (const spot of SPOTS) {
    place.x = x + spot.w * w + spot.x;
    place.y = y + spot.h * h + spot.y;
    if (take(place, w, h, width, height)) return true;
  }
  return false;
}

/** False when the rectangle leaves the screen or covers another. Edges may touch. */
function take({ x, y }: TagPlace, w: number, h: number, width: number, height: number): boolean {
  if (x < 0 || y < 0 || x + w > width || y + h > height) return false;
  const taken = scratchTaken;
  for (let i = 0; i < taken.length; i += 4)
    if (x < taken[i + 2]! && x + w > taken[i]! && y < taken[i + 3]! && y + h > taken[i + 1]!) return false;
  taken.push(x, y, x + w, y + h);
  return true;
}
