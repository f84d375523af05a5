import type { PerspectiveCamera } from 'three';

/** Metres in one px of the picture at a point on the water. */
export function metresPerPixel(camera: PerspectiveCamera, x: number, z: number, height: number): number {
  const { position, fov } = camera;
  const distance = Math.hypot(x - position.x, z - position.z, position.y);
  return (2 * distance * Math.tan((fov * Math.PI) / 360)) / height;
}
