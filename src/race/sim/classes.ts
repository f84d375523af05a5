/*
 * Keeps the figures each boat class sails by and picks the row that a race uses. A class id goes
 * through classOf to a row of CLASSES, and withRig may then lay one of the ILCA rigs over a copy
 * of it, under a key such as rigForWeight gives. legLength reads the windward leg from the row.
 * Unless a rig is applied, callers hold the shared row itself, so a write to it would change that
 * class for everybody.
 */
import { smooth } from '#base/numbers';
import { ILCA_POLAR, KEELBOAT_POLAR, OPTIMIST_POLAR } from './classes/polars';
import type { BoatClass, ClassId, RaceFormat, RigKey } from './types';

/**
 * Each key must equal the row's own id: classOf finds a row by key, while layCourse seeds its
 * jitter with cls.id.
 */
export const CLASSES: Record<ClassId, BoatClass> = {
  optimist: {
    id: 'optimist',
    model: 'optimist',
    length: 2.31,
    beam: 1.13,
    mastH: 2.6,
    polar: OPTIMIST_POLAR,
    noGo: 38,
    accelS: 2.6,
    decelS: 2.2,
    turnRate: 62,
    refSpeed: 1.3,
    turnDrag: 0.25,
    helmFromHeel: 0.16,
    boom: [6, 88],
    attack: 18,
    rig: { area: 3.3, ceH: 2.15 },
    crew: { mass: 42, yIn: 0.22, yOut: 0.8, yLee: -0.25 },
    stab: { k: 300, vanish: 70, T: 1.4 },
    heel: { best: 2, tol: 4, bad: 24, lee: 3.2, light: { below: 2.6, heel: 7, gain: 0.04 } },
    stamina: { hikeS: 45 },
    water: { at: 24, fill: 0.09, slow: 0.55, bail: 0.09, tap: 0.04 },
    capsize: { at: 62, rightS: 9, swamp: true },
    spinnaker: null,
    depower: true,
    depowerK: 0.2,
    depowerToggle: true,
    board: true,
    surf: { from: 5.6, gain: 0.45 },
    roll: { gain: 0.8 },
    legs: { quick: 84, full: 160 },
    lineMin: 28,
  },
  ilca: {
    id: 'ilca',
    model: 'ilca',
    length: 4.2,
    beam: 1.4,
    mastH: 6.6,
    polar: ILCA_POLAR,
    noGo: 38,
    accelS: 3.4,
    decelS: 2.6,
    turnRate: 48,
    refSpeed: 1.8,
    turnDrag: 0.28,
    helmFromHeel: 0.18,
    boom: [4, 85],
    attack: 17,
    rig: { area: 7.06, ceH: 3.1 },
    crew: { mass: 80, yIn: 0.3, yOut: 1.1, yLee: -0.2 },
    stab: { k: 600, vanish: 60, T: 1.8 },
    heel: { best: 1, tol: 3.5, bad: 22, lee: 2.6, light: { below: 2.4, heel: 6, gain: 0.03 } },
    stamina: { hikeS: 70 },
    capsize: { at: 52, rightS: 8, swamp: false },
    spinnaker: null,
    planing: { from: 3.9 },
    depower: true,
    board: true,
    surf: { from: 5.2, gain: 0.3 },
    roll: { gain: 0.75 },
    legs: { quick: 142, full: 260 },
    lineMin: 50,
  },
  platu: {
    id: 'platu',
    model: 'keelboat',
    length: 7.5,
    beam: 2.6,
    mastH: 11.2,
    polar: KEELBOAT_POLAR,
    noGo: 34,
    accelS: 7.5,
    decelS: 5.5,
    turnRate: 26,
    refSpeed: 2.2,
    turnDrag: 0.2,
    helmFromHeel: 0.08,
    boom: [3, 80],
    attack: 16,
    rig: { area: 30, ceH: 5.5 },
    crew: { mass: 320, yIn: 0.7, yOut: 1.3, yLee: -0.3 },
    stab: { k: 11600, vanish: 125, T: 2.6 },
    heel: { best: 16, tol: 5, bad: 24, lee: 2 },
    stamina: { hikeS: 120 },
    spinnaker: {
      twa: [80, 95, 110, 125, 140, 155, 170, 180],
      gain: [0.8, 1.02, 1.14, 1.22, 1.27, 1.26, 1.2, 1.15],
      heel: 1.7,
      broach: 36,
      broachS: 3,
      hoistS: 6,
      dropS: 5,
      gybeS: 3,
    },
    surf: { from: 6.5, gain: 0.2 },
    roll: { gain: 0.2 },
    reef: { area: 0.24, ce: 0.12, s: 15 },
    legs: { quick: 145, full: 290 },
    lineMin: 90,
  },
};

/**
 * Keeps the order in which the rows are written: optimist, ilca, platu.
 */
export const CLASS_IDS = Object.keys(CLASSES) as ClassId[];

interface Rig {
  area: number;
  ceH: number;
  /** Mass of the sailor it fits, kg. */
  crew: number;
  /** Speed lost in the lightest air against the full rig. */
  light: number;
  label: string;
}

/**
 * The first row repeats the sail and crew mass of CLASSES.ilca, and its zero `light` keeps rigK at
 * 1 in any wind.
 */
export const ILCA_RIGS: Record<RigKey, Rig> = {
  ilca7: { area: 7.06, ceH: 3.1, crew: 80, light: 0, label: 'ILCA 7' },
  ilca6: { area: 5.76, ceH: 2.85, crew: 68, light: 0.06, label: 'ILCA 6' },
  ilca4: { area: 4.7, ceH: 2.6, crew: 55, light: 0.12, label: 'ILCA 4' },
};

/** Wind speeds between which a smaller rig makes up for its lost area, m/s. */
const RIG_WIND = { light: 2.5, breeze: 7 };

/** Leg of a class that names none, m. */
const DEFAULT_LEG = 250;

export function classOf(id: string | null | undefined): BoatClass {
  // Object.hasOwn keeps inherited names such as "toString" from passing as a class; null, empty
  // and unknown ids give the Optimist.
  return id && Object.hasOwn(CLASSES, id) ? CLASSES[id as ClassId] : CLASSES.optimist;
}

export function legLength(cls: BoatClass, format: RaceFormat = 'full'): number {
  return cls.legs?.[format] ?? DEFAULT_LEG;
}

export function rigForWeight(kg: number): RigKey {
  // Both limits belong to the heavier side: 60 kg gives ilca6 and 75 kg gives ilca7.
  if (kg < 60) return 'ilca4';
  return kg < 75 ? 'ilca6' : 'ilca7';
}

/** The row a race sails: the class itself, or a copy of it under the chosen rig. */
export function withRig(cls: BoatClass, key?: string | null): BoatClass {
  // No key, or an unknown one, returns the very row passed in, without a rigK. The class is not
  // checked, so the caller must pass an ILCA.
  if (!key || !Object.hasOwn(ILCA_RIGS, key)) return cls;
  const { area, ceH, crew, light } = ILCA_RIGS[key as RigKey];
  // The copy is shallow: rig and crew are new objects, but polar, heel and the other nested parts
  // are still shared with CLASSES.
  return {
    ...cls,
    rig: { area, ceH },
    crew: { ...cls.crew, mass: crew },
    // For ilca6 the factor is 1 - 0.06 = 0.94 in the lightest air and climbs to 1 at 7 m/s.
    rigK: (tws) => 1 - light * (1 - smooth(RIG_WIND.light, RIG_WIND.breeze, tws)),
  };
}
