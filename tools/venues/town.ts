import { mulberry32, type Rng } from '#base/rng';
import { insideRing } from '#world/venue/shapes/rings';
import {
  between,
  counterClockwise,
  crossesItself,
  distance,
  frame,
  insetConvex,
  middle,
  type Point,
  type Ring,
  rectangle,
  segmentGap,
  segmentsMeet,
  signedArea,
} from './plane';
import type { Shore } from './shore';

/** One building or a part of one, metres. */
export interface Building {
  kind: 'ordinary' | 'castle' | 'church';
  /** Wall top and foot above the ground. */
  h: number;
  mh?: number;
  roof: 'flat' | 'gabled' | 'hipped' | 'pyramidal' | 'cone';
  /** 0 or missing lets the roof's shape choose. */
  rh?: number;
  wall?: string;
  top?: string;
  /** Shared by all parts of one building. */
  anchor?: Point;
  /** The outline, then its courtyards. */
  rings: Ring[];
}

type Range = [from: number, to: number];

/** How a kind of house is built; each house draws its own sizes from the ranges. */
export interface HouseStyle {
  /** Along the street and away from it, metres. */
  front: Range;
  depth: Range;
  /** Between neighbours. */
  gap: Range;
  /** From the street's middle line to the front wall. */
  setback: Range;
  h: Range;
  roofs: Building['roof'][];
  walls: string[];
  tops: string[];
  /** Share of the lots that stay empty. */
  empty?: number;
  /** Share of the lots with an outbuilding at the back. */
  sheds?: number;
}

const CELL = 50;
const SHORE_GAP = 6;

interface Street {
  from: Point;
  to: Point;
  half: number;
}

/** The ground that is still free: buildings are only placed on land, off the streets and off each other. */
export class Town {
  readonly buildings: Building[] = [];
  readonly rng: Rng;
  private readonly taken = new Buckets<Ring>();
  private readonly streets = new Buckets<Street>();

  constructor(
    private readonly shore: Shore,
    seed: number,
    private readonly isSteep: (x: number, y: number) => boolean = () => false,
  ) {
    this.rng = mulberry32(seed);
  }

  pick([from, to]: Range): number {
    return from + (to - from) * this.rng();
  }

  choose<T>(list: readonly T[]): T {
    return list[Math.floor(this.rng() * list.length)]!;
  }

  /** Keeps a street's width free. */
  street(line: Ring, width: number): void {
    for (let k = 0; k + 1 < line.length; k++) {
      const street = { from: line[k]!, to: line[k + 1]!, half: width / 2 };
      this.streets.add([street.from, street.to], width / 2, street);
    }
  }

  /** Keeps a square, a park or a hero's ground free. */
  reserve(ring: Ring): void {
    this.taken.add(ring, 0, ring);
  }

  free(ring: Ring, shoreGap = SHORE_GAP): boolean {
    const [x0, y0, x1, y1] = this.shore.area;
    const points = ring.flatMap((p, k) => [p, between(p, ring[(k + 1) % ring.length]!, 0.5)]);
    if (points.some(([x, y]) => x < x0 + 5 || y < y0 + 5 || x > x1 - 5 || y > y1 - 5)) return false;
    if (points.some(([x, y]) => this.shore.depth(x, y) < shoreGap)) return false;
    if (this.streets.near(ring).some((street) => ringToLine(ring, street) < street.half - 0.1)) return false;
    const [cx, cy] = middle(ring);
    if (this.isSteep(cx, cy)) return false;
    const slim = ring.map(([x, y]): Point => [x + (cx - x) * 0.02, y + (cy - y) * 0.02]);
    return !this.taken.near(ring).some((other) => ringsOverlap(slim, other));
  }

  /** Places a building when its ground is free. */
  place(building: Building, shoreGap = SHORE_GAP): boolean {
    const outline = building.rings[0]!;
    if (isSliver(outline) || !this.free(outline, shoreGap)) return false;
    this.force(building);
    return true;
  }

  /** Places a building that was drawn by hand where it stands. */
  force(building: Building): void {
    this.buildings.push(building);
    this.taken.add(building.rings[0]!, 0, building.rings[0]!);
  }

  /** Lines both sides of a street with houses; `within` limits them to a district. */
  row(line: Ring, style: HouseStyle, sides: ('left' | 'right')[] = ['left', 'right'], within?: Ring): void {
    for (const side of sides) {
      const turn = side === 'left' ? -1 : 1;
      for (let k = 0; k + 1 < line.length; k++) this.rowAlong(line[k]!, line[k + 1]!, style, turn, within);
    }
  }

  private rowAlong(from: Point, to: Point, style: HouseStyle, turn: 1 | -1, within?: Ring): void {
    const length = distance(from, to);
    const bearing = (Math.atan2(to[0] - from[0], to[1] - from[1]) * 180) / Math.PI;
    const along = frame(from, bearing);
    let at = this.pick([0, style.gap[1]]);
    while (at < length) {
      const front = this.pick(style.front);
      const depth = this.pick(style.depth);
      const back = this.pick(style.setback) + depth / 2;
      const spot = along.point(turn * back, at + front / 2);
      if (at + front > length + 3) break;
      if (this.rng() >= (style.empty ?? 0) && (!within || insideRing(...spot, within))) {
        this.house(frame(spot, bearing), depth, front, style);
        if (this.rng() < (style.sheds ?? 0)) {
          const yard = along.point(
            turn * (back + depth / 2 + this.pick([5, 14])),
            at + this.pick([0, front]),
          );
          this.shed(frame(yard, bearing + this.pick([-6, 6])), style);
        }
      }
      at += front + this.pick(style.gap);
    }
  }

  private house(at: ReturnType<typeof frame>, w: number, d: number, style: HouseStyle): boolean {
    return this.place({
      kind: 'ordinary',
      h: this.pick(style.h),
      roof: this.choose(style.roofs),
      wall: this.choose(style.walls),
      top: this.choose(style.tops),
      rings: [at.ring(rectangle(w, d))],
    });
  }

  private shed(at: ReturnType<typeof frame>, style: HouseStyle): void {
    const ring = at.ring(rectangle(this.pick([4, 6]), this.pick([5, 9])));
    this.place({ kind: 'ordinary', h: 2.6, roof: 'gabled', top: this.choose(style.tops), rings: [ring] });
  }

  /** Cuts a convex district into blocks of about `area` square metres and builds them up. */
  district(ring: Ring, area: number, street: number, style: HouseStyle, jitter = 0.12): void {
    for (const block of splitBlock(ring, area, street, this.rng, jitter)) this.block(block, style);
  }

  /** Builds up a block's edge in closed rows round a courtyard, or fills it when it is narrow. */
  block(block: Ring, style: HouseStyle): void {
    const outer = insetConvex(counterClockwise(block), this.pick(style.setback));
    if (outer.length < 3) return;
    const depth = this.pick(style.depth);
    const inner = insetConvex(outer, depth);
    if (inner.length !== outer.length) {
      const area = signedArea(outer);
      if (area < 12 * depth * depth) this.solidBlock(outer, style);
      else for (const part of splitBlock(outer, area * 0.7, 8, this.rng)) this.block(part, style);
      return;
    }
    outer.forEach((a, k) => {
      const next = (k + 1) % outer.length;
      const b = outer[next]!;
      const houses = Math.max(1, Math.round(distance(a, b) / this.pick(style.front)));
      for (let n = 0; n < houses; n++) {
        if (this.rng() < (style.empty ?? 0)) continue;
        const edge = (f: number) => [between(a, b, f), between(inner[k]!, inner[next]!, f)] as const;
        const [front0, back0] = edge(n / houses);
        const [front1, back1] = edge((n + 1) / houses);
        this.terraced([front0, front1, back1, back0], style);
      }
    });
  }

  private solidBlock(ring: Ring, style: HouseStyle): void {
    const parts = splitBlock(ring, style.front[1] * style.depth[1] * 1.4, 0, this.rng);
    for (const part of parts) this.terraced(part, style);
  }

  private terraced(ring: Ring, style: HouseStyle): void {
    const corners = ring.filter((p, k) => distance(p, ring[(k + 1) % ring.length]!) > 0.5);
    if (corners.length < 3) return;
    this.place({
      kind: 'ordinary',
      h: this.pick(style.h),
      roof: this.choose(style.roofs),
      wall: this.choose(style.walls),
      top: this.choose(style.tops),
      rings: [corners],
    });
  }
}

/** Cuts a district into blocks across their longer side until each is small enough, leaving streets. */
function splitBlock(ring: Ring, area: number, street: number, rng: Rng, jitter = 0.12): Ring[] {
  const points = counterClockwise(ring);
  const { size, long, from, to } = extent(points);
  if (size < area || points.length < 3) return points.length < 3 ? [] : [points];
  const at = from + (to - from) * (0.5 + (rng() - 0.5) * jitter * 2);
  const lean = (rng() - 0.5) * jitter;
  const normal: Point = [long[0] - long[1] * lean, long[1] + long[0] * lean];
  const [cx, cy] = middle(points);
  const shift = at - (cx * long[0] + cy * long[1]);
  const cut: Point = [cx + long[0] * shift, cy + long[1] * shift];
  const half = (side: 1 | -1) => {
    const edge: Point = [cut[0] - (side * long[0] * street) / 2, cut[1] - (side * long[1] * street) / 2];
    return cutRing(points, edge, [side * normal[0], side * normal[1]]);
  };
  return [half(1), half(-1)].flatMap((part) =>
    extent(part).size < size * 0.95 ? splitBlock(part, area, street, rng, jitter) : [],
  );
}

/** The direction of a ring's longest edge-aligned side, its reach along it and its area. */
function extent(ring: Ring): { size: number; long: Point; from: number; to: number } {
  let best = { size: Infinity, long: [1, 0] as Point, from: 0, to: 0 };
  ring.forEach((a, k) => {
    const b = ring[(k + 1) % ring.length]!;
    const length = distance(a, b);
    if (length < 0.5) return;
    const u: Point = [(b[0] - a[0]) / length, (b[1] - a[1]) / length];
    const reach = (dir: Point): Range => {
      const all = ring.map((p) => p[0] * dir[0] + p[1] * dir[1]);
      return [Math.min(...all), Math.max(...all)];
    };
    const n: Point = [-u[1], u[0]];
    const [s0, s1] = reach(u);
    const [t0, t1] = reach(n);
    const size = (s1 - s0) * (t1 - t0);
    if (size >= best.size) return;
    best = s1 - s0 >= t1 - t0 ? { size, long: u, from: s0, to: s1 } : { size, long: n, from: t0, to: t1 };
  });
  return best;
}

function cutRing(ring: Ring, at: Point, normal: Point): Ring {
  const depth = (p: Point) => (p[0] - at[0]) * normal[0] + (p[1] - at[1]) * normal[1];
  return ring.flatMap((p, k) => {
    const q = ring[(k + 1) % ring.length]!;
    const dp = depth(p);
    const dq = depth(q);
    const crossing = dp < 0 !== dq < 0 ? [between(p, q, dp / (dp - dq))] : [];
    return dp <= 0 ? [p, ...crossing] : crossing;
  });
}

/** Corners of odd blocks leave scraps that nobody would build on. */
function isSliver(ring: Ring): boolean {
  const longest = Math.max(...ring.map((p, k) => distance(p, ring[(k + 1) % ring.length]!)));
  return Math.abs(signedArea(ring)) < longest * 3.5 || crossesItself(ring);
}

function ringToLine(ring: Ring, { from, to }: Street): number {
  if (insideRing(...from, ring)) return 0;
  return Math.min(...ring.map((p, k) => segmentGap(p, ring[(k + 1) % ring.length]!, from, to)));
}

export function ringsOverlap(a: Ring, b: Ring): boolean {
  if (insideRing(...b[0]!, a) || insideRing(...a[0]!, b)) return true;
  return a.some((p, i) =>
    b.some((r, j) => segmentsMeet(p, a[(i + 1) % a.length]!, r, b[(j + 1) % b.length]!)),
  );
}

/** Things by the squares of ground they touch. */
class Buckets<T> {
  private readonly cells = new Map<string, T[]>();

  add(points: Ring, margin: number, thing: T): void {
    for (const key of touched(points, margin)) {
      const list = this.cells.get(key);
      if (list) list.push(thing);
      else this.cells.set(key, [thing]);
    }
  }

  near(points: Ring): T[] {
    return [...new Set(touched(points, 0).flatMap((key) => this.cells.get(key) ?? []))];
  }
}

function touched(points: Ring, margin: number): string[] {
  const xs = points.map((p) => p[0]);
  const ys = points.map((p) => p[1]);
  const keys: string[] = [];
  for (let i = Math.floor((Math.min(...xs) - margin) / CELL); i <= (Math.max(...xs) + margin) / CELL; i++) {
    for (let j = Math.floor((Math.min(...ys) - margin) / CELL); j <= (Math.max(...ys) + margin) / CELL; j++) {
      keys.push(`${i},${j}`);
    }
  }
  return keys;
}
