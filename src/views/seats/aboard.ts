import { Euler, type PerspectiveCamera, Quaternion, Vector3 } from 'three';
import type { FleetBoat } from '#world/fleet/boats';
import type { Ride } from './table';

const DEG = Math.PI / 180;
/** In the boat's frame: `height` in metres, the others shares of the boat's beam (`beside`) and length. */
const HELM = { beside: 0.36, height: 0.75, heightOfLength: 0.08, along: -0.4 };
/** Beside the driver, who stands: from the side tubes of a motorboat one sees little but his back. */
const WHEEL = { beside: 0.2, height: 1.4, heightOfLength: 0.08, along: -0.1 };
const BOW = { height: 0.45, heightOfLength: 0.06, along: 0.46 };

/** Cameras look along −z, boats sail along +z. */
const ABOUT = new Quaternion().setFromAxisAngle(new Vector3(0, 1, 0), Math.PI);
const scratchAngles = new Euler();
const scratchTurn = new Quaternion();

/** `side` is 1 on the port side, −1 on the starboard side. */
export function helmPoint(
  { length, beam, sail }: Pick<FleetBoat, 'length' | 'beam' | 'sail'>,
  side: number,
  result: Vector3,
): Vector3 {
  const { beside, height, heightOfLength, along } = sail ? HELM : WHEEL;
  return result.set(side * beam * beside, height + heightOfLength * length, along * length);
}

export function bowPoint({ length }: Pick<FleetBoat, 'length'>, result: Vector3): Vector3 {
  return result.set(0, BOW.height + BOW.heightOfLength * length, BOW.along * length);
}

/** Puts the camera at a point of the boat's frame. Its place takes all of the hull's heel and pitch, its view only
 *  the seat's share. */
export function rideHull(
  camera: PerspectiveCamera,
  { att, hdg, heel, pitch }: Pick<FleetBoat, 'att' | 'hdg' | 'heel' | 'pitch'>,
  point: Vector3,
  seat: Ride,
  look: { yaw: number; pitch: number },
): void {
  camera.position.copy(att.localToWorld(point));
  const toBow = Math.PI - (hdg ?? 0) * DEG;
  scratchAngles.set(-pitch * seat.pitch * DEG, toBow, heel * seat.roll * DEG, 'YXZ');
  camera.quaternion.setFromEuler(scratchAngles).multiply(ABOUT);
  scratchAngles.set(seat.down + look.pitch, look.yaw, 0, 'YXZ');
  camera.quaternion.multiply(scratchTurn.setFromEuler(scratchAngles));
}
