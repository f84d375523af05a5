import { type Intersection, type Object3D, Raycaster, Vector3 } from 'three';
import type { FleetBoat } from '#world/fleet/boats';
import { beaconTop } from '../coursegfx/beacon';
import { metresPerPixel } from '../coursegfx/scale';
import { kindOf } from '../objects';
import type { CoursePicture, FrameInfo, LadderRung, PicturePoint, ScenePoint } from '../types';
import type { Cast } from './cast';
import { between } from './course';
import { Pool } from './pool';

/** Metres over the mast top, the water at a line's end, and at a rung's. */
const ABOVE = { mast: 0.6, line: 1, rung: 0.5 };
/** A point just beyond the picture's edge still counts, in halves of the picture. */
const EDGE = 1.05;
/** Of more rungs than this, every other one is labelled. */
const MOST_RUNGS = 10;

/** What a boat covers: to each side, as a share of its length, and all but the sail's tip, of its height. */
const COVERED = { aside: 0.4, under: 0.2 };

const scratchPoint = new Vector3();
const scratchWay = new Vector3();
const scratchHits: Intersection[] = [];
const scratchFoot: PicturePoint = { x: 0, y: 0, d: 0 };
const ray = new Raycaster();
const scratchA: PicturePoint = { x: 0, y: 0, d: 0 };
const scratchB: PicturePoint = { x: 0, y: 0, d: 0 };

type PlacedBoat = FrameInfo['boats'][number] & { box: [number, number, number, number] };

/** Where the last frame shows what. */
export class ScreenPoints {
  private readonly boats = new Pool(
    () => ({ id: '', ...pointRecord(), sog: null, heel: 0, box: [0, 0, 0, 0] }) as PlacedBoat,
  );
  private readonly objs = new Pool(
    () => ({ id: '', kind: 'buoy', name: '', ...pointRecord() }) as FrameInfo['objs'][number],
  );
  private readonly marks = new Pool(() => ({ id: '', name: '', ...pointRecord() }));
  private readonly ends = new Pool(
    () => ({ kind: 'start', end: 'a', ...pointRecord() }) as FrameInfo['ends'][number],
  );
  private readonly rungs = new Pool(() => ({ x: 0, y: 0, m: 0, lead: false }));
  private readonly info: FrameInfo = {
    boats: this.boats.items,
    objs: this.objs.items,
    marks: this.marks.items,
    ends: this.ends.items,
    rungs: this.rungs.items,
    shot: null,
    fps: 0,
    tier: 0,
    step: 0,
    next: null,
  };
  private width = 1;
  private height = 1;
  /** That of the boat which carries the camera. */
  private ownSail: Object3D | null = null;

  constructor(private readonly cast: Cast) {}

  /** The same record each time. */
  read(fps: number): FrameInfo {
    const { info, cast } = this;
    const { canvas, layout, fleet, shot } = cast;
    this.width = canvas.clientWidth || innerWidth;
    this.height = canvas.clientHeight || innerHeight;
    // The sail may be hidden behind a finer model, and three.js doesn't update the places of hidden things.
    this.ownSail = (cast.riding && fleet.get(cast.riding)?.sail) || null;
    this.ownSail?.updateWorldMatrix(true, true);
    this.placeFleet();
    this.placeMarks(layout.picture);
    this.placeEnds(layout.picture);
    this.placeRungs(layout.picture.rungs ?? []);
    info.shot = shot;
    info.fps = Math.round(fps);
    info.tier = fleet.tier;
    info.step = layout.step;
    info.next = layout.next;
    return info;
  }

  private placeFleet(): void {
    const { boats, objs } = this;
    const { fleet, riding } = this.cast;
    boats.clear();
    objs.clear();
    for (const boat of fleet.boats.values()) {
      const { info, visible, att, mastTop, s, heel } = boat;
      if (!visible || info.id === riding) continue;
      const kind = kindOf(info.role);
      const list = kind ? objs : boats;
      // In the hull's frame: the mast leans, and grows with the boat.
      scratchPoint.copy(mastTop).y += ABOVE.mast;
      att.localToWorld(scratchPoint);
      if (!this.place(list.next)) continue;
      list.next.id = info.id;
      if (kind) {
        objs.next.kind = kind;
        objs.next.name = info.name;
      } else {
        boats.next.sog = s?.sog ?? null;
        boats.next.heel = heel;
        this.placeBox(boat, boats.next);
      }
      list.keep();
    }
  }

  /** From the water to the point over the mast. */
  private placeBox({ root, length }: FleetBoat, { x, y, box }: PlacedBoat): void {
    const { camera } = this.cast.view;
    const { position, scale } = root;
    const pixel = metresPerPixel(camera, position.x, position.z, this.height);
    const half = (COVERED.aside * length * scale.x) / pixel;
    scratchPoint.copy(position);
    this.project(scratchFoot);
    box[0] = Math.min(x, scratchFoot.x) - half;
    box[1] = y + COVERED.under * (scratchFoot.y - y);
    box[2] = Math.max(x, scratchFoot.x) + half;
    box[3] = scratchFoot.y;
  }

  private placeMarks({ marks }: CoursePicture): void {
    const { view } = this.cast;
    this.marks.clear();
    for (const { id, name, p } of marks) {
      const [x, z] = p;
      const spot = this.marks.next;
      const height = beaconTop(metresPerPixel(view.camera, x, z, this.height));
      if (!this.placeAt(p, height, spot)) continue;
      spot.id = id;
      spot.name = name;
      this.marks.keep();
    }
  }

  private placeEnds({ start, finish }: CoursePicture): void {
    this.ends.clear();
    if (start) {
      this.addEnd(start[0], 'start', 'a');
      this.addEnd(start[1], 'start', 'b');
    }
    if (finish) this.addEnd(between(finish), 'finish', 'a');
  }

  private addEnd(point: ScenePoint, kind: 'start' | 'finish', end: 'a' | 'b'): void {
    const spot = this.ends.next;
    if (!this.placeAt(point, ABOVE.line, spot)) return;
    spot.kind = kind;
    spot.end = end;
    this.ends.keep();
  }

  /** Each at its end further right; the mark has a label of its own. */
  private placeRungs(rungs: readonly LadderRung[]): void {
    this.rungs.clear();
    const every = rungs.length > MOST_RUNGS ? 2 : 1;
    for (const { a, b, along, lead } of rungs) {
      const steps = Math.round(along / this.cast.layout.step);
      if (steps === 0 || steps % every) continue;
      const seesA = this.placeAt(a, ABOVE.rung, scratchA);
      const seesB = this.placeAt(b, ABOVE.rung, scratchB);
      if (!seesA && !seesB) continue;
      const { x, y } = !seesB || (seesA && scratchA.x > scratchB.x) ? scratchA : scratchB;
      const spot = this.rungs.next;
      spot.x = x;
      spot.y = y;
      spot.m = Math.round(-along);
      spot.lead = lead;
      this.rungs.keep();
    }
  }

  private placeAt([x, z]: ScenePoint, height: number, spot: PicturePoint): boolean {
    scratchPoint.set(x, height, z);
    return this.place(spot);
  }

  /** Writes where the scratch point is seen; false when it isn't. */
  private place(spot: PicturePoint): boolean {
    return !this.isBehindOwnSail() && this.project(spot);
  }

  /** Aboard a boat, a name across its sail would seem to be the sail's. */
  private isBehindOwnSail(): boolean {
    if (!this.ownSail) return false;
    const eye = this.cast.view.camera.position;
    ray.set(eye, scratchWay.subVectors(scratchPoint, eye).normalize());
    scratchHits.length = 0;
    return ray.intersectObject(this.ownSail, true, scratchHits).length > 0;
  }

  private project(spot: PicturePoint): boolean {
    const { camera } = this.cast.view;
    spot.d = camera.position.distanceTo(scratchPoint);
    const { x, y, z } = scratchPoint.project(camera);
    spot.x = ((x + 1) / 2) * this.width;
    spot.y = ((1 - y) / 2) * this.height;
    return Math.abs(z) <= 1 && Math.abs(x) <= EDGE && Math.abs(y) <= EDGE;
  }
}

function pointRecord(): PicturePoint {
  return { x: 0, y: 0, d: 0 };
}
