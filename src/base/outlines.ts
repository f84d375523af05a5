/**
 * Outlines as the venues' files hold them: whole decimetres east and north of the file's own centre, a
 * ring's first pair a point and every further pair the step from the one before.
 */
import type { Projector } from './geo';

export type Point = [x: number, y: number];
export type Ring = Point[];
export type StepRing = readonly number[];

/** What is read here of a venue pack. */
export interface ShorePack {
  center: readonly [lat: number, lon: number];
  /** Degrees. */
  bbox: readonly [west: number, south: number, east: number, north: number];
  /** Polygons, each its outline and then its holes. */
  land?: readonly (readonly StepRing[])[];
}

interface OutlineReader {
  /** The file's centre in the scene, and what a metre east of it is there. */
  ox: number;
  oz: number;
  sx: number;
  /** Decimetres east and north of the file's centre to scene metres. */
  point: (east: number, north: number) => Point;
  ring: (coded: StepRing) => Ring;
}

export function outlineReader([lat, lon]: readonly [number, number], projector: Projector): OutlineReader {
  const [ox, oz] = projector.toXZ(lat, lon);
  const sx = Math.cos((projector.lat0 * Math.PI) / 180) / Math.cos((lat * Math.PI) / 180);
  const point = (east: number, north: number): Point => [
    toCentimetre(ox + (east / 10) * sx),
    toCentimetre(oz - north / 10),
  ];
  return { ox, oz, sx, point, ring: (coded) => decodeRing(coded).map(([east, north]) => point(east, north)) };
}

/** The ring's points, still in the file's decimetres. */
export function decodeRing(coded: StepRing): Ring {
  const ring: Ring = [];
  let x = 0;
  let y = 0;
  for (let k = 0; k + 1 < coded.length; k += 2) {
    x += coded[k]!;
    y += coded[k + 1]!;
    ring.push([x, y]);
  }
  return ring;
}

/** A pack's land in the scene; null for a pack without a shore. */
export function decodeLandPolys({ center, land }: ShorePack, projector: Projector): Ring[][] | null {
  if (!land) return null;
  const { ring } = outlineReader(center, projector);
  return land.map((rings) => rings.map(ring));
}

/** The pack's box in the scene. */
export function packBox(
  { bbox }: Pick<ShorePack, 'bbox'>,
  projector: Projector,
): [x0: number, z0: number, x1: number, z1: number] {
  const [west, south, east, north] = bbox;
  const [x0, z1] = projector.toXZ(south, west);
  const [x1, z0] = projector.toXZ(north, east);
  return [toCentimetre(x0), toCentimetre(z0), toCentimetre(x1), toCentimetre(z1)];
}

/** Browsers' cosines differ in their last digits, and with them where a projector puts a point. Rounded, the
 *  shore is the same on every device, and so is a race that sails along it. */
export function toCentimetre(metres: number): number {
  // Adding 0 turns -0 into 0.
  return Math.round(metres * 100) / 100 + 0;
}
