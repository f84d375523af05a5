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
  /** What the boat itself covers: no tag may stand there, nor another boat's. */
  box?: ScreenRect;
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
/** A tag or dot comes back, or moves, only to where it has this much air: else it would soon have to go again. */
const AIR_PX = 14;

const scratchOrder: TagItem[] = [];
/** The corners of all that nothing may cover, four numbers each; and of the boats, which only dots may cover. */
const scratchTaken: number[] = [];
const scratchBoats: number[] = [];
const scratchSettled = new Set<TagItem>();
/** The spot at which each tag stands. */
const spotOf = new WeakMap<TagPlace, (typeof SPOTS)[number]>();

/** Tags that cover neither each other nor the panels; where there is no room a dot, or nothing. Who lays out every
 *  frame hands the last `result` in again: tags then stay where they stand as long as they can, its records are written
 *  anew, and boats that have gone stay in it. */
export function layoutTags(
  items: readonly TagItem[],
  blocked: readonly ScreenRect[],
  width: number,
  height: number,
  dot: number = DOT_PX,
  result: Map<string, TagPlace> = new Map(),
): Map<string, TagPlace> {
  scratchTaken.length = scratchBoats.length = scratchOrder.length = 0;
  scratchSettled.clear();
  for (const rect of blocked) scratchTaken.push(...rect);
  for (const { box } of items) if (box) scratchBoats.push(...box);
  scratchOrder.push(...items);
  scratchOrder.sort((a, b) => a.prio - b.prio);
  for (const item of scratchOrder) {
    const place = result.get(item.id);
    const spot = place?.mode === 'tag' && !item.far && spotOf.get(place);
    if (spot && placeAt(spot, item, width, height, place)) scratchSettled.add(item);
  }
  for (const item of scratchOrder) {
    if (scratchSettled.has(item)) continue;
    const before = result.get(item.id);
    const place: TagPlace = before ?? { x: 0, y: 0, mode: 'hidden' };
    result.set(item.id, place);
    const air = before ? AIR_PX : 0;
    if (!item.far && placeTag(item, width, height, place, air)) continue;
    place.x = item.x - dot / 2;
    place.y = item.y - dot - DOT_GAP_PX;
    const isFree = take(place, dot, dot, width, height, place.mode === 'dot' ? 0 : air);
    place.mode = isFree ? 'dot' : 'hidden';
  }
  return result;
}

function placeTag(item: TagItem, width: number, height: number, place: TagPlace, air: number): boolean {
  for (const spot of SPOTS) {
    if (!placeAt(spot, item, width, height, place, air)) continue;
    place.mode = 'tag';
    spotOf.set(place, spot);
    return true;
  }
  return false;
}

function placeAt(
  spot: (typeof SPOTS)[number],
  { x, y, w, h }: TagItem,
  width: number,
  height: number,
  place: TagPlace,
  air = 0,
): boolean {
  place.x = x + spot.w * w + spot.x;
  place.y = y + spot.h * h + spot.y;
  return !covers(scratchBoats, place, w, h, air) && take(place, w, h, width, height, air);
}

/** False when the rectangle leaves the screen or covers another, or has less air about it. Edges may touch. */
function take(place: TagPlace, w: number, h: number, width: number, height: number, air: number): boolean {
  const { x, y } = place;
  if (x < air || y < air || x + w > width - air || y + h > height - air) return false;
  if (covers(scratchTaken, place, w, h, air)) return false;
  scratchTaken.push(x, y, x + w, y + h);
  return true;
}

function covers(corners: readonly number[], { x, y }: TagPlace, w: number, h: number, air: number): boolean {
  for (let i = 0; i < corners.length; i += 4) {
    const isBeside = x - air >= corners[i + 2]! || x + w + air <= corners[i]!;
    if (!isBeside && y - air < corners[i + 3]! && y + h + air > corners[i + 1]!) return true;
  }
  return false;
}
