import {
  between,
  counterClockwise,
  distance,
  type Frame,
  frame,
  middle,
  type Point,
  type Ring,
} from './plane';

/** A point of a model: metres east, north and up. */
export type Spot = [e: number, n: number, u: number];

type RoofShape = 'flat' | 'gabled' | 'hipped' | 'pyramidal';

/** Rows of openings on a wall: sizes and spacings in metres. */
export interface Openings {
  colour: string;
  w: number;
  h: number;
  /** Between the middles of neighbours. */
  every: number;
  /** Heights of the sills. */
  sills: number[];
  /** Pointed tops instead of straight ones. */
  pointed?: boolean;
}

/** How far drawn openings stand off their wall, so that they never flicker through it. */
const PROUD = 0.12;

/** A hand-made building: facets with flat colours, every one turned outward. Positions are about the
 *  hero's anchor. */
export class Model {
  readonly spots: Spot[] = [];
  readonly colours: string[] = [];
  readonly triangles: [number, number, number][] = [];

  /** A flat facet, its corners counter-clockwise seen from outside; repeated corners count once. */
  facet(colour: string, ...given: Spot[]): void {
    const corners = given.filter((spot, k) => !same(spot, given[(k + 1) % given.length]!));
    if (corners.length < 3) return;
    const first = this.spots.length;
    for (const corner of corners) {
      this.spots.push(corner);
      this.colours.push(colour);
    }
    for (let k = 1; k + 1 < corners.length; k++) this.triangles.push([first, first + k, first + k + 1]);
  }

  /** Upright walls on a convex outline, with a flat top unless a roof follows. */
  walls(outline: Ring, foot: number, top: number, colour: string, openings?: Openings): void {
    const ring = counterClockwise(outline);
    ring.forEach((a, k) => {
      const b = ring[(k + 1) % ring.length]!;
      this.facet(colour, [...a, foot], [...b, foot], [...b, top], [...a, top]);
      if (openings) this.openings(a, b, foot, openings);
    });
  }

  lid(outline: Ring, height: number, colour: string): void {
    this.facet(colour, ...counterClockwise(outline).map(([x, y]): Spot => [x, y, height]));
  }

  block(outline: Ring, foot: number, top: number, wall: string, lid = wall, openings?: Openings): void {
    this.walls(outline, foot, top, wall, openings);
    this.lid(outline, top, lid);
  }

  /** Openings in rows along a wall that runs from a to b with its outside to the right. */
  openings(a: Point, b: Point, foot: number, style: Openings): void {
    const length = distance(a, b);
    const count = Math.floor((length - style.w) / style.every) + (length > style.w * 1.6 ? 1 : 0);
    if (count < 1) return;
    const out: Point = [((b[1] - a[1]) / length) * PROUD, ((a[0] - b[0]) / length) * PROUD];
    const at = (s: number, u: number): Spot => {
      const [x, y] = between(a, b, s / length);
      return [x + out[0], y + out[1], u];
    };
    for (let k = 0; k < count; k++) {
      const mid = length / 2 + (k - (count - 1) / 2) * style.every;
      const [left, right] = [mid - style.w / 2, mid + style.w / 2];
      for (const sill of style.sills) {
        const low = foot + sill;
        const high = low + style.h;
        const shoulder = style.pointed ? high - style.w * 0.6 : high;
        const head = style.pointed ? [at(mid, high)] : [];
        this.facet(
          style.colour,
          at(left, low),
          at(right, low),
          at(right, shoulder),
          ...head,
          at(left, shoulder),
        );
      }
    }
  }

  /** A rectangular building in a frame: u across, v along; its ridge runs along v. */
  house(
    at: Frame,
    [u0, v0, u1, v1]: [number, number, number, number],
    { foot, top, rise, roof, wall, tile, openings, eaves = 0.4 }: HouseShape,
  ): void {
    const ring = at.ring([
      [u0, v0],
      [u1, v0],
      [u1, v1],
      [u0, v1],
    ]);
    this.walls(ring, foot, top, wall, openings);
    if (roof === 'flat') {
      this.lid(ring, top, tile);
      return;
    }
    const mid = (u0 + u1) / 2;
    const inset =
      roof === 'gabled' ? 0 : roof === 'hipped' ? Math.min((u1 - u0) / 2, (v1 - v0) / 2) : (v1 - v0) / 2;
    const spot = (u: number, v: number, h: number): Spot => [...at.point(u, v), h];
    const low = top - (eaves * rise) / ((u1 - u0) / 2);
    const over = roof === 'gabled' ? 0 : eaves;
    const [west, east, south, north] = [u0 - eaves, u1 + eaves, v0 - over, v1 + over];
    const ridge0 = spot(mid, v0 + inset, top + rise);
    const ridge1 = spot(mid, v1 - inset, top + rise);
    this.facet(tile, spot(east, south, low), spot(east, north, low), ridge1, ridge0);
    this.facet(tile, spot(west, north, low), spot(west, south, low), ridge0, ridge1);
    const ends = roof === 'gabled' ? wall : tile;
    const [endWest, endEast, endLow] = roof === 'gabled' ? [u0, u1, top] : [west, east, low];
    this.facet(ends, spot(endWest, south, endLow), spot(endEast, south, endLow), ridge0);
    this.facet(ends, spot(endEast, north, endLow), spot(endWest, north, endLow), ridge1);
  }

  /** A pointed roof over a convex outline, reaching over its walls. */
  spire(outline: Ring, foot: number, rise: number, colour: string, eaves = 0.4): void {
    const ring = counterClockwise(outline);
    const [x, y] = middle(ring);
    const wide = ring.map((p) => between([x, y], p, 1 + eaves / Math.max(0.1, distance([x, y], p))));
    wide.forEach((a, k) => {
      this.facet(colour, [...a, foot], [...wide[(k + 1) % wide.length]!, foot], [x, y, foot + rise]);
    });
  }

  /** A pointed shape with a smooth skin and few corners, for things that stand about by the dozen. */
  cone(foot: Spot[], top: Spot, colour: string): void {
    const first = this.spots.length;
    this.spots.push(...foot, top);
    for (let k = 0; k <= foot.length; k++) this.colours.push(colour);
    foot.forEach((_, k) => {
      this.triangles.push([first + k, first + ((k + 1) % foot.length), first + foot.length]);
    });
  }

  /** A turned shape: [radius, height, colour of the band above it] from the foot up; smooth round its sides. */
  turned([x, y]: Point, sides: number, profile: [r: number, u: number, colour?: string][], turn = 0): void {
    const round = sides > 8;
    const spot = (r: number, u: number, k: number): Spot => {
      const angle = ((k + turn) * 2 * Math.PI) / sides;
      return [x + r * Math.cos(angle), y + r * Math.sin(angle), u];
    };
    let colour = '#ffffff';
    for (let band = 0; band + 1 < profile.length; band++) {
      const [r0, u0, own] = profile[band]!;
      const [r1, u1] = profile[band + 1]!;
      colour = own ?? colour;
      if (round) this.smoothBand(sides, colour, (k) => [spot(r0, u0, k), spot(r1, u1, k)]);
      else this.facetBand(sides, colour, (k) => [spot(r0, u0, k), spot(r1, u1, k)]);
    }
  }

  private facetBand(sides: number, colour: string, edge: (k: number) => [Spot, Spot]): void {
    for (let k = 0; k < sides; k++) {
      const [low0, high0] = edge(k);
      const [low1, high1] = edge(k + 1);
      this.facet(colour, low0, low1, high1, high0);
    }
  }

  private smoothBand(sides: number, colour: string, edge: (k: number) => [Spot, Spot]): void {
    const first = this.spots.length;
    for (let k = 0; k < sides; k++) {
      this.spots.push(...edge(k));
      this.colours.push(colour, colour);
    }
    for (let k = 0; k < sides; k++) {
      const low0 = first + 2 * k;
      const low1 = first + 2 * ((k + 1) % sides);
      if (!same(this.spots[low0]!, this.spots[low1]!)) this.triangles.push([low0, low1, low1 + 1]);
      if (!same(this.spots[low0 + 1]!, this.spots[low1 + 1]!))
        this.triangles.push([low0, low1 + 1, low0 + 1]);
    }
  }

  /** A straight bar between two spots, as thick as it is wide. */
  bar(from: Spot, to: Spot, thick: number, colour: string): void {
    const dir: Spot = [to[0] - from[0], to[1] - from[1], to[2] - from[2]];
    const flat = Math.hypot(dir[0], dir[1]);
    const side: Spot = flat < 1e-6 ? [1, 0, 0] : [-dir[1] / flat, dir[0] / flat, 0];
    const length = Math.hypot(...dir);
    const up: Spot = [
      (dir[1] * side[2] - dir[2] * side[1]) / length,
      (dir[2] * side[0] - dir[0] * side[2]) / length,
      (dir[0] * side[1] - dir[1] * side[0]) / length,
    ];
    const corner = (end: Spot, s: number, u: number): Spot => {
      const move = (k: 0 | 1 | 2) => end[k] + (side[k] * s + up[k] * u) * (thick / 2);
      return [move(0), move(1), move(2)];
    };
    const round = [
      [1, 1],
      [-1, 1],
      [-1, -1],
      [1, -1],
    ] as const;
    round.forEach(([s0, u0], k) => {
      const [s1, u1] = round[(k + 1) % 4]!;
      this.facet(colour, corner(from, s0, u0), corner(from, s1, u1), corner(to, s1, u1), corner(to, s0, u0));
    });
  }

  /** Two slopes that meet over a line on the ground: a hedge, a row of vines, a boat's cover. */
  tent(from: Spot, to: Spot, wide: number, rise: number, colour: string): void {
    const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
    const [x, y] = [((to[1] - from[1]) / length) * wide, ((from[0] - to[0]) / length) * wide];
    const beside = ([e, n, u]: Spot, side: 1 | -1): Spot => [e + (x * side) / 2, n + (y * side) / 2, u - 0.3];
    const above = ([e, n, u]: Spot): Spot => [e, n, u + rise];
    this.facet(colour, beside(from, 1), beside(to, 1), above(to), above(from));
    this.facet(colour, beside(to, -1), beside(from, -1), above(from), above(to));
  }

  get top(): number {
    return this.spots.reduce((top, spot) => Math.max(top, spot[2]), 0);
  }
}

interface HouseShape {
  foot: number;
  top: number;
  /** Of the roof over the walls. */
  rise: number;
  roof: RoofShape;
  wall: string;
  tile: string;
  openings?: Openings;
  eaves?: number;
}

/** A frame about a hero's own anchor. */
export function heroFrame(bearing: number, at: Point = [0, 0]): Frame {
  return frame(at, bearing);
}

function same(a: Spot, b: Spot): boolean {
  return Math.abs(a[0] - b[0]) + Math.abs(a[1] - b[1]) + Math.abs(a[2] - b[2]) < 1e-6;
}
