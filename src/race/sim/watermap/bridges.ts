import type { Bridge } from '#base/obstacles';
import { distanceToSegment } from '#base/segment';
import type { BoatClass } from '../types';

/** Width of a deck whose file names none, m. */
const USUAL_WIDTH = 8;

/** Metres from a point to a bridge's deck, 0 under it. */
export function bridgeDist({ line: [a, b], width }: Bridge, x: number, z: number): number {
  return Math.max(0, distanceToSegment(x, z, a, b) - (width || USUAL_WIDTH) / 2);
}

/** The bridges that a class's mast does not fit under. */
export function lowBridges(bridges: readonly Bridge[] | undefined, cls: Pick<BoatClass, 'mastH'>): Bridge[] {
  const fits = ({ clearance }: Bridge) => !Number.isFinite(clearance) || clearance! >= (cls.mastH ?? 0);
  return (bridges ?? []).filter((bridge) => !fits(bridge));
}
