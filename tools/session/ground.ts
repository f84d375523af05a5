import { bearing } from '#race/sim/angles';
import type { TruthTrack } from './truth';

/** Way over the ground about a second of a track: metres a second, and the compass course of it. */
export function overGround({ x, z }: TruthTrack, t: number): { speed: number; course: number } {
  const from = Math.max(0, t - 1);
  const to = Math.min(x.length - 1, t + 1);
  const dx = x[to]! - x[from]!;
  const dz = z[to]! - z[from]!;
  return { speed: Math.sqrt(dx * dx + dz * dz) / (to - from), course: bearing(dx, dz) };
}
