import { type Camera, Matrix4 } from 'three';
import { placeAt } from './curve';
import { HEAD_STEP, HEAD_SUB, headSlot } from './grid';
import type { TailRibbon } from './ribbon';
import type { Slots } from './slots';

const scratchMatrix = new Matrix4();
const scratchPlace = { x: 0, z: 0 };

/** A tail as it was last drawn, on a picture of w × h px: x px, y px, t ms, over and over. An x that is not a number
 *  breaks the line at a hole and where it leaves the camera's reach. `t` is the moment drawn. */
export function screenTrack(
  slots: Slots,
  { b, row, drawA, drawZ, drawHead }: TailRibbon,
  t: number,
  camera: Camera,
  w: number,
  h: number,
  result: number[],
): number[] {
  result.length = 0;
  if (drawA === undefined || drawZ === undefined) return result;
  const matrix = scratchMatrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse).elements;
  const headFrom = headSlot(drawA, drawZ) * HEAD_SUB;
  const end = drawHead ? (t - slots.start) / HEAD_STEP : drawZ * HEAD_SUB;
  for (let fine = drawA * HEAD_SUB; fine <= end; fine += fine < headFrom ? HEAD_SUB : 1) {
    const place = placeAt(
      slots,
      row,
      Math.floor(fine / HEAD_SUB),
      (fine % HEAD_SUB) / HEAD_SUB,
      scratchPlace,
    );
    project(place.x, place.z, slots.start + fine * HEAD_STEP, matrix, w, h, result);
  }
  if (drawHead) project(b.root.position.x, b.root.position.z, t, matrix, w, h, result);
  return result;
}

/** At the height of still water. */
function project(
  x: number,
  z: number,
  t: number,
  m: ArrayLike<number>,
  w: number,
  h: number,
  result: number[],
): void {
  const depth = m[2]! * x + m[10]! * z + m[14]!;
  const scale = m[3]! * x + m[11]! * z + m[15]!;
  const isSeen = scale > 0 && Math.abs(depth) <= scale;
  const right = (m[0]! * x + m[8]! * z + m[12]!) / scale;
  const up = (m[1]! * x + m[9]! * z + m[13]!) / scale;
  result.push(isSeen ? ((right + 1) / 2) * w : Number.NaN, ((1 - up) / 2) * h, t);
}
