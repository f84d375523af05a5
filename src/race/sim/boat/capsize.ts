import { clamp } from '#base/numbers';
import type { BoatClass } from '../types';
import { RECOVERY_S } from './crew';
import type { StepFrame } from './frame';

/** A boat that was just righted heels this much further before it goes over again, degrees. */
const RECOVERING_MARGIN = 15;
/** Water in a swamped boat that comes up. */
const SWAMPED = 0.85;
/** Progress at which the crew has swum round to the board. */
const AT_BOARD = 0.3;
/** Swimming: progress per stroke; without any, the wait and the seconds of a whole righting. */
const SWIM = { stroke: 0.1, waitS: 3, seconds: 12 };
/** Leaning back on the board, held or left to itself: seconds of a whole righting. */
const BOARD = { leaningS: 2.5, idleS: 15 };

export function capsizeOrRight(frame: StepFrame): void {
  const { st, cls } = frame;
  if (!cls.capsize) return;
  if (st.capsized > 0) {
    rightBoat(frame, cls.capsize);
  } else if (frame.heel > cls.capsize.at + (st.recover ? RECOVERING_MARGIN : 0)) {
    st.capsized = 1e-6;
    st.rec = 0;
    st.recPhase = 'swim';
    st.event = 'capsize';
    if (cls.capsize.swamp) st.water = 1;
  }
}

function rightBoat(frame: StepFrame, capsize: NonNullable<BoatClass['capsize']>): void {
  const { st, inp, dt } = frame;
  st.recPhase ??= 'swim';
  if (inp.autoRight) {
    st.rec += dt / capsize.rightS;
  } else if (st.recPhase === 'swim') {
    if (inp.rightTap) st.rec += SWIM.stroke;
    else if (st.capsized > SWIM.waitS) st.rec += dt / SWIM.seconds;
    st.rec = Math.min(st.rec, AT_BOARD);
  } else {
    st.rec += dt / (inp.right ? BOARD.leaningS : BOARD.idleS);
  }
  if (st.recPhase === 'swim' && st.rec >= AT_BOARD) st.recPhase = 'board';
  st.rec = clamp(st.rec, 0, 1);
  st.capsized += dt;
  if (st.rec >= 1) comeUp(frame, capsize.swamp);
}

function comeUp({ st }: StepFrame, swamped: boolean): void {
  st.capsized = 0;
  st.rec = 0;
  st.recPhase = null;
  st.heel = 0;
  st.rollRate = 0;
  st.v = 0;
  st.sheet = 1;
  st.recover = RECOVERY_S;
  st.hikeLock = true;
  st.event = 'righted';
  if (swamped) st.water = Math.max(st.water, SWAMPED);
}
