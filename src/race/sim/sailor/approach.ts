import { clamp } from '#base/numbers';
import { dirOf } from '../angles';
import { hullGap } from '../judge';
import type { Pair, Point, RuleBoat } from '../types';

/** How two boats pass each other if both hold their courses. */
interface Approach {
  /** Seconds to the closest approach, and the metres between their centres then. */
  tmin: number;
  cpa: number;
  /** Negative while they come closer. */
  closing: number;
}

/** Relative speeds below this, (m/s)², bring nobody closer. */
const STANDING = 1e-4;

const scratchApproach: Approach = { tmin: 0, cpa: 0, closing: 0 };
const scratchDirA: Pair = [0, 0];
const scratchDirB: Pair = [0, 0];

/** The closest approach within `look` seconds to a boat sailing `hdg` at speed `v`; good until the next call. */
export function approachOf(from: Point, hdg: number, v: number, other: RuleBoat, look: number): Approach {
  const mine = dirOf(hdg, scratchDirA);
  const theirs = dirOf(other.hdg, scratchDirB);
  // By index: destructuring the pairs would make garbage here, for every two boats.
  const wx = theirs[0] * other.v - mine[0] * v;
  const wz = theirs[1] * other.v - mine[1] * v;
  const dx = other.x - from.x;
  const dz = other.z - from.z;
  const speed2 = wx * wx + wz * wz;
  const result = scratchApproach;
  result.closing = dx * wx + dz * wz;
  result.tmin = speed2 > STANDING ? clamp(-result.closing / speed2, 0, look) : 0;
  const cx = dx + wx * result.tmin;
  const cz = dz + wz * result.tmin;
  result.cpa = Math.sqrt(cx * cx + cz * cz);
  return result;
}

const scratchMe = hull();
const scratchOther = hull();

/** Metres between two hulls after so many seconds, this boat sailing `hdg` at speed `v`. */
export function gapAfter(seconds: number, me: RuleBoat, hdg: number, v: number, other: RuleBoat): number {
  return hullGap(
    moved(me, hdg, v, seconds, scratchMe),
    moved(other, other.hdg, other.v, seconds, scratchOther),
  );
}

function moved(boat: RuleBoat, hdg: number, v: number, seconds: number, result: RuleBoat): RuleBoat {
  const [dirX, dirZ] = dirOf(hdg, scratchDirA);
  result.x = boat.x + dirX * v * seconds;
  result.z = boat.z + dirZ * v * seconds;
  result.hdg = hdg;
  result.length = boat.length;
  return result;
}

function hull(): RuleBoat {
  return { id: '', x: 0, z: 0, hdg: 0, twa: 0, v: 0, length: 0, beam: 0 };
}
