import type { Box } from '#base/freeroom';
import { clamp } from '#base/numbers';

/** A point of the scene on the screen, px. Behind the camera, it lies where one would have to turn to see it. */
export interface ScreenSpot {
  x: number;
  y: number;
  isBehind: boolean;
}

/** Where the pointer's middle is and which way it points: degrees clockwise from up the screen. */
export interface Aim {
  mode: 'off' | 'boat' | 'edge';
  angle: number;
  x: number;
  y: number;
}

/** The pointer's middle keeps so far from the room's edges, px: below it stands the distance. */
const MARGIN = { side: 34, top: 34, bottom: 56 };
/** A spot so far above or below the room still counts as in view, px. */
const SEEN = 60;
/** The pointer stands so far below the boat, px. */
const BELOW_BOAT = 64;
/** Nearer to the boat's place on the water it would hide hull or sail, px. */
const OFF_BOAT = { side: 80, above: 130, below: 36 };
/** The pointer hides a spot nearer than this, and then simply points up, px. */
const HIDES = 36;
/** Longer than any screen, px. */
const FAR = 1e4;
const DEGREES = 180 / Math.PI;

const scratchWithin: Box = { left: 0, top: 0, right: 0, bottom: 0 };

/** Points from below the boat to a spot that is in view, and to any other from the edge of the room, which is the part of
 *  the screen that nothing covers, px. */
export function aim(spot: ScreenSpot, boat: ScreenSpot, room: Readonly<Box>, result: Aim): Aim {
  const within = inset(room, scratchWithin);
  const { left, top, right, bottom } = within;
  const middleX = (left + right) / 2;
  const middleY = (top + bottom) / 2;
  const isSeen =
    !spot.isBehind && spot.x > left && spot.x < right && spot.y > top - SEEN && spot.y < bottom + SEEN;
  if (isSeen) {
    result.mode = 'boat';
    result.x = boat.isBehind ? middleX : clamp(boat.x, left, right);
    result.y = boat.isBehind ? bottom : clamp(boat.y + BELOW_BOAT, top, bottom);
    keepOff(boat, spot, within, result);
    const dx = spot.x - result.x;
    const dy = spot.y - result.y;
    result.angle = Math.hypot(dx, dy) < HIDES ? 0 : upward(dx, dy);
    return result;
  }
  let dx = spot.x - middleX;
  let dy = spot.y - middleY;
  if (spot.isBehind) {
    const longer = FAR / (Math.hypot(dx, dy) || 1);
    dx *= longer;
    dy *= longer;
  }
  const share = Math.min((right - middleX) / Math.abs(dx), (bottom - middleY) / Math.abs(dy), 1);
  result.mode = 'edge';
  result.x = middleX + share * dx;
  result.y = middleY + share * dy;
  keepOff(boat, spot, within, result);
  result.angle = upward(middleX + dx - result.x, middleY + dy - result.y);
  return result;
}

function inset(room: Readonly<Box>, result: Box): Box {
  result.left = room.left + MARGIN.side;
  result.right = Math.max(result.left, room.right - MARGIN.side);
  // In a low room the pointer goes over the words above rather than the buttons below.
  result.bottom = room.bottom - MARGIN.bottom;
  result.top = Math.min(result.bottom, room.top + MARGIN.top);
  return result;
}

/** Moves the pointer off the boat: below it, or beside it where there is no room. */
function keepOff(boat: ScreenSpot, spot: ScreenSpot, { left, right, bottom }: Box, result: Aim): void {
  const { side, above, below } = OFF_BOAT;
  const isOver =
    !boat.isBehind &&
    Math.abs(result.x - boat.x) < side &&
    result.y > boat.y - above &&
    result.y < boat.y + below;
  if (!isOver) return;
  if (boat.y + below <= bottom) result.y = Math.min(bottom, boat.y + BELOW_BOAT);
  else {
    const nearer = spot.x < boat.x ? -side : side;
    const [here, there] = [clamp(boat.x + nearer, left, right), clamp(boat.x - nearer, left, right)];
    result.x = Math.abs(here - boat.x) < Math.min(side, Math.abs(there - boat.x)) ? there : here;
  }
}

function upward(dx: number, dy: number): number {
  return Math.atan2(dx, -dy) * DEGREES;
}
