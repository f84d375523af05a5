import { clamp, smooth } from '#base/numbers';
import { fitSprit, shapeSail } from './sail/cloth';
import { bendBody } from './sailor/body';
import { FIG_Z, guardPose, SEAT_X, SEAT_Y } from './sailor/clearance';
import { askedSide, type CrossKey, crossKeys, newCross, stepCross } from './sailor/crossing';
import { type BodyMotion, newDynamics, posture, stepDynamics } from './sailor/dynamics';
import { reachOut } from './sailor/reach';
import type {
  CrossWindow,
  MidOptimistHandle,
  OptimistHandle,
  OptimistRig,
  SailorFigure,
  SailorsBoat,
  Side,
} from './types';

export interface PoseOptions {
  /** Puff (+) or lull (−), −1..1. */
  gust?: number;
  /** Seconds since the last pose; 0 poses without moving anything on. */
  dt?: number;
  /** Bow up, radians. */
  pitch?: number;
  /** rad/s */
  yawRate?: number;
  /** m/s */
  heave?: number;
  /** −1..1, asked only without `want`: the side to sit for, wherever the boom is. */
  helmSide?: number | null;
  /** Reshape the cloth only when it changes, and without flutter. */
  cheap?: boolean;
  /** The boom angle aimed at, radians: lets the sailor go before the boom does. */
  want?: number | null;
  /** A measured jump that the crossing follows. */
  win?: CrossWindow | null;
}

const NO_OPTIONS: PoseOptions = {};
const USUAL_DT = 1 / 60;
const LONGEST_DT = 0.05;
/** The cloth is shaped anew when its fill has moved by more than this. */
const FILL_STEP = 0.05;
/** A boom closer than this to the centreline, or past it, may touch the sailor; radians. */
const NEAR_BOOM = 0.03;
/** How far ahead the boom's swing is foreseen: seconds, and radians at most. */
const FORESIGHT = { seconds: 0.1, most: 0.4 };

const MID = {
  dt: 1 / 30,
  /** A longer gap since the last pose is not eased over, seconds. */
  longestDt: 0.5,
  lag: 0.12,
  /** The sailor does not get across ahead of the boom. */
  waitsAt: 0.15,
  boomOver: 0.05,
  /** Closer to the middle than this the sailor ducks. */
  duckFrom: 0.6,
  duck: 0.12,
  squash: 0.3,
};

const scratchPosture = { lean: 0, out: 0 };
const scratchKey: CrossKey = { lat: 0, d: 0, sgn: 1, hipY: 0, fold: 0, tuck: 0, look: 0, hand: 0 };
const scratchMotion: BodyMotion = { lean: 0, rollDev: 0, pull: 0, glance: 0 };
const scratchInput = { heel: 0, w01: 0, gust: 0, yawRate: 0, t: 0 };
const scratchSeat = { lat: 0, hipY: 0, fold: 0, tuck: 0 };
const scratchBooms = new Float64Array(5);
const scratchBend = { w01: 0, t: 0, seed: 0, heel: 0, out: 0, back: 0, pitch: 0, heave: 0 };
const scratchReach = { boom: 0, rudder: 0, pull: 0, spread: 0, w01: 0, t: 0 };

/**
 * Brings a boat to life for this frame: boom and heel in radians (starboard positive), the wind as the sailor
 * feels it (0..1), and a running clock in seconds.
 */
export function poseOptimist(
  boat: OptimistHandle,
  boom: number,
  heel: number,
  w01: number,
  t: number,
  options: PoseOptions = NO_OPTIONS,
): void {
  const { gust = 0, cheap = false } = options;
  const side = sideOf(boom);
  boat.sailPivot.rotation.y = boom;
  const fill = Math.min(1, 0.15 + 1.25 * w01 + 0.15 * gust);
  if (!cheap) shapeCloth(boat, fill, side, 0.25 + 0.75 * w01 + 0.4 * Math.max(0, gust), t, gust);
  else if (isReshaped(boat, fill, side)) shapeCloth(boat, fill, side, 0, t, gust);
  if (boat.helm) poseSailor(boat, boat.helm, boom, heel, w01, t, options);
}

/** The same for a middle boat; `helmSide` (−1..1) leads the sailor from one side to the other. */
export function poseOptimistMid(
  boat: MidOptimistHandle,
  boom: number,
  w01: number,
  helmSide?: number | null,
  dt = MID.dt,
): void {
  const side = sideOf(boom);
  boat.sailPivot.rotation.y = boom;
  const fill = Math.min(1, 0.15 + 1.25 * w01);
  if (isReshaped(boat, fill, side)) shapeCloth(boat, fill, side, 0, 0, 0);
  boat.spars.scale.x = side;

  const wanted = helmSide ?? side;
  const isAhead = sideOf(wanted) !== side && Math.abs(boom) > MID.boomOver && Math.abs(wanted) > MID.waitsAt;
  const goal = isAhead ? MID.waitsAt * sideOf(wanted) : wanted;
  const isEased = boat.hsM !== undefined && dt > 0 && dt <= MID.longestDt;
  const seat = isEased ? boat.hsM! + (goal - boat.hsM!) * (1 - Math.exp(-dt / MID.lag)) : goal;
  boat.hsM = seat;
  const duck = 1 - Math.min(1, Math.abs(seat) / MID.duckFrom);
  boat.helm.position.set(SEAT_X * seat, SEAT_Y - MID.duck * duck, FIG_Z);
  boat.helm.scale.set(sideOf(seat), 1 - MID.squash * duck, 1);
}

/** The sailor alone: also for one who has no Optimist around them. */
export function poseSailor(
  boat: SailorsBoat,
  helm: SailorFigure,
  boom: number,
  heel: number,
  w01: number,
  t: number,
  options: PoseOptions,
): void {
  const { gust = 0, pitch = 0, yawRate = 0, heave = 0 } = options;
  const dt = clamp(options.dt ?? USUAL_DT, 0, LONGEST_DT);
  const asked = askedSide(options);
  boat.cross ??= newCross(asked ?? sideOf(boom));
  const cross = stepCross(boat.cross, boom, dt, options);
  const key = cross.active
    ? crossKeys(cross.p, cross.from, cross.to, cross.kind, scratchKey)
    : seatedKey(cross.side);

  const input = scratchInput;
  input.heel = heel * key.sgn;
  input.w01 = w01;
  input.gust = gust;
  input.yawRate = yawRate;
  input.t = t;
  const { lean: calmLean, out: calmOut } = posture(w01, scratchPosture);
  boat.dyn ??= newDynamics(boat.number, calmLean, input.heel);
  const motion = scratchMotion;
  if (boat.lite || dt === 0) {
    motion.lean = calmLean;
    motion.rollDev = 0;
    motion.pull = 0.5;
    motion.glance = 0;
  } else {
    stepDynamics(boat.dyn, calmLean, input, dt, motion);
  }
  // At the bottom of a duck the body is folded forward, not leant out.
  motion.lean *= 1 - key.d;
  boat.steer.rotation.y = boat.dyn.rud;

  const back = 0.07 * smooth(0.25, 0.6, w01) + 0.08 * smooth(0.6, 1, w01);
  // A caller that chooses the sailor's side may sit them in another boat, where this boom isn't overhead.
  if (!asked || cross.active) clearBoom(boat, key, 0.6 * pitch - back, boom, dt);
  helm.position.set(key.lat, key.hipY, FIG_Z);
  helm.scale.x = key.sgn;

  const restless = 0.008 * w01 * Math.sin(2.1 * t + boat.dyn.seed);
  const out = calmOut + clamp(0.08 * (motion.lean - calmLean), -0.03, 0.03) + restless;
  const bend = scratchBend;
  bend.w01 = w01;
  bend.t = t;
  bend.seed = boat.dyn.seed;
  bend.heel = input.heel;
  bend.out = out;
  bend.back = back;
  bend.pitch = pitch;
  bend.heave = heave;
  bendBody(helm, key, motion, bend);
  if (boat.lite) return;

  const reach = scratchReach;
  reach.boom = boom;
  reach.rudder = boat.dyn.rud;
  reach.pull = motion.pull;
  reach.spread = key.hand;
  reach.w01 = w01;
  reach.t = t;
  reachOut(boat, helm, reach);
}

function seatedKey(side: Side): CrossKey {
  const key = scratchKey;
  key.lat = SEAT_X * side;
  key.d = 0;
  key.sgn = side;
  key.hipY = SEAT_Y;
  key.fold = 0;
  key.tuck = 0;
  key.look = 0;
  key.hand = 1;
  return key;
}

/** Bends the key's body out of the way of the boom, from where it was to where it will be in a moment. */
function clearBoom(boat: SailorsBoat, key: CrossKey, ownFold: number, boom: number, dt: number): void {
  const cross = boat.cross!;
  const previous = cross.prevBoom ?? boom;
  cross.prevBoom = boom;
  if (!cross.active && boom * cross.side >= NEAR_BOOM) return;
  const { seconds, most } = FORESIGHT;
  const ahead = dt > 0 ? clamp((seconds * (boom - previous)) / dt, -most, most) : 0;
  scratchBooms[0] = previous;
  scratchBooms[1] = (previous + boom) / 2;
  scratchBooms[2] = boom;
  scratchBooms[3] = boom + ahead / 2;
  scratchBooms[4] = boom + ahead;
  const seat = scratchSeat;
  seat.lat = key.lat;
  seat.hipY = key.hipY;
  seat.fold = ownFold + key.fold;
  seat.tuck = key.tuck;
  guardPose(seat, scratchBooms, seat);
  key.hipY = seat.hipY;
  key.fold = seat.fold - ownFold;
  key.tuck = seat.tuck;
}

function isReshaped(boat: OptimistRig, fill: number, side: Side): boolean {
  return Math.abs(fill - boat.shapedFill) > FILL_STEP || side !== boat.shapedSide;
}

function shapeCloth(
  boat: OptimistHandle | MidOptimistHandle,
  fill: number,
  side: Side,
  flutter: number,
  t: number,
  gust: number,
): void {
  shapeSail(boat.sailGeom, fill, side, flutter, t, gust);
  boat.shapedFill = fill;
  boat.shapedSide = side;
  if (!boat.mid) fitSprit(boat.sprit, boat.sailGeom, side);
}

function sideOf(angle: number): Side {
  return angle >= 0 ? 1 : -1;
}
