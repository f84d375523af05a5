import { clamp, smooth } from '#base/numbers';
import type { SailorDynamics } from '../types';
import { hashT, noise } from './restless';

const FIRST_EVENT = { after: 14, spread: 10 };
const EVENT = { after: 20, spread: 10, bounceShare: 0.55 };
const GLANCE_S = 1.8;
const LEAN = {
  lag: 0.4,
  frequency: 5.2,
  damping: 0.5,
  byRoll: 1.4,
  leastByRoll: -0.2,
  mostByRoll: 0.3,
  byGust: 0.12,
};
const HEEL_LAG = 2.5;
const SHEET = { lag: 0.35, pull: 0.55, byGust: 0.35 };
const PUMP = { lasts: 1, rise: 0.6, leastGust: 0.3, leastWind: 0.25, pull: 0.45, rest: 9, spread: 7 };
const TILLER = { lag: 0.15, byTurn: 0.9, unrest: 0.05 };

/** What the body does of its own accord this moment; angles in radians. */
export interface BodyMotion {
  lean: number;
  /** The quick part of the heel. */
  rollDev: number;
  /** The sheet hand, 0 eased to 1 hauled in. */
  pull: number;
  /** A look aft, 0..1. */
  glance: number;
}

/** What a step reads; `heel` is positive away from the sailor. */
interface BodyInput {
  heel: number;
  w01: number;
  gust: number;
  yawRate: number;
  t: number;
}

/** How far the sailor leans out (radians) and sits out (metres) in a wind of 0..1. */
export function posture(w01: number, result = { lean: 0, out: 0 }): { lean: number; out: number } {
  result.lean = -0.1 + 0.62 * smooth(0.1, 0.5, w01) + 0.72 * smooth(0.5, 0.95, w01);
  result.out = -0.08 + 0.1 * smooth(0.1, 0.45, w01) + 0.12 * smooth(0.45, 0.95, w01);
  return result;
}

export function newDynamics(number: number, lean: number, heel: number): SailorDynamics {
  return {
    hike: lean,
    hikeIn: lean,
    hikeV: 0,
    heelSlow: heel,
    evT: FIRST_EVENT.after + FIRST_EVENT.spread * hashT(number),
    glance: 0,
    trim: 0,
    pump: 0,
    pumpCD: 4,
    rud: 0,
    prevGust: 0,
    ev: 0,
    seed: 10 * hashT(1.7 * number),
  };
}

/** Moves the body on by `dt` seconds from the posture's lean. */
export function stepDynamics(
  dyn: SailorDynamics,
  postureLean: number,
  input: BodyInput,
  dt: number,
  result: BodyMotion,
): void {
  dyn.heelSlow += (input.heel - dyn.heelSlow) * share(dt, HEEL_LAG);
  result.rollDev = input.heel - dyn.heelSlow;
  stepLean(dyn, postureLean, result.rollDev, input, dt);
  stepEvents(dyn, input.w01, dt);
  result.glance = dyn.glance > 0 ? Math.sin(Math.PI * (1 - dyn.glance / GLANCE_S)) : 0;
  result.pull = stepSheet(dyn, input, dt);
  const rudder = TILLER.byTurn * input.yawRate + TILLER.unrest * noise(0.9 * input.t, dyn.seed);
  dyn.rud += (rudder - dyn.rud) * share(dt, TILLER.lag);
  result.lean = dyn.hike;
}

/** Lagging behind roll and gust, then springing past the goal a little. */
function stepLean(
  dyn: SailorDynamics,
  postureLean: number,
  rollDev: number,
  input: BodyInput,
  dt: number,
): void {
  const byRoll = clamp(LEAN.byRoll * rollDev, LEAN.leastByRoll, LEAN.mostByRoll);
  const goal = postureLean + byRoll + LEAN.byGust * input.w01 * Math.max(0, input.gust);
  dyn.hikeIn += (goal - dyn.hikeIn) * share(dt, LEAN.lag);
  const spring = LEAN.frequency ** 2 * (dyn.hikeIn - dyn.hike);
  dyn.hikeV += (spring - 2 * LEAN.damping * LEAN.frequency * dyn.hikeV) * dt;
  dyn.hike += dyn.hikeV * dt;
}

/** Now and then a wave bounces the sailor, or something aft is worth a look. */
function stepEvents(dyn: SailorDynamics, w01: number, dt: number): void {
  dyn.evT -= dt;
  if (dyn.evT <= 0) {
    dyn.ev += 1;
    dyn.evT = EVENT.after + EVENT.spread * hashT(dyn.ev + dyn.seed);
    if (hashT(3.1 * dyn.ev + dyn.seed) < EVENT.bounceShare) dyn.hikeV += 0.9 + 0.8 * w01;
    else dyn.glance = GLANCE_S;
  }
  dyn.glance = Math.max(0, dyn.glance - dt);
}

/** The sheet follows the gusts; a strong puff is pumped, twice within the pump's second. */
function stepSheet(dyn: SailorDynamics, { gust, w01 }: BodyInput, dt: number): number {
  dyn.trim += (gust - dyn.trim) * share(dt, SHEET.lag);
  dyn.pumpCD -= dt;
  const isPuff = gust - dyn.prevGust > PUMP.rise * dt && gust > PUMP.leastGust && w01 > PUMP.leastWind;
  if (isPuff && dyn.pumpCD <= 0) {
    dyn.pump = PUMP.lasts;
    dyn.pumpCD = PUMP.rest + PUMP.spread * hashT(dyn.ev + 7);
  }
  dyn.prevGust = gust;
  dyn.pump = Math.max(0, dyn.pump - dt);
  const pumping = dyn.pump > 0 ? PUMP.pull * Math.max(0, Math.sin(4 * Math.PI * (1 - dyn.pump))) : 0;
  return SHEET.pull + SHEET.byGust * dyn.trim + pumping;
}

/** How much of a gap a lag of `tau` seconds closes in `dt`. */
function share(dt: number, tau: number): number {
  return 1 - Math.exp(-dt / tau);
}
