import { contours } from 'd3-contour';
import { distanceToSegment } from '#base/segment';
import { rough } from './noise';
import { box, distance, type Point, type Ring, signedArea, simplify } from './plane';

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

interface LandPoly {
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

type Box = [x0: number, y0: number, x1: number, y1: number];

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
  /** Nodes stand in the middle of the cells. */
  private readonly nx: number;
  private readonly ny: number;
  private readonly field: Float32Array;

  constructor(
    private readonly area: Box,
    private readonly cell: number,
    ground: number,
  ) {
    this.nx = Math.round((area[2] - area[0]) / cell);
    this.ny = Math.round((area[3] - area[1]) / cell);
    this.field = new Float32Array(this.nx * this.ny).fill(ground);
  }

  private x(i: number) {
    return this.area[0] + (i + 0.5) * this.cell;
  }

  private y(j: number) {
    return this.area[1] + (j + 0.5) * this.cell;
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
          near[at] = Math.min(near[at]!, distanceToSegment(this.x(i), this.y(j), a, b));
        }
      }
    }
    return near;
  }

  private column(x: number) {
    return Math.max(0, Math.min(this.nx - 1, Math.round((x - this.area[0]) / this.cell - 0.5)));
  }

  private row(y: number) {
    return Math.max(0, Math.min(this.ny - 1, Math.round((y - this.area[1]) / this.cell - 0.5)));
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

  /** The land's outlines, cut at the area's edge. */
  trace(): LandPoly[] {
    const [x0, y0] = this.area;
    const { coordinates } = contours().size([this.nx, this.ny]).contour(Array.from(this.field), 0);
    return coordinates.flatMap((polygon) => {
      const [outer, ...holes] = polygon
        .map((ring) => ring.slice(1).map(([i, j]): Point => [x0 + i! * this.cell, y0 + j! * this.cell]))
        // The contours run clockwise where north is up.
        .map((ring) => this.tidy(ring.reverse()))
        .filter((ring) => ring.length > 3 && Math.abs(signedArea(ring)) > SMALLEST_PIECE);
      return outer ? [{ outer, holes }] : [];
    });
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
    const gx = Math.max(0, Math.min(this.nx - 1.001, (x - this.area[0]) / this.cell - 0.5));
    const gy = Math.max(0, Math.min(this.ny - 1.001, (y - this.area[1]) / this.cell - 0.5));
    const i = Math.floor(gx);
    const j = Math.floor(gy);
    const k = j * this.nx + i;
    const south = this.field[k]! * (1 - gx + i) + this.field[k + 1]! * (gx - i);
    const north = this.field[k + this.nx]! * (1 - gx + i) + this.field[k + this.nx + 1]! * (gx - i);
    return south * (1 - gy + j) + north * (gy - j);
  }
}
