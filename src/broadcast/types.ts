import type { Tracks } from '#session/tracks';
import type { Cameras } from '#views/seats';
import type { Fleet } from '#world/fleet/boats';
import type { View } from '#world/scene/scene';
import type { Director } from './director';
import type { Shot } from './director/types';
import type { ObjectKind } from './objects';
import type { ScreenRect } from './race/taglayout';

/** Scene metres. */
export type ScenePoint = readonly [x: number, z: number];
export type SceneLine = readonly [a: ScenePoint, b: ScenePoint];

/** What lies on the water of the course; what is null isn't drawn. */
export interface CoursePicture {
  start: SceneLine | null;
  finish: SceneLine | null;
  marks: readonly CourseMarkPoint[];
  /** The two laylines of the leader's next mark. */
  lay: readonly [SceneLine, SceneLine] | null;
  /** Lines across the leg: how far the boats are apart. */
  rungs: readonly LadderRung[] | null;
  /** Round the leader's next mark; metres. */
  rings: { c: ScenePoint; r: readonly [inner: number, outer: number] } | null;
  /** The arrow's middle, where the wind comes from, the arrow's length. */
  wind: { c: ScenePoint; twd: number; len: number } | null;
}

export interface CourseMarkPoint {
  id: string;
  name: string;
  p: ScenePoint;
}

export interface LadderRung {
  a: ScenePoint;
  b: ScenePoint;
  /** The leader's. */
  lead: boolean;
  /** Metres from the mark, negative before it. */
  along: number;
}

/** The leader's next mark. */
export interface NextMark {
  leg: number | null;
  legs: number | null;
  id: string;
  name: string;
  pos: ScenePoint | null;
}

/** The TV's 3D picture, as its page and the overlay hold it. */
export interface CastController {
  readonly director: Director;
  /** What of the last frame stands where on the picture: one record, written anew by each call. */
  frameInfo(): FrameInfo;
  /** The boats' tacks of the last ten minutes. */
  tacks(): readonly MeasuredTack[];
  /** False pauses it. */
  setActive(on: boolean): void;
  stop(): void;
  /** The last second's. */
  readonly fps: number;
  readonly tier: number;
  /** Draws no finer than this. */
  setTier(tier: number): void;
  readonly fleet: Fleet;
  readonly tracks: Tracks;
  readonly view: View;
  readonly cams: Cameras;
}

export interface MeasuredTack {
  id: string;
  /** Where it begins, epoch ms. */
  t: number;
  /** m/s */
  loss: number;
}

/** A point of the picture in px from its top left corner, `d` metres from the camera. */
export interface PicturePoint {
  x: number;
  y: number;
  d: number;
}

/** Only what is in the picture. */
export interface FrameInfo {
  /** Competitors, just above their mast tops; m/s and degrees. `box` is what hull and sail cover. */
  boats: (PicturePoint & { id: string; sog: number | null; heel: number; box?: ScreenRect })[];
  objs: (PicturePoint & { id: string; kind: ObjectKind; name: string })[];
  marks: (PicturePoint & { id: string; name: string })[];
  /** The start line's ends, the finish line's middle. */
  ends: (PicturePoint & { kind: 'start' | 'finish'; end: 'a' | 'b' })[];
  /** `m`: metres before the mark. */
  rungs: { x: number; y: number; m: number; lead: boolean }[];
  shot: Shot | null;
  fps: number;
  tier: number;
  /** Between two rungs, metres. */
  step: number;
  next: NextMark | null;
}
