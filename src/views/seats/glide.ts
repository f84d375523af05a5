import { type PerspectiveCamera, Quaternion, type Vector3 } from 'three';
import { clamp } from '#base/numbers';

const GLIDE_MS = 550;
/** How high a glide rises in its middle: a share of its way, and at most so many metres. */
const ARC = { share: 0.25, highest: 80 };

/** A flight of the camera from where it stood to wherever its seat is now. */
export interface Glide {
  /** Wall ms. */
  t0: number;
  dur: number;
  pos: Vector3;
  q: Quaternion;
}

const scratchTurn = new Quaternion();

export function glideFrom({ position, quaternion }: PerspectiveCamera, now: number): Glide {
  return { t0: now, dur: GLIDE_MS, pos: position.clone(), q: quaternion.clone() };
}

/** Takes a camera that stands in its seat back onto its way there; false once it has arrived. */
export function glideOn({ t0, dur, pos, q }: Glide, camera: PerspectiveCamera, now: number): boolean {
  const f = clamp((now - t0) / dur, 0, 1);
  if (f === 1) return false;
  const eased = f < 0.5 ? 4 * f ** 3 : 1 - (2 - 2 * f) ** 3 / 2;
  const { position, quaternion } = camera;
  const rise = Math.min(ARC.highest, ARC.share * pos.distanceTo(position));
  position.lerpVectors(pos, position, eased);
  position.y += rise * Math.sin(Math.PI * eased);
  quaternion.copy(scratchTurn.slerpQuaternions(q, quaternion, eased));
  return true;
}
