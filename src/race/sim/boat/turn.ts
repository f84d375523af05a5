import { wrap360 } from '#base/geo';
import { clamp, smooth } from '#base/numbers';
import { RADIANS, sgn } from '../angles';
import { pow } from '../exactmath';
import { bestHeel } from './balance';
import type { StepFrame } from './frame';

/** The rudder's bite by speed, as a share of `refSpeed`; going astern past `astern` it works the other way. */
const BITE = { power: 1.3, least: 0.02, most: 1.25, astern: -0.05 };
/** Degrees past the best heel without weather helm, and the turn of any heel, (°/s)/°. */
const WEATHER_HELM = { free: 2, perDegree: 0.02 };
/** Near head to wind a stopped boat's bow is blown off, faster when the helm backs the sail. */
const BLOWN_OFF = { v: 0.5, band: 14, rate: 8, wind: 5, least: 0.4, most: 1.5 };
const BACKED = { rudder: 0.3, sheet: 0.6, factor: 1.4 };
/** A wagged tiller turns a slow boat: how fast counts fully (1/s), shares of the turn rate, speeds. */
const SCULL = { stroke: 4, held: 0.06, wagged: 0.5, slow: 0.15, fast: 0.8 };
const BROACH = { rate: 40, twa: 45 };

/** Turns the boat by its helm, its heel and the wind on its bow. */
export function turnBoat(frame: StepFrame): void {
  const { st, cls, dt } = frame;
  const afloat = st.capsized === 0;
  let rate = afloat ? helmTurn(frame) + blownOff(frame) + sculling(frame) : blownOff(frame);
  st.rudPrev = st.rudder;
  if (st.broach > 0 && frame.atwa > BROACH.twa) rate += sgn(frame.twa) * BROACH.rate;
  if (st.grounded > 0) rate = 0;
  st.yawRate = rate;
  st.hdg = wrap360(st.hdg + rate * dt);
  st.v -= cls.turnDrag * Math.abs(rate) * RADIANS * st.v * dt;
}

/** The rudder, and the heeled boat's own wish to round up. */
function helmTurn({ st, cls, heel }: StepFrame): number {
  const flow = pow(Math.abs(st.v) / cls.refSpeed, BITE.power);
  const bite = clamp(flow, BITE.least, BITE.most);
  const excess = sgn(st.heel) * Math.max(0, heel - bestHeel(cls, st.tws) - WEATHER_HELM.free);
  const roundingUp = excess * cls.helmFromHeel + st.heel * WEATHER_HELM.perDegree;
  return st.rudder * cls.turnRate * (st.v < BITE.astern ? -bite : bite) - roundingUp * Math.min(1, bite);
}

function blownOff({ st, inp, cls, twa, atwa }: StepFrame): number {
  const slow = 1 - Math.min(1, Math.abs(st.v) / BLOWN_OFF.v);
  const headUp = clamp((cls.noGo + BLOWN_OFF.band - atwa) / BLOWN_OFF.band, 0, 1);
  if (slow === 0 || headUp === 0) return 0;
  const wind = clamp(st.tws / BLOWN_OFF.wind, BLOWN_OFF.least, BLOWN_OFF.most);
  const rate = BLOWN_OFF.rate * wind * headUp * slow;
  const eased = inp.autoTrim || st.sheet > BACKED.sheet;
  const backed = eased && Math.abs(st.rudder) > BACKED.rudder && st.capsized === 0;
  return backed ? sgn(st.rudder) * rate * BACKED.factor : -sgn(twa) * rate;
}

function sculling({ st, cls, dt }: StepFrame): number {
  const swing = Math.abs(st.rudder - (st.rudPrev ?? st.rudder)) / dt;
  const stroke = Math.min(1, swing / SCULL.stroke);
  const lowFlow = 1 - smooth(SCULL.slow, SCULL.fast, Math.abs(st.v) / cls.refSpeed);
  return st.rudder * cls.turnRate * (SCULL.held + SCULL.wagged * stroke) * lowFlow;
}
