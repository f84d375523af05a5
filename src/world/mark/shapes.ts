import {
  type BufferGeometry,
  CapsuleGeometry,
  CylinderGeometry,
  type Group,
  type Material,
  Mesh,
  SphereGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

const QUARTER = Math.PI / 2;

/** Adds parts of one material as one mesh; their separate geometries are used up. */
export function weld(group: Group, material: Material, parts: BufferGeometry[]): Mesh {
  const mesh = new Mesh(mergeGeometries(parts), material);
  for (const part of parts) part.dispose();
  group.add(mesh);
  return mesh;
}

/** A capsule lying fore and aft. */
export function lyingCapsule(radius: number, length: number, caps: number, around: number): BufferGeometry {
  return new CapsuleGeometry(radius, length, caps, around).rotateX(QUARTER);
}

/** An upright cylinder. */
export function post(
  top: number,
  bottom: number,
  height: number,
  around: number,
  open = false,
): BufferGeometry {
  return new CylinderGeometry(top, bottom, height, around, 1, open);
}

/** The upper half of a sphere, flattened. */
export function dome(radius: number, flat: number, around: number, high: number): BufferGeometry {
  return new SphereGeometry(radius, around, high, 0, 2 * Math.PI, 0, QUARTER).scale(1, flat, 1);
}
