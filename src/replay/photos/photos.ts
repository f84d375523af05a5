import './photos.css';

import type { Camera, Object3D, Scene } from 'three';
import type { Span } from '#base/span';
import type { Api } from '#session/api';
import type { RosterEntry } from '#session/types';
import type { Fleet } from '#world/fleet/boats';
import { nearestTo, opacityAt, type Photo, shownAt } from './moments';
import { Panel } from './panel';
import { PhotoReader } from './reader';
import { Strip } from './strip';
import { PhotoTextures } from './textures';
import { Viewer } from './viewer';

export interface PhotosOptions {
  api: Pick<Api, 'json' | 'abs'>;
  boat: RosterEntry;
  /** The session's ends. */
  meta: { readonly start: number; readonly end: number };
  fleet: Pick<Fleet, 'get'>;
  scene: Scene;
  strip: HTMLElement;
  /** To a moment of the session. */
  onJump(t: number): void;
}

const scratchShown: Span = [0, 0];

/** The photos taken on the viewer's boat: floating before its bow around their moment, in a strip, and enlarged. */
export class Photos {
  private boat: RosterEntry;
  private reader: PhotoReader | null = null;
  /** By time. */
  private photos: Photo[] = [];
  private readonly panels = new Map<Photo, Panel>();
  private readonly textures = new PhotoTextures();
  private readonly strip: Strip;
  private readonly viewer = new Viewer(() => this.boat.name);

  constructor(private readonly options: PhotosOptions) {
    this.boat = options.boat;
    this.strip = new Strip(options.strip, options.onJump);
    this.startReading();
  }

  /** Made to be called every frame, with the playhead and wall ms. Only in the 3D view, which has a camera, do photos
   *  float. */
  update(t: number, camera: Camera | null, now = performance.now()): void {
    this.reader?.step(now, t);
    if (camera) this.float(t, camera, now);
    this.strip.mark(nearestTo(this.photos, t));
  }

  setBoat(boat: RosterEntry): void {
    if (boat.id === this.boat.id) return;
    this.boat = boat;
    this.photos = [];
    this.hide();
    this.strip.build(this.photos);
    this.startReading();
  }

  /** Until the next `update`. */
  hide(): void {
    for (const panel of this.panels.values()) panel.dispose();
    this.panels.clear();
  }

  /** What can be tapped in the scene; `photoOf` tells what was. */
  pickTargets(): Object3D[] {
    return [...this.panels.values()].filter(({ group }) => group.visible).flatMap(({ targets }) => targets);
  }

  photoOf({ userData }: Object3D): Photo | undefined {
    return userData['photo'] as Photo | undefined;
  }

  open(photo: Photo): void {
    this.viewer.open(photo);
  }

  relang(): void {
    this.strip.relang(this.photos);
    this.viewer.write();
  }

  /** Answers for the boat before go to a reader that nobody listens to any more. */
  private startReading(): void {
    const { api, meta } = this.options;
    this.reader = null;
    if (!this.boat.photos) return;
    const reader = new PhotoReader(api, meta, this.boat.id, (photos) => {
      if (reader === this.reader) this.take(photos);
    });
    this.reader = reader;
  }

  private take(photos: readonly Photo[]): void {
    const byTime = new Map([...photos, ...this.photos].map((photo) => [photo.t, photo]));
    if (byTime.size === this.photos.length) return;
    this.photos = [...byTime.values()].sort((a, b) => a.t - b.t);
    this.strip.build(this.photos);
  }

  private float(t: number, camera: Camera, now: number): void {
    const { fleet, scene } = this.options;
    const boat = fleet.get(this.boat.id);
    if (!boat?.visible) {
      this.hide();
      return;
    }
    const [from, to] = shownAt(this.photos, t, scratchShown);
    for (const [photo, panel] of this.panels) {
      const index = this.photos.indexOf(photo);
      if (index >= from && index < to) continue;
      panel.dispose();
      this.panels.delete(photo);
    }
    for (let i = from; i < to; i++) {
      const photo = this.photos[i]!;
      let panel = this.panels.get(photo);
      if (!panel) {
        panel = new Panel(photo, this.textures.get(photo.url));
        this.panels.set(photo, panel);
        scene.add(panel.group);
      }
      panel.place(boat, i - from, to - from, opacityAt(photo, t), now, camera);
    }
  }
}
