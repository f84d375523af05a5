import { wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';

/** Degrees above the horizon. */
const PITCH_MIN = 2;
const PITCH_MAX = 88;
/** Factors on the distance. */
const ZOOM_MIN = 0.3;
const ZOOM_MAX = 4;

const FIRST_PITCH = 22;
const DEGREES_PER_PX = { yaw: 0.4, pitch: 0.3 };
const LEAST_HEIGHT = 0.35;
const DEG = Math.PI / 180;

/** Where a camera that circles the boat stands; `yaw` is the compass bearing from the boat to it. */
export interface OrbitState {
  yaw: number;
  pitch: number;
  zoom: number;
  /** The viewer has used this camera; until then it starts behind the boat. */
  init: boolean;
}

/** Scene metres: what is looked at, and from where. */
export interface OrbitPose {
  tx: number;
  ty: number;
  tz: number;
  px: number;
  py: number;
  pz: number;
}

export function makeOrbit(): OrbitState {
  return { yaw: 0, pitch: FIRST_PITCH, zoom: 1, init: false };
}

/** The first look is from behind the boat; after that the viewer's own direction stays. */
export function orbitInit(orbit: OrbitState, hdg: number): OrbitState {
  if (orbit.init) return orbit;
  orbit.init = true;
  orbit.yaw = wrap360(hdg + 180);
  orbit.pitch = FIRST_PITCH;
  orbit.zoom = 1;
  return orbit;
}

/** Turns by a drag of so many px. */
export function orbitBy(orbit: OrbitState, dx: number, dy: number): OrbitState {
  orbit.yaw = wrap360(orbit.yaw - DEGREES_PER_PX.yaw * dx);
  orbit.pitch = clamp(orbit.pitch + DEGREES_PER_PX.pitch * dy, PITCH_MIN, PITCH_MAX);
  return orbit;
}

export function orbitZoom(orbit: OrbitState, factor: number): OrbitState {
  orbit.zoom = clamp(orbit.zoom * factor, ZOOM_MIN, ZOOM_MAX);
  return orbit;
}

/** Metres from a boat of that length at which a camera behind it shows the whole boat and what is around. */
export function viewDistance(length: number, zoom: number): number {
  return (3.4 * length + 7) * zoom;
}

/** Looks at a boat at (x, z) whose water stands at `bob`. */
export function orbitPose(
  { yaw, pitch, zoom }: OrbitState,
  x: number,
  z: number,
  length: number,
  bob: number,
  result: OrbitPose,
): OrbitPose {
  const distance = viewDistance(length, zoom);
  const level = Math.cos(pitch * DEG) * distance;
  result.tx = x;
  result.ty = bob + 0.6 + 0.15 * length;
  result.tz = z;
  result.px = x + Math.sin(yaw * DEG) * level;
  result.py = Math.max(bob + LEAST_HEIGHT, result.ty + Math.sin(pitch * DEG) * distance);
  result.pz = z - Math.cos(yaw * DEG) * level;
  return result;
}
