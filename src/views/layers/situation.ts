import type { Camera } from 'three';
import { endAt } from '#base/refill';
import type { Fleet, FleetWind } from '#world/fleet/boats';
import type { CourseExtras, ScenePoint } from '../types';
import { legDirection, type PlainPoint, zoneRadius } from './layermath';
import { commonClass } from './sailors';

/** Stands in for a wind speed that is not known, m/s. */
const USUAL_WIND = 3;
/** A slower boat's heading says nothing of its leg, m/s. */
const UNDER_WAY = 0.6;
const CLASS_EVERY_MS = 5000;

const scratchPlace: ScenePoint = [0, 0];

/** The race as the layers see it at one moment. */
export class Situation {
  /** ms */
  t = 0;
  myId: string | null = null;
  /** Degrees it blows from, null while not known, and m/s. */
  twd: number | null = null;
  mps = USUAL_WIND;
  /** My boat's leg. */
  isUpwind = true;
  /** The marks that have a place now. */
  readonly marks: PlainPoint[] = [];
  /** What the layers lie around: my boat, else the marks, else the camera. */
  centre: PlainPoint | null = null;
  /** The marks' zones reach so far, metres. */
  zone = 0;
  private classAt = -Infinity;
  private readonly markRoom: PlainPoint[] = [];
  private readonly scratchCentre: PlainPoint = { x: 0, z: 0 };

  constructor(
    private readonly fleet: Pick<Fleet, 'boats' | 'get'>,
    private readonly extras: CourseExtras,
  ) {}

  update(t: number, myId: string | null, wind: FleetWind | null, camera: Camera | null): void {
    this.t = t;
    this.myId = myId;
    this.twd = wind && Number.isFinite(wind.twd) ? wind.twd : null;
    this.mps = wind?.mps || USUAL_WIND;
    this.readClass();
    this.placeMarks();
    this.findCentre(camera);
    this.findLeg();
  }

  private readClass(): void {
    const now = performance.now();
    if (now - this.classAt < CLASS_EVERY_MS) return;
    this.classAt = now;
    this.zone = zoneRadius(commonClass(this.fleet.boats.values()));
  }

  private placeMarks(): void {
    const { marks, markRoom, extras } = this;
    const places = extras.hasCourse ? extras.course.marks : [];
    let count = 0;
    for (let i = 0; i < places.length; i++) {
      const place = extras.at(places[i]!, this.t, scratchPlace);
      if (!place) continue;
      markRoom[count] ??= { x: 0, z: 0 };
      const point = markRoom[count]!;
      point.x = place[0];
      point.z = place[1];
      marks[count++] = point;
    }
    endAt(marks, count);
  }

  private findCentre(camera: Camera | null): void {
    const mine = this.myBoat;
    if (mine) this.centreOn(mine.root.position.x, mine.root.position.z);
    else if (this.marks.length) this.centreOn(mean(this.marks, 'x'), mean(this.marks, 'z'));
    else if (camera) this.centreOn(camera.position.x, camera.position.z);
  }

  private centreOn(x: number, z: number): void {
    this.centre = this.scratchCentre;
    this.centre.x = x;
    this.centre.z = z;
  }

  private findLeg(): void {
    const mine = this.myBoat;
    if (this.twd === null || !mine || mine.hdg === null || !((mine.s?.sog ?? 0) > UNDER_WAY)) return;
    this.isUpwind = legDirection(this.twd, mine.hdg, this.isUpwind);
  }

  private get myBoat() {
    const mine = this.myId === null ? undefined : this.fleet.get(this.myId);
    return mine?.visible ? mine : undefined;
  }
}

function mean(points: readonly PlainPoint[], axis: 'x' | 'z'): number {
  let sum = 0;
  for (const point of points) sum += point[axis];
  return sum / points.length;
}
