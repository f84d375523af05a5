import { angDiff, wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import { joltHeel, jumpAt, resolveBoom } from '#session/jolts';
import { revisionOffset } from '#session/live/rules';
import { blendStep, blendWeight, type DrawnPlace } from '#session/tracks/poses';
import type { JoltMap, Pose } from '#session/types';
import type { FleetBoat, FleetWind, TrackSource } from './types';

const DEG = Math.PI / 180;

/** A playhead that moves further between two frames, or a longer frame, puts boats in place at once. */
const JUMP = { ms: 5000, frameS: 0.5 };
/** Detail that comes in this soon after a jump replaces the overview without a cross-fade, wall ms. */
const SETTLE_MS = 4000;
/** A wind that turns so far between two frames is another reading, not a shift; degrees. */
const NEW_WIND = 2;
/** rad/s */
const MOST_YAW = 1;

/** What an update hands to every boat. */
export interface Frame {
  /** The moment to show, epoch ms. */
  t: number;
  /** Wall time since the last frame, s. */
  dt: number;
  /** Wall clock, ms, and the page's own, s. */
  now: number;
  timeS: number;
  wind: FleetWind | null;
  /** A better reading of the wind has just arrived. */
  isWindNew: boolean;
  /** How far drawn angles move toward the true ones, 0 to 1. */
  follow: number;
  /** The playhead is being dragged. */
  seeking: boolean;
  tracks: TrackSource;
  jolts: JoltMap | null;
  swellAt(x: number, z: number): number;
}

const scratchPlace: DrawnPlace = { x: 0, z: 0, hdg: null };
const asked = { tracks: null as TrackSource | null, id: '', t: 0, fine: false };
const otherSource = () => asked.tracks?.sampleSource?.(asked.id, asked.t, asked.fine) ?? null;

/** Puts a boat where its pose says; answers whether it stands there at once, after a jump or with the better data
 *  that follow one, instead of easing on from how it was drawn. */
export function poseBoat(b: FleetBoat, pose: Pose, frame: Frame): boolean {
  const { t, dt, now, seeking } = frame;
  const isJump = b.last === null || Math.abs(t - b.last) > JUMP.ms || dt > JUMP.frameS;
  if (isJump) b.jumpAt = now;
  const isFresh = now - b.jumpAt < SETTLE_MS;
  const settles = isFresh && pose.fine === true;
  const isPlaced = isJump || (settles && b.blend.src === false) || (isFresh && frame.isWindNew);

  asked.tracks = frame.tracks;
  asked.id = b.info.id;
  asked.t = t;
  asked.fine = !pose.fine;
  const place = blendStep(b.blend, pose, otherSource, now, isJump || settles || seeking, scratchPlace);
  glide(b, place, isJump, now);
  turn(b, place.hdg ?? b.hdg ?? pose.cog ?? 0, isPlaced, frame);
  lean(b, pose, isPlaced, frame);
  b.last = t;

  b.root.position.set(place.x, frame.swellAt(place.x, place.z), place.z);
  b.root.rotation.y = b.isMark ? 0 : Math.PI - b.hdg! * DEG;
  b.att.rotation.set(-b.pitch * DEG, 0, b.heel * DEG);
  return isPlaced;
}

export function isNewWind(before: FleetWind | null, wind: FleetWind | null): boolean {
  if (wind?.twd == null) return false;
  return before?.twd == null || Math.abs(angDiff(before.twd, wind.twd)) > NEW_WIND;
}

export function finite(value: number | null | undefined, otherwise = 0): number {
  return Number.isFinite(value) ? value! : otherwise;
}

/** Lets a boat slide onto its revised track: it starts where the old track had it. */
export function startGlide(b: FleetBoat, old: { x: number; z: number }, pose: Pose, now: number): void {
  const offset = revisionOffset(old, pose);
  if (!offset) return;
  const left = b.rev ? 1 - blendWeight(now - b.rev.t0) : 0;
  b.rev = {
    dx: offset.dx + (b.rev ? b.rev.dx * left : 0),
    dz: offset.dz + (b.rev ? b.rev.dz * left : 0),
    t0: now,
  };
}

function glide(b: FleetBoat, place: DrawnPlace, isJump: boolean, now: number): void {
  if (!b.rev) return;
  const left = isJump ? 0 : 1 - blendWeight(now - b.rev.t0);
  if (left <= 0) {
    b.rev = undefined;
    return;
  }
  place.x += b.rev.dx * left;
  place.z += b.rev.dz * left;
}

function turn(b: FleetBoat, goal: number, isPlaced: boolean, { dt, follow }: Frame): void {
  const target = finite(goal);
  const before = b.hdg;
  b.hdg = isPlaced || before === null ? target : wrap360(before + angDiff(before, target) * follow);
  const isSteady = isPlaced || before === null || !(dt > 0);
  b.yawRate = isSteady ? 0 : clamp((angDiff(before, b.hdg) * DEG) / dt, -MOST_YAW, MOST_YAW);
}

function lean(b: FleetBoat, pose: Pose, isPlaced: boolean, frame: Frame): void {
  const isStill = b.isMark || b.info.model === 'motorboat';
  const heel = isStill ? 0 : finite(pose.heel);
  const pitch = isStill ? 0 : finite(pose.pitch);
  const follow = isPlaced ? 1 : frame.follow;
  if (!isStill) findJolt(b, frame);
  b.heel = b.jolt
    ? finite(joltHeel(b.jolt, frame.t, heel, b.jolt.off), heel)
    : b.heel + (heel - b.heel) * follow;
  b.pitch += (pitch - b.pitch) * follow;
}

function findJolt(b: FleetBoat, { t, jolts, wind, tracks }: Frame): void {
  b.jolts = jolts?.get(b.info.id) ?? null;
  b.jolt = b.jolts && jumpAt(b.jolts, t);
  b.joltT = t;
  if (b.jolt?.needBoom && wind?.twd != null) {
    resolveBoom(b.jolt, tracks.sample(b.info.id, b.jolt.mid)?.cog, wind.twd);
  }
}
