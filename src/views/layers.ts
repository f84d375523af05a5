import { type Camera, Group, MathUtils, PerspectiveCamera, Vector3 } from 'three';
import { hypot } from '#base/numbers';
import type { Activity } from '#session/types';
import type { Fleet, FleetWind } from '#world/fleet/boats';
import type { View } from '#world/scene/scene';
import { effectiveLayers, type LayerId } from './layers/choice';
import { drawExtraLines, type ExtraLine } from './layers/extralines';
import { GapLabels } from './layers/gaplabels';
import { Grid, type GridAxis } from './layers/grid';
import { type Gap, TWA_DOWN, TWA_UP, windwardLeeward } from './layers/layermath';
import { drawLaylines, type LaylineMark } from './layers/laylines';
import { gapInFleet } from './layers/sailors';
import { Situation } from './layers/situation';
import { drawStartExtensions } from './layers/startline';
import { Streaks } from './layers/streaks';
import { drawZones } from './layers/zones';
import { Strokes } from './onwater/strokes';
import { waterUniforms } from './onwater/uniforms';
import type { CourseExtras } from './types';

export type { LayerId } from './layers/choice';
export type { ExtraLine } from './layers/extralines';
export type { LaylineMark } from './layers/laylines';

interface LayersOptions {
  view: View;
  fleet: Pick<Fleet, 'boats' | 'get'>;
  extras: CourseExtras;
  /** On phones. */
  lite?: boolean;
}

/** What the layers are told each frame. */
export interface LayersFrame {
  /** The moment on show, ms. */
  t: number;
  /** Seconds since the last frame. */
  dt: number;
  playing: boolean;
  wind: FleetWind | null;
  myId: string | null;
  /** The layers lie around it when there is neither my boat nor a mark. */
  camera?: Camera | null;
  /** A course's own axis for the grid, which follows the wind without one. */
  gridAxis?: GridAxis | null;
}

const STREAKS = { full: 600, lite: 200 };
const GAP_EVERY_MS = 250;
/** A picture is taken to be at least so high, px. */
const LEAST_HEIGHT = 200;

const scratchEnds = { wi: 0, li: 0 };
const scratchMark: LaylineMark = { kind: 'up', x: 0, z: 0 };

/** Tactical graphics on the water. After posing the fleet call `tick` each frame and then, with the camera in place,
 *  `update3d`. */
export class Layers {
  readonly group = new Group();
  /** Drawn as of the last `tick`. */
  on: ReadonlySet<LayerId> = new Set();
  activity: Activity | null = null;
  /** The start's gun, ms. */
  gunMs: number | null = null;
  /** Where the laylines start; without it, at the mark that my boat sails to. */
  layFrom: (() => LaylineMark | null) | null = null;
  /** Angles to the true wind that boats sail, degrees. */
  twaUp = TWA_UP;
  twaDown = TWA_DOWN;
  /** Drawn whatever the viewer chose. */
  extraLines: readonly ExtraLine[] = [];
  gap: Gap | null = null;

  private readonly grid: Grid;
  private readonly strokes: Strokes;
  private readonly streaks: Streaks;
  private readonly situation: Situation;
  private readonly gapLabels: GapLabels;
  private readonly fleet: LayersOptions['fleet'];
  private readonly extras: CourseExtras;
  private readonly picture;
  private choice = 'auto';
  /** The layers that `choice` stands for, and whether they were worked out for a race. */
  private chosen: ReadonlySet<LayerId> | null = null;
  private chosenForRace = false;
  private gapAt = -Infinity;

  /** Metres a px: on the map, and in 3D for each metre that a point is away from the camera. */
  private mpp = 0;
  private mppAtMetre = 0;
  private readonly eye = new Vector3();

  constructor({ view, fleet, extras, lite = false }: LayersOptions) {
    const uniforms = waterUniforms(view);
    this.picture = uniforms.uPicture.value;
    this.fleet = fleet;
    this.extras = extras;
    this.grid = new Grid(view);
    this.strokes = new Strokes(uniforms);
    this.streaks = new Streaks(uniforms, lite ? STREAKS.lite : STREAKS.full);
    this.situation = new Situation(fleet, extras);
    this.gapLabels = new GapLabels(fleet);
    this.group.name = 'layers';
    this.group.add(this.grid, this.streaks, this.strokes);
    view.scene.add(this.group);
  }

  get hasCourse(): boolean {
    return this.extras.hasCourse;
  }

  /** "auto", or a list of layer ids with nothing for no layer. */
  get stored(): string {
    return this.choice;
  }

  setStored(stored: string): void {
    this.choice = stored;
    this.chosen = null;
  }

  /** What the viewer's choice comes to in this session. */
  layerSet(): ReadonlySet<LayerId> {
    if (!this.chosen || this.chosenForRace !== this.isRace) {
      this.chosenForRace = this.isRace;
      this.chosen = effectiveLayers(this.choice, this.isRace);
    }
    return this.chosen;
  }

  tick({ t, dt, playing, wind, myId, camera = null, gridAxis }: LayersFrame): void {
    const { situation, extras } = this;
    this.on = this.layerSet();
    extras.countdown = this.on.has('line');
    situation.update(t, myId, wind, camera);
    const { twd, mps } = situation;
    if (Number.isFinite(gridAxis?.twd)) this.grid.setAxis(gridAxis!);
    else if (twd !== null) this.grid.followWind(twd, dt);
    if (playing && twd !== null && this.on.has('wind')) this.streaks.drift(twd, mps, dt);
    this.updateGap();
  }

  /** Lays everything out for a picture of w × h CSS px through a seat's camera, or through the map's with `mpp` metres
   *  a px. */
  update3d(camera: Camera, w: number, h: number, mpp = 0): void {
    this.picture.set(w, h);
    this.mpp = mpp;
    this.mppAtMetre =
      camera instanceof PerspectiveCamera
        ? (2 * Math.tan((camera.fov / 2) * MathUtils.DEG2RAD)) / Math.max(LEAST_HEIGHT, h)
        : 0;
    this.eye.setFromMatrixPosition(camera.matrixWorld);
    this.placeGrid(Math.max(w, h));
    this.placeStreaks(camera);
    this.drawStrokes();
  }

  /** For the page's debug handle. */
  get stats(): { segs: number; streaks: number } {
    return { segs: this.strokes.drawn, streaks: this.streaks.visible ? this.streaks.amount : 0 };
  }

  dispose(): void {
    this.gapLabels.show(null, null);
    this.group.removeFromParent();
    this.grid.dispose();
    this.strokes.dispose();
    this.streaks.dispose();
  }

  private get isRace(): boolean {
    return this.hasCourse || this.gunMs !== null;
  }

  private updateGap(): void {
    const now = performance.now();
    if (now - this.gapAt < GAP_EVERY_MS) return;
    this.gapAt = now;
    const { t, twd, myId, isUpwind } = this.situation;
    const isShown = twd !== null && this.isRace && this.on.has('gap');
    this.gap = isShown ? gapInFleet(this.fleet.boats.values(), this.activity, t, twd, myId, isUpwind) : null;
    this.gapLabels.show(this.gap, myId);
  }

  private placeGrid(px: number): void {
    const { grid, eye, mpp } = this;
    const { centre, twd } = this.situation;
    grid.visible = false;
    if (!centre || twd === null || !this.on.has('grid')) return;
    if (mpp > 0) grid.showOnMap(centre, px, mpp);
    else grid.showAround(centre, hypot(eye.x - centre.x, eye.y, eye.z - centre.z));
  }

  private placeStreaks(camera: Camera): void {
    const { twd, mps } = this.situation;
    this.streaks.visible = false;
    if (this.mpp === 0 && twd !== null && this.on.has('wind')) this.streaks.showBefore(camera, twd, mps);
  }

  private drawStrokes(): void {
    const { strokes, on, extras } = this;
    const { t, twd, marks, zone } = this.situation;
    strokes.begin();
    if (on.has('zone')) drawZones(strokes, marks, zone, this.mppAt);
    if (on.has('lay') && twd !== null) {
      const mark = this.layFrom?.() ?? this.markOfLeg(twd);
      if (mark) drawLaylines(strokes, mark, twd, this.twaUp, this.twaDown);
    }
    if (on.has('line')) drawStartExtensions(strokes, extras, t);
    drawExtraLines(strokes, this.extraLines);
  }

  private markOfLeg(twd: number): LaylineMark | null {
    const { marks, isUpwind } = this.situation;
    const ends = windwardLeeward(marks, twd, undefined, scratchEnds);
    if (!ends) return null;
    scratchMark.kind = isUpwind || ends.li < 0 ? 'up' : 'down';
    const { x, z } = marks[scratchMark.kind === 'up' ? ends.wi : ends.li]!;
    scratchMark.x = x;
    scratchMark.z = z;
    return scratchMark;
  }

  private readonly mppAt = (x: number, z: number): number => {
    const { eye, mpp, mppAtMetre } = this;
    return mpp || mppAtMetre * hypot(eye.x - x, eye.y, eye.z - z);
  };
}
