import { CylinderGeometry, type Mesh, type Object3D, Vector3 } from 'three';
import type { PointLike } from '../types';
import { geo, nq } from './cache';

const UP = new Vector3(0, 1, 0);

const scratchDirection = new Vector3();

/** A rod one unit long, standing on the origin, for `fitRod` to place. */
export function rodGeometry(radius: number, segments: number, q: number): CylinderGeometry {
  return geo(`rod ${radius} ${segments} ${q}`, () => {
    const rod = new CylinderGeometry(radius, radius, 1, nq(segments, q));
    rod.translate(0, 0.5, 0);
    return rod;
  });
}

/** Stretches a rod from one point to the other. */
export function fitRod(rod: Object3D, from: PointLike, to: PointLike): void {
  aim(rod, from, to);
  rod.scale.set(1, scratchDirection.set(to.x - from.x, to.y - from.y, to.z - from.z).length(), 1);
}

/** Puts a thing at a point with its +y toward another. */
export function aim(thing: Object3D | Mesh, from: PointLike, to: PointLike): void {
  thing.position.set(from.x, from.y, from.z);
  scratchDirection.set(to.x - from.x, to.y - from.y, to.z - from.z).normalize();
  thing.quaternion.setFromUnitVectors(UP, scratchDirection);
}
