import { clamp } from '#base/numbers';
import type { Bridge } from '#base/obstacles';
import type { BoatClass } from '../types';

/** Width of a deck whose file names none, m. */
const USUAL_WIDTH = 8;

/** Metres from a point to a bridge's deck, 0 under it. */
export function bridgeDist({ line: [a, b], width }: Bridge, x: number, z: number): number {
  const dx = b[0] - a[0];
  const dz = b[1] - a[1];
  const length2 = dx * dx + dz * dz;
  const share = length2 > 0 ? clamp(((x - a[0]) * dx + (z - a[1]) * dz) / length2, 0, 1) : 0;
  const offX = x - a[0] - share * dx;
  const offZ = z - a[1] - share * dz;
  return Math.max(0, Math.sqrt(offX * offX + offZ * offZ) - (width || USUAL_WIDTH) / 2);
}

/** The bridges that a class's mast does not fit under. */
export function lowBridges(bridges: readonly Bridge[] | undefined, cls: Pick<BoatClass, 'mastH'>): Bridge[] {
  const fits = ({ clearance }: Bridge) => !Number.isFinite(clearance) || clearance! >= (cls.mastH ?? 0);
  return (bridges ?? []).filter((bridge) => !fits(bridge));
}
