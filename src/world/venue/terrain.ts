import { BufferAttribute, BufferGeometry, Color, type Mesh } from 'three';
import type { Point, Ring } from '#base/outlines';
import type { Box } from './cells';
import type { PackLand } from './decode';
import { type Ground, LAND_Y, newSample } from './ground';
import { landMesh } from './land';
import { triangulate } from './outline';
import { cut } from './polygons';
import { isBoxEdge } from './shore';
import type { Steps } from './slices';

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
  const hasShore = shoreCells(land, ground);
  yield;
  yield* addWholeCells(surface, ground, hasShore, isWater);
  for (const { outer, holes } of land.polys) {
    const { points, faces } = triangulate(outer, holes);
    yield;
    for (let i = 0; i < faces.length; i += 3) {
      const triangle = [points[faces[i]!]!, points[faces[i + 1]!]!, points[faces[i + 2]!]!];
      addShoreParts(surface, ground, hasShore, triangle);
      yield;
    }
    for (const ring of [outer, ...holes]) addBank(surface, ground.fitted(ring), land.box);
    yield;
  }
  return surface.mesh();
}

function shoreCells({ polys }: PackLand, { west, north, cellX, cellZ, columns, rows }: Ground): Uint8Array {
  const hasShore = new Uint8Array(columns * rows);
  const clampTo = (limit: number, value: number) => Math.max(0, Math.min(limit - 1, Math.floor(value)));
  for (const ring of polys.flatMap(({ outer, holes }) => [outer, ...holes])) {
    ring.forEach(([ax, az], i) => {
      const [bx, bz] = ring[(i + 1) % ring.length]!;
      const lastColumn = clampTo(columns, (Math.max(ax, bx) - west) / cellX);
      const lastRow = clampTo(rows, (Math.max(az, bz) - north) / cellZ);
      for (let row = clampTo(rows, (Math.min(az, bz) - north) / cellZ); row <= lastRow; row++) {
        const first = clampTo(columns, (Math.min(ax, bx) - west) / cellX);
        hasShore.fill(1, row * columns + first, row * columns + lastColumn + 1);
      }
    });
  }
  return hasShore;
}

function* addWholeCells(
  surface: Surface,
  { west, north, cellX, cellZ, columns, rows }: Ground,
  hasShore: Uint8Array,
  isWater: (x: number, z: number) => boolean,
): Steps<void> {
  const nodes = new Int32Array((columns + 1) * (rows + 1)).fill(-1);
  const node = (column: number, row: number): number => {
    const k = row * (columns + 1) + column;
    if (nodes[k] === -1) nodes[k] = surface.point(west + column * cellX, north + row * cellZ);
    return nodes[k]!;
  };
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      if (hasShore[row * columns + column]) continue;
      if (isWater(west + (column + 0.5) * cellX, north + (row + 0.5) * cellZ)) continue;
      const northEast = node(column + 1, row);
      const southWest = node(column, row + 1);
      surface.face(node(column, row), southWest, northEast);
      surface.face(northEast, southWest, node(column + 1, row + 1));
    }
    yield;
  }
}

/** What a triangle of land has in the cells with a shore. */
function addShoreParts(surface: Surface, ground: Ground, hasShore: Uint8Array, triangle: Ring): void {
  const { west, north, cellX, cellZ, columns, rows } = ground;
  const [lowZ, highZ] = extent(triangle, 1);
  const lastRow = Math.min(rows - 1, Math.floor((highZ - north) / cellZ));
  for (let row = Math.max(0, Math.floor((lowZ - north) / cellZ)); row <= lastRow; row++) {
    const z = north + row * cellZ;
    const strip = cut(cut(triangle, 1, 1, z), 1, -1, z + cellZ);
    if (strip.length < 3) continue;
    const [lowX, highX] = extent(strip, 0);
    const lastColumn = Math.min(columns - 1, Math.floor((highX - west) / cellX));
    for (let column = Math.max(0, Math.floor((lowX - west) / cellX)); column <= lastColumn; column++) {
      if (!hasShore[row * columns + column]) continue;
      const x = west + column * cellX;
      surface.fan(cut(cut(strip, 0, 1, x), 0, -1, x + cellX));
    }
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
    return landMesh('relief', geometry);
  }
}
