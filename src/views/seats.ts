import { type Object3D, type PerspectiveCamera, Vector3 } from 'three';
import { clamp } from '#base/numbers';
import type { Fleet, FleetBoat } from '#world/fleet/boats';
import { seatEye } from './seateye';
import { bowPoint, helmPoint, rideHull } from './seats/aboard';
import { bindGestures, bindSeatKeys, type Drag, type Pinch, type Pointer } from './seats/gestures';
import { type Glide, glideFrom, glideOn } from './seats/glide';
import { meshBoxes } from './seats/meshboxes';
import { boatIdOf, canvasPoint, nearestAt } from './seats/picking';
import { OUTSIDE, RIDE, type SeatId } from './seats/table';
import { isDoubleTap, type Tap } from './taps';

export { mastShiftY } from './seats/mastshift';
export { SEATS, type SeatId } from './seats/table';

const DEG = Math.PI / 180;

/** Metres, degrees or radians as in the fields that they limit. */
const LIMITS = {
  fov: [25, 95],
  chase: { dist: [3, 400], pitch: [0.02, 1.4] },
  orbit: { dist: [4, 4000], pitch: [0.03, 1.5] },
  lookPitch: [-1.3, 1.2],
} as const;
const ZOOM_STEP = 1.35;

/** Metres; a boat's length adds to `near`. Farther than `jump` the camera does not fly but stands there at once. */
const CHASE = { near: 7, ofLength: 2.6, unknown: 20, height: 1.2, lowest: 0.8, jump: 60, easeS: 0.35 };
const CHASE_LOOK = { ofMast: 0.45, highest: 2.5 };
const LEAST_FREE_PITCH = 0.12;
const ORBIT = { near: 22, ofLength: 7, free: 60, yaw: 2.4, pitch: 0.45, height: 1, easeS: 0.3 };
/** Degrees of heel that tell which side is to windward, and how fast the eye changes sides, 1/s. */
const SIDE = { heel: 2, rate: 1.5 };

/** Nearer fingers count as this far apart, px. */
const LEAST_PINCH = 10;

const scratchPoint = new Vector3();
const scratchWanted = new Vector3();
const scratchEye = { x: 0, y: 0, z: 0 };
const scratchEyeOptions = { side: 1, kind: '' };

/** Where to look for a boat without a position now; `hdg` in degrees. */
interface CameraAnchor {
  x: number;
  z: number;
  hdg: number | null;
}

type CameraFleet = Pick<Fleet, 'boats' | 'get' | 'labelAt' | 'pickTargets'>;

/** The 3D view's camera: its seat aboard or beside the followed boat, and the gestures that turn it. Angles are in
 *  radians. Call `update` each frame after the boats are posed. */
export class Cameras {
  seat: SeatId = 'chase';
  boatId: string | null = null;
  /** Where the sailor looks, from straight ahead. */
  readonly look = { yaw: 0, pitch: 0 };
  /** From behind the boat; a distance of 0 is the boat's own. */
  readonly chase = { yaw: 0, pitch: 0.22, dist: 0 };
  readonly orbit = { yaw: 0.6, pitch: 0.5, dist: 120, target: new Vector3(), init: false };
  /** The helm's side, 1 port to −1 starboard. */
  side = 1;
  /** The side of the mast that the eye is on. */
  mastSide: number | null = null;
  readonly smoothPos = new Vector3();
  /** Whether the camera eases on from where it is; else the next frame places it. */
  smoothInit = false;

  readonly ptrs = new Map<number, Pointer>();
  drag: Drag | null = null;
  pinch: Pinch | null = null;
  enabled = true;
  lastTap: (Tap & { boat: string | null }) | null = null;
  /** Wall ms of the last double tap on a boat. */
  doubleAt: number | null = null;

  /** The boat has no position now: the camera looks at where it was. */
  free = false;
  readonly lastTarget = new Vector3();
  /** Degrees. */
  lastHdg = 0;
  trans: Glide | null = null;

  anchorFn: ((id: string) => CameraAnchor | null | undefined) | null = null;
  /** A tap chose another boat. Without this the camera goes there by itself. */
  onPickBoat: ((id: string) => void) | null = null;
  onDoubleBoat: ((id: string) => void) | null = null;
  /** Answers whether the tap has done its work, as when it closed a sheet. */
  onTap: (() => boolean) | null = null;
  /** Canvas px. */
  onTapEmpty: ((x: number, y: number) => void) | null = null;
  /** What else can be tapped. */
  extraPick: (() => Object3D[]) | null = null;
  /** Answers whether something was done with it. */
  onPickObject: ((object: Object3D) => boolean) | null = null;
  /** A seat key, pressed while the gestures are another's. */
  onSeatKey: ((seat: SeatId) => void) | null = null;

  /** The mast seat of what carries nobody, a mark: it is watched from behind. */
  private isBeside = false;
  private hiddenVane: Object3D | null = null;
  private readonly ending = new AbortController();

  constructor(
    readonly cam: PerspectiveCamera,
    readonly canvas: HTMLCanvasElement,
    readonly fleet: CameraFleet,
    public onChange: () => void,
  ) {
    bindGestures(this);
    const choose = (seat: SeatId) => {
      if (this.enabled) this.set(seat);
      else this.onSeatKey?.(seat);
    };
    bindSeatKeys(canvas.ownerDocument, choose, this.ending.signal);
  }

  /** Stops listening to the page's keys: the page outlives the camera. */
  dispose(): void {
    this.ending.abort();
  }

  /** Goes at once to another seat, another boat, or both. */
  set(seat?: SeatId | null, boatId?: string | null): void {
    if (seat) this.seat = seat;
    if (boatId) this.boatId = boatId;
    this.startAnew();
    if (this.seat === 'orbit') this.orbit.init = false;
    const { fov, near } = RIDE[this.seat] ?? OUTSIDE;
    this.cam.fov = fov;
    this.cam.near = near;
    this.cam.updateProjectionMatrix();
    this.onChange();
  }

  /** Flies to the same seat of another boat. */
  moveTo(boatId: string | null | undefined): void {
    if (!boatId || boatId === this.boatId) return;
    this.trans = glideFrom(this.cam, performance.now());
    this.boatId = boatId;
    this.startAnew();
    this.onChange();
  }

  /** Takes the canvas's gestures, or leaves them to another. */
  setEnabled(on: boolean): void {
    this.enabled = on;
    this.dropGesture();
  }

  /** Ends the gesture under way: another part of the page takes the fingers over. */
  dropGesture(): void {
    this.ptrs.clear();
    this.drag = null;
    this.pinch = null;
  }

  /** Places the camera; false while its boat has no position. `dt` in seconds. */
  update(dt: number): boolean {
    const boat = this.boat;
    if (!boat) {
      this.updateFree(dt);
      return false;
    }
    this.lastTarget.copy(boat.root.position);
    this.lastHdg = boat.hdg ?? 0;
    if (this.free) this.smoothInit = false;
    this.free = false;
    this.hideVane(this.seat === 'mast' ? boat.vane : null);

    if (this.seat === 'orbit') {
      this.circle(ORBIT.near + ORBIT.ofLength * boat.length, dt);
    } else {
      const seat = this.seatPoint(boat, dt);
      if (seat) rideHull(this.cam, boat, seat, RIDE[this.seat]!, this.look);
      else this.follow(boat, dt);
    }
    this.smoothInit = true;
    this.glide();
    return true;
  }

  /** Hides the wind vane that the camera sits in, and shows the one hidden before. */
  private hideVane(vane: Object3D | null): void {
    if (this.hiddenVane) this.hiddenVane.visible = true;
    if (vane) vane.visible = false;
    this.hiddenVane = vane;
  }

  /** Looks at where the boat was last, or will be next. */
  updateFree(dt: number): void {
    const anchor = this.boatId ? this.anchorFn?.(this.boatId) : null;
    if (anchor) {
      this.lastTarget.set(anchor.x, 0, anchor.z);
      this.lastHdg = anchor.hdg ?? this.lastHdg;
    }
    if (!this.free) this.smoothInit = false;
    this.free = true;
    if (this.seat === 'orbit') {
      this.circle(ORBIT.free, dt);
    } else {
      const { yaw, pitch } = this.chase;
      const looked = this.isRideSeat ? this.look.yaw : 0;
      this.chaseTo(yaw + looked, Math.max(LEAST_FREE_PITCH, pitch), dt);
      this.cam.lookAt(this.lastTarget.x, 1, this.lastTarget.z);
    }
    this.smoothInit = true;
    this.glide();
  }

  /** Carries on a flight to another boat. */
  glide(): void {
    if (this.trans && !glideOn(this.trans, this.cam, performance.now())) this.trans = null;
  }

  /** What zooming changes: a distance in metres, or aboard the field of view in degrees. */
  zoomVal(): number {
    if (this.seat === 'orbit') return this.orbit.dist;
    return this.seat === 'chase' || this.free ? this.chaseDist() : this.cam.fov;
  }

  setZoom(value: number): void {
    if (this.seat === 'orbit') {
      this.orbit.dist = clamp(value, ...LIMITS.orbit.dist);
    } else if (this.seat === 'chase' || this.free) {
      this.chase.dist = clamp(value, ...LIMITS.chase.dist);
    } else {
      this.cam.fov = clamp(value, ...LIMITS.fov);
      this.cam.updateProjectionMatrix();
    }
  }

  /** One step closer, or farther for a negative direction. */
  zoomStep(direction: number): void {
    this.setZoom(direction > 0 ? this.zoomVal() / ZOOM_STEP : this.zoomVal() * ZOOM_STEP);
  }

  chaseDist(): number {
    if (this.chase.dist) return this.chase.dist;
    const boat = this.free || !this.boatId ? undefined : this.fleet.get(this.boatId);
    return boat ? CHASE.near + CHASE.ofLength * boat.length : CHASE.unknown;
  }

  rotate(dyaw: number, dpitch: number): void {
    const { look, chase, orbit } = this;
    if (this.seat === 'orbit') {
      orbit.yaw += dyaw;
      orbit.pitch = clamp(orbit.pitch - dpitch, ...LIMITS.orbit.pitch);
    } else if (this.isAboard) {
      look.yaw += dyaw;
      look.pitch = clamp(look.pitch + dpitch, ...LIMITS.lookPitch);
    } else {
      chase.yaw += dyaw;
      chase.pitch = clamp(chase.pitch - dpitch, ...LIMITS.chase.pitch);
    }
  }

  faceNorth(): void {
    const heading = (this.boat?.hdg ?? this.lastHdg) * DEG;
    if (this.seat === 'orbit') {
      this.orbit.yaw = 0;
    } else if (this.isAboard) {
      this.look.yaw = heading;
    } else {
      this.chase.yaw = heading;
      this.look.yaw = 0;
    }
  }

  /** Degrees clockwise from north, −180 to 180. */
  bearing(): number {
    const { x, z } = scratchPoint.set(0, 0, -1).applyQuaternion(this.cam.quaternion);
    return Math.atan2(x, -z) / DEG;
  }

  /** Between the first two fingers, px. */
  pinchDist(): number {
    const [a, b] = this.ptrs.values();
    return a && b ? Math.max(LEAST_PINCH, Math.hypot(a.x - b.x, a.y - b.y)) : LEAST_PINCH;
  }

  /** Page px, and the event's own time. */
  tap(x: number, y: number, time: number): void {
    if (this.onDoubleBoat && this.isSecondTap(x, y, time)) return;
    if (this.onTap?.()) return;
    const point = canvasPoint(this.canvas, x, y);
    let id = this.fleet.labelAt(point.x, point.y);
    if (!id) {
      const extra = this.nearest(point, this.extraPick?.());
      if (extra && this.onPickObject?.(extra.object)) return;
      id = boatIdOf(this.nearest(point, this.fleet.pickTargets()));
    }
    if (!id) this.onTapEmpty?.(point.x, point.y);
    else if (id === this.boatId) return;
    else if (this.onPickBoat) this.onPickBoat(id);
    else this.set(null, id);
  }

  /** The boat at a point of the page (px), unless something else to tap is before it. */
  boatUnder(x: number, y: number): string | null {
    const point = canvasPoint(this.canvas, x, y);
    const labelled = this.fleet.labelAt(point.x, point.y);
    if (labelled) return labelled;
    const hull = this.nearest(point, this.fleet.pickTargets());
    const extra = hull && this.nearest(point, this.extraPick?.());
    return extra && extra.distance < hull.distance ? null : boatIdOf(hull);
  }

  private get boat(): FleetBoat | null {
    const boat = this.boatId ? this.fleet.get(this.boatId) : undefined;
    return boat?.visible ? boat : null;
  }

  private get isRideSeat(): boolean {
    return this.seat in RIDE;
  }

  private get isAboard(): boolean {
    return this.isRideSeat && !this.free && !this.isBeside;
  }

  private startAnew(): void {
    this.look.yaw = 0;
    this.look.pitch = 0;
    this.smoothInit = false;
  }

  /** How far to ease toward a wanted place in this frame. */
  private ease(dt: number, timeS: number): number {
    return this.smoothInit ? 1 - Math.exp(-dt / timeS) : 1;
  }

  /** Where the seat is in the boat's frame; null for a camera beside the boat. */
  private seatPoint(boat: FleetBoat, dt: number): Vector3 | null {
    this.isBeside = false;
    switch (this.seat) {
      case 'helm': {
        const isLeaning = boat.sail && Math.abs(boat.heel) > SIDE.heel;
        const windward = isLeaning ? Math.sign(boat.heel) : Math.sign(this.side) || 1;
        this.side = this.changeSide(this.side, windward, dt);
        return helmPoint(boat, this.side, scratchPoint);
      }
      case 'bow':
        return bowPoint(boat, scratchPoint);
      case 'mast': {
        const windward = boat.boom >= 0 ? 1 : -1;
        this.mastSide = this.changeSide(this.mastSide ?? windward, windward, dt);
        scratchEyeOptions.side = this.mastSide;
        scratchEyeOptions.kind = boat.info.model;
        const eye = seatEye(meshBoxes(boat), scratchEyeOptions, scratchEye);
        this.isBeside = !eye;
        return eye && scratchPoint.copy(eye);
      }
      default:
        return null;
    }
  }

  private changeSide(side: number, wanted: number, dt: number): number {
    return this.smoothInit ? side + (wanted - side) * Math.min(1, SIDE.rate * dt) : wanted;
  }

  private follow(boat: FleetBoat, dt: number): void {
    this.chaseTo(this.chase.yaw, this.chase.pitch, dt);
    const height = Math.min(CHASE_LOOK.highest, CHASE_LOOK.ofMast * boat.mastTop.y);
    this.cam.lookAt(boat.root.position.x, height, boat.root.position.z);
  }

  /** Flies behind the followed point, at an angle from its stern. */
  private chaseTo(fromStern: number, pitch: number, dt: number): void {
    const { lastTarget, lastHdg, smoothPos } = this;
    const wanted = scratchWanted.set(lastTarget.x, CHASE.height, lastTarget.z);
    stepBack(wanted, fromStern - lastHdg * DEG, pitch, this.chaseDist());
    if (smoothPos.distanceTo(wanted) > CHASE.jump) smoothPos.copy(wanted);
    smoothPos.lerp(wanted, this.ease(dt, CHASE.easeS));
    this.cam.position.copy(smoothPos);
    this.cam.position.y = Math.max(CHASE.lowest, smoothPos.y);
  }

  /** Circles the followed point, however it turns. */
  private circle(firstDistance: number, dt: number): void {
    const { orbit, lastTarget, cam } = this;
    const wanted = scratchWanted.set(lastTarget.x, ORBIT.height, lastTarget.z);
    if (!orbit.init) {
      orbit.init = true;
      orbit.target.copy(wanted);
      orbit.yaw = ORBIT.yaw - this.lastHdg * DEG;
      orbit.pitch = ORBIT.pitch;
      orbit.dist = firstDistance;
    }
    orbit.target.lerp(wanted, this.ease(dt, ORBIT.easeS));
    stepBack(cam.position.copy(orbit.target), orbit.yaw, orbit.pitch, orbit.dist);
    cam.lookAt(orbit.target);
  }

  /** Whether a tap was the second on a boat. The boat is the first tap's: that one has set the camera moving, and
   *  the boat is no longer where it was tapped. */
  private isSecondTap(x: number, y: number, t: number): boolean {
    const prev = this.lastTap;
    const tap = { t, x, y, boat: this.boatUnder(x, y) };
    this.lastTap = tap;
    const id = isDoubleTap(prev, tap) ? (prev?.boat ?? tap.boat) : null;
    if (!id) return false;
    this.lastTap = null;
    this.doubleAt = performance.now();
    this.onDoubleBoat?.(id);
    return true;
  }

  private nearest(point: { x: number; y: number }, objects: Object3D[] | undefined) {
    return nearestAt(this.cam, this.canvas, point, objects);
  }
}

/** Moves a point away by a compass-like yaw (0 is south) and a pitch above the horizon. */
function stepBack(point: Vector3, yaw: number, pitch: number, distance: number): void {
  const along = distance * Math.cos(pitch);
  point.x += Math.sin(yaw) * along;
  point.y += Math.sin(pitch) * distance;
  point.z += Math.cos(yaw) * along;
}
