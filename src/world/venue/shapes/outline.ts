import { ShapeUtils, Vector2 } from 'three';
import type { Point, Ring } from '#base/outlines';

/** Plane geometry of building outlines and land, in scene metres [x, z]. */

export interface OrientedBox {
  center: Point;
  /** Unit vector of the long side. */
  axis: Point;
  length: number;
  width: number;
  hullArea: number;
}

/** Twice-counted corners make no difference; positive for a ring running from x toward z. */
export function signedArea(ring: Ring): number {
  let sum = 0;
  let previous = ring[ring.length - 1];
  for (const point of ring) {
    sum += previous![0] * point[1] - point[0] * previous![1];
    previous = point;
  }
  return sum / 2;
}

/** Convex hull; fewer than 3 points come back sorted. */
export function hull(points: readonly Point[]): Ring {
  const sorted = [...points].sort((a, b) => a[0] - b[0] || a[1] - b[1]);
  if (sorted.length < 3) return sorted;
  const lower = hullChain(sorted);
  const upper = hullChain(sorted.reverse());
  return [...lower.slice(0, -1), ...upper.slice(0, -1)];
}

function hullChain(sorted: Ring): Ring {
  const chain: Ring = [];
  for (const point of sorted) {
    while (chain.length > 1 && turn(chain[chain.length - 2]!, chain[chain.length - 1]!, point) <= 0) {
      chain.pop();
    }
    chain.push(point);
  }
  return chain;
}

function turn(a: Point, b: Point, c: Point): number {
  return (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0]);
}

/** The smallest box around a ring, whichever way it is turned; null for a ring without an edge. */
export function orientedBox(ring: Ring): OrientedBox | null {
  const corners = hull(ring);
  const hullArea = Math.abs(signedArea(corners));
  let smallest = Infinity;
  let best: OrientedBox | null = null;
  for (let i = 0; i < corners.length; i++) {
    const from = corners[i]!;
    const to = corners[(i + 1) % corners.length]!;
    const edge = Math.hypot(to[0] - from[0], to[1] - from[1]);
    if (edge < 1e-6) continue;
    const along: Point = [(to[0] - from[0]) / edge, (to[1] - from[1]) / edge];
    const across: Point = [-along[1], along[0]];
    const [s0, s1] = extent(corners, along);
    const [t0, t1] = extent(corners, across);
    const area = (s1 - s0) * (t1 - t0);
    if (area >= smallest) continue;
    smallest = area;
    const s = (s0 + s1) / 2;
    const t = (t0 + t1) / 2;
    const isLongAlong = s1 - s0 >= t1 - t0;
    best = {
      center: [s * along[0] + t * across[0], s * along[1] + t * across[1]],
      axis: isLongAlong ? along : across,
      length: Math.max(s1 - s0, t1 - t0),
      width: Math.min(s1 - s0, t1 - t0),
      hullArea,
    };
  }
  return best;
}

function extent(points: Ring, [ux, uz]: Point): [low: number, high: number] {
  let low = Infinity;
  let high = -Infinity;
  for (const [x, z] of points) {
    const at = x * ux + z * uz;
    low = Math.min(low, at);
    high = Math.max(high, at);
  }
  return [low, high];
}

/** Cuts a ring with holes into triangles; `faces` holds three indices into `points` for each, facing up. */
export function triangulate(outer: Ring, holes: readonly Ring[]): { points: Ring; faces: number[] } {
  const [outline, ...inner] = [outer, ...holes].map(opened);
  const corners = (ring: Ring) => ring.map(([x, z]) => new Vector2(x, z));
  const points = [outline!, ...inner].flat();
  const faces: number[] = [];
  for (const face of ShapeUtils.triangulateShape(corners(outline!), inner.map(corners))) {
    const [a, b, c] = face as [number, number, number];
    if (turn(points[a]!, points[b]!, points[c]!) > 0) faces.push(a, c, b);
    else faces.push(a, b, c);
  }
  return { points, faces };
}

/** Without the last point when it repeats the first, as the triangulation wants it. */
function opened(ring: Ring): Ring {
  const first = ring[0];
  const last = ring[ring.length - 1];
  const isClosed = ring.length > 1 && first![0] === last![0] && first![1] === last![1];
  return isClosed ? ring.slice(0, -1) : ring;
}
