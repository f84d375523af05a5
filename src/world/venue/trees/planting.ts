import {
  BufferAttribute,
  BufferGeometry,
  type Color,
  InstancedBufferAttribute,
  InstancedMesh,
  type InterleavedBufferAttribute,
  type Matrix4,
  MeshLambertMaterial,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { makeDraws } from '../draws';
import { fillShade } from '../fill';

/** A crown's outline from the foot up, for a tree of radius 1 and height 1, and its tint. */
interface Crown {
  outline: [radius: number, height: number][];
  tint: [red: number, green: number, blue: number];
}

const SPRUCE: Crown = {
  outline: [
    [0.5, 0],
    [1, 0.1],
    [0, 1],
  ],
  tint: [1, 1, 1],
};
const LEAFY: Crown = {
  outline: [
    [0.35, 0],
    [0.95, 0.34],
    [0.8, 0.72],
    [0, 0.92],
  ],
  tint: [1.55, 1.3, 0.95],
};

const SIDES = 5;
/** How light a crown is at its foot and at its top. */
const SHADE = { foot: 0.6, top: 1.7 };
/** Every point of a crown is moved by up to this share of the radius, so that it doesn't look turned on a lathe. */
const UNEVEN = 0.16;

/** Leaves and needles catch light from above wherever they grow, so normals lean up by this much; seen from the
 *  sky, steep crowns would be nearly black. Trees are stretched upward, which takes most of it away again. */
const LIFT = 3;

/** What stands around a grove's middle: its place in crown radii, its size and its form. */
const GROVE: { x: number; z: number; width: number; height: number; crown: Crown }[] = [
  { x: 0.3, z: -0.2, width: 1, height: 1, crown: SPRUCE },
  { x: -1.7, z: 0.7, width: 1.1, height: 0.85, crown: LEAFY },
  { x: 1.9, z: 0.9, width: 1.15, height: 0.75, crown: LEAFY },
  { x: 0.1, z: 2, width: 0.9, height: 0.9, crown: SPRUCE },
  { x: 0.9, z: -2, width: 1, height: 0.8, crown: LEAFY },
];

export function treeShape(): BufferGeometry {
  return crownShape(SPRUCE);
}

export function groveShape(): BufferGeometry {
  return mergeGeometries(
    GROVE.map(({ x, z, width, height, crown }) =>
      crownShape(crown).scale(width, height, width).translate(x, 0, z),
    ),
  );
}

function crownShape({ outline, tint }: Crown): BufferGeometry {
  const { share } = makeDraws(outline.length);
  const positions: number[] = [];
  const faces: number[] = [];
  outline.forEach(([radius, height], ring) => {
    for (let side = 0; side < SIDES; side++) {
      const angle = ((side + ring / 2) / SIDES) * 2 * Math.PI;
      const reach = radius * (1 + UNEVEN * (2 * share() - 1));
      positions.push(reach * Math.sin(angle), height, reach * Math.cos(angle));
      if (ring === 0) continue;
      const here = ring * SIDES + side;
      const next = ring * SIDES + ((side + 1) % SIDES);
      const below = here - SIDES;
      const belowNext = next - SIDES;
      if (radius > 0) faces.push(here, belowNext, next);
      faces.push(here, below, belowNext);
    }
  });
  const colours = positions.map((_, i) => {
    const height = positions[i - (i % 3) + 1]!;
    return tint[i % 3]! * (SHADE.foot + (SHADE.top - SHADE.foot) * height);
  });
  const shape = new BufferGeometry();
  shape.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  shape.setAttribute('color', new BufferAttribute(new Float32Array(colours), 3));
  shape.setIndex(faces);
  shape.computeVertexNormals();
  liftNormals(shape.getAttribute('normal'));
  return shape;
}

function liftNormals(normals: BufferAttribute | InterleavedBufferAttribute): void {
  const normal = new Vector3();
  for (let i = 0; i < normals.count; i++) {
    normal.fromBufferAttribute(normals, i);
    normal.y += LIFT;
    normal.normalize();
    normals.setXYZ(i, normal.x, normal.y, normal.z);
  }
}

/** Gathers where instances of one shape stand, and in what colour. */
export class Planting {
  private readonly places: number[] = [];
  private readonly colours: number[] = [];

  add(place: Matrix4, colour: Color): void {
    this.places.push(...place.elements);
    this.colours.push(colour.r, colour.g, colour.b);
  }

  mesh(name: string, shape: BufferGeometry): InstancedMesh | null {
    const count = this.colours.length / 3;
    if (!count) return null;
    const material = new MeshLambertMaterial({ vertexColors: true });
    const mesh = fillShade(new InstancedMesh(shape, material, count));
    mesh.name = name;
    mesh.instanceMatrix.set(this.places);
    mesh.instanceColor = new InstancedBufferAttribute(new Float32Array(this.colours), 3);
    mesh.computeBoundingSphere();
    return mesh;
  }
}
