import { BufferAttribute, BufferGeometry, Color, type Mesh } from 'three';
import { clamp } from '#base/numbers';
import type { Point, Ring } from '#base/outlines';
import type { PackLand } from './files/decode';
import type { Box } from './shapes/cells';
import { triangulate } from './shapes/outline';
import { cut } from './shapes/polygons';
import type { Steps } from './slices';
import { addCrags } from './terrain/crags';
import { type Ground, LAND_Y, newSample } from './terrain/ground';
import { landMesh } from './terrain/land';
import { isBoxEdge } from './terrain/shore';

/** The bank runs from the shore out into the water and below its waves, metres. */
const BANK = { reach: 2.6, foot: -0.6, overlap: 0.2, widestMitre: 1.6 };
const BANK_COLOUR = new Color('#8d8464');

/** The venue's exact land with its hills and colours in one mesh; null for a venue without land. Cells that
 *  no shore crosses are drawn whole, the others cut to the land in them. */
export function* terrainSteps(
  land: PackLand,
  ground: Ground,
  isWater: (x: number, z: number) => boolean,
): Steps<Mesh | null> {
  const surface = new Surface(ground);
  const seams = new Seams(ground, shoreCells(land, ground));
  yield;
  for (const { outer, holes } of land.polys) {
    const { points, faces } = triangulate(outer, holes);
    yield;
    for (let i = 0; i < faces.length; i += 3) {
      const triangle = [points[faces[i]!]!, points[faces[i + 1]!]!, points[faces[i + 2]!]!];
      addShoreParts(surface, ground, seams, triangle);
      yield;
    }
    for (const ring of [outer, ...holes]) addBank(surface, ground.fitted(ring), land.box);
    yield;
  }
  yield* addWholeCells(surface, ground, seams, land.box, isWater);
  return surface.mesh();
}

function shoreCells({ polys }: PackLand, { west, north, cellX, cellZ, columns, rows }: Ground): Uint8Array {
  const hasShore = new Uint8Array(columns * rows);
  const cellOf = (distance: number, size: number, count: number) =>
    clamp(Math.floor(distance / size), 0, count - 1);
  for (const ring of polys.flatMap(({ outer, holes }) => [outer, ...holes])) {
    ring.forEach(([ax, az], i) => {
      const [bx, bz] = ring[(i + 1) % ring.length]!;
      const firstColumn = cellOf(Math.min(ax, bx) - west, cellX, columns);
      const lastColumn = cellOf(Math.max(ax, bx) - west, cellX, columns);
      const lastRow = cellOf(Math.max(az, bz) - north, cellZ, rows);
      for (let row = cellOf(Math.min(az, bz) - north, cellZ, rows); row <= lastRow; row++) {
        hasShore.fill(1, row * columns + firstColumn, row * columns + lastColumn + 1);
      }
    });
  }
  return hasShore;
}

/** What a triangle of land has in the cells with a shore. */
function addShoreParts(surface: Surface, ground: Ground, seams: Seams, triangle: Ring): void {
  const { west, north, cellX, cellZ, columns, rows } = ground;
  const [lowZ, highZ] = extent(triangle, 1);
  const lastRow = Math.min(rows - 1, Math.floor((highZ - north) / cellZ));
  for (let row = Math.max(0, Math.floor((lowZ - north) / cellZ)); row <= lastRow; row++) {
    const strip = cut(cut(triangle, 1, 1, ground.z(row)), 1, -1, ground.z(row + 1));
    if (strip.length < 3) continue;
    const [lowX, highX] = extent(strip, 0);
    const lastColumn = Math.min(columns - 1, Math.floor((highX - west) / cellX));
    for (let column = Math.max(0, Math.floor((lowX - west) / cellX)); column <= lastColumn; column++) {
      if (!seams.hasShore(column, row)) continue;
      const part = cut(cut(strip, 0, 1, ground.x(column)), 0, -1, ground.x(column + 1));
      surface.fan(part);
      seams.note(column, row, part);
    }
  }
}

function* addWholeCells(
  surface: Surface,
  ground: Ground,
  seams: Seams,
  [x0, z0, x1, z1]: Box,
  isWater: (x: number, z: number) => boolean,
): Steps<void> {
  const { columns, rows } = ground;
  const nodes = new Int32Array((columns + 1) * (rows + 1)).fill(-1);
  const node = (column: number, row: number): number => {
    const k = row * (columns + 1) + column;
    if (nodes[k] === -1) nodes[k] = surface.point(ground.x(column), ground.z(row));
    return nodes[k]!;
  };
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      if (seams.hasShore(column, row)) continue;
      // The outermost cells reach over the box's edge, where the venue knows no land from water.
      const x = clamp(ground.x(column + 0.5), x0, x1);
      const z = clamp(ground.z(row + 0.5), z0, z1);
      if (isWater(x, z)) continue;
      const border = seams.border(column, row);
      if (border) {
        surface.fan([[ground.x(column + 0.5), ground.z(row + 0.5)], ...border, border[0]!]);
        continue;
      }
      const northEast = node(column + 1, row);
      const southWest = node(column, row + 1);
      surface.face(node(column, row), southWest, northEast);
      surface.face(northEast, southWest, node(column + 1, row + 1));
    }
    yield;
  }
}

/** Where whole cells meet cut ones. The cut ones have further points along the common edge, and unless the
 *  whole ones have them too, the water glints through hairline gaps between the two. */
class Seams {
  private readonly points = new Map<number, Ring>();

  constructor(
    private readonly ground: Ground,
    private readonly shore: Uint8Array,
  ) {}

  hasShore(column: number, row: number): boolean {
    return this.shore[row * this.ground.columns + column] === 1;
  }

  /** Remembers a cut cell's part for the whole cells beside it. */
  note(column: number, row: number, part: Ring): void {
    const { ground } = this;
    const [west, east] = [ground.x(column), ground.x(column + 1)];
    const [north, south] = [ground.z(row), ground.z(row + 1)];
    for (const point of part) {
      if (point[0] === west) this.add(column - 1, row, point);
      if (point[0] === east) this.add(column + 1, row, point);
      if (point[1] === north) this.add(column, row - 1, point);
      if (point[1] === south) this.add(column, row + 1, point);
    }
  }

  /** A whole cell's outline with all points on it, facing up; none for a cell among whole ones. */
  border(column: number, row: number): Ring | undefined {
    const { ground } = this;
    const points = this.points.get(row * ground.columns + column);
    if (!points) return undefined;
    for (const east of [0, 1]) {
      for (const south of [0, 1]) points.push([ground.x(column + east), ground.z(row + south)]);
    }
    const [x, z] = [ground.x(column + 0.5), ground.z(row + 0.5)];
    const angle = (point: Point) => Math.atan2(point[1] - z, point[0] - x);
    return points.sort((a, b) => angle(b) - angle(a));
  }

  private add(column: number, row: number, point: Point): void {
    const { columns, rows } = this.ground;
    if (column < 0 || row < 0 || column >= columns || row >= rows || this.hasShore(column, row)) return;
    const cell = row * columns + column;
    const points = this.points.get(cell);
    if (!points) this.points.set(cell, [point]);
    else if (!points.some(([x, z]) => x === point[0] && z === point[1])) points.push(point);
  }
}

function extent(ring: Ring, axis: 0 | 1): [low: number, high: number] {
  let low = Infinity;
  let high = -Infinity;
  for (const point of ring) {
    low = Math.min(low, point[axis]);
    high = Math.max(high, point[axis]);
  }
  return [low, high];
}

/** Lets the land run out under the water instead of ending in the air above it. */
function addBank(surface: Surface, ring: Ring, box: Box): void {
  const edges = ring.map((from, i) => outward(from, ring[(i + 1) % ring.length]!));
  const profile = ring.map(([x, z], i) => {
    const [ax, az] = edges[(i + ring.length - 1) % ring.length]!;
    const [bx, bz] = edges[i]!;
    // Where two edges meet, the bank keeps its width, but for sharp corners.
    const mitre = Math.min(BANK.widestMitre, 2 / Math.max(0.1, (ax + bx) ** 2 + (az + bz) ** 2));
    const offX = (ax + bx) * mitre;
    const offZ = (az + bz) * mitre;
    return [
      // It begins under the ground, whose own edge has more points.
      surface.point(x - offX * BANK.overlap, z - offZ * BANK.overlap, -BANK.overlap),
      surface.point(x, z),
      surface.foot(x + offX * BANK.reach, z + offZ * BANK.reach),
    ];
  });
  ring.forEach((from, i) => {
    const next = (i + 1) % ring.length;
    if (isBoxEdge(from, ring[next]!, box)) return;
    for (let step = 0; step < 2; step++) {
      const [upper, lower] = [profile[i]![step]!, profile[i]![step + 1]!];
      const [nextUpper, nextLower] = [profile[next]![step]!, profile[next]![step + 1]!];
      surface.face(upper, lower, nextUpper);
      surface.face(nextUpper, lower, nextLower);
    }
  });
}

/** Unit vector off the land, for an edge of one of its rings. */
function outward([ax, az]: Point, [bx, bz]: Point): Point {
  const length = Math.hypot(bx - ax, bz - az) || 1;
  return [(az - bz) / length, (bx - ax) / length];
}

/** Collects the ground's points and faces. */
class Surface {
  private readonly positions: number[] = [];
  private readonly normals: number[] = [];
  private readonly colours: number[] = [];
  private readonly faces: number[] = [];
  private readonly sample = newSample();

  constructor(private readonly ground: Ground) {}

  /** A point on the ground, or `rise` above it; answers its index. */
  point(x: number, z: number, rise = 0): number {
    const [height, nx, ny, nz, r, g, b] = this.ground.at(x, z, this.sample);
    this.positions.push(x, LAND_Y + height! + rise, z);
    this.normals.push(nx!, ny!, nz!);
    this.colours.push(r!, g!, b!);
    return this.positions.length / 3 - 1;
  }

  /** A point at the bank's foot. */
  foot(x: number, z: number): number {
    this.positions.push(x, BANK.foot, z);
    this.normals.push(0, 1, 0);
    this.colours.push(...BANK_COLOUR.toArray());
    return this.positions.length / 3 - 1;
  }

  face(a: number, b: number, c: number): void {
    this.faces.push(a, b, c);
  }

  fan(shape: Ring): void {
    if (shape.length < 3) return;
    const indices = shape.map((point) => this.point(...point));
    for (let i = 1; i + 1 < indices.length; i++) this.face(indices[0]!, indices[i]!, indices[i + 1]!);
  }

  mesh(): Mesh | null {
    if (!this.faces.length) return null;
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', new BufferAttribute(new Float32Array(this.positions), 3));
    geometry.setAttribute('normal', new BufferAttribute(new Float32Array(this.normals), 3));
    geometry.setAttribute('color', new BufferAttribute(new Float32Array(this.colours), 3));
    geometry.setIndex(this.faces);
    return addCrags(landMesh('relief', geometry));
  }
}
