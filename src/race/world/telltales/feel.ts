import { apparentWind, bestHeel, idealBoom } from '#race/sim/physics';
import type { BoatClass, BoatState } from '#race/sim/types';
import type { TellInput } from './telltales';

/** A boat stands head to wind inside this share of its no-go angle and below this speed (m/s). */
const IRONS = { ofNoGo: 0.85, v: 0.5 };
const SPINNAKER_UP = 0.5;

/** What is known of a boat that another screen sails, or that sailed long ago: nobody tells how its sheet is held. */
export type SeenBoat = Pick<BoatState, 'hdg' | 'v' | 'twd' | 'tws' | 'boom' | 'heel' | 'capsized' | 'spinUp'>;

export function makeTellInput(): TellInput {
  return {
    aws: 0,
    trimErr: 0,
    irons: false,
    capsized: false,
    awa: 0,
    twa: 0,
    boom: 0,
    heel: 0,
    noGo: 0,
    bestHeel: 0,
    spin: false,
  };
}

/** A boat that is sailed on this screen. */
export function feelOwn(st: BoatState, cls: BoatClass, result: TellInput): TellInput {
  result.aws = st.aws;
  result.awa = st.awa;
  result.twa = st.twa;
  result.trimErr = st.trimErr;
  result.irons = st.irons;
  return feelHull(st, cls, result);
}

export function feelSeen(boat: SeenBoat, cls: BoatClass, result: TellInput): TellInput {
  apparentWind(boat, result);
  result.trimErr = trimErrFor(cls, boat.boom, result.awa);
  result.irons = Math.abs(result.twa) < IRONS.ofNoGo * cls.noGo && boat.v < IRONS.v;
  return feelHull(boat, cls, result);
}

/** How much too loose a boom hangs, degrees; the wind cannot blow it out past itself. */
export function trimErrFor(cls: BoatClass, boom: number, awa: number): number {
  return Math.min(Math.abs(boom), Math.abs(awa)) - idealBoom(cls, awa);
}

function feelHull(boat: SeenBoat, cls: BoatClass, result: TellInput): TellInput {
  result.capsized = boat.capsized > 0;
  result.boom = boat.boom;
  result.heel = boat.heel;
  result.noGo = cls.noGo;
  result.bestHeel = bestHeel(cls, boat.tws || result.aws);
  result.spin = boat.spinUp > SPINNAKER_UP;
  return result;
}
