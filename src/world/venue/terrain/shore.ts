import type { Projector } from '#base/geo';
import type { Point, Ring } from '#base/outlines';
import type { PackLand } from '../files/decode';
import { insidePoly, type OutlinePoly, ringBox } from '../shapes/rings';

/** What tells land from water around a session. */
export interface Shoreline {
  /** The service's water outline; it reaches far, but is rough. */
  coarse: OutlinePoly[];
  /** The venue's exact land, which holds inside its box. */
  pack: PackLand | null;
  inBox(x: number, z: number): boolean;
  /** Whether anything about the shore is known. */
  any: boolean;
  isWater(x: number, z: number): boolean;
}

/** The service's answer for the water around a session; holes are islands. */
export interface WaterArea {
  features?: { geometry?: { type: string; coordinates: unknown } | null }[];
}

/** Positions of a closed ring that still encloses something. */
const LEAST_POSITIONS = 4;

export function isWater(x: number, z: number, rings: readonly OutlinePoly[]): boolean {
  return rings.some((poly) => insidePoly(x, z, poly));
}

export function makeShore(coarse: OutlinePoly[], pack: PackLand | null): Shoreline {
  const inWater = polygonTest(coarse);
  const onLand = polygonTest(pack?.polys ?? []);
  const box = pack?.box;
  const inBox = (x: number, z: number) =>
    box !== undefined && x >= box[0] && z >= box[1] && x <= box[2] && z <= box[3];
  return {
    coarse,
    pack,
    inBox,
    any: coarse.length > 0 || pack !== null,
    isWater: (x, z) => (inBox(x, z) ? !onLand(x, z) : inWater(x, z)),
  };
}

export function waterRings(area: WaterArea, proj: Projector): OutlinePoly[] {
  const polygons = (area.features ?? []).flatMap(({ geometry }) => {
    if (geometry?.type === 'Polygon') return [geometry.coordinates as Point[][]];
    return geometry?.type === 'MultiPolygon' ? (geometry.coordinates as Point[][][]) : [];
  });
  return polygons.flatMap((rings) => {
    const [outer, ...holes] = rings.map((ring) =>
      ring.map(([lon, lat]) => proj.toXZ(lat, lon)).filter((point) => point.every(Number.isFinite)),
    );
    if (!outer || outer.length < LEAST_POSITIONS) return [];
    return [{ outer, holes: holes.filter((hole) => hole.length >= LEAST_POSITIONS), box: ringBox(outer) }];
  });
}

/** How near its ends lie to the box's edge when a stretch of outline is only the cut along it, metres. */
const EDGE_TOLERANCE = 0.5;

/** Exact land is cut off at the venue's box, and that cut is no shore. */
export function isBoxEdge([ax, az]: Point, [bx, bz]: Point, [x0, z0, x1, z1]: PackLand['box']): boolean {
  const liesAt = (a: number, b: number, edge: number) =>
    Math.abs(a - edge) <= EDGE_TOLERANCE && Math.abs(b - edge) <= EDGE_TOLERANCE;
  return liesAt(ax, bx, x0) || liesAt(ax, bx, x1) || liesAt(az, bz, z0) || liesAt(az, bz, z1);
}

/** Answers as `isWater` does, but looks only at the edges on a point's own height: a venue asks for tens of
 *  thousands of points on rings of thousands of edges. */
function polygonTest(polys: readonly OutlinePoly[]): (x: number, z: number) => boolean {
  const banded = polys.map(({ outer, holes, box }) => ({
    box,
    outer: ringTest(outer),
    holes: holes.map(ringTest),
  }));
  return (x, z) =>
    banded.some(
      ({ box, outer, holes }) =>
        x >= box[0] &&
        z >= box[1] &&
        x <= box[2] &&
        z <= box[3] &&
        outer(x, z) &&
        !holes.some((hole) => hole(x, z)),
    );
}

const EDGES_PER_BAND = 4;

function ringTest(ring: Ring): (x: number, z: number) => boolean {
  const [, low, , high] = ringBox(ring);
  const count = Math.max(1, Math.ceil(ring.length / EDGES_PER_BAND));
  const bandOf = (z: number) => Math.min(count - 1, Math.floor(((z - low) / (high - low || 1)) * count));
  const bands: Ring[][] = Array.from({ length: count }, () => []);
  let previous = ring[ring.length - 1];
  for (const point of ring) {
    const last = bandOf(Math.max(point[1], previous![1]));
    for (let band = bandOf(Math.min(point[1], previous![1])); band <= last; band++) {
      bands[band]!.push([point, previous!]);
    }
    previous = point;
  }
  return (x, z) => {
    if (!(z >= low && z <= high)) return false;
    let inside = false;
    for (const edge of bands[bandOf(z)]!) {
      const [x1, z1] = edge[0]!;
      const [x2, z2] = edge[1]!;
      if (z1 > z !== z2 > z && x < ((x2 - x1) * (z - z1)) / (z2 - z1) + x1) inside = !inside;
    }
    return inside;
  };
}
