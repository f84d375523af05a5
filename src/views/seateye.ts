/** A mesh's bounds in its boat's frame, metres. */
export interface MeshBox {
  name: string;
  min: Point;
  max: Point;
}

type Point = readonly [x: number, y: number, z: number];

interface SeatEyeOptions {
  /** The side to look past the mast on: 1 port, −1 starboard, or between while it changes. */
  side?: number;
  /** The boat's model key. */
  kind?: string;
}

/** From the mast the top of the bow is seen this far below the horizon. */
const BOW_BELOW = Math.tan(Math.PI / 6);
const MAST = { ahead: 0.06, besideJib: 0.25, highest: 0.6, reach: 0.06, aboveDeck: 0.15 };
/** Behind a motorboat's console: its place as a share of the hull's length from the stern. */
const CONSOLE = { place: 0.42, reach: 0.3, above: 0.35 };
/** Hull parts that end this close behind the foremost one belong to the bow. */
const BOW_DEPTH = 0.3;

const isCloth = ({ name }: MeshBox) => name.startsWith('sail') || name.startsWith('jib');
const isMast = ({ name }: MeshBox) => name === 'mast';
const isHull = ({ name }: MeshBox) => name === 'hull' || name === 'deck';

/** Where the camera of the mast seat sits in the boat's frame; null for what carries nobody. */
export function seatEye(
  boxes: readonly MeshBox[],
  { side = 1, kind = '' }: SeatEyeOptions = {},
  result = { x: 0, y: 0, z: 0 },
): { x: number; y: number; z: number } | null {
  if (kind === 'buoy' || !boxes.length) return null;
  const hasHull = boxes.some(isHull);
  let bowZ = -Infinity;
  let sternZ = Infinity;
  for (const box of boxes) {
    if (isCloth(box)) continue;
    sternZ = Math.min(sternZ, box.min[2]);
    if (!hasHull || isHull(box)) bowZ = Math.max(bowZ, box.max[2]);
  }

  const mast = boxes.find(isMast);
  if (!mast) {
    result.x = 0;
    result.z = sternZ + CONSOLE.place * (bowZ - sternZ);
    result.y = topOver(boxes, 0, result.z, CONSOLE.reach) + CONSOLE.above;
    return Number.isFinite(result.y) ? result : null;
  }

  let bowY = -Infinity;
  for (const box of boxes) {
    const isBow = !isCloth(box) && (!hasHull || isHull(box)) && bowZ - box.max[2] <= BOW_DEPTH;
    if (isBow) bowY = Math.max(bowY, box.max[1]);
  }
  result.x = (mast.min[0] + mast.max[0]) / 2;
  if (boxes.some(({ name }) => name.startsWith('jib'))) result.x += side * MAST.besideJib;
  result.z = mast.max[2] + MAST.ahead;
  const floor = topOver(boxes, result.x, result.z, MAST.reach) + MAST.aboveDeck;
  const wanted = Math.max(bowY + BOW_BELOW * (bowZ - result.z), floor);
  result.y = Math.max(Math.min(wanted, MAST.highest * mast.max[1]), floor);
  return result;
}

/** The highest solid thing over or under a point, the mast aside; −Infinity when there is none. */
function topOver(boxes: readonly MeshBox[], x: number, z: number, reach: number): number {
  let top = -Infinity;
  for (const box of boxes) {
    const { min, max } = box;
    const isThere = x >= min[0] - reach && x <= max[0] + reach && z >= min[2] - reach && z <= max[2] + reach;
    if (isThere && !isCloth(box) && !isMast(box)) top = Math.max(top, max[1]);
  }
  return top;
}
