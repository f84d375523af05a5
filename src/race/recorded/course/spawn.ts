import { angDiff, wrap360 } from '#base/geo';
import { clamp, median } from '#base/numbers';
import { dirOf } from '#race/sim/angles';
import type { IsWater, Point, RecordedPose, Spawn } from '#race/sim/types';

interface SpawnWish {
  /** Where the wind comes from. */
  twd: number;
  /** The player's hull, m. */
  length: number;
  isWater: IsWater;
}

/** Places beside the boat in the fleet's middle, in hull lengths to leeward of it and ahead. */
const BESIDE: readonly (readonly [leeward: number, ahead: number])[] = [
  [4, 0],
  [6.4, 0],
  [4, -1.5],
  [4, 1.5],
  [0, -4],
  [-4, 0],
  [10, 0],
  [16, 0],
];
/** Rings about that boat, hull lengths, for a fleet on land, in a harbour or in a crowd. */
const RINGS = { first: 2, grows: 1.35, last: 130, points: 16 };
/** Hull lengths: to the nearest boat, of water all about, and at least to each side. */
const ROOM = { boats: 2, about: 3, beside: 1 };
const SPEED = { least: 0.6, most: 4 };
/** Degrees off the wind within which nobody sails, and the heading taken instead. */
const STOPPED = 45;
const CLOSE_HAULED = 55;
/** Hull lengths of open water looked for ahead, and the wind angles tried for them. */
const AHEAD = { hulls: 25, angles: [55, -55, 90, -90, 135, -135] };
const UNKNOWN_TWA = 135;

/** A free place on the water beside the fleet, sailing as it sails; null where there is none. */
export function spawnBeside(poses: readonly RecordedPose[], wish: SpawnWish): Spawn | null {
  if (!poses.length) return null;
  const { twd, length, isWater } = wish;
  const fleet = middleBoat(poses);
  const hdg = headingBeside(fleet.hdg, twd);
  const isFree = ({ x, z }: Point) =>
    isWater(x, z) && poses.every((boat) => Math.hypot(boat.x - x, boat.z - z) >= ROOM.boats * length);
  const hasRoom = (spot: Point) =>
    isFree(spot) && circle(spot, ROOM.about * length, 8).every(({ x, z }) => isWater(x, z));
  const hasSides = (spot: Point) =>
    isFree(spot) && circle(spot, ROOM.beside * length, 4).every(({ x, z }) => isWater(x, z));

  const near = placesBeside(fleet, hdg, wish);
  const far = rings(fleet, length);
  const beside = near.find(hasRoom);
  const spot = beside ?? far.find(hasRoom) ?? near.find(isFree) ?? far.find(hasSides);
  if (!spot) return null;
  const v = near.includes(spot) ? clamp(fleet.sog, SPEED.least, SPEED.most) : SPEED.least;
  return { ...spot, hdg: openHeading(spot, hdg, wish), v };
}

function middleBoat(poses: readonly RecordedPose[]): RecordedPose {
  const x = median(poses.map((pose) => pose.x));
  const z = median(poses.map((pose) => pose.z));
  const away = (pose: Point) => Math.hypot(pose.x - x, pose.z - z);
  return poses.reduce((nearest, pose) => (away(pose) < away(nearest) ? pose : nearest));
}

/** As the boat heads, unless it lies head to wind. */
function headingBeside(heading: number | null, twd: number): number {
  const hdg = heading ?? twd + UNKNOWN_TWA;
  const off = angDiff(twd, hdg);
  if (Math.abs(off) > STOPPED) return wrap360(hdg);
  return wrap360(twd + (off < 0 ? -CLOSE_HAULED : CLOSE_HAULED));
}

function placesBeside(fleet: Point, hdg: number, { twd, length }: SpawnWish): Point[] {
  const [upX, upZ] = dirOf(twd);
  const [aheadX, aheadZ] = dirOf(hdg);
  return BESIDE.map(([leeward, ahead]) => ({
    x: fleet.x + (ahead * aheadX - leeward * upX) * length,
    z: fleet.z + (ahead * aheadZ - leeward * upZ) * length,
  }));
}

function rings(fleet: Point, length: number): Point[] {
  const places: Point[] = [];
  for (let hulls = RINGS.first; hulls <= RINGS.last; hulls *= RINGS.grows) {
    places.push(...circle(fleet, hulls * length, RINGS.points));
  }
  return places;
}

function circle({ x, z }: Point, radius: number, points: number): Point[] {
  return Array.from({ length: points }, (_, k) => {
    const angle = (2 * Math.PI * k) / points;
    return { x: x + Math.cos(angle) * radius, z: z + Math.sin(angle) * radius };
  });
}

/** The fleet's heading, unless the shore is near on it and further off on another. */
function openHeading(spot: Point, hdg: number, { twd, length, isWater }: SpawnWish): number {
  const openAhead = (heading: number) => {
    const [dx, dz] = dirOf(heading);
    let hulls = 0;
    while (hulls < AHEAD.hulls) {
      const metres = (hulls + 1) * length;
      if (!isWater(spot.x + dx * metres, spot.z + dz * metres)) break;
      hulls++;
    }
    return hulls;
  };
  let best = hdg;
  let room = openAhead(hdg);
  for (const angle of AHEAD.angles) {
    if (room === AHEAD.hulls) break;
    const open = openAhead(twd + angle);
    if (open > room) [best, room] = [wrap360(twd + angle), open];
  }
  return best;
}
