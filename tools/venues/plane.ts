/** Plane geometry in metres about a venue's centre: x east, y north. Rings are open. */
import { distanceToSegment } from '#base/segment';
import type { Point, Ring } from '#world/venue/files';
import { signedArea } from '#world/venue/shapes/outline';

export type { Point, Ring } from '#world/venue/files';
/** A counter-clockwise ring's area is above 0, and a hull is one. */
export { hull, signedArea } from '#world/venue/shapes/outline';

const METRES_PER_DEGREE = (6371008.8 * Math.PI) / 180;

/** Turns map degrees into a venue's metres and back. */
export interface Plane {
  center: Point;
  at(lat: number, lon: number): Point;
  degrees(x: number, y: number): Point;
}

export function planeAbout(lat0: number, lon0: number): Plane {
  const perLon = METRES_PER_DEGREE * Math.cos((lat0 * Math.PI) / 180);
  return {
    center: [lat0, lon0],
    at: (lat, lon) => [(lon - lon0) * perLon, (lat - lat0) * METRES_PER_DEGREE],
    degrees: (x, y) => [lat0 + y / METRES_PER_DEGREE, lon0 + x / perLon],
  };
}

/** A place with a heading: u to its right, v ahead, the heading a compass bearing in degrees. */
export interface Frame {
  point(u: number, v: number): Point;
  ring(points: Ring): Ring;
}

export function frame([x, y]: Point, bearing: number): Frame {
  const sin = Math.sin((bearing * Math.PI) / 180);
  const cos = Math.cos((bearing * Math.PI) / 180);
  const point = (u: number, v: number): Point => [x + u * cos + v * sin, y - u * sin + v * cos];
  return { point, ring: (points) => points.map(([u, v]) => point(u, v)) };
}

/** Points as a drawing notes them: "960 900, 840 560". */
export function path(text: string): Ring {
  return text.split(',').map((point): Point => {
    const [x, y, ...more] = point.trim().split(/\s+/).map(Number);
    if (more.length || !Number.isFinite(x) || !Number.isFinite(y)) throw new Error(`no point: "${point}"`);
    return [x!, y!];
  });
}

/** Several paths, each ended by a semicolon but the last. */
export function paths(text: string): Ring[] {
  return text.split(';').map(path);
}

export function box(x0: number, y0: number, x1: number, y1: number): Ring {
  return [
    [x0, y0],
    [x1, y0],
    [x1, y1],
    [x0, y1],
  ];
}

/** A rectangle w wide and d deep, centred. */
export function rectangle(w: number, d: number, x = 0, y = 0): Ring {
  return box(x - w / 2, y - d / 2, x + w / 2, y + d / 2);
}

export function circle(r: number, sides: number, x = 0, y = 0): Ring {
  return Array.from({ length: sides }, (_, k) => {
    const angle = ((k + 0.5) * 2 * Math.PI) / sides;
    return [x + r * Math.cos(angle), y + r * Math.sin(angle)];
  });
}

export function counterClockwise(ring: Ring): Ring {
  return signedArea(ring) < 0 ? [...ring].reverse() : ring;
}

export function middle(ring: Ring): Point {
  const sum = ring.reduce<Point>(([sx, sy], [x, y]) => [sx + x, sy + y], [0, 0]);
  return [sum[0] / ring.length, sum[1] / ring.length];
}

export function distance([ax, ay]: Point, [bx, by]: Point): number {
  return Math.hypot(bx - ax, by - ay);
}

export function between(a: Point, b: Point, f: number): Point {
  return [a[0] + (b[0] - a[0]) * f, a[1] + (b[1] - a[1]) * f];
}

export function toSegment([x, y]: Point, a: Point, b: Point): number {
  return distanceToSegment(x, y, a, b);
}

/** Whether two segments cross or touch. */
export function segmentsMeet(a: Point, b: Point, c: Point, d: Point): boolean {
  return turn(a, b, c) * turn(a, b, d) <= 0 && turn(c, d, a) * turn(c, d, b) <= 0;
}

/** 1 when r lies to the left of the line from p to q, -1 to the right. */
function turn(p: Point, q: Point, r: Point): number {
  return Math.sign((q[0] - p[0]) * (r[1] - p[1]) - (q[1] - p[1]) * (r[0] - p[0]));
}

export function segmentGap(a: Point, b: Point, c: Point, d: Point): number {
  if (segmentsMeet(a, b, c, d)) return 0;
  return Math.min(toSegment(a, c, d), toSegment(b, c, d), toSegment(c, a, b), toSegment(d, a, b));
}

/** A smooth curve through the points (centripetal enough for hand-drawn spacing). */
export function smooth(points: Ring, spacing = 12, closed = true): Ring {
  const n = points.length;
  const pick = (k: number) => points[closed ? (k + n) % n : Math.max(0, Math.min(n - 1, k))]!;
  const curve: Ring = [];
  for (let k = 0; k < (closed ? n : n - 1); k++) {
    const [p0, p1, p2, p3] = [pick(k - 1), pick(k), pick(k + 1), pick(k + 2)];
    const steps = Math.max(1, Math.round(distance(p1, p2) / spacing));
    for (let s = 0; s < steps; s++) {
      const t = s / steps;
      const mix = (i: 0 | 1) =>
        0.5 *
        (2 * p1[i] +
          (p2[i] - p0[i]) * t +
          (2 * p0[i] - 5 * p1[i] + 4 * p2[i] - p3[i]) * t * t +
          (3 * p1[i] - p0[i] - 3 * p2[i] + p3[i]) * t * t * t);
      curve.push([mix(0), mix(1)]);
    }
  }
  if (!closed) curve.push(points[n - 1]!);
  return curve;
}

/** Cuts a convex ring down to the side of a line where (p - at)·normal is at most 0. */
function cutConvex(ring: Ring, at: Point, normal: Point): Ring {
  const depth = (p: Point) => (p[0] - at[0]) * normal[0] + (p[1] - at[1]) * normal[1];
  const kept: Ring = [];
  ring.forEach((p, k) => {
    const q = ring[(k + 1) % ring.length]!;
    const dp = depth(p);
    const dq = depth(q);
    if (dp <= 0) kept.push(p);
    if (dp < 0 !== dq < 0 && dp !== dq) kept.push(between(p, q, dp / (dp - dq)));
  });
  return kept.filter((p, k) => distance(p, kept[(k + 1) % kept.length]!) > 0.05);
}

/** A convex counter-clockwise ring with every edge moved inward; empty when nothing is left. */
export function insetConvex(ring: Ring, by: number): Ring {
  let left = ring;
  ring.forEach((a, k) => {
    const b = ring[(k + 1) % ring.length]!;
    const length = distance(a, b);
    if (length < 0.05 || left.length < 3) return;
    const outward: Point = [(b[1] - a[1]) / length, (a[0] - b[0]) / length];
    left = cutConvex(left, [a[0] - outward[0] * by, a[1] - outward[1] * by], outward);
  });
  return left.length < 3 ? [] : left;
}

/** Moves a convex ring's points away from its middle. */
export function grow(ring: Ring, by: number): Ring {
  const [cx, cy] = middle(ring);
  return ring.map(([x, y]) => {
    const r = Math.hypot(x - cx, y - cy);
    return [x + ((x - cx) / r) * by, y + ((y - cy) / r) * by];
  });
}

/** Drops points that lie within a tolerance of the line through their neighbours. */
export function simplify(line: Ring, tolerance: number): Ring {
  const keep = new Uint8Array(line.length);
  keep[0] = keep[line.length - 1] = 1;
  const spans: [number, number][] = [[0, line.length - 1]];
  for (let span = spans.pop(); span; span = spans.pop()) {
    const [from, to] = span;
    let worst = tolerance;
    let at = -1;
    for (let k = from + 1; k < to; k++) {
      const off = toSegment(line[k]!, line[from]!, line[to]!);
      if (off > worst) {
        worst = off;
        at = k;
      }
    }
    if (at < 0) continue;
    keep[at] = 1;
    spans.push([from, at], [at, to]);
  }
  return line.filter((_, k) => keep[k]);
}

/** Whether a ring crosses itself or folds back; bucketed, so long shores are quick too. */
export function crossesItself(ring: Ring): boolean {
  const cell = 30;
  const buckets = new Map<string, number[]>();
  for (let k = 0; k < ring.length; k++) {
    const a = ring[k]!;
    const b = ring[(k + 1) % ring.length]!;
    for (let i = Math.floor(Math.min(a[0], b[0]) / cell); i <= Math.max(a[0], b[0]) / cell; i++) {
      for (let j = Math.floor(Math.min(a[1], b[1]) / cell); j <= Math.max(a[1], b[1]) / cell; j++) {
        const key = `${i},${j}`;
        const others = buckets.get(key) ?? [];
        for (const o of others) {
          const apart = Math.min(Math.abs(o - k), ring.length - Math.abs(o - k));
          if (apart > 1 && segmentsMeet(a, b, ring[o]!, ring[(o + 1) % ring.length]!)) return true;
        }
        buckets.set(key, [...others, k]);
      }
    }
  }
  return false;
}
