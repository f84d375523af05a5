import { type PerspectiveCamera, Vector3 } from 'three';
import { clamp } from '#base/numbers';
import { type Helm, helmAt } from '#session/jolts';
import type { JumpRecord } from '#session/types';
import { poseOptimist, poseOptimistMid } from '../optimist/optimist';
import type { CrossWindow } from '../optimist/types';
import { finite } from './posing';
import { type FleetBoat, type FleetWind, HIGH } from './types';

const DEG = Math.PI / 180;
const KNOTS = 1.944;
/** Up to `none` knots the sailor feels no wind, 0, and from `full` on all of it, 1; `unknown` is felt where no wind is
 *  known. */
const WIND = { none: 3, full: 22, unknown: 0.35 };
const CROSSING = { easeS: 0.7, longestS: 0.5 };
/** A camera in here is the sailor's own eyes: metres in the boat's frame. */
const COCKPIT = { beside: 1.1, low: -0.5, high: 1.7, along: 1.7 };
const STILL_BOOM = 0.25;

const scratchEye = new Vector3();
const scratchHelm: Helm = { hs: 0, tau: 0 };
const scratchWindow: CrossWindow = { c0: 0, c1: 0, mid: 0, from: 1, to: 1, t: 0 };
const scratchOptions = {
  dt: 0,
  pitch: 0,
  yawRate: 0,
  want: 0,
  win: null as CrossWindow | null,
};

/** Moves sailor and sail of a boat that is drawn as a fine Optimist; times in seconds. */
export function poseCrew(
  b: FleetBoat,
  wind: FleetWind | null,
  dt: number,
  timeS: number,
  camera: PerspectiveCamera,
): void {
  const boom = finite(b.boom, STILL_BOOM);
  moveSailor(b, boom, dt);
  const boat = b.lvl === HIGH ? b.hi : b.mid;
  if (!boat) return;
  if (boat.helm) boat.helm.visible = !isAboard(b, camera);
  const felt = windShare(finite(b.aws, finite(wind?.mps, Number.NaN)));
  if (boat.mid) {
    if (b.onScreen) poseOptimistMid(boat, boom, felt, b.hs, dt);
    return;
  }
  scratchOptions.dt = dt;
  scratchOptions.pitch = finite(b.pitch) * DEG;
  scratchOptions.yawRate = b.yawRate;
  scratchOptions.want = b.wantSide ? b.wantSide * (b.wantMag ?? 0) : boom;
  scratchOptions.win = b.jolt?.flip && Number.isFinite(b.joltT) ? crossWindow(b.jolt, b.joltT) : null;
  poseOptimist(boat, boom, finite(b.heel) * DEG, felt, timeS, scratchOptions);
}

/** Lets the sailor's next pose start on the boom's own side, not with a crossing from wherever it sat before. */
export function seatCrew(b: FleetBoat): void {
  if (b.hi) b.hi.cross = b.hi.dyn = undefined;
  if (b.mid) b.mid.hsM = undefined;
}

/** The wind as the sailor feels it, 0 to 1, for a speed in m/s. */
export function windShare(mps: number): number {
  if (!Number.isFinite(mps)) return WIND.unknown;
  return clamp((mps * KNOTS - WIND.none) / (WIND.full - WIND.none), 0, 1);
}

function moveSailor(b: FleetBoat, boom: number, dt: number): void {
  scratchHelm.hs = boom >= 0 ? 1 : -1;
  scratchHelm.tau = CROSSING.easeS;
  const { hs, tau } = b.jolt?.flip ? helmAt(b.jolt, b.joltT, scratchHelm) : scratchHelm;
  const isAtOnce = b.jolt?.flip && (tau === 0 || !(dt > 0) || dt > CROSSING.longestS);
  b.hs = finite(isAtOnce ? hs : b.hs + (hs - b.hs) * (1 - Math.exp(-dt / tau)), 1);
}

function crossWindow({ c0, c1, mid, from, to }: JumpRecord, t: number): CrossWindow {
  scratchWindow.c0 = c0;
  scratchWindow.c1 = c1;
  scratchWindow.mid = mid;
  // A jump that flips has both sides.
  scratchWindow.from = from!;
  scratchWindow.to = to!;
  scratchWindow.t = t;
  return scratchWindow;
}

function isAboard(b: FleetBoat, camera: PerspectiveCamera): boolean {
  const eye = b.att.worldToLocal(scratchEye.setFromMatrixPosition(camera.matrixWorld));
  return (
    Math.abs(eye.x) < COCKPIT.beside &&
    eye.y > COCKPIT.low &&
    eye.y < COCKPIT.high &&
    Math.abs(eye.z) < COCKPIT.along
  );
}
