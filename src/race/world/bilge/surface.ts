import { BufferAttribute, BufferGeometry } from 'three';
import { HL, innerHalf } from '#world/optimist/hull/lines';

/** Heights in the boat's frame, metres: hardly any water and a boat full of it, and the gunwale. */
export const WATER = { low: 0.07, high: 0.22, rail: 0.27 };
/** It reaches from the transom to the mast thwart; a station is named by t, from −1 at the stern to +1 at the bow. */
const REACH = { from: -0.96, to: 0.6, stations: 8 };

/** Half the room in the middle of the boat at a height. */
export function widthAt(height: number): number {
  return innerHalf(0, height);
}

/** A level sheet that narrows with the hull, 1 wide from the middle of the boat to its side. */
export function bilgeGeometry(): BufferGeometry {
  const { from, to, stations } = REACH;
  const widest = widthAt(WATER.high);
  const corners: number[] = [];
  const indices: number[] = [];
  for (let i = 0; i <= stations; i++) {
    const t = from + ((to - from) * i) / stations;
    const half = innerHalf(t, WATER.high) / widest;
    corners.push(half, 0, t * HL, -half, 0, t * HL);
    const at = 2 * i;
    if (i < stations) indices.push(at, at + 1, at + 2, at + 1, at + 3, at + 2);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(corners), 3));
  geometry.setIndex(indices);
  geometry.computeVertexNormals();
  return geometry;
}
