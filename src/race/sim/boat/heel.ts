import { clamp } from '#base/numbers';
import { RADIANS, sgn } from '../angles';
import { cos } from '../exactmath';
import { bestHeel, G, hullRighting } from './balance';
import { RECOVERY_S } from './crew';
import type { StepFrame } from './frame';
import { featherOf, type ReefFactors, reefOf, type SailSetting, sailForce } from './sail';

/** Share of critical damping of the roll. */
const DAMPING = 0.55;
const MOST = { rollRate: 3, heel: 95 };
/** Heel a lying or broached boat is driven to, degrees, and how quickly. */
const LYING = { capsized: 86, broached: 55, seconds: 0.6 };
/** After a righting the sail pulls with this share at first, and fully so much later. */
const SAIL_BACK = { share: 0.15, seconds: 2.5 };
/** Degrees of heel that never count as weather helm. */
const HELM_FREE = 4;

const scratchReef: ReefFactors = { areaK: 1, ceK: 1 };
const scratchSetting: Required<SailSetting> = { spin: false, atwa: 0, depower: 0, feather: 1, areaK: 1 };

/** Rolls the boat under the moments of sail, crew and hull. */
export function heelBoat(frame: StepFrame): void {
  const { st, cls, dt } = frame;
  const leeward = -sgn(frame.awa);
  const lying = st.capsized > 0 ? LYING.capsized : st.broach > 0 ? LYING.broached : 0;
  if (lying) {
    const side = st.heel === 0 ? -sgn(frame.twa) : sgn(st.heel);
    st.rollRate = ((side * lying - st.heel) * RADIANS) / LYING.seconds;
  } else {
    st.rollRate += rollAcceleration(frame, leeward) * dt;
  }
  st.rollRate = clamp(st.rollRate, -MOST.rollRate, MOST.rollRate);
  st.heel = clamp(st.heel + (st.rollRate * dt) / RADIANS, -MOST.heel, MOST.heel);
  frame.heel = Math.abs(st.heel);
  frame.heelLee = st.heel * leeward;
  const carried = Math.max(HELM_FREE, bestHeel(cls, st.tws) + cls.heel.tol);
  st.helm = (sgn(st.heel) * Math.max(0, frame.heel - carried)) / cls.heel.bad;
}

/** Radians per second², positive to starboard. */
function rollAcceleration(frame: StepFrame, leeward: number): number {
  const { st, cls } = frame;
  const theta = st.heel * RADIANS;
  const upright = cos(theta);
  const sail = leeward * heelingMoment(frame) * upright * upright;
  const crew = cls.crew.mass * G * frame.lever * upright;
  const hull = -sgn(theta) * hullRighting(cls, Math.abs(theta), st.water);
  const frequency = (2 * Math.PI) / cls.stab.T;
  const inertia = cls.stab.k / (frequency * frequency);
  const damping = 2 * DAMPING * Math.sqrt(cls.stab.k * inertia);
  return (sail + crew + hull - damping * st.rollRate) / inertia;
}

/** The sail's moment on an upright boat, N·m. */
function heelingMoment(frame: StepFrame): number {
  const { st, cls } = frame;
  const { areaK, ceK } = reefOf(cls, st, scratchReef);
  scratchSetting.spin = st.spin;
  scratchSetting.atwa = frame.atwa;
  scratchSetting.depower = st.depower;
  scratchSetting.feather = featherOf(cls, frame.atwa);
  scratchSetting.areaK = areaK;
  const force = sailForce(cls, frame.aw, frame.aws, frame.trim.fill, scratchSetting);
  const pull = st.recover ? clamp((RECOVERY_S - st.recover) / SAIL_BACK.seconds, SAIL_BACK.share, 1) : 1;
  return force * pull * cls.rig.ceH * ceK;
}
