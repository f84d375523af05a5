import { type Camera, Group, type Object3D, Vector3 } from 'three';
import type { Projector } from '#base/geo';
import { hypot, smooth } from '#base/numbers';
import type { Api } from '#session/api';
import { lossLabel, type Manoeuvre, type ManoeuvreStore } from '#session/manoeuvres';
import { newPose } from '#session/tracks/poses';
import type { Pose } from '#session/types';
import { t as text } from '#texts/lang';
import type { Fleet, FleetBoat } from '#world/fleet/boats';
import type { ScreenBox } from '#world/fleet/types';
import type { View } from '#world/scene/scene';
import { Buoys } from './extras/buoys';
import { countdownText } from './extras/countdown';
import { type Course, type Place, readCourse } from './extras/course';
import { newestFlagged } from './extras/flagged';
import { Flags } from './extras/flags';
import { PictureLabels } from './extras/labels';
import { Lines } from './extras/lines';
import { MapPen } from './extras/onmap';
import { RINGS_M, Rings } from './extras/rings';
import type { Tails } from './tails';
import { TAIL_STEP } from './tails/grid';
import type { CourseExtras, MapDrawing, ScenePoint, ToPx } from './types';

export interface ExtrasOptions {
  view: View;
  fleet: Pick<Fleet, 'boats' | 'get' | '_obs' | 'hits' | 'showLabels'>;
  tracks: { sample(id: string, t: number, result?: Pose): Pose | null };
  proj: Pick<Projector, 'toXZ'>;
  /** The page's layer for texts over the picture. */
  labelsEl: HTMLElement;
  manoeuvres: Pick<ManoeuvreStore, 'of'>;
  tails: Pick<Tails, 'per' | 'group' | 't0' | 'mode' | 'meaning' | 'span'>;
}

const MINUTE = 60_000;

/** Rings wider than this share of the camera's distance get no label: they lie behind it or at the picture's edge. */
const RING_LABEL = { perDistance: 2.2, height: 0.3 };
/** Beyond `until` metres from the camera things grow, to stay as large on the screen. */
const FLAG = { until: 60, label: 2.6, rises: 1.5 };
const MARK = { until: 70, label: 2.2 };
/** Where the fleet shows a mark's own model, the buoy takes over between these distances. */
const BUOY_TAKES_OVER = [70, 120] as const;
/** In the middle, or else where there is room. */
const LINE_LABEL = { height: 0.6, along: [0.5, 0.25, 0.75] };

const scratchPose = newPose();
const scratchEye = new Vector3();
const scratchA: ScenePoint = [0, 0];
const scratchB: ScenePoint = [0, 0];
const scratchOnMap: Manoeuvre[] = [];

/** What can be drawn over a replay besides its boats: the course, distance rings, and flags where the viewer's boat
 *  tacked and gybed. Call `update` each frame once boats and camera are in place. */
export class Extras implements CourseExtras, MapDrawing {
  showMarkers = false;
  showRings = false;
  showCourse = true;
  /** The viewer's boat. */
  myId: string | null = null;
  countdown = false;
  /** Epoch ms of the start. */
  gunMs: number | null = null;
  course: Course = { marks: [], lines: [] };
  /** The manoeuvres flagged in the 3D view, oldest first. */
  readonly list: Manoeuvre[] = [];
  private readonly group = new Group();
  private readonly labels: PictureLabels;
  private readonly pen = new MapPen();
  private rings: Rings | undefined;
  private flags: Flags | undefined;
  private buoys: Buoys | undefined;
  private lines: Lines | undefined;

  constructor(private readonly options: ExtrasOptions) {
    this.labels = new PictureLabels(options.labelsEl, options.fleet);
    this.group.name = 'extras';
    options.view.scene.add(this.group);
  }

  get hasCourse(): boolean {
    return this.course.marks.length + this.course.lines.length > 0;
  }

  async loadCourse(api: Pick<Api, 'json'>): Promise<Course> {
    const { view, proj } = this.options;
    this.course = await readCourse(api, proj);
    this.buoys?.removeFromParent().dispose();
    this.lines?.removeFromParent().dispose();
    this.buoys = this.lines = undefined;
    const { marks, lines } = this.course;
    if (marks.length) this.buoys = this.added(new Buoys(marks.length));
    if (lines.length) this.lines = this.added(new Lines(view));
    return this.course;
  }

  at(place: object, t: number, result: ScenePoint = [0, 0]): ScenePoint | null {
    const { boat, dropped } = place as Place;
    const pose = boat === null ? null : this.options.tracks.sample(boat, t, scratchPose);
    if (!pose && !dropped) return null;
    result[0] = pose ? pose.x : dropped![0];
    result[1] = pose ? pose.z : dropped![1];
    return result;
  }

  /** For a picture of w × h CSS px; while the map is shown everything hides. */
  update(t: number, camera: Camera, w: number, h: number, mapMode: boolean): void {
    const my = this.myBoat;
    this.group.visible = !mapMode;
    scratchEye.setFromMatrixPosition(camera.matrixWorld);
    this.labels.begin(camera, w, h);
    if (this.showRings && !mapMode && my?.visible) this.ringAround(my);
    else this.rings?.showAround(null);
    if (!mapMode) {
      this.placeFlags(t);
      this.placeMarks(t);
      this.placeLines(t, w, h);
    }
    this.labels.end();
  }

  draw2d(g: CanvasRenderingContext2D, sx: ToPx, sy: ToPx, mpp: number, t: number): void {
    const { pen } = this;
    const my = this.myBoat;
    pen.begin(g, sx, sy, mpp);
    // What matters most finds room for its texts first.
    if (this.showCourse) this.drawCourse(t);
    if (this.showMarkers) pen.flags(this.markerList2d(t));
    if (this.showRings && my?.visible) pen.rings(my.root.position.x, my.root.position.z);
  }

  get texts(): readonly ScreenBox[] {
    return this.pen.alone;
  }

  /** What gets a flag in the 3D view: what lies on the drawn track. */
  markerList(t: number): Manoeuvre[] {
    const { tails } = this.options;
    const ribbon = tails.group.visible ? tails.per.get(this.myId ?? '') : undefined;
    if (!this.showMarkers || !ribbon?.mesh.visible || ribbon.drawA === undefined) {
      this.list.length = 0;
      return this.list;
    }
    return this.flagged(tails.t0 + ribbon.drawA * TAIL_STEP, t, this.list);
  }

  markerList2d(t: number): Manoeuvre[] {
    const { mode, meaning, span, t0 } = this.options.tails;
    scratchOnMap.length = 0;
    if (this.myId === null || meaning === 'off' || (mode === '0' && !span)) return scratchOnMap;
    const from = mode === 'all' ? t0 : t - Number(mode === '0' ? '2' : mode) * MINUTE;
    return this.flagged(from, t, scratchOnMap);
  }

  dispose(): void {
    for (const part of [this.rings, this.flags, this.buoys, this.lines]) part?.dispose();
    this.labels.dispose();
    this.group.removeFromParent();
  }

  private drawCourse(t: number): void {
    const { pen, course } = this;
    for (const { kind, a, b } of course.lines) {
      const from = this.at(a, t, scratchA);
      const to = this.at(b, t, scratchB);
      if (!from || !to) continue;
      pen.line(kind, from, to, kind === 'start' && this.countdown ? countdownText(this.gunMs, t) : '');
    }
    for (const mark of course.marks) {
      const at = this.at(mark, t, scratchA);
      // The boat that is the mark has its own place and name on the map.
      if (at && !(this.options.fleet.showLabels && this.modelOf(mark)?.visible)) pen.mark(mark.name, at);
    }
  }

  private added<Part extends Object3D>(part: Part): Part {
    this.group.add(part);
    return part;
  }

  private get myBoat(): FleetBoat | undefined {
    return this.myId === null ? undefined : this.options.fleet.get(this.myId);
  }

  private flagged(from: number, to: number, result: Manoeuvre[]): Manoeuvre[] {
    return newestFlagged(this.options.manoeuvres.of(this.myId!), from, to, result);
  }

  private ringAround({ root: { position } }: FleetBoat): void {
    this.rings ??= new Rings(this.options.view);
    this.rings.showAround(position);
    const distance = scratchEye.distanceTo(position);
    for (const metres of RINGS_M) {
      if (metres >= RING_LABEL.perDistance * distance) continue;
      const aside = metres * Math.SQRT1_2;
      this.labels.place(`${metres} m`, 'ring', position.x + aside, RING_LABEL.height, position.z - aside);
    }
  }

  private placeFlags(t: number): void {
    const list = this.markerList(t);
    this.flags?.begin();
    if (!list.length) return;
    this.flags ??= this.added(new Flags());
    for (const manoeuvre of list) {
      const { x, z, kind } = manoeuvre;
      const scale = Math.max(1, hypot(scratchEye.x - x, scratchEye.y, scratchEye.z - z) / FLAG.until);
      const size = scale * this.roomAt(x, z);
      if (size === 0) continue;
      const y = this.options.view.swellAt(x, z);
      this.flags.place(kind, x, y, z, size, Math.atan2(scratchEye.x - x, scratchEye.z - z));
      this.labels.place(lossLabel(manoeuvre), `man ${kind}`, x, y + FLAG.label * size, z);
    }
  }

  /** 0 under a boat, 1 when all have left the place: a flag rises behind the boat instead of through its hull. */
  private roomAt(x: number, z: number): number {
    let room = 1;
    for (const { visible, root, length } of this.options.fleet.boats.values()) {
      if (!visible) continue;
      const distance = hypot(root.position.x - x, root.position.z - z) - length / 2;
      if (distance < FLAG.rises) room = Math.min(room, smooth(0, FLAG.rises, distance));
    }
    return room;
  }

  private modelOf({ boat }: Place): FleetBoat | undefined {
    return boat === null ? undefined : this.options.fleet.get(boat);
  }

  private placeMarks(t: number): void {
    this.buoys?.begin();
    if (!this.showCourse || !this.buoys) return;
    for (const mark of this.course.marks) {
      const at = this.at(mark, t, scratchA);
      if (!at) continue;
      const [x, z] = at;
      const y = this.options.view.swellAt(x, z);
      const distance = hypot(scratchEye.x - x, scratchEye.y - y, scratchEye.z - z);
      const scale = Math.max(1, distance / MARK.until);
      const model = this.modelOf(mark);
      const share = model?.visible ? smooth(...BUOY_TAKES_OVER, distance) : 1;
      if (share > 0) this.buoys.place(x, y, z, scale * share);
      // The boat that is the mark may be named already.
      if (!model || model.labelOpacity <= 0)
        this.labels.place(mark.name, 'mark', x, y + MARK.label * scale, z);
    }
  }

  private placeLines(t: number, w: number, h: number): void {
    this.lines?.begin();
    if (!this.showCourse || !this.lines) return;
    this.lines.resize(w, h);
    for (const { kind, a, b } of this.course.lines) {
      const from = this.at(a, t, scratchA);
      const to = this.at(b, t, scratchB);
      if (!from || !to) continue;
      this.lines.place(kind, from, to, scratchEye);
      const words = kind === 'start' ? countdownText(this.countdown ? this.gunMs : null, t) : text('finish');
      LINE_LABEL.along.some((share) => {
        const x = from[0] + share * (to[0] - from[0]);
        const z = from[1] + share * (to[1] - from[1]);
        return this.labels.place(words, 'mark', x, LINE_LABEL.height, z);
      });
    }
  }
}
