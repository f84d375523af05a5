import { clamp } from '#base/numbers';
import { RADIANS } from '../angles';
import { cos } from '../exactmath';
import type { AutoChoice, BoatClass, BoatState } from '../types';
import { armToHike, bestHeel, G, heelLimit, hullRighting, maxHike } from './balance';
import {
  depowerK,
  featherOf,
  fillFor,
  idealBoom,
  type ReefFactors,
  reefOf,
  type SailSetting,
  sailForce,
  sheetFor,
} from './sail';

const EASE = { step: 0.05, most: 14 };
/** De-power set per unit of hike that the crew lacks. */
const DEPOWER_PER_HIKE = 2.5;
/** The crew hikes for the sheet as it is now, but counts on no more than this much tighter than the wanted one. */
const SHEET_LAG = 0.15;

const scratchReef: ReefFactors = { areaK: 1, ceK: 1 };
const scratchSetting: Required<SailSetting> = { spin: false, atwa: 0, depower: 0, feather: 1, areaK: 1 };

export function autoChoice(): AutoChoice {
  return { sheet: 0, hike: 0, depower: 0, eased: false };
}

/**
 * The trim and hiking of a good crew: the best sheet, the weight where the boat stays at its best heel and,
 * once nobody can hike any harder, first de-power, then an eased sheet.
 * `sheetNow` is the sheet when somebody else trims.
 */
export function autoControls(
  cls: BoatClass,
  st: BoatState,
  aw: number,
  aws: number,
  spin: boolean,
  sheetNow?: number,
  result = autoChoice(),
): AutoChoice {
  const best = bestHeel(cls, st.tws || aws);
  const limit = heelLimit(cls, best);
  const top = maxHike(st.stamina ?? 1);
  const { areaK, ceK } = reefOf(cls, st, scratchReef);
  scratchSetting.spin = spin;
  scratchSetting.atwa = Math.abs(st.twa);
  scratchSetting.feather = featherOf(cls, scratchSetting.atwa);
  scratchSetting.areaK = areaK;
  const fullMoment = sailForce(cls, aw, aws, 1, scratchSetting) * cls.rig.ceH * ceK;

  let sheet = sheetNow ?? sheetFor(cls, idealBoom(cls, aw));
  let depower = 0;
  if (cls.depower) {
    const lacking = hikeFor(cls, st.water, fullMoment * fillFor(cls, sheet, aw), best) - top;
    depower = clamp(DEPOWER_PER_HIKE * lacking, 0, 1);
  }
  const moment = fullMoment * (1 - depowerK(cls) * depower);

  result.eased = false;
  if (sheetNow === undefined) {
    for (let i = 0; i < EASE.most && sheet < 1; i++) {
      if (hikeFor(cls, st.water, moment * fillFor(cls, sheet, aw), limit) <= top) break;
      sheet = Math.min(1, sheet + EASE.step);
      result.eased = true;
    }
  }
  const lagging = Number.isFinite(st.sheet) ? Math.max(st.sheet, sheet - SHEET_LAG) : sheet;
  const held = sheetNow ?? lagging;
  result.sheet = sheet;
  result.depower = depower;
  result.hike = clamp(hikeFor(cls, st.water, moment * fillFor(cls, held, aw), best), -1, top);
  return result;
}

/** The hike that balances the sail's moment (N·m, upright) at a heel in degrees. */
function hikeFor(cls: BoatClass, water: number, sailMoment: number, heel: number): number {
  const phi = heel * RADIANS;
  const upright = cos(phi);
  const left = sailMoment * upright * upright - hullRighting(cls, phi, water);
  return armToHike(cls, left / (cls.crew.mass * G * upright));
}
