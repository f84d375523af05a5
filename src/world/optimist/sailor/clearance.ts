import { clamp } from '#base/numbers';
import { MAST, SAIL, type SailPlan } from '../sail/plan';

/** Metres and radians, in the boat's frame. */
export interface SailorPose {
  /** The hips' x. */
  lat: number;
  hipY: number;
  /** The torso's pitch toward the bow. */
  fold: number;
  /** The head's further pitch. */
  tuck?: number;
}

export interface BodySphere {
  x: number;
  y: number;
  z: number;
  r: number;
}

type Vec3 = [x: number, y: number, z: number];

const BOOM_R = 0.017;
/** Least gap between the body and the boom. */
const MARGIN = 0.08;
/** Where the sailor sits, hiked out: along the boat, off its centreline and above the water. */
export const FIG_Z = -0.52;
export const SEAT_X = 0.47;
export const SEAT_Y = 0.29;
/** How far the body can get out of the boom's way. */
export const FOLD_MAX = 1.35;
const TUCK_MAX = 0.5;
export const HIP_MIN = 0.19;

const BODY = { hipLift: 0.02, torso: 0.43, neck: 0.03, head: 0.13, crown: 0.05, shoulder: 0.14 };
const RADIUS = { hips: 0.13, chest: 0.14, shoulder: 0.07, head: 0.1 };
const STEP = { fold: 0.05, tuck: 0.05, hips: 0.01 };
const MOST_STEPS = 60;

const scratchEnds: [Vec3, Vec3] = [
  [0, 0, 0],
  [0, 0, 0],
];
const scratchBody = makeBody();

/**
 * The pose bent, and at last lowered, until the body clears the boom at every given angle;
 * at its limits if it cannot.
 */
export function guardPose(
  pose: SailorPose,
  booms: ArrayLike<number>,
  result: Required<SailorPose> = { lat: 0, hipY: 0, fold: 0, tuck: 0 },
): Required<SailorPose> {
  result.lat = pose.lat;
  result.hipY = pose.hipY;
  result.fold = pose.fold;
  result.tuck = pose.tuck ?? 0;
  for (let step = 0; step < MOST_STEPS && minClearance(result, booms) < MARGIN; step++) {
    if (result.fold < FOLD_MAX) result.fold = Math.min(FOLD_MAX, result.fold + STEP.fold);
    else if (result.tuck < TUCK_MAX) result.tuck = Math.min(TUCK_MAX, result.tuck + STEP.tuck);
    else if (result.hipY > HIP_MIN) result.hipY = Math.max(HIP_MIN, result.hipY - STEP.hips);
    else break;
  }
  return result;
}

/** The smallest gap between the body and the boom over the given angles; infinite without any. */
export function minClearance(pose: SailorPose, booms: ArrayLike<number>): number {
  const body = bodyPoints(pose, scratchBody);
  let least = Number.POSITIVE_INFINITY;
  for (let i = 0; i < booms.length; i++) {
    const [front, aft] = boomEnds(booms[i]!, SAIL, scratchEnds);
    for (const sphere of body) {
      least = Math.min(least, segmentDistance(sphere, front, aft) - sphere.r - BOOM_R);
    }
  }
  return least;
}

/** The body as hips, chest, two shoulders, head and crown. */
export function bodyPoints(pose: SailorPose, result: BodySphere[] = makeBody()): BodySphere[] {
  const { lat, hipY, fold, tuck = 0 } = pose;
  const up = Math.cos(fold);
  const ahead = Math.sin(fold);
  const headUp = Math.cos(fold + tuck);
  const headAhead = Math.sin(fold + tuck);
  const y = hipY + BODY.hipLift;
  const shoulderY = y + BODY.torso * up;
  const shoulderZ = FIG_Z + BODY.torso * ahead;
  const headY = shoulderY + BODY.neck * up + BODY.head * headUp;
  const headZ = shoulderZ + BODY.neck * ahead + BODY.head * headAhead;
  place(result[0]!, lat, y, FIG_Z);
  place(result[1]!, lat, (y + shoulderY) / 2, (FIG_Z + shoulderZ) / 2);
  place(result[2]!, lat - BODY.shoulder, shoulderY, shoulderZ);
  place(result[3]!, lat + BODY.shoulder, shoulderY, shoulderZ);
  place(result[4]!, lat, headY, headZ);
  place(result[5]!, lat, headY + BODY.crown * headUp, headZ + BODY.crown * headAhead);
  return result;
}

/** The boom's front and aft end in the boat's frame, for an angle positive to starboard. */
export function boomEnds(
  angle: number,
  sail: SailPlan = SAIL,
  result: [Vec3, Vec3] = [
    [0, 0, 0],
    [0, 0, 0],
  ],
): [Vec3, Vec3] {
  swing(sail.BOOM_A, angle, result[0]);
  swing(sail.BOOM_B, angle, result[1]);
  return result;
}

export function distSeg(point: readonly number[], start: readonly number[], end: readonly number[]): number {
  return segmentDistance({ x: point[0]!, y: point[1]!, z: point[2]! }, start, end);
}

function segmentDistance(
  { x, y, z }: { x: number; y: number; z: number },
  start: readonly number[],
  end: readonly number[],
): number {
  const alongX = end[0]! - start[0]!;
  const alongY = end[1]! - start[1]!;
  const alongZ = end[2]! - start[2]!;
  const toX = x - start[0]!;
  const toY = y - start[1]!;
  const toZ = z - start[2]!;
  const lengthSq = alongX * alongX + alongY * alongY + alongZ * alongZ;
  const projected = lengthSq > 0 ? (toX * alongX + toY * alongY + toZ * alongZ) / lengthSq : 0;
  const share = clamp(projected, 0, 1);
  const offX = toX - share * alongX;
  const offY = toY - share * alongY;
  const offZ = toZ - share * alongZ;
  return Math.sqrt(offX * offX + offY * offY + offZ * offZ);
}

function swing(point: readonly [number, number, number], angle: number, result: Vec3): void {
  const cos = Math.cos(angle);
  const sin = Math.sin(angle);
  result[0] = point[0] * cos + point[2] * sin + MAST[0];
  result[1] = point[1] + MAST[1];
  result[2] = point[2] * cos - point[0] * sin + MAST[2];
}

function place(sphere: BodySphere, x: number, y: number, z: number): void {
  sphere.x = x;
  sphere.y = y;
  sphere.z = z;
}

function makeBody(): BodySphere[] {
  const { hips, chest, shoulder, head } = RADIUS;
  return [hips, chest, shoulder, shoulder, head, head].map((r) => ({ x: 0, y: 0, z: 0, r }));
}
