import { clamp } from '#base/numbers';
import { approach, RADIANS, sgn } from '../angles';
import { bestHeel, crewArm, maxHike } from './balance';
import { countDown, given, type StepFrame } from './frame';

/** How fast the crew moves out, per second, and the hardest it hikes while it bails. */
const HIKE = { rate: 2.2, bailing: 0.45, slowS: 3 };
/** Keeping the boat flat: degrees of excess heel that add a full hike, and how far ahead a roll is foreseen, s. */
const BALANCE = { degrees: 40, aheadS: 0.25 };
/** A hike held through a righting counts as released below this. */
const RELEASED = 0.3;
/** The hike that neither tires nor rests, and the seconds in which sitting in restores a spent crew. */
const REST = { hike: 0.55, seconds: 22 };
const DEFAULT_HIKE_S = 60;
/** Automatic bailing begins above `water`: close-hauled at speed, where hands are busy, only above `much`. */
const AUTO_BAIL = { water: 0.04, much: 0.25, twa: 60, v: 0.6 };
/** A roll keeps the crew a little on its old side for so long; then it crosses, faster after a flatten. */
const ROLL_SIDE = { seconds: 0.9, side: 0.35 };
const CROSSING_S = { usual: 0.7, flattened: 0.3 };
/** Seconds of recovery after a righting, and how long the crew's weight takes to come back. */
export const RECOVERY_S = 6;
const WEIGHT_BACK_S = 3;

export function hikeAndBail(frame: StepFrame): void {
  const { st, inp, dt } = frame;
  const top = maxHike(st.stamina);
  let wanted = clamp(wantedHike(frame) + given(inp.hikeBias, 0), -1, 1);
  st.bailing = isBailing(frame);
  if (st.bailing) wanted = Math.min(wanted, HIKE.bailing);
  st.hike = approach(st.hike, Math.min(wanted, top), HIKE.rate * dt);
  const lagging = st.hikeSlow ?? st.hike;
  st.hikeSlow = lagging + (st.hike - lagging) * Math.min(1, dt / HIKE.slowS);
  tire(frame);
}

function wantedHike(frame: StepFrame): number {
  const { st, inp, choice } = frame;
  if (inp.autoHike && choice) return choice.hike;
  const wanted = clamp(given(inp.hike, 0), -1, 1);
  if (st.hikeLock) {
    if (wanted >= RELEASED) return 0;
    st.hikeLock = false;
  }
  return inp.hikeToFlat && wanted > 0 ? Math.min(wanted, balancingHike(frame)) : wanted;
}

/** The weight that the sail asks for, corrected by the heel that the crew feels. */
function balancingHike({ st, cls, awa, choice }: StepFrame): number {
  const ahead = st.heel + (st.rollRate / RADIANS) * BALANCE.aheadS;
  const tooFar = -sgn(awa) * ahead - bestHeel(cls, st.tws);
  return clamp(given(choice?.hike, 0) + tooFar / BALANCE.degrees, -1, 1);
}

function isBailing({ st, inp, cls, atwa }: StepFrame): boolean {
  if (!cls.water || st.capsized > 0) return false;
  if (inp.bail || inp.bailTap) return true;
  if (!inp.autoBail || st.water <= AUTO_BAIL.water) return false;
  return st.water > AUTO_BAIL.much || atwa > AUTO_BAIL.twa || st.v < AUTO_BAIL.v;
}

function tire({ st, cls, dt }: StepFrame): void {
  if (st.hike > REST.hike) {
    const effort = (st.hike - REST.hike) / (1 - REST.hike);
    st.stamina -= (dt * effort) / (cls.stamina?.hikeS ?? DEFAULT_HIKE_S);
  } else {
    const ease = (REST.hike - Math.max(0, st.hike)) / REST.hike;
    st.stamina += (dt * ease) / REST.seconds;
  }
  st.stamina = clamp(st.stamina, 0, 1);
}

/** Brings the crew to the windward side, and finds how far out its weight is. */
export function placeCrew(frame: StepFrame): void {
  const { st, cls, dt } = frame;
  const windward = sgn(frame.twa);
  const { roll } = st;
  const holdsSide = roll?.held && !roll.done && roll.t < ROLL_SIDE.seconds;
  const seconds = roll?.done && st.rollGain > 0 ? CROSSING_S.flattened : CROSSING_S.usual;
  st.crewSide = approach(st.crewSide, holdsSide ? -ROLL_SIDE.side * windward : windward, (2 * dt) / seconds);
  if (st.recover) st.recover = countDown(st.recover, dt);
  const weight = st.recover ? clamp((RECOVERY_S - st.recover) / WEIGHT_BACK_S, 0, 1) : 1;
  const hike = holdsSide || st.capsized > 0 ? Math.min(0, st.hike) : st.hike;
  frame.lever = weight * st.crewSide * crewArm(cls, hike);
}
