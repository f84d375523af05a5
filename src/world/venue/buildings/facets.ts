/*
 * Gathers triangles into plain number arrays and turns them into one geometry at the end. Each
 * added triangle puts nine numbers on all three arrays, so they stay in step, and vertices are not
 * shared: neighbouring faces keep their own normal and colour, which gives hard edges.
 */
import { BufferAttribute, BufferGeometry, type Color } from 'three';

export type Corner = readonly [x: number, y: number, z: number];

/** Collects separate triangles, each with its own normal and colour, into one geometry. */
export class Facets {
  private readonly positions: number[] = [];
  private readonly normals: number[] = [];
  private readonly colours: number[] = [];

  get count(): number {
    return this.positions.length / 9;
  }

  /** Adds a triangle, wound so that it faces along (dx, dy, dz) rather than against it. */
  add(a: Corner, b: Corner, c: Corner, dx: number, dy: number, dz: number, colour: Color): void {
    const [ux, uy, uz] = [b[0] - a[0], b[1] - a[1], b[2] - a[2]];
    const [vx, vy, vz] = [c[0] - a[0], c[1] - a[1], c[2] - a[2]];
    let nx = uy * vz - uz * vy;
    let ny = uz * vx - ux * vz;
    let nz = ux * vy - uy * vx;
    const isAgainst = nx * dx + ny * dy + nz * dz < 0;
    // A triangle without area has a cross product of length 0; dividing by 1 instead leaves its
    // normal at 0, 0, 0 rather than NaN.
    const scale = (isAgainst ? -1 : 1) / (Math.hypot(nx, ny, nz) || 1);
    nx *= scale;
    ny *= scale;
    nz *= scale;
    // Swapping b and c turns the winding along with the negated normal.
    if (isAgainst) this.positions.push(...a, ...c, ...b);
    else this.positions.push(...a, ...b, ...c);
    this.normals.push(nx, ny, nz, nx, ny, nz, nx, ny, nz);
    const { r, g, b: blue } = colour;
    this.colours.push(r, g, blue, r, g, blue, r, g, blue);
  }

  geometry(): BufferGeometry {
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', new BufferAttribute(new Float32Array(this.positions), 3));
    geometry.setAttribute('normal', new BufferAttribute(new Float32Array(this.normals), 3));
    geometry.setAttribute('color', new BufferAttribute(new Float32Array(this.colours), 3));
    geometry.computeBoundingSphere();
    return geometry;
  }
}
