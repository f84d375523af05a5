import { angDiff } from '#base/geo';
import { clamp } from '#base/numbers';
import { bearing, RADIANS, sgn } from '#race/sim/angles';
import { across, along } from '#race/sim/course';
import { BOAT_R } from '#race/sim/marks';
import type { Point } from '#race/sim/types';
import { type GuideInput, insideLine, isBeside, metresUp, type Plan, spotAt, throughLine } from './plan';
import type { GuideState, Side } from './state';
import { callFor, LEEWAY } from './steer';

/** The way back below the line, the greater of both. */
const BACK = { hulls: 2.5, metres: 6 };
/** The run to the line is sailed so much freer than close-hauled, degrees, and no freer than this. */
const FREER = 4;
const MOST_FREE = 80;
const SPEED = { ofBest: 1.05, least: 0.6 };
/** Getting up to speed takes this share of the class's time constant, s, turning onto the run so long, s. */
const SPEED_UP = 0.7;
const TURN_S = 3;
/** The shortest run to the line, hull lengths. */
const LEAST_RUN = 2;
/** The run's end above the line, hull lengths. */
const OVER = 0.5;
/** Leaves for the line so many seconds early, or when it has come to the waiting spot or near the line; to the
 *  free end only when it is time, as there is nowhere to wait beside the committee boat. */
const LEAVE = {
  early: 1.5,
  earlyToEnd: -2,
  spotHulls: 0.8,
  spotMetres: 4,
  lineHulls: 1.2,
  lineS: 4,
};
/** With so much more time than the run needs, a new start sequence has begun: wait again, s. */
const WAIT_AGAIN_S = 12;
/** Too early: from so many seconds on and until so few, within so many hulls of the line. */
const EARLY = { from: 3, until: 0.5, hulls: 3 };
/** Nearly over the line: within so many hulls or seconds of it, with more than `left` seconds to go. */
const CLOSE = { hulls: 0.7, s: 2.8, left: 0.8 };
/** So near the line even a luffing boat would drift over it: it has to sail along it. */
const AT_LINE = { hulls: 0.5, s: 1.6 };
const ALONG_LINE = 95;
/** A sail luffs so many degrees inside the no-go zone. */
const LUFF = 6;
/** Boats within so many hull lengths below the line wait for the gun. */
const WAITING = 6;
/** Room kept to the committee boat and to the next boat, hull lengths. */
const BESIDE = { boat: 2, fleet: 2 };
/** Half turns on the way to the free end. */
const TURNS = 1.5;

/** Until a boat has started: waits below the line, and reaches it at full speed with the gun. */
export function planStart(state: GuideState, input: GuideInput): Plan {
  const { p, course, cls, st, t, gunT = 0 } = input;
  const up = metresUp(input);
  if (p.ocs || up > 0) {
    forgetRun(state);
    const right = insideLine(course, cls, across(course, st.x, st.z));
    const back = Math.max(BACK.hulls * cls.length, BACK.metres);
    return { target: spotAt(course, -back, right), key: 'gd_back' };
  }
  if (t >= gunT) {
    keepInside(state, input, -up);
    return { target: throughLine(input, state.lineAc), key: 'gd_go' };
  }
  return approach(state, input, -up, gunT - t);
}

/** Others may push a boat so far along the line that its tack leads past the end: the other tack crosses inside. The
 *  place chosen before the gun is then out of reach, and aiming at it would lead round the pin in circles. */
function keepInside(state: GuideState, { course, cls, st, vmg, t }: GuideInput, below: number): void {
  const side = state.side || sgn(st.twa);
  const right = across(course, st.x, st.z);
  const slide = side * below * Math.tan((vmg.up.twa + LEEWAY) * RADIANS);
  // At the right end lies the committee boat, which is much wider than the pin.
  const misses = (at: number) => isBeside(course, cls, at > 0 ? at + BOAT_R : at);
  if (!misses(right - slide) || misses(right + slide)) return;
  state.lineAc = null;
  callFor(state, 'side', 'tackUntil', -side as Side, t);
}

/** The run is a close reach on starboard, timed from a waiting spot on the layline of the place to start at. */
function approach(state: GuideState, input: GuideInput, below: number, toGun: number): Plan {
  const { course, cls, st, vmg } = input;
  const lee = Math.min(MOST_FREE, vmg.up.twa + LEEWAY + FREER) * RADIANS;
  const speed = Math.max(SPEED.least, SPEED.ofBest * vmg.up.v);
  const end = freeEnd(input, lee);
  if (end !== null) state.toFreeEnd ??= toGun > timeToEnd(input, below, lee, speed);
  const free = state.toFreeEnd ? end : null;
  const meets = free ?? insideLine(course, cls, across(course, st.x, st.z) - below * Math.tan(lee));
  const aim = spotAt(course, OVER * cls.length, (state.goLine ? state.lineAc : null) ?? meets);
  const needed =
    distanceTo(aim, input, below, lee) / speed +
    cls.accelS * (1 - clamp(st.v / speed, 0, 1)) +
    (state.goLine ? 0 : TURN_S);
  const run = Math.max(LEAST_RUN * cls.length, speed * (toGun - SPEED_UP * cls.accelS - TURN_S));
  const waiting = spotAt(course, -run * Math.cos(lee), (free ?? 0) + run * Math.sin(lee));

  if (state.goLine && toGun > needed + WAIT_AGAIN_S) forgetRun(state);
  const isThere =
    Math.hypot(waiting.x - st.x, waiting.z - st.z) < Math.max(LEAVE.spotMetres, LEAVE.spotHulls * cls.length);
  const isNearLine = below < LEAVE.lineHulls * cls.length && toGun < needed + LEAVE.lineS;
  const early = free === null ? LEAVE.early : LEAVE.earlyToEnd;
  if (!state.goLine && (toGun <= needed + early || isThere || isNearLine)) {
    state.goLine = true;
    state.lineAc = meets;
    // To port first: the run itself has to be on starboard.
    if (free !== null) state.side = -1;
  }
  if (!state.goLine) return { target: waiting, key: 'gd_early' };

  state.slow = isTooEarly(state.slow, input, below, toGun, toGun - needed);
  if (!state.slow) return { target: aim, key: 'gd_line' };
  const isAtLine = below < Math.max(AT_LINE.hulls * cls.length, AT_LINE.s * st.v);
  const heading = st.twd - (isAtLine ? ALONG_LINE : cls.noGo - LUFF);
  return { target: aim, key: 'gd_slow', steering: { heading, turn: null, how: 'slow' } };
}

/**
 * Where to cross the line to windward of everybody who waits below it, and clear of the committee boat; null when nobody
 * waits. All of them will slide down the line on starboard, which leaves this end to a beginner.
 */
function freeEnd({ course, cls, traffic }: GuideInput, lee: number): number | null {
  const slide = Math.tan(lee);
  let last: number | null = null;
  for (const { x, z } of traffic?.others ?? []) {
    const up = along(course, x, z);
    if (up >= 0 || up < -WAITING * cls.length) continue;
    last = Math.max(last ?? Number.NEGATIVE_INFINITY, across(course, x, z) + up * slide);
  }
  if (last === null) return null;
  const mostRight = course.lineM / 2 - (BOAT_R + BESIDE.boat * cls.length) * slide;
  return insideLine(course, cls, Math.min(mostRight, last + BESIDE.fleet * cls.length));
}

/** Seconds to get there from the start of the sequence: turn round, beat up, and tack. */
function timeToEnd({ cls }: GuideInput, below: number, lee: number, speed: number): number {
  return below / Math.cos(lee) / speed + cls.accelS + (TURNS * 180) / cls.turnRate + TURN_S;
}

function isTooEarly(
  wasSlow: boolean,
  { cls, st }: GuideInput,
  below: number,
  toGun: number,
  early: number,
): boolean {
  const isEarly = wasSlow ? early > EARLY.until : early > EARLY.from && below < EARLY.hulls * cls.length;
  const isClose = below < Math.max(CLOSE.hulls * cls.length, CLOSE.s * st.v);
  return isEarly || (isClose && toGun > CLOSE.left);
}

/** Metres to sail to a spot over the line, on the layline where it lies upwind. */
function distanceTo(spot: Point, { st, vmg }: GuideInput, below: number, lee: number): number {
  const dx = spot.x - st.x;
  const dz = spot.z - st.z;
  const isUpwind = Math.abs(angDiff(st.twd, bearing(dx, dz))) <= vmg.up.twa + LEEWAY;
  return isUpwind ? below / Math.cos(lee) : Math.hypot(dx, dz);
}

function forgetRun(state: GuideState): void {
  state.goLine = false;
  state.lineAc = null;
  state.slow = false;
}
