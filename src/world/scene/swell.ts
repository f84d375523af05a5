import { hypot } from '#base/numbers';

/** The water's height in metres at a scene point, the same sum as in swell.glsl: change both together.
 *  (downX, downZ) is the unit vector the wind blows toward, amplitude is in metres, time in seconds. */
export function swellHeight(
  x: number,
  z: number,
  downX: number,
  downZ: number,
  amplitude: number,
  time: number,
): number {
  const aslantX = downX - 0.45 * downZ;
  const aslantZ = downZ + 0.45 * downX;
  const aslant = (x * aslantX + z * aslantZ) / hypot(aslantX, aslantZ);
  const along = x * downX + z * downZ;
  return amplitude * (0.6 * Math.sin(0.55 * along - 2.2 * time) + 0.4 * Math.sin(0.83 * aslant - 2.9 * time));
}
