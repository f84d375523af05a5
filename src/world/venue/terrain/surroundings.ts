import type { Mesh } from 'three';
import type { Point, Ring } from '#base/outlines';
import type { Box } from '../shapes/cells';
import { Sheet } from './land';

/** How the land goes on beyond the venue's box, metres. */
const BEYOND = {
  /** Well into the haze, as a multiple of the box. */
  scale: 12,
  /** Between two looks at what the box's edge runs over. */
  step: 25,
  /** Where to look for the venue's own land, as a share of the way to the box's edge: its shore may end a few
   *  metres short of it. */
  inside: 0.998,
  /** Wider water at the edge is a sea and goes on too; narrower water ends soon behind it. */
  widestLake: 1800,
};

/** A stretch of the box's edge, by the distance along it from the north-west corner, clockwise. */
interface Stretch {
  from: number;
  to: number;
  isWater: boolean;
}

/** Level land around a venue whose surroundings are not known, so that its own land does not end in a
 *  straight cliff; null for a venue out at sea. */
export function surroundingLand(box: Box, isWater: (x: number, z: number) => boolean): Mesh | null {
  const edge = new BoxEdge(box);
  const stretches = edge.stretches(isWater);
  if (stretches.every((stretch) => stretch.isWater)) return null;
  const sheet = new Sheet();
  const firstSea = stretches.findIndex(isSea);
  if (firstSea < 0) {
    sheet.add(edge.far(0, edge.length), [stretches.flatMap((stretch) => edge.shore(stretch))]);
    return sheet.mesh('land');
  }
  let coast: Stretch[] = [];
  for (const stretch of [...stretches.slice(firstSea + 1), ...stretches.slice(0, firstSea + 1)]) {
    if (!isSea(stretch)) {
      coast.push(stretch);
      continue;
    }
    if (coast.length) {
      const shore = coast.flatMap((part) => edge.shore(part));
      const { from } = coast[0]!;
      // Past the start of the edge its distances begin anew.
      const to = from + coast.reduce((sum, part) => sum + part.to - part.from, 0);
      sheet.add([...shore, ...edge.far(from, to).reverse()], []);
    }
    coast = [];
  }
  return sheet.mesh('land');
}

function isSea({ isWater, from, to }: Stretch): boolean {
  return isWater && to - from > BEYOND.widestLake;
}

class BoxEdge {
  readonly length: number;
  private readonly corners: Ring;
  private readonly center: Point;

  constructor([x0, z0, x1, z1]: Box) {
    this.corners = [
      [x0, z0],
      [x1, z0],
      [x1, z1],
      [x0, z1],
    ];
    this.center = [(x0 + x1) / 2, (z0 + z1) / 2];
    this.length = 2 * (x1 - x0 + z1 - z0);
  }

  /** Land and water in turn along the whole edge. */
  stretches(isWater: (x: number, z: number) => boolean): Stretch[] {
    const wet = (s: number) => {
      const [x, z] = this.point(s, BEYOND.inside);
      return isWater(x, z);
    };
    const changes: number[] = [];
    for (let s = 0; s < this.length; s += BEYOND.step) {
      const next = Math.min(this.length, s + BEYOND.step);
      if (wet(s) !== wet(next)) changes.push(change(wet, s, next));
    }
    if (!changes.length) return [{ from: 0, to: this.length, isWater: wet(0) }];
    return changes.map((from, i) => {
      const to = changes[i + 1] ?? changes[0]! + this.length;
      return { from, to, isWater: wet((from + to) / 2) };
    });
  }

  /** Where the outer land begins: the box's edge, or the far shore of a lake that reaches over it. */
  shore({ from, to, isWater }: Stretch): Ring {
    if (!isWater) return this.along(from, to, 1);
    const shore: Ring = [];
    const [cx, cz] = this.center;
    for (let s = from; s < to; s += BEYOND.step) {
      const [x, z] = this.point(s, 1);
      const bay = ((to - from) / 2) * Math.sin((Math.PI * (s - from)) / (to - from));
      const share = bay / Math.hypot(x - cx, z - cz);
      shore.push([x + (x - cx) * share, z + (z - cz) * share]);
    }
    return shore;
  }

  far(from: number, to: number): Ring {
    return this.along(from, to, BEYOND.scale);
  }

  private along(from: number, to: number, scale: number): Ring {
    const ring = [this.point(from, scale)];
    let corner = 0;
    for (let lap = 0; lap < 2; lap++) {
      for (let i = 0; i < 4; i++) {
        if (corner > from && corner < to) ring.push(this.point(corner, scale));
        corner += this.side(i);
      }
    }
    ring.push(this.point(to, scale));
    return ring;
  }

  private side(i: number): number {
    const [ax, az] = this.corners[i]!;
    const [bx, bz] = this.corners[(i + 1) % 4]!;
    return Math.abs(bx - ax) + Math.abs(bz - az);
  }

  /** The point `s` metres along the edge, of the box scaled about its middle. */
  private point(s: number, scale: number): Point {
    let left = s % this.length;
    let i = 0;
    while (left > this.side(i)) left -= this.side(i++);
    const share = left / this.side(i);
    const [ax, az] = this.corners[i]!;
    const [bx, bz] = this.corners[(i + 1) % 4]!;
    const [cx, cz] = this.center;
    return [cx + (ax + (bx - ax) * share - cx) * scale, cz + (az + (bz - az) * share - cz) * scale];
  }
}

function change(isWet: (s: number) => boolean, low: number, high: number): number {
  const wasWet = isWet(low);
  let [from, to] = [low, high];
  while (to - from > 0.5) {
    const middle = (from + to) / 2;
    if (isWet(middle) === wasWet) from = middle;
    else to = middle;
  }
  return (from + to) / 2;
}
