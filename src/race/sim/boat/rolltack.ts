import { exp } from '../exactmath';
import type { RollRecord } from '../types';
import { bestHeel } from './balance';
import { given, mention, type StepFrame } from './frame';
import { polarSpeed } from './polar';

/**
 * An automatic crew rolls the boat only if it hiked less than `auto` lately; players do it by hiking more than
 * `manual`.
 */
const HOLD = { auto: 0.45, manual: 0.5 };
/** The sail fills this much inside the no-go angle, degrees. */
const FILLS_INSIDE = 6;
/** Best moment after the sail fills and its spread, s; quality of a flatten before it fills. */
const FLATTEN = { after: 0.15, spread: 0.5, early: 0.15 };
/** Seconds after which a roll is given up, held or not, and forgotten; heel past the best that ends it. */
const GIVE_UP = { held: 2.2, loose: 0.1, forget: 2.5, heel: 20 };
/** Seconds in which a gain of one polar speed is paid out, and the least wind angle it is read at. */
const GAIN = { seconds: 0.9, twa: 40 };

/** A crew that keeps its side through the turn and flattens the boat in time earns a burst of speed. */
export function rollThroughTurn(frame: StepFrame): void {
  const { st, inp, cls, dt } = frame;
  if (frame.crossing && st.capsized === 0) {
    st.roll = { t: 0, held: holdsSide(frame), fill: null, done: false };
  }
  const { roll } = st;
  if (!roll) return;
  roll.t += dt;
  if (roll.fill === null && frame.atwa > cls.noGo - FILLS_INSIDE) roll.fill = roll.t;
  if (inp.flatten && roll.held && !roll.done) flatten(frame, roll);
  if (isGivenUp(frame, roll)) roll.done = true;
  if (roll.done && roll.t > GIVE_UP.forget) st.roll = null;
}

function holdsSide({ st, inp }: StepFrame): boolean {
  const isLight = (st.hikeSlow ?? 0) < HOLD.auto;
  if (inp.autoHike) return Boolean(inp.rollAuto) && isLight;
  return given(inp.hike, 0) > HOLD.manual && (isLight || !inp.hikeToFlat);
}

function flatten({ st, cls }: StepFrame, roll: RollRecord): void {
  const off = roll.fill === null ? null : (roll.t - roll.fill - FLATTEN.after) / FLATTEN.spread;
  const quality = off === null ? FLATTEN.early : exp(-off * off);
  roll.done = true;
  st.rollQ = quality;
  st.rollGain = quality * (cls.roll?.gain ?? 0);
  mention(st, 'rollTack');
}

function isGivenUp({ st, cls }: StepFrame, roll: RollRecord): boolean {
  if (roll.t > GIVE_UP.held) return true;
  if (!roll.held) return roll.t > GIVE_UP.loose;
  return Math.abs(st.heel) > bestHeel(cls, st.tws) + GIVE_UP.heel;
}

/** Pays out what the last flatten earned. */
export function payRollGain({ st, cls, atwa, dt }: StepFrame): void {
  if (st.rollGain <= 0) return;
  const share = Math.min(st.rollGain, dt / GAIN.seconds);
  st.v += polarSpeed(cls, Math.max(atwa, GAIN.twa), st.tws) * share;
  st.rollGain -= share;
}
