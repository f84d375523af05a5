import type { Camera, Mesh } from 'three';
import type { CalibrationInfo } from '#session/jolts';
import { applyDisplayName } from '#session/roster';
import type { JoltMap, ModelKey, Roster, RosterEntry } from '#session/types';
import type { View } from '../scene/scene';
import { buildBoat, releaseBoat } from './build';
import { calibrateFleet, fireSplashes, fleetSplashes, type SplashMap } from './crewjolts';
import { poseCrew, seatCrew } from './crewpose';
import { Detail, type LodInfo } from './detail';
import { FleetGroup } from './detail/fleetgroup';
import { hideLabel, Labels, nameLabel, suffixLabel } from './labels';
import { loadModel, loadTemplates, type Templates, templateFor } from './models';
import { type Frame, isNewWind, poseBoat, startGlide } from './posing';
import { printSail } from './print';
import type { Splash } from './splash';
import { trim } from './trim';
import {
  type FleetBoat,
  type FleetWind,
  type LabelSpot,
  LOW,
  type ScreenBox,
  type TrackSource,
} from './types';

export type { FleetBoat, FleetWind, TrackSource } from './types';

/** Every boat of a session or race, posed each frame from a track source. Await `load`, then call `update` once a
 *  frame and, in the 3D view, `updateLabels` after drawing. */
export class Fleet {
  /** In the roster's order, then in that of joining. */
  readonly boats = new Map<string, FleetBoat>();
  readonly templates: Templates = new Map();
  readonly group = new FleetGroup();
  /** The boat the viewer follows. */
  myId: string | null = null;
  /** Boats that are not drawn. */
  hidden: ReadonlySet<string> = new Set();
  /** Time constant of the drawn heading, heel and pitch, seconds. */
  lagS = 0.22;
  /** Whether the playhead is being dragged. */
  seeking: () => boolean = () => false;
  jolts: JoltMap | null = null;
  splash: Splash | null = null;
  splashEv: SplashMap | null = null;
  joltInfo: Record<string, CalibrationInfo> = {};
  /** Boats that had to take another's model get their own as soon as it comes. */
  mends = false;
  private readonly awaited = new Set<ModelKey>();
  private readonly detail: Detail;
  private readonly labels = new Labels();
  private readonly frame: Frame;

  constructor(
    readonly view: View,
    readonly roster: Roster | RosterEntry[],
    readonly tracks: TrackSource,
    readonly labelsEl: HTMLElement,
  ) {
    view.scene.add(this.group);
    this.detail = new Detail(this, (b) => this.poseFiner(b));
    this.frame = {
      t: 0,
      dt: 0,
      now: 0,
      timeS: 0,
      wind: null,
      isWindNew: false,
      follow: 1,
      seeking: false,
      tracks,
      jolts: null,
      swellAt: (x, z) => view.swellAt(x, z),
    };
  }

  /** Builds the roster's boats. `templates` tells whose model has come; the others look like other boats. */
  async load(): Promise<void> {
    await loadTemplates(
      this.roster.map(({ model }) => model),
      this.templates,
    );
    for (const info of this.roster) {
      this.boats.set(info.id, this.makeBoat(info));
    }
  }

  /** Poses every boat for the moment `t`. `dt` is the wall time since the last call, `timeS` the page's clock. */
  update(t: number, dt: number, wind: FleetWind | null, timeS: number): void {
    const { frame, detail } = this;
    frame.t = t;
    frame.dt = dt;
    frame.now = performance.now();
    frame.isWindNew = isNewWind(frame.wind, wind);
    frame.wind = wind;
    frame.follow = 1 - Math.exp(-dt / this.lagS);
    frame.seeking = this.seeking();
    frame.jolts = this.jolts;
    detail.measure(frame.now);
    frame.timeS = timeS;
    // A loop over the map's values would leave a small object behind for every boat.
    this.boats.forEach(this.updateBoat);
    this.splash?.update(dt);
    detail.update(frame.now);
    detail.lightSails();
  }

  /** Where the visible boats truly are at `t`: to be taken before tracks are revised, and handed to `revised`. */
  poses(t: number): Map<string, { x: number; z: number }> {
    const places = new Map<string, { x: number; z: number }>();
    for (const [id, b] of this.boats) {
      const pose = b.visible && this.tracks.sample(id, t);
      if (pose) places.set(id, { x: pose.x, z: pose.z });
    }
    return places;
  }

  /** Lets boats whose track was revised under them slide to where they now are. */
  revised(before: ReadonlyMap<string, { x: number; z: number }>, t: number): void {
    const now = performance.now();
    for (const [id, old] of before) {
      const b = this.boats.get(id);
      const pose = b && this.tracks.sample(id, t);
      if (pose) startGlide(b, old, pose, now);
    }
  }

  /** Takes the crew jolts, all of them each time; answers what was found about each boat's. */
  setJolts(map: JoltMap | null): Record<string, CalibrationInfo> {
    const { jolts, info } = calibrateFleet(map, (id) => this.boats.has(id), this.tracks);
    this.jolts = jolts;
    this.joltInfo = info;
    this.splashEv = this.splash && jolts ? fleetSplashes(jolts) : null;
    return info;
  }

  /** Adds a boat that joined later, or answers the one that is there. */
  async addBoat(info: RosterEntry): Promise<FleetBoat> {
    if (!this.boats.has(info.id)) await loadTemplates([info.model], this.templates);
    const present = this.boats.get(info.id);
    if (present) return present;
    const b = this.makeBoat(info);
    this.boats.set(info.id, b);
    return b;
  }

  /** Rebuilds a boat whose roster row has changed its class; false when there is none. */
  async retype(id: string): Promise<boolean> {
    const info = this.boats.get(id)?.info;
    if (!info) return false;
    await loadTemplates([info.model], this.templates);
    const old = this.boats.get(id);
    if (old) this.rebuild(old);
    return old !== undefined;
  }

  /** Gives a boat another name, or its default for an empty one; answers the old one. */
  rename(id: string, nm: string): string | null {
    const b = this.boats.get(id);
    if (!b) return null;
    const before = applyDisplayName(b.info, nm);
    nameLabel(b);
    if (b.sailMat) printSail(b, this.detail.isPhone);
    return before;
  }

  resail(id: string, sail: unknown): void {
    const b = this.boats.get(id);
    if (!b) return;
    b.info.sail = String(sail ?? '');
    if (b.sailMat) printSail(b, this.detail.isPhone);
  }

  get(id: string): FleetBoat | undefined {
    return this.boats.get(id);
  }

  pickTargets(): Mesh[] {
    return Array.from(this.boats.values())
      .filter((b) => b.visible)
      .map((b) => b.pick);
  }

  /** Lays out the labels over a picture of w × h CSS px; `seatId` is the boat that carries the camera. */
  updateLabels(camera: Camera, w: number, h: number, seatId: string | null): void {
    this.labels.update(this.boats, camera, w, h, { seatId, myId: this.myId });
  }

  labelAt(x: number, y: number): string | null {
    return this.labels.at(x, y);
  }

  setSuffix(b: FleetBoat, text: string | null | undefined, stale = false): void {
    suffixLabel(b, text, stale);
  }

  setLabels(on: boolean): void {
    this.labels.turn(on, this.boats);
  }

  /** Takes the whole fleet off the page and releases what it holds. */
  dispose(): void {
    for (const b of this.boats.values()) this.release(b);
    this.boats.clear();
    this.pool.dispose();
    this.group.removeFromParent();
  }

  get pool(): FleetGroup['pool'] {
    return this.group.pool;
  }

  get showLabels(): boolean {
    return this.labels.isOn;
  }

  get hits(): readonly LabelSpot[] {
    return this.labels.hits;
  }

  /** What covers the picture, which labels keep off, px of the picture: for the page to say. */
  get _obs(): readonly ScreenBox[] {
    return this.labels.boxes;
  }
  set _obs(boxes: readonly ScreenBox[]) {
    this.labels.boxes = boxes;
  }

  get lodInfo(): LodInfo {
    return this.detail.info;
  }

  /** The budget for fine boats, 0 to `tierTop`; it moves with the frame rate. */
  get tier(): number {
    return this.detail.governor.tier;
  }
  set tier(tier: number) {
    this.detail.governor.tier = tier;
  }

  get tierTop(): number {
    return this.detail.governor.tierTop;
  }
  set tierTop(tier: number) {
    this.detail.governor.tierTop = tier;
  }

  /** Frames per second: below the first the tier falls, above the second it may rise. */
  get fpsLow(): number {
    return this.detail.governor.fpsLow;
  }
  set fpsLow(fps: number) {
    this.detail.governor.fpsLow = fps;
  }

  get fpsGood(): number {
    return this.detail.governor.fpsGood;
  }
  set fpsGood(fps: number) {
    this.detail.governor.fpsGood = fps;
  }

  private rebuild(old: FleetBoat): void {
    const b = this.makeBoat(old.info);
    b.hdg = old.hdg;
    this.boats.set(b.info.id, b);
    this.release(old);
  }

  /** Rebuilds the boats of a class once its model is there. */
  private async awaitModel(key: ModelKey): Promise<void> {
    if (!this.mends || this.awaited.has(key)) return;
    this.awaited.add(key);
    try {
      this.templates.set(key, await loadModel(key));
      for (const b of [...this.boats.values()]) if (b.info.model === key) this.rebuild(b);
    } catch {
      // The console has been told; the next boat of the class asks again.
    }
    this.awaited.delete(key);
  }

  private makeBoat(info: RosterEntry): FleetBoat {
    const template = templateFor(info.model, this.templates);
    if (!this.templates.has(info.model)) void this.awaitModel(info.model);
    const b = buildBoat(info, template);
    b.proc =
      info.model === 'optimist' && template === this.templates.get('optimist') && this.detail.mode !== 'low';
    this.group.add(b.root);
    this.pool.take(b.model);
    if (b.vane) this.pool.take(b.vane);
    this.labelsEl.append(b.label);
    if (!this.labels.isOn) hideLabel(b);
    return b;
  }

  private readonly updateBoat = (b: FleetBoat): void => {
    const { frame } = this;
    const { timeS } = frame;
    const { info, last, visible: wasVisible } = b;
    const isHidden = this.hidden.has(info.id);
    b.s = isHidden ? null : this.tracks.sample(info.id, frame.t, b.ownPose);
    b.visible = b.s !== null;
    b.root.visible = b.visible;
    if (!b.s) {
      if (isHidden) b.last = null;
      b.blend.src = b.blend.t0 = null;
      return;
    }
    const isPlaced = poseBoat(b, b.s, frame);
    // Sails and crew ease toward what suits the boat; an infinite time step puts them there at once.
    const easeS = isPlaced ? Number.POSITIVE_INFINITY : frame.dt;
    if (isPlaced) seatCrew(b);
    trim(b, frame.wind, easeS, timeS);
    if (this.splash && this.splashEv && last !== null && wasVisible && !isPlaced && !frame.seeking) {
      fireSplashes(this.splash, this.splashEv.get(info.id), b, last, frame.t, frame.dt);
    }
    if (b.lvl !== LOW) poseCrew(b, frame.wind, easeS, timeS, this.view.camera);
  };

  /** A boat that has just become finer was not posed with the others. */
  private poseFiner(b: FleetBoat): void {
    seatCrew(b);
    poseCrew(b, this.frame.wind, 0, this.frame.now / 1000, this.view.camera);
  }

  private release(b: FleetBoat): void {
    for (const part of [b.model, b.vane, b.hi?.group, b.mid?.group]) if (part) this.pool.release(part);
    releaseBoat(b);
  }
}
