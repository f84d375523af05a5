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

type Box = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>;

/** What the page shows over the picture just now, px. */
export interface Taken {
  /** How far down the texts reach. */
  linesEnd: number;
  /** The close-up of the sail. */
  lens: Box | null;
}

const NOTHING_TAKEN: Taken = { linesEnd: 0, lens: null };

/** The part of the screen that neither instruments nor controls need, px. */
const SAFE = {
  side: 40,
  wide: { top: 150, bottom: 150 },
  narrow: { below: 600, top: 290, topShare: 0.42, bottom: 200 },
  /** A spot so far above or below it is still seen. */
  seen: 60,
};
/** The pointer stands so far below the boat, px. */
const BELOW_BOAT = 64;
/** Its middle keeps so far from texts and lens, px. */
const CLEAR = 34;
/** It hides a spot that is nearer, px. */
const HIDES = 36;
/** Longer than any screen, px. */
const FAR = 1e4;
const DEGREES = 180 / Math.PI;

/** Points from below the boat to a spot that is in view, and to any other from the edge of the safe part. */
export function aim(
  spot: ScreenSpot,
  boat: ScreenSpot,
  width: number,
  height: number,
  result: Aim,
  { linesEnd, lens }: Taken = NOTHING_TAKEN,
): Aim {
  const { side, narrow, wide, seen } = SAFE;
  const isNarrow = width < narrow.below;
  const usualTop = isNarrow ? Math.min(narrow.topShare * height, narrow.top) : wide.top;
  const bottom = height - (isNarrow ? narrow.bottom : wide.bottom);
  const top = Math.min(bottom, Math.max(usualTop, linesEnd + CLEAR));
  const right = width - side;
  const middleX = width / 2;
  const middleY = (top + bottom) / 2;
  const isSeen =
    !spot.isBehind && spot.x > side && spot.x < right && spot.y > top - seen && spot.y < bottom + seen;
  if (isSeen) {
    result.mode = 'boat';
    result.x = boat.isBehind ? middleX : clamp(boat.x, side, right);
    result.y = boat.isBehind ? bottom : clamp(boat.y + BELOW_BOAT, top, bottom);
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
  if (lens && isUnder(lens, result)) result.x = besideIt(lens, width);
  result.angle = upward(middleX + dx - result.x, middleY + dy - result.y);
  return result;
}

function isUnder({ left, right, top, bottom }: Box, { x, y }: Aim): boolean {
  return x > left - CLEAR && x < right + CLEAR && y > top - CLEAR && y < bottom + CLEAR;
}

function besideIt({ left, right }: Box, width: number): number {
  return left + right > width ? left - CLEAR : right + CLEAR;
}

function upward(dx: number, dy: number): number {
  return Math.atan2(dx, -dy) * DEGREES;
}
