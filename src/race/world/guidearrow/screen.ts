import { type PerspectiveCamera, Vector3 } from 'three';
import type { ScreenSpot } from './aim';

/** A point nearer to straight behind the camera has no direction on the screen, and is put at the bottom. */
const LEAST_OFFSET = 0.001;

const scratchPoint = new Vector3();

/** Where a point of the scene is on a screen of that size. The camera's matrices have to be up to date. */
export function toScreen(
  camera: PerspectiveCamera,
  x: number,
  y: number,
  z: number,
  width: number,
  height: number,
  result: ScreenSpot,
): ScreenSpot {
  const point = scratchPoint.set(x, y, z).applyMatrix4(camera.matrixWorldInverse);
  result.isBehind = point.z > -camera.near;
  // Beside the camera it would be infinitely far off.
  if (result.isBehind) point.z = Math.max(point.z, camera.near);
  point.applyMatrix4(camera.projectionMatrix);
  if (result.isBehind) {
    point.negate();
    if (Math.abs(point.x) + Math.abs(point.y) < LEAST_OFFSET) point.y = -1;
  }
  result.x = ((point.x + 1) / 2) * width;
  result.y = ((1 - point.y) / 2) * height;
  return result;
}
