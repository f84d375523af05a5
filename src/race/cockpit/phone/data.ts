import { wrap360 } from '#base/geo';
import { finiteNumber } from '#base/numbers';
import type { BoatState } from '#race/sim/types';

/** What the phone on board knows at one moment; speeds in m/s, angles in degrees. Null stands for unknown. */
export interface PhoneHudData {
  /** Over ground, never negative. */
  sogMps: number;
  /** Positive with the starboard side down. */
  heelDeg: number;
  hdgDeg: number;
  cogDeg?: number | null;
  /** Toward the next mark; positive when it comes closer. */
  vmgMps: number | null;
  /** Positive with the wind over starboard. */
  twaDeg: number | null;
  twsMps: number | null;
  /** Where the wind comes from. */
  twdDeg: number | null;
  accuracyM: number | null;
  coachMsg: string | null;
  /** The game's speed unit: kn, kmh, mph or ms. */
  unit: string;
  race: PhoneRace | null;
  dtlM: number | null;
  burnS: number | null;
  /** Race time, seconds; the wind's shifts are told by it. */
  atS?: number;
  /** False while the phone is still looking for its position. */
  hasFix?: boolean;
  pitchDeg?: number | null;
  /** These three stand in for what the screen counts itself. */
  maxMps?: number | null;
  distM?: number | null;
  timeS?: number | null;
  /** Who told the wind; the coach unless said otherwise, and nobody when empty. */
  windSrc?: string | null;
}

export interface PhoneRace {
  kind: 'countdown' | 'racing' | 'finished';
  msToGun?: number;
  /** Since the gun. */
  raceMs?: number;
  /** Over the line at the gun, and not back behind it yet. */
  ocs?: boolean;
}

export interface PhoneDataOptions
  extends Partial<
    Pick<PhoneHudData, 'unit' | 'cogDeg' | 'coachMsg' | 'race' | 'dtlM' | 'burnS' | 'accuracyM'>
  > {
  /** Compass direction from the boat to the next mark. */
  markBrgDeg?: number | null;
  /** Race time, seconds; negative before the gun. */
  tS?: number;
}

/** Plausible numbers for a screen that nobody has fed yet. */
export const DEMO: Readonly<PhoneHudData> = {
  sogMps: 2.1,
  heelDeg: 8,
  hdgDeg: 312,
  cogDeg: 312,
  vmgMps: null,
  twaDeg: 45,
  twsMps: 4.5,
  twdDeg: 357,
  accuracyM: 3,
  coachMsg: null,
  unit: 'kn',
  race: null,
  dtlM: null,
  burnS: null,
};

/** Positions in the game are exact; a phone's own, on open water, wander about like this. */
const ACCURACY = { middleM: 3, swingM: 0.9, perRadianS: 23 };
const RADIANS = Math.PI / 180;

/** The player's boat as its phone sees it, written into `result`. `vmg` counts when it is a number and there is no mark to
 *  sail to. */
export function phoneDataFrom(
  st: Partial<BoatState>,
  _cls: unknown,
  vmg: unknown,
  options: PhoneDataOptions = {},
  result: PhoneHudData = { ...DEMO },
): PhoneHudData {
  const v = finiteNumber(st.v) ?? 0;
  const heading = st.hdg ?? 0;
  const course = options.cogDeg ?? (v >= 0 ? heading : wrap360(heading + 180));
  const toMark = finiteNumber(options.markBrgDeg);
  const atS = finiteNumber(options.tS) ?? 0;
  result.sogMps = Math.abs(v);
  result.heelDeg = st.heel ?? 0;
  result.hdgDeg = heading;
  result.cogDeg = course;
  result.vmgMps = toMark === null ? finiteNumber(vmg) : Math.abs(v) * Math.cos((course - toMark) * RADIANS);
  result.twaDeg = st.twa ?? null;
  result.twsMps = st.tws ?? null;
  result.twdDeg = st.twd ?? null;
  result.accuracyM =
    options.accuracyM ?? ACCURACY.middleM + ACCURACY.swingM * Math.sin(atS / ACCURACY.perRadianS);
  result.coachMsg = options.coachMsg ?? null;
  result.unit = options.unit ?? 'kn';
  result.race = options.race ?? null;
  result.dtlM = options.dtlM ?? null;
  result.burnS = options.burnS ?? null;
  result.atS = atS;
  return result;
}
