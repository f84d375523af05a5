import { angDiff, wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import { sgn } from '../angles';
import { DT } from '../constants';
import { legTarget } from '../course';
import { exp, sin } from '../exactmath';
import type { AiContext, AiState, StepInput } from '../types';
import { decide } from './ai';
import { apart, distanceTo, headingAt } from './heading';

/** Time constant of the wind that a sailor counts as the mean, s. */
const MEAN_S = 60;

const HELM = {
  /** Degrees off course that ask for the whole rudder, and the turn rate (degrees/s) that does against it. */
  degrees: 14,
  yawRate: 70,
  most: 0.85,
  hard: 0.9,
};

const IRONS = {
  /** Seconds in irons before it bears away, until so far off the no-go angle or at this share of speed. */
  s: 2,
  off: 25,
  v: 0.6,
};

/** Inside a penalty circle: the close reach that gathers speed, and when. */
const CIRCLE = { twa: 75, from: 25, to: 80, slow: 0.7, fast: 0.9 };
/** Degrees outside close-hauled that are no longer pinching. */
const GUARD = 4;
/**
 * Slower than `slow`, it bears away before a tack until it makes `fast` (shares of the best upwind speed);
 * angles in degrees.
 */
const BUILD = { slow: 0.5, fast: 0.85, twa: 100, underWay: 12, bearAway: 20 };
/** In a wind too strong for that speed it stops waiting for it after so long, s. */
const GATHER_S = 8;

const EASED_SHEET = 0.9;
/** Sheet eased for each unit of de-power still to be set, before the start. */
const UNFLATTENED = 0.5;
/** Share of its errors left while it plays the sheet to stay upright. */
const OVERPOWERED = 0.1;

const SPINNAKER = {
  twa: 115,
  heel: 22,
  /** Least speed counted on, m/s, spare seconds to stow it, and hull lengths. */
  v: 3,
  spare: 3,
  hulls: 2,
};

const scratchInput: StepInput = {};

/**
 * One step's controls, as a person at the helm would give them. The answer is only good until the next call,
 * unless a `result` is given.
 */
export function aiControls(ai: AiState, c: AiContext, result = scratchInput): StepInput {
  const { st, vmg, cls, t, dt = DT } = c;
  const up = vmg.up.twa;
  const side = sgn(st.twa);
  plainInput(c, result);
  followMeanWind(ai, st.twd, dt);

  ai.ironsT = st.irons ? ai.ironsT + dt : 0;
  if (ai.ironsT > IRONS.s) ai.unstick = true;
  if (Math.abs(st.twa) > cls.noGo + IRONS.off || st.v > IRONS.v * vmg.up.v) ai.unstick = false;
  if (ai.unstick) {
    result.rudder = -HELM.hard * side;
    return result;
  }

  if (c.decide || ai.hd === undefined) ai.hd = decide(ai, c, st.twd, side, up);
  const owed = c.penalty && !c.penalty.done;
  if (owed && !c.penPause) {
    result.rudder = circleHelm(ai, c, side);
    return result;
  }
  if (!c.penalty) {
    ai.penDir = 0;
    ai.penHold = false;
  }

  const avoiding = t < ai.avoidUntil && ai.avoidHd !== undefined;
  const wanted = sailableHeading(ai, c, avoiding ? ai.avoidHd! : ai.hd, side, up);
  result.rudder = helmTo(st.hdg, wanted + steeringError(ai, t), st.yawRate);
  setSails(ai, c, result);
  return result;
}

/** Every field the sailor may set, so that a record used again keeps nothing of the step before. */
function plainInput({ speedK }: AiContext, result: StepInput): void {
  result.rudder = 0;
  result.autoTrim = true;
  result.autoHike = true;
  result.speedK = speedK;
  result.sheet = undefined;
  result.back = false;
  result.sheetBias = 0;
  result.hikeBias = 0;
  result.spin = false;
  result.rollAuto = false;
  result.flatten = false;
  result.pump = false;
}

function followMeanWind(ai: AiState, twd: number, dt: number): void {
  const mean = ai.meanTwd ?? twd;
  ai.meanTwd = wrap360(mean + angDiff(mean, twd) * (1 - exp(-dt / MEAN_S)));
}

/** One way all the way round, away from the wind first, gathering speed before the bow goes through it. */
function circleHelm(ai: AiState, { st, vmg, t }: AiContext, side: 1 | -1): number {
  ai.penDir ||= side > 0 ? -1 : 1;
  const twa = Math.abs(st.twa);
  const towardWind = ai.penDir === side;
  if (!towardWind) ai.penHoldFrom = undefined;
  const enough = twa <= CIRCLE.from || st.v > CIRCLE.fast * vmg.up.v || t - (ai.penHoldFrom ?? t) > GATHER_S;
  if (!towardWind || enough) ai.penHold = false;
  else if (twa < CIRCLE.to && st.v < CIRCLE.slow * vmg.up.v) {
    ai.penHold = true;
    ai.penHoldFrom ??= t;
  }
  if (!ai.penHold) return HELM.hard * ai.penDir;
  return helmTo(st.hdg, headingAt(st.twd, CIRCLE.twa, side), 0);
}

/** The wanted heading without pinching, and with the speed that a tack needs. */
function sailableHeading(ai: AiState, c: AiContext, wanted: number, side: 1 | -1, up: number): number {
  const { st, vmg, t } = c;
  const { twd } = st;
  const luffing = ai.mode === 'wait' || ai.mode === 'slow';
  const pinching = !luffing && apart(wanted, twd) < up + GUARD;
  const heading = pinching ? headingAt(twd, up, ai.side || side) : wanted;

  const wantedTwa = angDiff(heading, twd);
  const twa = Math.abs(st.twa);
  const tacking = sgn(wantedTwa) !== side && Math.abs(wantedTwa) < BUILD.twa && twa < BUILD.twa;
  if (!tacking) ai.buildFrom = undefined;
  const enough =
    twa < up - BUILD.underWay || st.v > BUILD.fast * vmg.up.v || t - (ai.buildFrom ?? t) > GATHER_S;
  if (!tacking || enough) ai.build = false;
  else if (st.v < BUILD.slow * vmg.up.v) {
    ai.build = true;
    ai.buildFrom ??= t;
  }
  return ai.build ? headingAt(twd, up + BUILD.bearAway, side) : heading;
}

function steeringError({ S, ph }: AiState, t: number): number {
  return S.noise * (0.6 * sin(0.37 * t + ph[0]) + 0.4 * sin(1.13 * t + ph[1]));
}

function helmTo(hdg: number, wanted: number, yawRate: number): number {
  return clamp(angDiff(hdg, wanted) / HELM.degrees - yawRate / HELM.yawRate, -HELM.most, HELM.most);
}

function setSails(ai: AiState, c: AiContext, result: StepInput): void {
  const { st, p, t, gunT } = c;
  const { S, ph } = ai;
  const errors = st.auto?.eased ? OVERPOWERED : 1;
  const waiting = ai.mode === 'wait';
  const slow = ai.mode === 'slow' || t < (ai.brakeUntil ?? Number.NEGATIVE_INFINITY);
  const backing = (waiting && ai.back === true) || (ai.mode === 'go' && ai.goBack === true && t < gunT);
  result.autoTrim = !waiting && !slow && !backing;
  if (backing || waiting) result.sheet = ai.waitSheet ?? 1;
  else if (slow) result.sheet = EASED_SHEET;
  result.back = backing;
  result.sheetBias = waiting || slow ? 0 : errors * S.trim * sin(0.21 * t + ph[2]);
  // Sheeting in from a standstill before the sail is flat would capsize it.
  if (p.leg === 0 && result.autoTrim && st.auto) {
    result.sheetBias += UNFLATTENED * Math.max(0, st.auto.depower - st.depower);
  }
  result.hikeBias = -errors * S.hike * (0.5 + 0.5 * sin(0.13 * t + ph[0]));
  result.spin = spinWanted(ai, c);
}

/** Up on the run, down in time to be stowed at the gate. */
export function spinWanted(_ai: AiState, { st, p, course, cls }: AiContext): boolean {
  const { spinnaker } = cls;
  if (!spinnaker || p.leg === 0 || p.finished !== null) return false;
  if (course.legs[p.leg]?.dir !== 'down') return false;
  if (Math.abs(st.twa) < SPINNAKER.twa || Math.abs(st.heel) > SPINNAKER.heel) return false;
  const target = legTarget(course, p.leg);
  if (!target) return false;
  const stowing = Math.max(SPINNAKER.v, st.v) * (spinnaker.dropS + SPINNAKER.spare);
  return distanceTo(st, target.x, target.z) > stowing + SPINNAKER.hulls * cls.length;
}
