/*
 * Moves one boat on by a small step of time. The work is done by stage functions that share one
 * frame, which carries the state, the controls, the class, the environment and the step length.
 * They go from the wind over controls, sail and crew to heel, speed, turn and position. The state
 * is changed in place and lasts, while the frame is used again by the next call.
 */
import { wrap360 } from '#base/geo';
import { trimSail } from './boat/boom';
import { capsizeOrRight } from './boat/capsize';
import { chooseControls, moveControls } from './boat/controls';
import { hikeAndBail, placeCrew } from './boat/crew';
import { moveBoat } from './boat/drift';
import { given, type StepFrame, stepFrame } from './boat/frame';
import { heelBoat } from './boat/heel';
import { payRollGain, rollThroughTurn } from './boat/rolltack';
import { changeSpeed, findTargetSpeed } from './boat/speed';
import { broach, workSpinnaker } from './boat/spinnaker';
import { turnBoat } from './boat/turn';
import { takeWater } from './boat/water';
import { meetWaves, pumpSheet } from './boat/waves';
import { crossWind, feelWind, findApparentWind } from './boat/wind';
import type { BoatClass, BoatState, RaceEnv, StepInput } from './types';

export { apparentWind } from './boat/apparent';
export { bestHeel } from './boat/balance';
export { bestVmg, KN, polarSpeed } from './boat/polar';
export { pushOff } from './boat/pushoff';
export { idealBoom, sheetFor, TRIM_BANDS } from './boat/sail';
export { SHADOW_LEN, shadowAxis, shadowOf } from './boat/shadow';

/**
 * One frame serves all boats and races, which spares an allocation per step. Nothing may keep it
 * after a step, and a stage must not call `step` itself.
 */
let scratchFrame: StepFrame | null = null;

/**
 * Advances one boat by `dt` seconds, changing its state in place. The order of the stages is part of the
 * behaviour: each reads what the earlier ones have written.
 */
export function step(st: BoatState, inp: StepInput, cls: BoatClass, env: RaceEnv, dt: number): BoatState {
  // Written this way round so that NaN is turned away along with zero and negative times. The
  // state then stays as it was, its last event included.
  if (!(dt > 0)) return st;
  scratchFrame ??= stepFrame(st, inp, cls, env);
  const frame = scratchFrame;
  frame.st = st;
  frame.inp = inp;
  frame.cls = cls;
  frame.env = env;
  frame.dt = dt;

  // Cleared first, so an event found after the call belongs to this step.
  st.event = null;
  st.t = given(env.t, st.t);
  feelWind(frame);
  findApparentWind(frame);
  crossWind(frame);
  chooseControls(frame);
  moveControls(frame);
  hikeAndBail(frame);
  trimSail(frame);
  workSpinnaker(frame);
  rollThroughTurn(frame);
  placeCrew(frame);
  heelBoat(frame);
  takeWater(frame);
  capsizeOrRight(frame);
  broach(frame);
  meetWaves(frame);
  findTargetSpeed(frame);
  changeSpeed(frame);
  pumpSheet(frame);
  payRollGain(frame);
  // Read after the last change of speed, and before the turn. A class without `planing` never
  // planes.
  st.planing = cls.planing !== undefined && st.v > cls.planing.from;
  turnBoat(frame);
  moveBoat(frame);
  return st;
}

/** A boat that has not sailed yet, without the optional fields: in a race `settle` adds them. */
export function makeBoat(x: number, z: number, hdg: number, v = 0): BoatState {
  // The heading is wrapped, so −45 becomes 315. The sail starts on the starboard side whatever the
  // wind, and `lastCross` lies far in the past.
  return {
    x,
    z,
    hdg: wrap360(hdg),
    v,
    yawRate: 0,
    rudder: 0,
    grounded: 0,
    t: 0,
    twd: 0,
    tws: 0,
    twa: 0,
    awa: 0,
    aws: 0,
    auto: null,
    sheet: 0.4,
    depower: 0,
    board: 0,
    boom: 0,
    boomSide: 1,
    eff: 1,
    trimErr: 0,
    trim: 'good',
    tacks: 0,
    gybes: 0,
    lastCross: -1e9,
    irons: false,
    hike: 0,
    stamina: 1,
    bailing: false,
    crewSide: 0,
    heel: 0,
    rollRate: 0,
    helm: 0,
    water: 0,
    capsized: 0,
    rec: 0,
    spinWant: false,
    spinUp: 0,
    spinGybe: 0,
    spin: false,
    shrimp: 0,
    broach: 0,
    roll: null,
    rollGain: 0,
    surf: 0,
    kick: 0,
    planing: false,
    event: null,
  };
}
