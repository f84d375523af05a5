import { BoxGeometry, type BufferGeometry, CapsuleGeometry, CylinderGeometry } from 'three';
import { smooth } from '#base/numbers';
import { nq } from '../parts/cache';
import { HL, innerHalf } from './lines';

/** Side bags are a little lower than wide. */
const BAG = { radius: 0.1, middle: 0.8, squash: 0.85, cap: 6, around: 14 };
const BAND = { proud: 0.003, width: 0.03 };

/** A board from side to side, cut to the hull's taper. */
export function thwartGeometry(y: number, z: number): BufferGeometry {
  const geometry = new BoxGeometry(2, 0.028, 0.16);
  const position = geometry.getAttribute('position');
  for (let i = 0; i < position.count; i++) {
    // Into the skin a little, so that no gap shows.
    const half = innerHalf((z + position.getZ(i)) / HL, y) + 0.008;
    position.setX(i, position.getX(i) * half);
  }
  return geometry;
}

export function sideBagGeometry(q: number): BufferGeometry {
  const { radius, middle, squash, cap, around } = BAG;
  return new CapsuleGeometry(radius, middle, nq(cap, q), nq(around, q))
    .rotateX(Math.PI / 2)
    .scale(1, squash, 1);
}

/** The strap around a side bag. */
export function bagStrapGeometry(q: number): BufferGeometry {
  const radius = BAG.radius + BAND.proud;
  // Its corners stand over the bag's own, or these would come through.
  return new CylinderGeometry(radius, radius, BAND.width, nq(BAG.around, q), 1, true, -Math.PI / 2)
    .rotateX(Math.PI / 2)
    .scale(1, BAG.squash, 1);
}

/** A strap along the floor that leaves it between its ends, for the feet to hook under. */
export function hikingStrapGeometry(rise: number): BufferGeometry {
  const length = 0.75;
  const geometry = new BoxGeometry(0.05, 0.012, length, 1, 1, 16);
  const position = geometry.getAttribute('position');
  for (let i = 0; i < position.count; i++) {
    const toEnd = 0.5 - Math.abs(position.getZ(i)) / length;
    position.setY(i, position.getY(i) + rise * smooth(0, 0.17, toEnd));
  }
  geometry.computeVertexNormals();
  return geometry;
}
