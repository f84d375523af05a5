import type { Point, Ring } from '#base/outlines';

export interface OutlinePoly {
  outer: Ring;
  holes: Ring[];
  /** [min x, min z, max x, max z] of the outer ring. */
  box: [number, number, number, number];
}

/** Even-odd rule: whether an odd number of edges cross the ray from the point toward +x. */
export function insideRing(x: number, y: number, ring: Ring): boolean {
  let inside = false;
  let previous = ring[ring.length - 1];
  for (const point of ring) {
    const [xi, yi] = point;
    const [xp, yp] = previous!;
    if (yi > y !== yp > y && x < ((xp - xi) * (y - yi)) / (yp - yi) + xi) inside = !inside;
    previous = point;
  }
  return inside;
}

export function insidePoly(x: number, y: number, { outer, holes, box }: OutlinePoly): boolean {
  if (!(x >= box[0] && y >= box[1] && x <= box[2] && y <= box[3])) return false;
  return insideRing(x, y, outer) && !holes.some((hole) => insideRing(x, y, hole));
}

/** The area's centroid, or the points' mean for a ring without area. */
export function centroid(ring: Ring): Point {
  const found = areaCentroid(ring);
  if (found) return found;
  const sum = ring.reduce<Point>(([x, z], point) => [x + point[0], z + point[1]], [0, 0]);
  return [sum[0] / ring.length, sum[1] / ring.length];
}

/** Null for a ring without area. */
export function areaCentroid(ring: Ring): Point | null {
  let total = 0;
  let sumX = 0;
  let sumY = 0;
  let previous = ring[ring.length - 1];
  for (const point of ring) {
    const [xp, yp] = previous!;
    const cross = xp * point[1] - point[0] * yp;
    total += cross;
    sumX += (xp + point[0]) * cross;
    sumY += (yp + point[1]) * cross;
    previous = point;
  }
  return Math.abs(total) < 1e-9 ? null : [sumX / (3 * total), sumY / (3 * total)];
}

export function ringBox(ring: Ring): [number, number, number, number] {
  const box: [number, number, number, number] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const [x, y] of ring) {
    box[0] = Math.min(box[0], x);
    box[1] = Math.min(box[1], y);
    box[2] = Math.max(box[2], x);
    box[3] = Math.max(box[3], y);
  }
  return box;
}
