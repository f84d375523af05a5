import type {
  Bone,
  BufferGeometry,
  Color,
  Group,
  Material,
  Mesh,
  MeshStandardMaterial,
  Object3D,
} from 'three';

/** Names the boom's side: +1 starboard, −1 port. The sailor sits on the other one. */
export type Side = 1 | -1;

export type CrossKind = 'tack' | 'gybe';

/** How one boat's sailor crosses the boat. */
export interface CrossState {
  /** The side the sailor sits for while not crossing. */
  side: Side;
  active: boolean;
  /** 0 hiked on the old side, 0.5 lowest and centred, 1 hiked on the new side. */
  p: number;
  from: Side;
  to: Side;
  kind: CrossKind;
  /** Seconds since a crossing driven by time began. */
  t: number;
  /** The boom's size when the crossing began, radians. */
  th0: number;
  /** Seconds for which the wanted side has differed from where the sailor sits or is going. */
  pend: number;
  /** Seconds in which no wish starts a crossing. */
  cool: number;
  /** The boom's size expected on the new side, radians. */
  wantNew: number;
  /** The crossing follows a measured jump. */
  win?: boolean;
  /** The boom's angle at the last pose, radians. */
  prevBoom?: number;
}

/** A measured jump's crossing and the playhead, all in ms. The boom crosses at `mid`. */
export interface CrossWindow {
  c0: number;
  c1: number;
  mid: number;
  from: Side;
  to: Side;
  t: number;
}

type LimbName = 'thighF' | 'shinF' | 'thighA' | 'shinA' | 'upperF' | 'foreF' | 'upperA' | 'foreA';

/** The sailor's joints and limbs. F is the forward one of a pair (sheet hand), A the aft one (tiller hand). */
export interface SailorParts {
  hips: Bone;
  abd: Bone;
  chest: Bone;
  neck: Bone;
  head: Bone;
  pony: Bone;
  limbs: Record<LimbName, Bone>;
  handF: Bone;
  handA: Bone;
  bootF: Bone;
  bootA: Bone;
}

/** Origin at the hip point, +x outboard, +z to the bow; the sign of its x scale seats it on either side. */
export type SailorFigure = Group & { userData: SailorParts };

/** The sailor's body in motion; angles in radians, times in seconds. */
export interface SailorDynamics {
  /** Outboard lean, the delayed lean it springs toward, and its rate. */
  hike: number;
  hikeIn: number;
  hikeV: number;
  /** The heel as the sailor is used to it. */
  heelSlow: number;
  /** Time to the next bounce or glance. */
  evT: number;
  /** Time left in a look aft. */
  glance: number;
  /** The sheet's trim, following the gusts. */
  trim: number;
  /** Time left in a pump of the sheet, and before the next may start. */
  pump: number;
  pumpCD: number;
  /** Rudder angle. */
  rud: number;
  prevGust: number;
  /** Bounces and glances so far. */
  ev: number;
  /** Phase of all the boat's noise. */
  seed: number;
}

/** What both levels of detail have. */
export interface OptimistRig {
  /** The whole boat, for the caller to place. */
  group: Group;
  /** At the mast step; its turn about +y is the boom's angle, positive to starboard. */
  sailPivot: Object3D;
  sail: Mesh;
  /** The boat's own cloth. */
  sailGeom: BufferGeometry;
  /** Fill and side the cloth was last posed for: −1 and 0 before the first pose. */
  shapedFill: number;
  shapedSide: Side | 0;
}

/** The full boat. Rods are one unit long and placed by `fit`. What is a bone here moves its part of a mesh that it
 *  shares with others. */
export interface OptimistHandle extends OptimistRig {
  /** The sail number's value, the seed of the sailor's restlessness. */
  number: number;
  root: Object3D;
  sprit: Mesh;
  boom: Mesh;
  mast: Object3D | null;
  shell: Mesh;
  /** Holds all of the boat's fixed and moving parts but the shell, the centreboard, the rig and the sailor. */
  inside: Bone;
  helm: SailorFigure | null;
  /** Tiller extension. */
  ext: Bone;
  /** Mainsheet: boom to block, block to its sagging middle, middle to the hand. */
  sheetA: Bone;
  sheetB: Bone;
  sheetC: Bone;
  block: Bone;
  /** Turns about the rudder stock. */
  steer: Bone;
  hullMat: Material;
  board: Mesh;
  boardGrip: Mesh;
  fit: FitRod;
  lite: boolean;
  mid?: false;
  /** Kept by the posing from its first call on. */
  cross?: CrossState;
  dyn?: SailorDynamics;
}

/** What the posing of the sailor reads of the boat, and moves. */
export type SailorsBoat = Pick<
  OptimistHandle,
  'number' | 'lite' | 'steer' | 'ext' | 'sheetA' | 'sheetB' | 'sheetC' | 'fit' | 'cross' | 'dyn'
>;

/** The cheap boat, with a sailor who keeps one posture. */
export interface MidOptimistHandle extends OptimistRig {
  helm: Group;
  /** Boom and sprit, which leans to leeward: the sign of its x scale is the boom's side. */
  spars: Mesh;
  mid: true;
  /** The eased side of the sailor, −1..1, from the first pose on. */
  hsM?: number;
}

export type PointLike = { x: number; y: number; z: number };
type FitRod = (rod: Object3D, from: PointLike, to: PointLike) => void;

export type ColorLike = Color | number | string;

export interface MidOptimistOptions {
  hull?: ColorLike;
  /** Sail number, printed when no `sailMat` is given. */
  number?: string;
  /** Colour of the insignia on the print. */
  accent?: ColorLike;
  vest?: ColorLike;
  /** A print made by `makeSailMaterial`; stays the caller's. */
  sailMat?: MeshStandardMaterial;
}

export interface OptimistOptions extends MidOptimistOptions {
  /** With a sailor. */
  kid?: boolean;
  /** Without the small parts. */
  lite?: boolean;
  /** Level of detail, 1 the full one. */
  q?: number;
}
