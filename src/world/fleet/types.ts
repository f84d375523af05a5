import type { Group, Mesh, MeshStandardMaterial, Object3D, Vector3 } from 'three';
import type { BlendState } from '#session/tracks/poses';
import type { JumpRecord, Pose, RosterEntry } from '#session/types';
import type { MidOptimistHandle, OptimistHandle } from '../optimist/types';

/** Where boats are at a moment (epoch ms). Recorded tracks have two sources, the 1 s detail and the whole session's
 *  overview: their poses say by `fine` which one they are from, and `sampleSource` asks one of them alone. */
export interface TrackSource {
  /** May write into `result`, or answer a record of its own. */
  sample(id: string, t: number, result?: Pose): Pose | null;
  sampleSource?(id: string, t: number, fine: boolean): Pose | null;
}

/** Degrees it blows from, and m/s. */
export interface FleetWind {
  twd: number | null;
  mps: number | null;
}

/** How finely a boat is drawn: the model's file, the cheap Optimist, the full one. */
export const LOW = 0;
export const MID = 1;
export const HIGH = 2;
export type Level = typeof LOW | typeof MID | typeof HIGH;

/** One boat in the scene. Only the fleet writes its pose, trim and detail; others may hang things on `att` and
 *  change how the boat looks. */
export interface FleetBoat {
  /** The roster's own row. */
  info: RosterEntry;
  /** Built as a mark, not from a class's model. */
  isMark: boolean;
  /** Place and heading. */
  root: Group;
  /** Heel and pitch; its frame is the boat's. */
  att: Group;
  model: Object3D;
  sail: Object3D | null;
  /** `axis` is the forestay, from the tack up. */
  jib: { node: Mesh; axis: Vector3 } | null;
  /** The cloth inside the sail; its x scale fills it, positive to starboard. */
  cloth: Object3D | null;
  bands: Object3D[];
  vane: Group | null;
  /** An invisible ball to tap. */
  pick: Mesh;
  mastTop: Vector3;
  /** Metres. */
  length: number;
  beam: number;

  /** The true pose at the last update, the same record each time; what is drawn lags behind it. */
  s: Pose | null;
  /** The record that the tracks may write `s` into. */
  ownPose: Pose;
  /** Degrees as drawn; null until the first pose. */
  hdg: number | null;
  heel: number;
  pitch: number;
  /** rad/s */
  yawRate: number;
  visible: boolean;
  /** The moment last posed for. */
  last: number | null;
  blend: BlendState;
  /** Wall ms of the last seek or first pose. */
  jumpAt: number;
  /** A glide from where a revised track had the boat: metres, and wall ms of its start. */
  rev?: { dx: number; dz: number; t0: number };

  /** The crew jolt under the playhead, all of the boat's, and the moment they were looked up for. */
  jolt: JumpRecord | null;
  jolts: JumpRecord[] | null;
  joltT: number;
  /** The last splash fired. */
  splashAt: number;

  /** Radians, starboard positive. */
  boom: number;
  /** Apparent wind speed, m/s. */
  aws?: number;
  /** The side the boom should end up on, and how far out. */
  wantSide?: 1 | -1;
  wantMag?: number;
  /** Seconds for which a change of side has waited for the crew. */
  flipT: number;

  /** May be drawn finer than its model. */
  proc: boolean;
  lvl: Level;
  hi: OptimistHandle | null;
  mid: MidOptimistHandle | null;
  /** The sail's print, shared by `hi` and `mid`, and what it says. */
  sailMat: MeshStandardMaterial | null;
  sailKey: string;
  /** 24-bit sRGB. */
  hullColor: number;
  /** The sailor's side, −1..1, starboard boom positive. */
  hs: number;
  onScreen: boolean;
  /** Length on screen, CSS px. */
  px: number;
  mine: boolean;
  rank: number;

  label: HTMLElement;
  /** As last written; −1 before the first layout. */
  labelOpacity: number;
  labelMe: boolean;
  /** Where the page has the label's foot, px. */
  labelFoot: [x: number, y: number];
  /** What stands after the name, and whether it is an old reading. */
  sfx: string;
  sfxStale: boolean;
  /** Its gap to the leader, which also stands after the name. */
  gapText?: string;
  spot: LabelSpot;
}

/** [left, top, right, bottom] in px. */
export type ScreenBox = [left: number, top: number, right: number, bottom: number];

/** A label's place in one layout; x and y are the middle of its tap area `r`. */
export interface LabelSpot {
  id: string;
  x: number;
  y: number;
  r: ScreenBox;
  /** Smaller ones are placed first. */
  key: number;
  opacity: number;
}
