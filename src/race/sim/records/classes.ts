export type ClassId = 'optimist' | 'ilca' | 'platu';
export type RigKey = 'ilca7' | 'ilca6' | 'ilca4';
export type RaceFormat = 'quick' | 'full';
export type BoatModel = 'optimist' | 'ilca' | 'keelboat';

export interface Polar {
  /** True wind speeds of the columns, knots. */
  tws: readonly number[];
  /** True wind angles of the rows, degrees, rising from 0 to 180. */
  twa: readonly number[];
  /** Boat speeds in knots: a row per angle, a column per wind speed. */
  kn: readonly (readonly number[])[];
}

/** Everything that makes one class sail differently from another. */
export interface BoatClass {
  id: ClassId;
  model: BoatModel;
  /** Hull length and width, and the mast's top above the water, m. */
  length: number;
  beam: number;
  mastH: number;
  polar: Polar;
  /** True wind angle below which the sail cannot fill, degrees. */
  noGo: number;
  /** Time constants toward a higher and a lower target speed, s. */
  accelS: number;
  decelS: number;
  /** Degrees per second at full helm and `refSpeed` (m/s). */
  turnRate: number;
  refSpeed: number;
  /** Share of the speed lost per radian turned. */
  turnDrag: number;
  /** Rounding up, degrees per second for each degree of heel past the best. */
  helmFromHeel: number;
  /** Boom angle with the sheet fully in and fully out, degrees. */
  boom: readonly [fullyIn: number, fullyOut: number];
  /** Best angle between the sail and the apparent wind, degrees. */
  attack: number;
  /** Sail area in m², and its centre of effort above the board's centre, m. */
  rig: { area: number; ceH: number };
  /** The whole crew's kg, and its metres to windward sitting in, fully hiked and sitting to leeward. */
  crew: { mass: number; yIn: number; yOut: number; yLee: number };
  /** Stiffness in N·m/rad, heel at which the hull's own moment is gone (degrees), roll period (s). */
  stab: { k: number; vanish: number; T: number };
  heel: {
    /** Fastest heel, the band round it without loss, and the excess that halves the speed, degrees. */
    best: number;
    tol: number;
    bad: number;
    /** Base leeway, degrees. */
    lee: number;
    /** Fastest heel in the lightest air, used below a wind speed (m/s), and what it gains. */
    light?: { below: number; heel: number; gain: number };
  };
  /** Seconds in which a full hike spends the crew's strength. */
  stamina?: { hikeS: number };
  /** Water over the rail: from this heel (degrees), per second and 6°, speed lost when full, bailing. */
  water?: { at: number; fill: number; slow: number; bail: number; tap: number };
  /** Heel at which it capsizes (degrees), seconds of an automatic righting, comes up full of water. */
  capsize?: { at: number; rightS: number; swamp: boolean };
  spinnaker: {
    twa: readonly number[];
    gain: readonly number[];
    /** Factor on the heeling force. */
    heel: number;
    /** Heel past which it broaches (degrees), and for how long (s). */
    broach: number;
    broachS: number;
    hoistS: number;
    dropS: number;
    /** Seconds it stays collapsed after a gybe. */
    gybeS: number;
  } | null;
  /** Boat speed above which the boat planes. */
  planing?: { from: number };
  depower?: boolean;
  /** Share of the heeling force that full de-power removes; 0.35 when absent. */
  depowerK?: number;
  /** The de-power is an on/off action instead of a graded control. */
  depowerToggle?: boolean;
  /** The class has a centreboard that can be raised. */
  board?: boolean;
  /** Wind speed above which waves can be surfed, and the speed gained. */
  surf?: { from: number; gain: number };
  /** Share of the polar speed that a perfect roll tack adds. */
  roll?: { gain: number };
  /** One reef: share of area taken away, share by which the centre of effort sinks, seconds of work. */
  reef?: { area: number; ce: number; s: number };
  /** Windward leg by race format, m. */
  legs?: Record<RaceFormat, number>;
  /** Shortest start line, m. */
  lineMin?: number;
  /** Speed factor of a smaller rig by true wind speed. */
  rigK?: (tws: number) => number;
}

interface VmgAngle {
  /** Unsigned true wind angle, degrees. */
  twa: number;
  v: number;
  /** Speed made good straight to windward or leeward, never negative. */
  vmg: number;
}

/** A class's best angles in one wind. */
export interface VmgAngles {
  up: VmgAngle;
  down: VmgAngle;
}
