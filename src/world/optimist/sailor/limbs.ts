import { Bone, CylinderGeometry, LatheGeometry, type Material, Mesh, Vector2, Vector3 } from 'three';
import { geo, nq } from '../parts/cache';

/** Bone lengths, metres. */
export const LIMB = { thigh: 0.35, shin: 0.33, upper: 0.23, fore: 0.21 };

const CAP_STEPS = 5;
/** Keeps a limb from folding flat or stretching straight. */
const SLACK = 0.001;
const PAD = { top: 0.062, bottom: 0.054, length: 0.2, segments: 10, arc: 1.8 };

const scratchAlong = new Vector3();
const scratchBend = new Vector3();

/** A tapered limb whose bone runs from the origin up its +y. */
export function limb(length: number, r0: number, r1: number, material: Material, q = 1, segments = 10): Bone {
  const geometry = geo(`limb ${length} ${r0} ${r1} ${segments} ${q}`, () => {
    const steps = nq(CAP_STEPS, q);
    const profile: Vector2[] = [];
    for (let k = 0; k <= steps; k++) {
      const angle = (k / steps) * (Math.PI / 2);
      profile.push(new Vector2(r0 * Math.sin(angle), -r0 * Math.cos(angle)));
    }
    for (let k = 0; k <= steps; k++) {
      const angle = (k / steps) * (Math.PI / 2);
      profile.push(new Vector2(r1 * Math.cos(angle), length + r1 * Math.sin(angle)));
    }
    return new LatheGeometry(profile, nq(segments, q));
  });
  return new Bone().add(new Mesh(geometry, material));
}

/** The hiking pad on a thigh's +z side. */
export function limbPad(q: number): CylinderGeometry {
  const { top, bottom, length, segments, arc } = PAD;
  return geo(
    `hiking pad ${q}`,
    () => new CylinderGeometry(top, bottom, length, nq(segments, q), 1, true, -arc / 2, arc),
  );
}

/**
 * Bends a limb of two bones from `root` toward `target`: writes the joint between them, on the side of `pole`,
 * and moves the target to where the limb can reach it.
 */
export function ik(
  root: Vector3,
  target: Vector3,
  first: number,
  second: number,
  pole: Vector3,
  joint: Vector3,
): Vector3 {
  const along = scratchAlong.subVectors(target, root);
  const reach = Math.max(Math.abs(first - second) + SLACK, Math.min(first + second - SLACK, along.length()));
  along.normalize();
  const foot = (first * first - second * second + reach * reach) / (2 * reach);
  const height = Math.sqrt(Math.max(0, first * first - foot * foot));
  const bend = scratchBend.copy(pole).addScaledVector(along, -pole.dot(along)).normalize();
  joint.copy(root).addScaledVector(along, foot).addScaledVector(bend, height);
  target.copy(root).addScaledVector(along, reach);
  return joint;
}
