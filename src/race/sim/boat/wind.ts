import { clamp } from '#base/numbers';
import { sgn } from '../angles';
import type { Crossing } from '../types';
import { apparentWind } from './apparent';
import { given, type StepFrame } from './frame';

/** The most that dirty air takes, and the furthest it can bend a wind. */
const DIRTY_AIR = { share: 0.4, bend: 180 };
/** No wind blows harder, m/s; it keeps a broken source from breaking the boat. */
const MOST_WIND = 75;
/** Seconds in which a second crossing of the same kind belongs to the first. */
const WOBBLE: Record<Crossing, number> = { tack: 4, gybe: 3 };

/** The true wind at the boat, dirty air included. */
export function feelWind(frame: StepFrame): void {
  const { st, inp, env, wind } = frame;
  const sample = env.wind(st.x, st.z, st.t, wind);
  const shadow = clamp(given(inp.shadow, 0), 0, DIRTY_AIR.share);
  const bend = shadow ? clamp(given(inp.shadowShift, 0), -DIRTY_AIR.bend, DIRTY_AIR.bend) : 0;
  wind.gust = given(sample.gust, 0);
  wind.twd = given(sample.twd, st.twd) + bend;
  wind.tws = clamp(given(sample.tws, st.tws), 0, MOST_WIND) * (1 - shadow);
  st.twd = wind.twd;
  st.tws = wind.tws;
  st.shadow = shadow;
}

/** The same wind as the moving boat has it. */
export function findApparentWind(frame: StepFrame): void {
  apparentWind(frame.st, frame);
  frame.atwa = Math.abs(frame.twa);
  frame.aw = Math.abs(frame.awa);
}

/** Counts a tack when the bow has crossed the wind, and keeps the angles. */
export function crossWind(frame: StepFrame): void {
  const { st, twa } = frame;
  frame.crossing = null;
  const crossed = sgn(twa) !== sgn(st.twa) && Math.abs(st.twa) > 0.01;
  if (crossed && frame.atwa < 90) countCrossing(frame, 'tack');
  st.twa = twa;
  st.awa = frame.awa;
  st.aws = frame.aws;
}

/** A boat that wobbles back is not counted again, but starts the wait anew. */
export function countCrossing(frame: StepFrame, kind: Crossing): void {
  const { st } = frame;
  if (st.t - st.lastCross > WOBBLE[kind] || st.lastKind !== kind) {
    if (kind === 'tack') st.tacks++;
    else st.gybes++;
    st.event = kind;
    frame.crossing = kind;
  }
  st.lastCross = st.t;
  st.lastKind = kind;
}
