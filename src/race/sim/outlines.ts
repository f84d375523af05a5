import type { Projector } from '#base/geo';
import { RADIANS } from './angles';
import { cos } from './exactmath';
import type { Pair } from './types';

/** A venue file's ring: the first pair a point, every further pair the step from the one before; decimetres. */
export type StepRing = readonly number[];

export interface OutlineReader {
  /** Decimetres east and north of the file's centre to scene metres. */
  point: (east: number, north: number) => Pair;
  ring: (coded: StepRing) => Pair[];
}

/** Reads the outlines of a file that is drawn about its own centre (latitude, longitude). */
export function outlineReader([lat, lon]: readonly [number, number], projector: Projector): OutlineReader {
  const [ox, oz] = projector.toXZ(lat, lon);
  const stretch = cos(projector.lat0 * RADIANS) / cos(lat * RADIANS);
  const point = (east: number, north: number): Pair => [ox + (east / 10) * stretch, oz - north / 10];
  const ring = (coded: StepRing): Pair[] => {
    const points: Pair[] = [];
    let east = 0;
    let north = 0;
    for (let i = 0; i + 1 < coded.length; i += 2) {
      east += coded[i]!;
      north += coded[i + 1]!;
      points.push(point(east, north));
    }
    return points;
  };
  return { point, ring };
}
