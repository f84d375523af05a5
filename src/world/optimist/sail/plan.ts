/** The spritsail's corners and its cloth, in the sail pivot's frame: origin at the mast step, +y up, −z aft. */

type Point3 = readonly [x: number, y: number, z: number];

export interface SailPlan {
  TACK: Point3;
  CLEW: Point3;
  THROAT: Point3;
  PEAK: Point3;
  SPRIT_FOOT: Point3;
  /** The boom's front and aft ends. */
  BOOM_A: Point3;
  BOOM_B: Point3;
  /** Where along the leech, from clew (0) to peak (1), the top batten holds its knuckle out. */
  LEECH_V: number;
  /** How far out, metres. */
  ROACH: number;
}

export const SAIL: SailPlan = {
  TACK: [0, 0.3, -0.03],
  CLEW: [0, 0.41, -2.03],
  THROAT: [0, 2.03, -0.03],
  PEAK: [0, 2.957, -0.856],
  SPRIT_FOOT: [0, 0.844, 0],
  BOOM_A: [0, 0.37, 0.02],
  BOOM_B: [0, 0.41, -2.04],
  // On one of the cloth's rows, so that the bend falls on vertices.
  LEECH_V: 8 / 12,
  ROACH: 0.18,
};

/** The mast step in the boat's frame. */
export const MAST: Point3 = [0, 0.225, 0.65];

/** The cloth's belly: its depth as a share of the chord, slack and for a full sail on top. */
const CAMBER = { slack: 0.035, byFill: 0.085 };
/** Foot and head are held flat by boom and sprit. */
const FLATTENED = 0.12;
/** Below 1: the belly is deepest forward of the chord's middle. */
const DRAFT_FORWARD = 0.78;

/** The cloth hangs on the leeward side of its spars; in their middle it would let slivers of them through. */
export const BESIDE_SPARS = 0.02;
/** The luff reaches this far into the mast; the narrow gap before it would glitter from afar. */
export const LUFF_OVERLAP = 0.03;

type YZ = [y: number, z: number];

const scratchRoach: YZ = [0, 0];

/** How far the leech stands off its straight line at a height from clew (0) to peak (1). */
export function roachAt(v: number, sail: SailPlan = SAIL, result: YZ = [0, 0]): YZ {
  const leechY = sail.PEAK[1] - sail.CLEW[1];
  const leechZ = sail.PEAK[2] - sail.CLEW[2];
  const share = v <= sail.LEECH_V ? v / sail.LEECH_V : (1 - v) / (1 - sail.LEECH_V);
  const offset = sail.ROACH ? (sail.ROACH * share) / Math.hypot(leechY, leechZ) : 0;
  result[0] = offset * leechZ;
  result[1] = -offset * leechY;
  return result;
}

/** The fifth corner, under the top batten. */
export function leechKnuckle(sail: SailPlan = SAIL): Point3 {
  return [0, ...sailYZ(1, sail.LEECH_V, sail)];
}

/** A point of the flat cloth: u from luff (0) to leech (1), v from foot (0) to head (1). */
export function sailYZ(u: number, v: number, sail: SailPlan = SAIL, result: YZ = [0, 0]): YZ {
  const roach = roachAt(v, sail, scratchRoach);
  const luffY = mix(sail.TACK[1], sail.THROAT[1], v);
  const luffZ = mix(sail.TACK[2], sail.THROAT[2], v);
  result[0] = mix(luffY, mix(sail.CLEW[1], sail.PEAK[1], v), u) + roach[0] * u;
  result[1] = mix(luffZ, mix(sail.CLEW[2], sail.PEAK[2], v), u) + roach[1] * u;
  return result;
}

/** Straight from luff to leech at a height. */
export function sailChord(v: number, sail: SailPlan = SAIL): number {
  return Math.hypot(
    mix(sail.TACK[1], sail.THROAT[1], v) - mix(sail.CLEW[1], sail.PEAK[1], v),
    mix(sail.TACK[2], sail.THROAT[2], v) - mix(sail.CLEW[2], sail.PEAK[2], v),
  );
}

/** How far the cloth stands to leeward at a point, metres; `fill` is 0 slack to 1 full. */
export function sailBelly(u: number, v: number, fill: number): number {
  return BESIDE_SPARS + sailCamber(fill) * bellyShape(u, v);
}

/** The belly's depth where it is deepest, as a share of the chord. */
export function sailCamber(fill: number): number {
  return CAMBER.slack + CAMBER.byFill * fill;
}

/** The belly at a point for a camber of 1; it keeps its form and only grows. */
export function bellyShape(u: number, v: number): number {
  const rowDepth = FLATTENED + (1 - FLATTENED) * Math.sin(Math.PI * Math.min(1, 0.15 + 0.95 * v));
  return rowDepth * sailChord(v) * Math.sin(Math.PI * u ** DRAFT_FORWARD);
}

interface SailStats {
  luff: number;
  head: number;
  /** Straight from clew to peak, as the class measures it. */
  leech: number;
  /** The same over the knuckle. */
  leechRun: number;
  knuckle: Point3;
  foot: number;
  area: number;
  boom: number;
  sprit: number;
}

export function sailStats(sail: SailPlan = SAIL): SailStats {
  const knuckle = leechKnuckle(sail);
  const outline = [sail.TACK, sail.THROAT, sail.PEAK, knuckle, sail.CLEW];
  const twiceArea = outline.reduce((sum, [, y, z], i) => {
    const [, nextY, nextZ] = outline[(i + 1) % outline.length]!;
    return sum + y * nextZ - nextY * z;
  }, 0);
  return {
    luff: distance(sail.TACK, sail.THROAT),
    head: distance(sail.THROAT, sail.PEAK),
    leech: distance(sail.PEAK, sail.CLEW),
    leechRun: distance(sail.PEAK, knuckle) + distance(knuckle, sail.CLEW),
    knuckle,
    foot: distance(sail.CLEW, sail.TACK),
    area: Math.abs(twiceArea) / 2,
    boom: distance(sail.BOOM_A, sail.BOOM_B),
    sprit: distance(sail.SPRIT_FOOT, sail.PEAK),
  };
}

export function distance(a: readonly number[], b: readonly number[]): number {
  return Math.hypot(...a.map((value, i) => value - b[i]!));
}

function mix(a: number, b: number, share: number): number {
  return a + (b - a) * share;
}
