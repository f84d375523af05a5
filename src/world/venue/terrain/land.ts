import { BufferAttribute, BufferGeometry, DoubleSide, Mesh, MeshLambertMaterial } from 'three';
import type { Ring } from '#base/outlines';
import { fillShade } from '../fill';
import type { Box } from '../shapes/cells';
import { triangulate } from '../shapes/outline';
import { outsideParts } from '../shapes/polygons';
import type { OutlinePoly } from '../shapes/rings';
import { LAND_COLOUR, LAND_Y } from './ground';

/** Half the side of the coarse land square, metres: well past what the water outline covers. */
const BIG = 70000;

/** Land wins over the water right below it. A larger offset would bury the houses on it. */
const OVER_WATER = -1;

/** Ground in the land's colour, or in its vertices' colours. */
export function landMesh(name: string, geometry: BufferGeometry): Mesh {
  const isPainted = geometry.hasAttribute('color');
  const material = new MeshLambertMaterial({
    color: isPainted ? 0xffffff : LAND_COLOUR,
    vertexColors: isPainted,
    side: DoubleSide,
    polygonOffset: true,
    polygonOffsetFactor: OVER_WATER,
    polygonOffsetUnits: 2 * OVER_WATER,
  });
  const mesh = fillShade(new Mesh(geometry, material));
  mesh.name = name;
  return mesh;
}

/** Everything that is not water in the coarse outline, but for the venue's box, which has land of its own. */
export function coarseLand(water: OutlinePoly[], box: Box | undefined): Mesh {
  const sheet = new Sheet();
  const square: Ring = [
    [-BIG, -BIG],
    [BIG, -BIG],
    [BIG, BIG],
    [-BIG, BIG],
  ];
  sheet.add(
    square,
    water.map(({ outer }) => outer),
  );
  for (const island of water.flatMap(({ holes }) => holes)) sheet.add(island, []);
  if (box) sheet.clipOutside(box);
  return sheet.mesh('land');
}

/** Level land in separate shapes. */
export class Sheet {
  private points: Ring = [];
  private faces: number[] = [];

  add(outer: Ring, holes: Ring[]): void {
    const { points, faces } = triangulate(outer, holes);
    const first = this.points.length;
    for (const point of points) this.points.push(point);
    for (const index of faces) this.faces.push(first + index);
  }

  /** Cuts a box out: triangles that cross its edge are cut along it. */
  clipOutside(box: Box): void {
    const { points, faces } = this;
    this.points = [...points];
    this.faces = [];
    for (let i = 0; i < faces.length; i += 3) {
      const corners = faces.slice(i, i + 3);
      const triangle = corners.map((index) => points[index]!);
      if (isApart(triangle, box)) this.faces.push(...corners);
      else for (const part of outsideParts(triangle, box)) this.addFan(part);
    }
  }

  mesh(name: string): Mesh {
    const { points, faces } = this;
    const positions = new Float32Array(points.length * 3);
    const normals = new Float32Array(points.length * 3);
    points.forEach(([x, z], i) => {
      positions.set([x, LAND_Y, z], i * 3);
      normals[i * 3 + 1] = 1;
    });
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', new BufferAttribute(positions, 3));
    geometry.setAttribute('normal', new BufferAttribute(normals, 3));
    geometry.setIndex(faces);
    return landMesh(name, geometry);
  }

  /** A convex shape that already faces up. */
  private addFan(shape: Ring): void {
    const first = this.points.length;
    this.points.push(...shape);
    for (let i = 1; i + 1 < shape.length; i++) this.faces.push(first, first + i, first + i + 1);
  }
}

function isApart(shape: Ring, [x0, z0, x1, z1]: Box): boolean {
  return (
    shape.every(([x]) => x <= x0) ||
    shape.every(([x]) => x >= x1) ||
    shape.every(([, z]) => z <= z0) ||
    shape.every(([, z]) => z >= z1)
  );
}
