import { clamp, dirOf } from '../angles';
import type { Pair, Point, RuleBoat } from '../types';

/** How two boats pass each other if both hold their courses. */
export interface Approach {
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
  const [dirX, dirZ] = dirOf(hdg, scratchDirA);
  const [otherX, otherZ] = dirOf(other.hdg, scratchDirB);
  const wx = otherX * other.v - dirX * v;
  const wz = otherZ * other.v - dirZ * v;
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
