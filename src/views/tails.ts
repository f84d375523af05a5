import { type Camera, Group } from 'three';
import { clamp } from '#base/numbers';
import type { Span } from '#base/span';
import { accColor } from '#session/tracks/colors';
import { newPose } from '#session/tracks/poses';
import { CHUNK_MS } from '#session/tracks/samples';
import type { Pose, SessionMeta } from '#session/types';
import type { Fleet, FleetBoat } from '#world/fleet/boats';
import type { View } from '#world/scene/scene';
import { Accuracy, type AccuracyAnswer } from './tails/accuracy';
import { HEAD_S, HEAD_STEP, HEAD_SUB, TAIL_STEP, tailRange } from './tails/grid';
import { type Meaning, SHADER_MODES, speedCss, tackCss } from './tails/meaning';
import { type TrackHit as NearestPoint, nearestOnTrack } from './tails/nearest';
import { makeRibbon, markMine, type TailRibbon } from './tails/ribbon';
import { RibbonMesh } from './tails/ribbonmesh';
import { screenTrack } from './tails/screentrack';
import { Slots } from './tails/slots';
import { type PointTaker, type TailRange, walkTail } from './tails/walk';

export type { AccuracyAnswer } from './tails/accuracy';
export type { Meaning } from './tails/meaning';
export type { TailRibbon } from './tails/ribbon';
export type { PointTaker } from './tails/walk';

/** Where a tap met a drawn track: the boat, the moment (ms), how far off and where (px). */
export interface TrackHit extends NearestPoint {
  id: string;
}

/** Where tails come from; whoever held `onUpdate` before is still called. */
export interface TailTracks {
  sample(id: string, t: number, result?: Pose): Pose | null;
  onUpdate: ((chunk: number, from?: number) => void) | null;
}

/** Minutes, or the whole session. */
const LENGTHS = ['0', '1', '2', '10', 'all'] as const;
export type TailLength = (typeof LENGTHS)[number];

/** Poses read in one frame for the older parts of the tails. */
const FILL_BUDGET = 1500;
const PICK_PX = 25;
const LEAST_FADE_S = 60;
/** A stretch that is played over and over fades over so many times its length: its start stays easy to see. */
const SPAN_FADE = 2;

const scratchPose = newPose();

/** The tracks that the boats leave on the water. Call `setWind` and `update` each frame after posing the fleet. */
export class Tails {
  readonly group = new Group();
  /** One for every boat but marks, in the order of joining. */
  readonly per = new Map<string, TailRibbon>();
  mode: TailLength = '2';
  meaning: Meaning = 'boat';
  /** The stretch of time that is played over and over: the viewer's boat shows all of it. */
  span: Span | null = null;
  /** Degrees it blows from. */
  twd: number | null = null;
  private readonly slots: Slots;
  private readonly accuracy = new Accuracy();
  private readonly mesh: RibbonMesh;
  /** The moment last drawn. */
  private drawnT = 0;
  private readonly scratchRange: TailRange = { first: 0, last: 0, isLive: false };
  private readonly scratchPoints: number[] = [];

  constructor(
    private readonly view: View,
    private readonly fleet: Fleet,
    tracks: TailTracks,
    meta: Pick<SessionMeta, 'start' | 'end'>,
    public myId: string | null,
  ) {
    const boats = Array.from(fleet.boats.values());
    this.slots = new Slots(
      (id, t) => tracks.sample(id, t, scratchPose),
      meta.start,
      meta.end,
      boats.filter(hasTail).length,
    );
    this.mesh = new RibbonMesh(view, this.per, this.slots, this.accuracy);
    this.group.name = 'tails';
    this.group.add(this.mesh);
    view.scene.add(this.group);
    for (const b of boats) this.addBoat(b);

    const before = tracks.onUpdate;
    tracks.onUpdate = (chunk, from) => {
      before?.(chunk, from);
      this.forget(chunk, from);
    };
  }

  get t0(): number {
    return this.slots.start;
  }

  get tEnd(): number {
    return this.slots.end;
  }

  addBoat(b: FleetBoat): void {
    const { id } = b.info;
    if (!hasTail(b) || this.per.has(id)) return;
    const ribbon = makeRibbon(b, this.slots.addBoat(id));
    markMine(ribbon, id === this.myId);
    this.per.set(id, ribbon);
  }

  setMine(id: string | null): void {
    this.myId = id;
    for (const [boat, ribbon] of this.per) markMine(ribbon, boat === id);
  }

  setMode(mode: string): void {
    this.mode = LENGTHS.find((length) => length === mode) ?? '2';
  }

  setMeaning(meaning: string): void {
    this.meaning = Object.hasOwn(SHADER_MODES, meaning) ? (meaning as Meaning) : 'boat';
    this.mesh.material.uniforms.uMode!.value = SHADER_MODES[this.meaning];
  }

  setWind(twd: number | null | undefined): void {
    this.twd = Number.isFinite(twd) ? twd! : null;
    this.mesh.material.uniforms.uTwd!.value = this.twd ?? -1;
  }

  /** Takes a boat's own activity by time slices, for the colours of accuracy. */
  setBoatBins(id: string, answer: AccuracyAnswer | null | undefined): void {
    const ribbon = this.per.get(id);
    if (ribbon) this.accuracy.set(ribbon.row, answer);
  }

  /** How exact a boat's position was, metres, or −1. */
  accAt(id: string, t: number): number {
    const ribbon = this.per.get(id);
    return ribbon ? this.accuracy.at(ribbon.row, t) : -1;
  }

  /** A live session went on. */
  setEnd(end: number): void {
    this.slots.extend(end);
  }

  /** The tracks were read anew, from another start perhaps. */
  reset(end: number, start = this.t0): void {
    this.slots.reset(start, end);
  }

  /** Shows the tails as of `t`; does nothing while the map is shown. */
  update(t: number): void {
    const { slots, group, fleet } = this;
    group.visible = this.isOn && !this.view.mapMode;
    if (!group.visible) return;
    this.drawnT = t;
    this.mesh.now = (t - slots.start) / 1000;

    const [first, now] = this.rangeAt(t);
    let oldest = first;
    let newest = now;
    for (const ribbon of this.per.values()) {
      const { id } = ribbon.b.info;
      ribbon.mesh.visible = !fleet.hidden.has(id) && (this.mode !== '0' || this.isSpanned(id));
      if (!ribbon.mesh.visible) continue;
      const range = this.tailOf(id, ribbon, first, now);
      ribbon.drawA = range.first;
      ribbon.drawZ = range.last;
      ribbon.drawHead = range.isLive;
      ribbon.mat.uniforms.uLen.value = this.fadeOf(id, t);
      oldest = Math.min(oldest, range.first);
      newest = Math.max(newest, range.last);
    }
    // A curve is bent by the slots on either side of it, too.
    slots.fill(Math.max(first, now - HEAD_S) - 1, now + 2);
    slots.fill(oldest - 1, newest + 2, FILL_BUDGET);
  }

  /** Gives the map about `max` points of a boat's tail, older ones first. */
  eachPoint(id: string, t: number, max: number, take: PointTaker): void {
    const ribbon = this.per.get(id);
    if (!ribbon || !this.isOn || (this.mode === '0' && !this.isSpanned(id))) return;
    const [first, now] = this.rangeAt(t);
    const range = this.tailOf(id, ribbon, first, now);
    walkTail(this.slots, ribbon.row, range, t, max, take);
    if (!range.isLive) return;
    const { x, z } = ribbon.b.root.position;
    take(x, z, 0, Math.max(0, Math.floor((t - this.t0) / HEAD_STEP)), true, true, t);
  }

  /** The colour of a point that `eachPoint` gave, `own` being the boat's. */
  cssColor(id: string, index: number, own: string, isHead = false): string {
    const ribbon = this.per.get(id);
    if (!ribbon) return own;
    const { slots } = this;
    const slot = isHead ? Math.floor(index / HEAD_SUB) : index;
    const at = slots.at(slot, ribbon.row);
    if (this.meaning === 'speed') return speedCss(slots.data[at + 2]! - 1);
    if (this.meaning === 'tack') return tackCss(slots.data[at + 3]!, this.twd);
    if (this.meaning === 'acc') return accColor(this.accuracy.at(ribbon.row, slots.timeOf(slot)));
    return own;
  }

  /** The drawn track that passes nearest to a point of a w × h picture, px. */
  pickTrack(camera: Camera, w: number, h: number, x: number, y: number, maxPx = PICK_PX): TrackHit | null {
    if (!this.group.visible) return null;
    let best: TrackHit | null = null;
    for (const [id, ribbon] of this.per) {
      if (!ribbon.mesh.visible || this.fleet.hidden.has(id)) continue;
      const points = screenTrack(this.slots, ribbon, this.drawnT, camera, w, h, this.scratchPoints);
      const hit = nearestOnTrack(points, x, y, maxPx);
      if (hit && (!best || hit.d < best.d)) best = { id, ...hit };
    }
    return best;
  }

  /** For the page's debug handle. */
  stats(): { ribbons: number; slots: number; vertices: number } {
    return { ribbons: this.per.size, slots: this.slots.count, vertices: this.mesh.vertices };
  }

  dispose(): void {
    this.group.removeFromParent();
    this.mesh.dispose();
    this.slots.dispose();
    this.accuracy.dispose();
  }

  private get isOn(): boolean {
    return (this.mode !== '0' || this.span !== null) && this.meaning !== 'off';
  }

  private isSpanned(id: string): boolean {
    return this.span !== null && id === this.myId;
  }

  private rangeAt(t: number): [first: number, last: number] {
    return tailRange(this.mode === '0' ? '2' : this.mode, t, this.t0, this.tEnd);
  }

  private tailOf(id: string, ribbon: TailRibbon, first: number, now: number): TailRange {
    // A boat that changes its class is built anew.
    ribbon.b = this.fleet.get(id) ?? ribbon.b;
    const range = this.scratchRange;
    range.first = first;
    range.last = now;
    if (this.span && id === this.myId) {
      range.first = Math.min(first, this.nearestSlot(this.span[0]));
      range.last = Math.max(now, this.nearestSlot(this.span[1]));
    }
    range.isLive = range.last === now && ribbon.b.visible;
    return range;
  }

  private nearestSlot(t: number): number {
    return clamp(Math.round((t - this.t0) / TAIL_STEP), 0, this.slots.count - 2);
  }

  /** Seconds. */
  private fadeOf(id: string, t: number): number {
    const length =
      this.mode === 'all' ? (t - this.t0) / 1000 : 60 * Number(this.mode === '0' ? '2' : this.mode);
    const fade = Math.max(LEAST_FADE_S, length);
    if (!this.span || id !== this.myId) return fade;
    return Math.max(fade, (SPAN_FADE * (this.span[1] - this.span[0])) / 1000);
  }

  /** Better data came for a chunk, or for what follows `from`. */
  private forget(chunk: number, from = -Infinity): void {
    const since = Math.max(chunk, from - TAIL_STEP);
    this.slots.forget(
      Math.floor((since - this.t0) / TAIL_STEP),
      Math.ceil((chunk + CHUNK_MS - this.t0) / TAIL_STEP),
    );
  }
}

function hasTail({ info }: FleetBoat): boolean {
  return info.model !== 'buoy';
}
