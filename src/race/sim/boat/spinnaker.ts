import { approach, interp } from '../angles';
import type { BoatClass } from '../types';
import { countDown, mention, type StepFrame } from './frame';

/** Hoisted share from which it draws, collapses in a gybe, and can broach the boat. */
const HOISTED = { draws: 0.02, collapses: 0.5, broaches: 0.6 };
/** Speed left when it is carried too close to the wind, and while it is collapsed. */
const SPEED = { tooTight: 0.7, collapsed: 0.88 };

/** Hoists, drops and, in a gybe, collapses the spinnaker. */
export function workSpinnaker(frame: StepFrame): void {
  const { st, inp, cls, dt } = frame;
  const { spinnaker } = cls;
  if (!spinnaker) {
    st.spin = false;
    return;
  }
  st.spinWant = Boolean(inp.spin);
  const before = st.spinUp;
  const target = st.spinWant && st.capsized === 0 ? 1 : 0;
  st.spinUp = approach(before, target, dt / (target ? spinnaker.hoistS : spinnaker.dropS));
  if (before < 1 && st.spinUp === 1) mention(st, 'spinUp');
  if (before > 0 && st.spinUp === 0) mention(st, 'spinDown');
  if (frame.crossing === 'gybe' && st.spinUp > HOISTED.collapses) st.spinGybe = spinnaker.gybeS;
  st.spinGybe = countDown(st.spinGybe, dt);
  st.spin = st.spinUp > HOISTED.draws;
}

/** Heeled too far under its spinnaker, the boat loses its helm and rounds up. */
export function broach(frame: StepFrame): void {
  const { st, cls, dt } = frame;
  if (!cls.spinnaker) return;
  if (st.broach > 0) {
    st.broach = countDown(st.broach, dt);
  } else if (st.spin && st.spinUp > HOISTED.broaches && frame.heel > cls.spinnaker.broach) {
    st.broach = cls.spinnaker.broachS;
    st.event = 'broach';
  }
}

/** The drawing spinnaker's factor on the target speed. */
export function spinnakerSpeed(
  { st, atwa }: StepFrame,
  spinnaker: NonNullable<BoatClass['spinnaker']>,
): number {
  const { twa, gain } = spinnaker;
  const factor = atwa < twa[0]! ? SPEED.tooTight : 1 + (interp(twa, gain, atwa) - 1) * st.spinUp;
  return st.spinGybe > 0 ? factor * SPEED.collapsed : factor;
}
