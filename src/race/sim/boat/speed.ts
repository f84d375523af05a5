import { clamp, smooth } from '#base/numbers';
import { heelFactor } from './balance';
import { countDown, ease, given, type StepFrame } from './frame';
import { polarSpeed } from './polar';
import { spinnakerSpeed } from './spinnaker';

/** Speed lost in light air under full de-power and under a reef, and the wind where nothing is lost. */
const DEPOWER = { loss: 0.08, from: 4, to: 8 };
const REEF = { loss: 0.16, from: 5, to: 8.5 };
/** Speed lost with the board up on a beat, and with it down on a run. */
const BOARD = { up: 0.15, beat: 95, down: 0.06, run: 115 };
const CHOP = { loss: 0.09, twa: 75 };
/** What is left while the crew reefs, the spinnaker trails in the water, or the boat broaches. */
const LEFT = { reefing: 0.8, trailing: 0.45, broached: 0.3 };
const MOST_HANDICAP = 2;
/** Stopped head to wind: below this speed, drifting astern that far inside the no-go angle. */
const IRONS = { v: 0.35, inside: 8, share: 0.03, most: 0.2 };
const BACKING = { twa: 80, share: 0.07, most: 0.35 };
/** A boat swinging through the wind keeps its way that much longer. */
const CARRY = { factor: 2.4, outside: 5, yawRate: 10, v: 0.2 };
const SURF_ACCEL_S = 1.1;

/** The speed the boat would settle at, m/s. */
export function findTargetSpeed(frame: StepFrame): void {
  const { st, inp, cls, atwa } = frame;
  const afloat = st.capsized === 0;
  let target = polarSpeed(cls, atwa, st.tws) * frame.trim.eff * heelFactor(cls, frame.heelLee, st.tws);
  target *= boatFactors(frame) * momentFactors(frame);
  target *= clamp(given(inp.speedK, 1), 0, MOST_HANDICAP) || 1;
  if (!afloat) target = 0;

  st.irons = afloat && atwa < cls.noGo && st.v < IRONS.v;
  if (st.irons && atwa < cls.noGo - IRONS.inside) target = -Math.min(IRONS.most, IRONS.share * st.tws);
  st.backing = afloat && Boolean(inp.back) && atwa < BACKING.twa;
  if (st.backing) target = -Math.min(BACKING.most, BACKING.share * st.tws);
  frame.target = target;
}

/** What the boat's set-up costs: water, rig, reef and board. */
function boatFactors({ st, cls, atwa }: StepFrame): number {
  const { tws } = st;
  let factor = 1 - DEPOWER.loss * st.depower * (1 - smooth(DEPOWER.from, DEPOWER.to, tws));
  if (cls.water) factor *= 1 - cls.water.slow * st.water;
  if (cls.rigK) factor *= cls.rigK(tws);
  if (cls.reef && st.reef) factor *= 1 - st.reef * REEF.loss * (1 - smooth(REEF.from, REEF.to, tws));
  if (cls.board && atwa < BOARD.beat) factor *= 1 - BOARD.up * st.board;
  if (cls.board && atwa > BOARD.run) factor *= 1 - BOARD.down * (1 - st.board);
  return factor;
}

/** What changes the speed for a while: crew work, the spinnaker, waves and a broach. */
function momentFactors(frame: StepFrame): number {
  const { st, cls } = frame;
  let factor = st.reefing ? LEFT.reefing : 1;
  if (cls.spinnaker && st.spin) factor *= spinnakerSpeed(frame, cls.spinnaker);
  if (frame.atwa < CHOP.twa) factor *= 1 - CHOP.loss * frame.sea;
  if (st.surf > 0) factor *= 1 + (cls.surf?.gain ?? 0) * Math.min(1, st.surf);
  if (st.shrimp > 0) {
    factor *= LEFT.trailing;
    st.shrimp = countDown(st.shrimp, frame.dt);
  }
  return st.broach > 0 ? factor * LEFT.broached : factor;
}

export function changeSpeed({ st, cls, atwa, target, dt }: StepFrame): void {
  const swinging = atwa < cls.noGo + CARRY.outside && Math.abs(st.yawRate) > CARRY.yawRate && st.v > CARRY.v;
  let seconds = cls.decelS * (swinging ? CARRY.factor : 1);
  if (target > st.v) seconds = st.surf > 0 ? Math.min(SURF_ACCEL_S, cls.accelS) : cls.accelS;
  st.v = ease(st.v, target, seconds, dt);
}
