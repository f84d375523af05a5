import { rough } from './noise';
import { box, distance, offSegment, type Point, type Ring, signedArea, simplify } from './plane';

/** One stroke of the drawing: a shape painted over what lies below it. */
export interface Stroke {
  paint: 'land' | 'water';
  /** A closed outline, or with `width` the middle line of a channel or a mole. */
  line: Ring;
  width?: number;
  /** How far the drawn edge may wander, metres: a natural shore; 0 for quays. */
  wander?: number;
  /** The size of the coves along a natural shore, metres. */
  coves?: number;
}

export interface LandPoly {
  outer: Ring;
  holes: Ring[];
}

/** A venue's exact shore, built from painted strokes. */
export interface Shore {
  /** [x0, y0, x1, y1] metres. */
  area: Box;
  /** Metres to the shore: above 0 on land, below 0 on water. */
  depth(x: number, y: number): number;
  land: LandPoly[];
}

export type Box = [x0: number, y0: number, x1: number, y1: number];

/** How far from its edge each stroke is measured; only the final shore's distance reaches farther. */
const BAND = 80;
const SMALLEST_PIECE = 80;
const SHORE_TOLERANCE = 0.45;

/** Paints the strokes in order over open water (or over land) and traces the shore that results. */
export function paintShore(area: Box, cell: number, ground: 'land' | 'water', strokes: Stroke[]): Shore {
  const grid = new ShoreGrid(area, cell, ground === 'land' ? BAND : -BAND);
  for (const stroke of strokes) grid.paint(stroke);
  const land = grid.trace();
  grid.spread();
  return { area, land, depth: (x, y) => grid.at(x, y) };
}

class ShoreGrid {
  /** One node beyond the area on every side, half a cell off its edge, so that the cut falls on the edge. */
  private readonly nx: number;
  private readonly ny: number;
  private readonly field: Float32Array;

  constructor(
    private readonly area: Box,
    private readonly cell: number,
    ground: number,
  ) {
    this.nx = Math.round((area[2] - area[0]) / cell) + 2;
    this.ny = Math.round((area[3] - area[1]) / cell) + 2;
    this.field = new Float32Array(this.nx * this.ny).fill(ground);
  }

  private x(i: number) {
    return this.area[0] + (i - 0.5) * this.cell;
  }

  private y(j: number) {
    return this.area[1] + (j - 0.5) * this.cell;
  }

  paint({ paint, line, width, wander = 0, coves = 180 }: Stroke): void {
    const inside = width === undefined ? this.fill(line) : null;
    const near = this.measure(line, width === undefined, width ?? 0);
    for (let k = 0; k < near.length; k++) {
      const edge = near[k]!;
      let reach = width === undefined ? (inside![k] ? edge : -edge) : width / 2 - edge;
      if (wander && Math.abs(reach) < BAND) {
        reach += wander * rough(this.x(k % this.nx), this.y(Math.floor(k / this.nx)), coves, 3);
      }
      reach = Math.max(-BAND, Math.min(BAND, reach));
      this.field[k] = paint === 'land' ? Math.max(this.field[k]!, reach) : Math.min(this.field[k]!, -reach);
    }
  }

  /** Distance of every node to the line, as far as it matters. */
  private measure(line: Ring, closed: boolean, width: number): Float32Array {
    const far = BAND + width / 2;
    const near = new Float32Array(this.nx * this.ny).fill(far);
    const last = closed ? line.length : line.length - 1;
    for (let k = 0; k < last; k++) {
      const a = line[k]!;
      const b = line[(k + 1) % line.length]!;
      const i0 = this.column(Math.min(a[0], b[0]) - far);
      const i1 = this.column(Math.max(a[0], b[0]) + far);
      const j0 = this.row(Math.min(a[1], b[1]) - far);
      const j1 = this.row(Math.max(a[1], b[1]) + far);
      for (let j = j0; j <= j1; j++) {
        for (let i = i0; i <= i1; i++) {
          const at = j * this.nx + i;
          near[at] = Math.min(near[at]!, offSegment(this.x(i), this.y(j), a, b));
        }
      }
    }
    return near;
  }

  private column(x: number) {
    return Math.max(0, Math.min(this.nx - 1, Math.round((x - this.area[0]) / this.cell + 0.5)));
  }

  private row(y: number) {
    return Math.max(0, Math.min(this.ny - 1, Math.round((y - this.area[1]) / this.cell + 0.5)));
  }

  private fill(ring: Ring): Uint8Array {
    const inside = new Uint8Array(this.nx * this.ny);
    for (let j = 0; j < this.ny; j++) {
      const y = this.y(j);
      const cuts: number[] = [];
      ring.forEach((a, k) => {
        const b = ring[(k + 1) % ring.length]!;
        if (a[1] > y !== b[1] > y) cuts.push(a[0] + ((y - a[1]) / (b[1] - a[1])) * (b[0] - a[0]));
      });
      cuts.sort((a, b) => a - b);
      for (let i = 0, passed = 0; i < this.nx; i++) {
        while (passed < cuts.length && cuts[passed]! <= this.x(i)) passed++;
        inside[j * this.nx + i] = passed % 2;
      }
    }
    return inside;
  }

  /** Follows the line where the field changes sign, land to the left, cut at the area's edge. */
  trace(): LandPoly[] {
    const loops = new ContourWalk(this.nx, this.ny, (i, j) => this.framed(i, j)).loops();
    const rings = loops
      .map((loop) => this.tidy(loop.map(([i, j]) => [this.x(i), this.y(j)])))
      .filter((ring) => ring.length > 3 && Math.abs(signedArea(ring)) > SMALLEST_PIECE);
    return nest(rings);
  }

  private framed(i: number, j: number): number {
    const value = this.field[j * this.nx + i]!;
    const edge = i === 0 || j === 0 || i === this.nx - 1 || j === this.ny - 1;
    if (!edge) return value || 1e-3;
    // Beyond the edge the land ends: mirrored, so that the crossing falls on the edge exactly.
    const inner = this.field[this.innerIndex(i, j)]!;
    return inner > 0 ? -inner : inner || -1e-3;
  }

  private innerIndex(i: number, j: number) {
    const ci = Math.max(1, Math.min(this.nx - 2, i));
    const cj = Math.max(1, Math.min(this.ny - 2, j));
    return cj * this.nx + ci;
  }

  private tidy(loop: Ring): Ring {
    const squared = this.squareCorners(loop);
    const half = Math.floor(squared.length / 2);
    const one = simplify(squared.slice(0, half + 1), SHORE_TOLERANCE);
    const two = simplify([...squared.slice(half), squared[0]!], SHORE_TOLERANCE);
    return [...one.slice(0, -1), ...two.slice(0, -1)];
  }

  /** The trace cuts the area's corners short; this puts them back. */
  private squareCorners(loop: Ring): Ring {
    const [x0, y0, x1, y1] = this.area;
    const corners = box(x0, y0, x1, y1);
    return loop.flatMap((p, k) => {
      const q = loop[(k + 1) % loop.length]!;
      const cut = corners.find((c) => Math.max(distance(c, p), distance(c, q)) < this.cell * 0.75);
      return cut ? [p, cut] : [p];
    });
  }

  /** Carries the distance to the shore over the whole grid. */
  spread(): void {
    const { nx, ny, field, cell } = this;
    const far = Float32Array.from(field, (v) => (Math.abs(v) < BAND - cell * 1.5 ? Math.abs(v) : 1e6));
    const relax = (k: number, from: number, step: number) => {
      if (far[from]! + step < far[k]!) far[k] = far[from]! + step;
    };
    const sweep = (j: number, i: number, back: 1 | -1) => {
      const k = j * nx + i;
      const beside = i - back >= 0 && i - back < nx;
      const ahead = i + back >= 0 && i + back < nx;
      const above = j - back >= 0 && j - back < ny;
      if (beside) relax(k, k - back, cell);
      if (above) relax(k, k - back * nx, cell);
      if (above && beside) relax(k, k - back * nx - back, cell * Math.SQRT2);
      if (above && ahead) relax(k, k - back * nx + back, cell * Math.SQRT2);
    };
    for (let j = 0; j < ny; j++) for (let i = 0; i < nx; i++) sweep(j, i, 1);
    for (let j = ny - 1; j >= 0; j--) for (let i = nx - 1; i >= 0; i--) sweep(j, i, -1);
    for (let k = 0; k < far.length; k++) field[k] = Math.sign(field[k]!) * far[k]!;
  }

  at(x: number, y: number): number {
    const gx = Math.max(0, Math.min(this.nx - 1.001, (x - this.area[0]) / this.cell + 0.5));
    const gy = Math.max(0, Math.min(this.ny - 1.001, (y - this.area[1]) / this.cell + 0.5));
    const i = Math.floor(gx);
    const j = Math.floor(gy);
    const k = j * this.nx + i;
    const south = this.field[k]! * (1 - gx + i) + this.field[k + 1]! * (gx - i);
    const north = this.field[k + this.nx]! * (1 - gx + i) + this.field[k + this.nx + 1]! * (gx - i);
    return south * (1 - gy + j) + north * (gy - j);
  }
}

/** Marching squares: joins the crossings of a grid's edges into closed loops. */
class ContourWalk {
  private readonly next = new Map<number, number>();
  private readonly points = new Map<number, Point>();

  constructor(
    private readonly nx: number,
    ny: number,
    private readonly value: (i: number, j: number) => number,
  ) {
    for (let j = 0; j < ny - 1; j++) for (let i = 0; i < nx - 1; i++) this.cell(i, j);
  }

  loops(): Ring[] {
    const loops: Ring[] = [];
    for (const start of this.next.keys()) {
      const loop: Ring = [];
      for (let at: number | undefined = start; at !== undefined && this.next.has(at); ) {
        loop.push(this.points.get(at)!);
        const onward: number | undefined = this.next.get(at);
        this.next.delete(at);
        at = onward;
      }
      if (loop.length) loops.push(loop);
    }
    return loops;
  }

  /** A grid edge's number: it runs east (0) or north (1) from its node. */
  private crossing(i: number, j: number, northward: 0 | 1): number {
    const id = (j * this.nx + i) * 2 + northward;
    if (!this.points.has(id)) {
      const a = this.value(i, j);
      const b = northward ? this.value(i, j + 1) : this.value(i + 1, j);
      const f = a / (a - b);
      this.points.set(id, northward ? [i, j + f] : [i + f, j]);
    }
    return id;
  }

  private cell(i: number, j: number): void {
    const sw = this.value(i, j);
    const se = this.value(i + 1, j);
    const ne = this.value(i + 1, j + 1);
    const nw = this.value(i, j + 1);
    const code = (sw > 0 ? 1 : 0) | (se > 0 ? 2 : 0) | (ne > 0 ? 4 : 0) | (nw > 0 ? 8 : 0);
    if (code === 0 || code === 15) return;
    const south = () => this.crossing(i, j, 0);
    const north = () => this.crossing(i, j + 1, 0);
    const west = () => this.crossing(i, j, 1);
    const east = () => this.crossing(i + 1, j, 1);
    const join = (from: number, to: number) => this.next.set(from, to);
    const joined = sw + se + ne + nw > 0;
    if (code === 1) join(south(), west());
    else if (code === 2) join(east(), south());
    else if (code === 3) join(east(), west());
    else if (code === 4) join(north(), east());
    else if (code === 6) join(north(), south());
    else if (code === 7) join(north(), west());
    else if (code === 8) join(west(), north());
    else if (code === 9) join(south(), north());
    else if (code === 11) join(east(), north());
    else if (code === 12) join(west(), east());
    else if (code === 13) join(south(), east());
    else if (code === 14) join(west(), south());
    else if (code === 5 && joined) {
      join(south(), east());
      join(north(), west());
    } else if (code === 5) {
      join(south(), west());
      join(north(), east());
    } else if (joined) {
      join(west(), south());
      join(east(), north());
    } else {
      join(east(), south());
      join(west(), north());
    }
  }
}

/** Gives every hole (a clockwise ring) to the smallest outline around it. */
function nest(rings: Ring[]): LandPoly[] {
  const polys = rings
    .filter((ring) => signedArea(ring) > 0)
    .sort((a, b) => signedArea(a) - signedArea(b))
    .map((outer): LandPoly => ({ outer, holes: [] }));
  for (const ring of rings) {
    if (signedArea(ring) > 0) continue;
    const owner = polys.find(({ outer }) => contains(outer, ring[0]!));
    owner?.holes.push(ring);
  }
  return polys.reverse();
}

export function contains(ring: Ring, [x, y]: Point): boolean {
  let inside = false;
  ring.forEach(([ax, ay], k) => {
    const [bx, by] = ring[(k + 1) % ring.length]!;
    if (ay > y !== by > y && x < ax + ((y - ay) / (by - ay)) * (bx - ax)) inside = !inside;
  });
  return inside;
}
