import type { Bridge } from '#base/obstacles';

export interface WindSample {
  twd: number;
  tws: number;
  /** Signed share: positive in a gust, negative in a lull. */
  gust: number;
}

/**
 * The wind at a scene point and race time. Written into `result` when one is given, so that asking on
 * every step makes no garbage; the answer is then only good until the next call with it.
 */
export type WindAt = (x: number, z: number, t: number, result?: WindSample) => WindSample;

export interface WindOptions {
  twd?: number;
  tws?: number;
  /** Factors on the gusts and lulls, and on the shifts; 0 is honoured. */
  gustK?: number;
  shiftK?: number;
}

export interface GustPatch {
  x: number;
  z: number;
  /** Radius, m. */
  r: number;
  /** Strength now: positive a gust, negative a lull. */
  s: number;
}

/**
 * Two waves of direction, 1 and 2 (`a` degrees), and one of speed (`s`, a share): `p…` is a period in seconds,
 * `f…` a phase. They travel downwind at `c` m/s.
 */
export interface WindShifts {
  a1: number;
  p1: number;
  f1: number;
  a2: number;
  p2: number;
  f2: number;
  s: number;
  ps: number;
  fs: number;
  c: number;
}

/** `at` and `patchesNear` work detached from the record. */
export interface WindField {
  seed: number;
  twd0: number;
  tws0: number;
  at: WindAt;
  /** The strongest first. Written into `result` when one is given, and into the patches that it holds. */
  patchesNear: (
    x: number,
    z: number,
    t: number,
    radius: number,
    max?: number,
    result?: GustPatch[],
  ) => GustPatch[];
  shifts: WindShifts;
}

export type IsWater = (x: number, z: number) => boolean;

export interface WaterMap {
  box: [x0: number, z0: number, x1: number, z1: number];
  cell: number;
  nx?: number;
  nz?: number;
  waterCells: number;
  bridges?: Bridge[];
  isWater: IsWater;
  /** Metres to the nearest land or the map's edge; 0 on land. */
  clearance: (x: number, z: number) => number;
}

/** What the physics step reads of the world. */
export interface RaceEnv {
  wind: WindAt;
  /** Absent: there is no land. */
  isWater?: IsWater;
  /** Race time of the step being taken. */
  t: number;
  /** 0 a sheltered lake … 1 open water. */
  waves?: number;
}
