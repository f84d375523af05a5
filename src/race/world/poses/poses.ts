import { clamp, smooth } from '#base/numbers';
import { sampleGhost } from '#race/sim/ghost';
import type { Race } from '#race/sim/race';
import type { BoatClass, BoatState, Ghost, GhostPose, RaceBoat } from '#race/sim/types';
import type { Pose } from '#session/types';
import type { TrackSource } from '#world/fleet/boats';
import { ghostBoat, type LabelledGhost, markBoat } from '../piece';
import { type BoomHint, makeBoomHint, updateBoomHint } from './boomhint';

const DEG = Math.PI / 180;
const KNOTS = 1.944;

/** Degrees that the bow lifts, at most. */
const PITCH = { planing: 3.5, surfing: 2, waves: 1.2 };
/** A boat planes a little below its class's planing speed and fully a little above; shares of that speed. */
const PLANING = { from: 0.8, over: 0.35 };
/** The fleet leans the Optimist's sailor out by the wind: not at all at `from` knots, fully `range` knots later. So the
 *  race's hiking is told to it as a wind; the other numbers are shares of that range. */
const FELT = { from: 3, range: 19, inboard: 0.05, sitting: 0.1, hiking: 0.85 };
/** Radians that a boom is expected to stand out on its new side. */
const BOOM_WANT = 0.35;
/** Progress of a righting from which the mast leaves the water; the simulation's boat is upright all at once. */
const COMES_UP = 0.65;
const GHOST = { sog: 1, awa: 90, aws: 3, staysS: 20 };

const scratchGhost: GhostPose = { x: 0, z: 0, hdg: 0, heel: 0, boom: 0, ended: false };

interface RacePose extends Pose {
  isShown: boolean;
  hint: BoomHint | null;
}

/** Where everything that the fleet draws is now, written from the race in every frame. */
export class Poses implements TrackSource {
  private readonly poses = new Map<string, RacePose>();
  private readonly ghosts: { ghost: Ghost; pose: RacePose }[];
  private readonly marks: { id: string; pose: RacePose }[];
  private readonly committee = this.poseOf(markBoat('boat'));

  constructor(ghosts: readonly LabelledGhost[], markIds: readonly string[]) {
    this.ghosts = ghosts.map(({ g }, i) => ({ ghost: g, pose: this.poseOf(ghostBoat(i)) }));
    this.marks = markIds.map((id) => ({ id, pose: this.poseOf(markBoat(id)) }));
  }

  /** The race knows only now, whatever moment is asked for. */
  sample(id: string): Pose | null {
    const pose = this.poses.get(id);
    return pose?.isShown ? pose : null;
  }

  update(race: Race, dt: number): void {
    for (const boat of race.boats) {
      const pose = this.poseOf(boat.id);
      pose.isShown = isInSight(boat);
      if (!pose.isShown) continue;
      if (boat.kind === 'rec') poseRecorded(pose, boat);
      else poseSailing(pose, boat.st, race, dt);
    }
    for (const { ghost, pose } of this.ghosts) poseGhost(pose, ghost, race.t);
    const { marks, twd } = race.course;
    for (const { id, pose } of this.marks) placeMark(pose, marks[id], 0);
    // The committee boat lies at anchor, head to wind.
    placeMark(this.committee, marks.boat, twd);
  }

  private poseOf(id: string): RacePose {
    let pose = this.poses.get(id);
    if (!pose) {
      pose = { isShown: false, hint: null, x: 0, z: 0, hdg: 0, sog: 0, cog: 0, heel: 0, pitch: 0, att: true };
      this.poses.set(id, pose);
    }
    return pose;
  }
}

/** How fully a boat planes, 0 to 1. */
export function planingShare({ planing }: Pick<BoatClass, 'planing'>, speed: number): number {
  return planing ? clamp((speed / planing.from - PLANING.from) / PLANING.over, 0, 1) : 0;
}

/** Whether a boat is drawn: not when it has left the race, was never heard of or is in a gap of its recording. */
export function isInSight({ gone, net, recOff }: RaceBoat): boolean {
  return !gone && net?.seen !== false && !recOff;
}

function poseSailing(pose: RacePose, st: BoatState, { cls, env }: Race, dt: number): void {
  place(pose, st);
  pose.heel = st.heel * (st.capsized > 0 ? 1 - smooth(COMES_UP, 1, st.rec) : 1);
  pose.pitch =
    PITCH.planing * planingShare(cls, st.v) +
    (st.surf > 0 ? PITCH.surfing : 0) +
    PITCH.waves * (st.wave ?? 0) * (env.waves ?? 0);
  pose.boom = st.boom * DEG;
  pose.hint ??= makeBoomHint(st);
  const { side, sure } = updateBoomHint(pose.hint, st, dt);
  pose.boomSide = side;
  pose.boomSure = sure;
  pose.boomWant = side * BOOM_WANT;
  pose.awa = st.awa;
  pose.aws = cls.model === 'optimist' ? hikeAsWind(st.hike) : st.aws;
}

function hikeAsWind(hike: number): number {
  const share = hike < 0 ? FELT.inboard : FELT.sitting + FELT.hiking * Math.min(1, hike);
  return (FELT.from + FELT.range * share) / KNOTS;
}

/** Its sail is trimmed to the wind by the fleet. */
function poseRecorded(pose: RacePose, { st, scenery }: RaceBoat): void {
  place(pose, st);
  pose.heel = scenery ? 0 : st.heel;
  pose.pitch = st.pitch ?? 0;
}

function place(pose: RacePose, { x, z, hdg, v }: BoatState): void {
  pose.x = x;
  pose.z = z;
  pose.hdg = hdg;
  pose.cog = hdg;
  pose.sog = Math.max(0, v);
}

function poseGhost(pose: RacePose, ghost: Ghost, t: number): void {
  const at = sampleGhost(ghost, t, scratchGhost);
  pose.isShown = at !== null && !(at.ended && t > (ghost.finish ?? 0) + GHOST.staysS);
  if (!at || !pose.isShown) return;
  pose.x = at.x;
  pose.z = at.z;
  pose.hdg = at.hdg;
  pose.cog = at.hdg;
  pose.sog = GHOST.sog;
  pose.heel = at.heel;
  pose.boom = at.boom * DEG;
  pose.awa = GHOST.awa;
  pose.aws = GHOST.aws;
}

function placeMark(pose: RacePose, at: { x: number; z: number } | undefined, hdg: number): void {
  pose.isShown = at !== undefined;
  if (!at) return;
  pose.x = at.x;
  pose.z = at.z;
  pose.hdg = hdg;
}
