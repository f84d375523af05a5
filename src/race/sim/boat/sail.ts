import { clamp, smooth } from '#base/numbers';
import { interp } from '../angles';
import { exp } from '../exactmath';
import type { BoatClass, BoatState, TrimWord } from '../types';

/** Air density, kg/m³. */
const RHO = 1.2;

/** Trim errors in degrees that end "good" and the yellow band, on either side. */
export const TRIM_BANDS = { luff: [5, 10], tight: [-11, -25] } as const;

const SIDE_FORCE = {
  awa: [0, 15, 24, 32, 45, 60, 90, 120, 150, 180],
  coefficient: [0, 0.15, 0.85, 1.1, 1.1, 0.98, 0.72, 0.4, 0.16, 0.05],
};

const DEPOWER_K = 0.35;
/** A spinnaker carried closer to the wind than this heels that much more. */
const TIGHT_SPINNAKER = { twa: 95, factor: 1.6 };
/** Pinching takes up to this share of the force, less and less until so many degrees off the no-go angle. */
const FEATHER = { share: 0.45, band: 9 };

export interface TrimReading {
  /** Degrees off the centreline. */
  boom: number;
  /** Degrees: positive too loose and luffing, negative too tight and stalled. */
  err: number;
  /** Factors on the target speed and on the heeling force. */
  eff: number;
  fill: number;
  word: TrimWord;
}

export function trimReading(): TrimReading {
  return { boom: 0, err: 0, eff: 1, fill: 1, word: 'good' };
}

/** Best boom angle in an apparent wind, degrees off the centreline. */
export function idealBoom(cls: BoatClass, awa: number): number {
  return clamp(Math.abs(awa) - cls.attack, cls.boom[0], cls.boom[1]);
}

/** The sheet that lets the boom out so far. */
export function sheetFor(cls: BoatClass, boom: number): number {
  const [fullyIn, fullyOut] = cls.boom;
  return clamp((boom - fullyIn) / (fullyOut - fullyIn), 0, 1);
}

export function trimWord(err: number): TrimWord {
  if (err > TRIM_BANDS.luff[0]) return 'luff';
  return err < TRIM_BANDS.tight[0] ? 'tight' : 'good';
}

export function trimOf(cls: BoatClass, sheet: number, aw: number, result = trimReading()): TrimReading {
  result.boom = boomOf(cls, sheet, aw);
  result.err = result.boom - idealBoom(cls, aw);
  result.eff = driveOf(cls, result.err);
  result.fill = fillOf(result.err);
  result.word = trimWord(result.err);
  return result;
}

/** The wind blows the boom out as far as the sheet lets it, never past the wind itself. */
function boomOf(cls: BoatClass, sheet: number, aw: number): number {
  const [fullyIn, fullyOut] = cls.boom;
  return Math.min(fullyIn + clamp(sheet, 0, 1) * (fullyOut - fullyIn), aw);
}

/** A sail eased right out streams and drives next to nothing, so that a boat can wait on the line. */
function driveOf(cls: BoatClass, err: number): number {
  if (err <= 0) return 1 - 0.55 * (1 - bell(err / 26));
  return bell(err / 15) * (1 - 0.45 * smooth(0.55 * cls.attack, cls.attack, err));
}

/** A luffing sail heels much less, a stalled one a little more. */
function fillOf(err: number): number {
  return err > 0 ? bell(err / 10.5) : 1 + 0.18 * (1 - bell(err / 22));
}

function bell(x: number): number {
  return exp(-x * x);
}

/** The trim's factor on the heeling force alone. */
export function fillFor(cls: BoatClass, sheet: number, aw: number): number {
  return fillOf(boomOf(cls, sheet, aw) - idealBoom(cls, aw));
}

export function sideCoef(aw: number): number {
  return interp(SIDE_FORCE.awa, SIDE_FORCE.coefficient, aw);
}

export interface SailSetting {
  /** The spinnaker draws. */
  spin?: boolean;
  /** Unsigned true wind angle, degrees. */
  atwa?: number;
  depower?: number;
  /** Factors for pinching and for a reef. */
  feather?: number;
  areaK?: number;
}

/** The sail's heeling force, N. */
export function sailForce(
  cls: BoatClass,
  aw: number,
  aws: number,
  fill: number,
  setting: SailSetting,
): number {
  const { spin = false, atwa = 180, depower = 0, feather = 1, areaK = 1 } = setting;
  const pressure = 0.5 * RHO * aws * aws;
  const spinnaker = spin && cls.spinnaker ? spinnakerForce(cls.spinnaker.heel, atwa) : 1;
  const flattened = 1 - depowerK(cls) * depower;
  return pressure * cls.rig.area * areaK * sideCoef(aw) * fill * spinnaker * flattened * feather;
}

function spinnakerForce(factor: number, atwa: number): number {
  return atwa < TIGHT_SPINNAKER.twa ? factor * TIGHT_SPINNAKER.factor : factor;
}

export function depowerK(cls: BoatClass): number {
  return cls.depowerK ?? DEPOWER_K;
}

/** How much force pinching close to the no-go angle leaves. */
export function featherOf(cls: BoatClass, atwa: number): number {
  return 1 - FEATHER.share * (1 - smooth(cls.noGo, cls.noGo + FEATHER.band, atwa));
}

export interface ReefFactors {
  areaK: number;
  ceK: number;
}

/** What the boat's reef leaves of the sail's area and of its height. */
export function reefOf(
  cls: BoatClass,
  st: Pick<BoatState, 'reef'>,
  result: ReefFactors = { areaK: 1, ceK: 1 },
): ReefFactors {
  const reefed = cls.reef ? clamp(st.reef ?? 0, 0, 1) : 0;
  result.areaK = 1 - (cls.reef?.area ?? 0) * reefed;
  result.ceK = 1 - (cls.reef?.ce ?? 0) * reefed;
  return result;
}
