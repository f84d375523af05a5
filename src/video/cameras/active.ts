import type { Projector } from '#base/geo';
import { clamp } from '#base/numbers';
import { showsBoat } from '../clips/inview';
import { isDuring } from '../clips/order';
import type { ClipPoses } from '../clips/poses';
import type { CameraPose, PlayableClip } from '../types';

/** A camera that films at the replay's moment, or is about to. */
export interface ActiveCamera {
  clip: PlayableClip;
  /** Scene metres. */
  x: number;
  z: number;
  /** Bearing clockwise from true north, elevation and roll, in degrees. */
  az: number;
  el: number;
  roll: number;
  /** It has the viewer's boat in view. */
  isMine: boolean;
  opacity: number;
  /** Of the clip, seconds. */
  second: number;
}

/** The wedge of water before a camera, metres. */
export const SIGHT_M = 45;
/** A camera that has the viewer's boat in view, and the others. */
export const CAMERA_COLOURS = { mine: '#ffb547', other: '#8fd8ff' };
export const MOST_CAMERAS = 4;

/** A camera comes into sight this long before its clip. */
export const LEAD_MS = 3000;
const FIRST_OPACITY = 0.25;
/** What a camera sees is asked for this long before. */
const AHEAD_MS = 20_000;

const scratchPose: CameraPose = { lat: 0, lon: 0, az: 0, el: 0, roll: 0, conf: 0 };

/** The cameras to be drawn, found anew for every frame. */
export class ActiveCameras {
  /** By their clips' starts. */
  readonly list: ActiveCamera[] = [];
  private readonly pool: ActiveCamera[] = [];

  constructor(
    private readonly poses: Pick<ClipPoses, 'ensure' | 'at'>,
    private readonly projector: Pick<Projector, 'toXZ'>,
  ) {}

  /** `clips` are in the order of their starts; of too many, those that began last count. */
  update(clips: readonly PlayableClip[], t: number, myId: string): void {
    this.list.length = 0;
    let first = clips.length;
    for (let near = 0; first > 0 && near < MOST_CAMERAS; ) if (isDuring(clips[--first]!, t, LEAD_MS)) near++;
    for (let i = 0; i < clips.length; i++) {
      const clip = clips[i]!;
      if (!isDuring(clip, t, AHEAD_MS)) continue;
      this.poses.ensure(clip);
      if (i >= first && isDuring(clip, t, LEAD_MS)) this.add(clip, t, myId);
    }
  }

  private add(clip: PlayableClip, t: number, myId: string): void {
    const { list, pool } = this;
    const second = clamp((t - clip.t0_ms) / 1000, 0, clip.dur_s);
    if (!this.poses.at(clip, second, scratchPose)) return;
    pool[list.length] ??= {} as ActiveCamera;
    const camera = pool[list.length]!;
    const { lat, lon, az, el, roll } = scratchPose;
    const [x, z] = this.projector.toXZ(lat, lon);
    camera.clip = clip;
    camera.x = x;
    camera.z = z;
    camera.az = az;
    camera.el = el;
    camera.roll = roll;
    camera.isMine = showsBoat(clip, myId, second);
    camera.opacity = FIRST_OPACITY + (1 - FIRST_OPACITY) * clamp(1 - (clip.t0_ms - t) / LEAD_MS, 0, 1);
    camera.second = second;
    list.push(camera);
  }
}
