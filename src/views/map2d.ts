import { OrthographicCamera } from 'three';
import { clamp } from '#base/numbers';
import type { Fleet, FleetBoat } from '#world/fleet/boats';
import type { ScreenBox } from '#world/fleet/types';
import { frameBoats } from './map2d/framing';
import {
  bindMapGestures,
  type MapPinch,
  type MapTap,
  type Press,
  spread,
  type TwoTap,
} from './map2d/gestures';
import { MapOverlay } from './map2d/overlay';
import { hitAt, trackAt } from './map2d/picking';
import type { MapGround, MapHit, MapVideos, Reserve } from './map2d/types';
import type { Pointer } from './seats/gestures';
import type { Tails, TrackHit } from './tails';
import type { MapDrawing, ScenePoint } from './types';

export type { MapHit, MapVideos, Reserve } from './map2d/types';

/** Metres a px, closest and farthest. */
const MIN_MPP = 0.08;
const MAX_MPP = 25;
const FIRST_MPP = 2;
const ZOOM_STEP = 1.6;

const CAMERA = { height: 3000, near: 1, far: 6000 };
/** When the boats are framed, `spare` more of the height stays free, and at least `least` px are reckoned with. */
const FRAME = { spare: 40, least: 60 };
const GLIDE_MS = 500;
const FOLLOW_S = 0.4;
/** The map slides to the middle of what is free of it. */
const SLIDE = { s: 0.12, arrivedPx: 0.5 };
const PICK_PX = 25;
/** One in so many samples of the tracks is enough to tell where the session was. */
const TRACK_STRIDE = 20;

interface Map2DOptions {
  /** The page's drawing canvas: it takes the gestures, and its size is the map's. */
  canvas: HTMLCanvasElement;
  /** Lies over it, in the same size, and lets the gestures through. */
  overlay: HTMLCanvasElement;
  fleet: Pick<Fleet, 'boats' | 'get'>;
  tracks: { readonly coarse: ReadonlyMap<string, readonly { x: number; z: number }[]> };
  myId: string | null;
  tails?: Tails | null;
}

/** The session from straight above, north up. Each frame call `update` after posing the fleet, draw the scene through
 *  `camera`, then call `draw`. */
export class Map2D {
  readonly camera = new OrthographicCamera(-1, 1, 1, -1, CAMERA.near, CAMERA.far);
  /** The scene point in the canvas's middle. */
  cx = 0;
  cz = 0;
  /** Metres a CSS px. */
  mpp = FIRST_MPP;
  on = false;
  /** Whether the map goes along with my boat. */
  follow = true;
  /** Whether it does so when it is first shown. */
  startFollow = true;
  fitted = false;
  pendingFit = false;
  /** A zoom that the next framing takes instead of its own; 0 for none. */
  closeMpp = 0;
  /** What covers the canvas at each side of its free part. */
  reserve: Readonly<Reserve> = { top: 40, bottom: 150, left: 0, right: 0 };
  /** All that names keep off, canvas px. */
  boxes: readonly ScreenBox[] = [];
  /** The viewer moved or zoomed the map: when the page around it changes, the boats are not framed again. */
  private isChosen = false;
  /** How far the middle of the map's free part lies right of the canvas's and below it, CSS px; it follows a change
   *  smoothly. */
  private readonly middle = { x: 0, y: 0 };
  /** A flight to my boat: where from, and its start in wall ms. */
  glideFrom: { t0: number; cx: number; cz: number } | null = null;
  myId: string | null;
  showLabels = true;
  extras: MapDrawing | null = null;
  videos: MapVideos | null = null;
  /** The boats drawn last. */
  readonly hits: MapHit[] = [];

  readonly canvas: HTMLCanvasElement;
  readonly fleet: Map2DOptions['fleet'];
  readonly tails: Tails | null;
  readonly ptrs = new Map<number, Pointer>();
  pinch: MapPinch | null = null;
  down: Press | null = null;
  twoTap: TwoTap | null = null;
  lastTap: MapTap | null = null;

  /** A tap chose another boat than mine. */
  onPickBoat: ((id: string) => void) | null = null;
  onDoubleBoat: ((id: string) => void) | null = null;
  /** Answers whether the tap has done its work, as when it closed a sheet. */
  onTap: (() => boolean) | null = null;
  /** Overlay px. */
  onTapEmpty: ((x: number, y: number) => void) | null = null;
  /** Following, or how the map is framed, changed. */
  onChange: (() => void) | null = null;
  /** The clip whose camera is drawn at a point, overlay px. */
  videoAt: ((x: number, y: number) => unknown) | null = null;
  onPickVideo: ((clip: unknown, x: number, y: number) => void) | null = null;

  private readonly tracks: Map2DOptions['tracks'];
  private readonly overlayElement: HTMLCanvasElement;
  private readonly overlay: MapOverlay;
  private readonly ground: MapGround = { cx: 0, cz: 0, mpp: FIRST_MPP, w: 1, h: 1 };

  constructor({ canvas, overlay, fleet, tracks, myId, tails = null }: Map2DOptions) {
    this.canvas = canvas;
    this.overlayElement = overlay;
    this.fleet = fleet;
    this.tracks = tracks;
    this.myId = myId;
    this.tails = tails;
    this.overlay = new MapOverlay(overlay);
    overlay.hidden = true;
    this.camera.up.set(0, 0, -1);
    bindMapGestures(this);
  }

  /** Shows the map, or hides it for the 3D view. */
  setActive(on: boolean): void {
    this.on = on;
    this.overlayElement.hidden = !on;
    this.dropGesture();
    if (!on || this.fitted) return;
    this.pendingFit = true;
    this.follow = this.startFollow;
  }

  /** Ends the gesture under way: another part of the page takes the fingers over. */
  dropGesture(): void {
    this.ptrs.clear();
    this.pinch = null;
    this.down = null;
    this.twoTap = null;
  }

  /** Places the camera; `dt` in seconds. */
  update(dt: number): void {
    if (this.pendingFit) this.fit();
    else this.slide(dt);
    this.goAfterMine(dt);

    const { camera, mpp } = this;
    const { w, h } = this.measure(this.canvas);
    camera.left = (-w / 2) * mpp;
    camera.right = -camera.left;
    camera.top = (h / 2) * mpp;
    camera.bottom = -camera.top;
    camera.position.set(this.cx, CAMERA.height, this.cz);
    camera.lookAt(this.cx, 0, this.cz);
    camera.updateProjectionMatrix();
    // Others ask it where things are before the picture is drawn.
    camera.updateMatrixWorld();
  }

  /** Draws over the scene what makes it a map, as of the moment `t`. */
  draw(t: number): void {
    this.overlay.draw(this, this.measure(this.overlayElement), t);
  }

  /** Frames the whole fleet, or where it was while none of it is to be seen. */
  fit(): void {
    const { w, h } = this.measure(this.canvas);
    const { top, bottom, left, right } = this.reserve;
    const mine = this.follow ? this.mine : null;
    const frame = frameBoats({
      ...this.whereabouts(),
      me: mine && placeOf(mine),
      w: Math.max(FRAME.least, w - left - right),
      h: Math.max(FRAME.least, h - top - bottom - FRAME.spare),
      minMpp: MIN_MPP,
      maxMpp: MAX_MPP,
    });
    this.pendingFit = false;
    this.mpp = this.closeMpp ? clampZoom(this.closeMpp) : frame.mpp;
    this.isChosen = this.closeMpp > 0;
    this.closeMpp = 0;
    const { middle } = this;
    middle.x = this.paneX();
    middle.y = this.paneY();
    this.cx = frame.cx - middle.x * this.mpp;
    this.cz = frame.cz - middle.y * this.mpp;
    this.fitted = true;
    this.onChange?.();
  }

  /** Follows my boat at `mpp` metres a px. */
  zoomClose(mpp: number): void {
    this.follow = true;
    this.isChosen = true;
    if (!this.fitted || this.pendingFit) {
      this.closeMpp = mpp;
      return;
    }
    this.mpp = clampZoom(mpp);
    this.onChange?.();
  }

  zoomClosest(): void {
    this.zoomClose(MIN_MPP);
  }

  /** How far the free part's middle lies right of the canvas's, px. */
  paneX(): number {
    const { left, right } = this.reserve;
    return (left - right) / 2;
  }

  /** The canvas has another size or place: frames the boats anew, unless the viewer has chosen what to see. */
  refit(): void {
    this.pendingFit ||= !this.isChosen;
  }

  setFollow(on: boolean): void {
    this.follow = on;
    this.onChange?.();
  }

  /** Glides to my boat and follows it. */
  flyTo(): void {
    this.glideFrom = { t0: performance.now(), cx: this.cx, cz: this.cz };
    this.setFollow(true);
  }

  /** One step closer, or farther for a negative direction. */
  zoomStep(direction: number): void {
    const { left, top, width, height } = this.canvas.getBoundingClientRect();
    this.zoomAt(left + width / 2, top + height / 2, this.stepped(direction));
  }

  /** Zooms by a step about a page point. Unless the followed boat is there, the map stops following it. */
  dblZoom(x: number, y: number, direction: number): void {
    if (this.follow && this.boatUnder(x, y) !== this.myId) this.setFollow(false);
    this.zoomAt(x, y, this.stepped(direction));
  }

  /** Zooms about a page point, or about my boat while following it. */
  zoomAt(x: number, y: number, mpp: number): void {
    const zoom = clampZoom(mpp);
    const mine = this.follow ? this.mine : null;
    if (mine) {
      const { x: boatX, z: boatZ } = mine.root.position;
      this.cx = boatX + ((this.cx - boatX) * zoom) / this.mpp;
      this.cz = boatZ + ((this.cz - boatZ) * zoom) / this.mpp;
    } else if (!this.follow) {
      const { w, h } = this.measure(this.canvas);
      const point = this.toOverlay(x, y);
      this.cx += (point.x - w / 2) * (this.mpp - zoom);
      this.cz += (point.y - h / 2) * (this.mpp - zoom);
    }
    this.mpp = zoom;
    this.isChosen = true;
  }

  /** The viewer's finger has moved the map by so many px. */
  drag(dx: number, dy: number): void {
    if (this.follow) this.setFollow(false);
    this.isChosen = true;
    this.carry(dx, dy);
  }

  carry(dx: number, dy: number): void {
    if (this.follow) return;
    this.cx -= dx * this.mpp;
    this.cz -= dy * this.mpp;
  }

  /** Between the first two fingers, px. */
  pinchDist(): number {
    return spread(this.ptrs);
  }

  /** Page px. */
  tap(pageX: number, pageY: number): void {
    if (this.onTap?.()) return;
    const { x, y } = this.toOverlay(pageX, pageY);
    const clip = this.videoAt?.(x, y);
    if (clip) {
      this.onPickVideo?.(clip, x, y);
      return;
    }
    const id = this.boatAt(x, y);
    if (!id) this.onTapEmpty?.(x, y);
    else if (id !== this.myId) this.onPickBoat?.(id);
  }

  /** Overlay px. */
  boatAt(x: number, y: number): string | null {
    return hitAt(this.hits, x, y)?.id ?? null;
  }

  /** Page px. */
  boatUnder(pageX: number, pageY: number): string | null {
    const { x, y } = this.toOverlay(pageX, pageY);
    return this.boatAt(x, y);
  }

  /** Page px. */
  isVideoUnder(pageX: number, pageY: number): boolean {
    const { x, y } = this.toOverlay(pageX, pageY);
    return !!this.videoAt?.(x, y);
  }

  /** The tail that passes nearest to a point of the overlay, px. */
  pickTrack(x: number, y: number, t: number, maxPx = PICK_PX): TrackHit | null {
    const ground = this.measure(this.overlayElement);
    return this.tails && trackAt(this.fleet.boats.values(), this.tails, ground, x, y, t, maxPx);
  }

  private get mine(): FleetBoat | null {
    const boat = this.myId ? this.fleet.get(this.myId) : undefined;
    return boat?.visible ? boat : null;
  }

  /** How far the free part's middle lies below the canvas's, px. */
  private paneY(): number {
    const { top, bottom } = this.reserve;
    return (top - bottom) / 2;
  }

  /** The free part of the map may have changed: what was in its middle slides to the new one. */
  private slide(dt: number): void {
    const { middle, mpp } = this;
    const restX = this.paneX() - middle.x;
    const restY = this.paneY() - middle.y;
    const isThere = Math.max(Math.abs(restX), Math.abs(restY)) < SLIDE.arrivedPx;
    const share = isThere ? 1 : 1 - Math.exp(-dt / SLIDE.s);
    middle.x += restX * share;
    middle.y += restY * share;
    this.cx -= restX * share * mpp;
    this.cz -= restY * share * mpp;
  }

  private goAfterMine(dt: number): void {
    const boat = this.follow ? this.mine : null;
    if (!boat) return;
    const { position } = boat.root;
    const toX = position.x - this.middle.x * this.mpp;
    const toZ = position.z - this.middle.y * this.mpp;
    const { glideFrom } = this;
    const f = glideFrom ? (performance.now() - glideFrom.t0) / GLIDE_MS : 1;
    if (glideFrom && f < 1) {
      const eased = easeInOut(f);
      this.cx = glideFrom.cx + (toX - glideFrom.cx) * eased;
      this.cz = glideFrom.cz + (toZ - glideFrom.cz) * eased;
      return;
    }
    const share = glideFrom ? 1 : 1 - Math.exp(-dt / FOLLOW_S);
    this.glideFrom = null;
    this.cx += (toX - this.cx) * share;
    this.cz += (toZ - this.cz) * share;
  }

  private whereabouts(): { boats: ScenePoint[]; track: ScenePoint[] } {
    const boats = Array.from(this.fleet.boats.values())
      .filter((b) => b.visible)
      .map(placeOf);
    const track: ScenePoint[] = [];
    if (boats.length) return { boats, track };
    for (const samples of this.tracks.coarse.values()) {
      for (let i = 0; i < samples.length; i += TRACK_STRIDE) track.push([samples[i]!.x, samples[i]!.z]);
    }
    return { boats, track };
  }

  private stepped(direction: number): number {
    return direction > 0 ? this.mpp / ZOOM_STEP : this.mpp * ZOOM_STEP;
  }

  private toOverlay(pageX: number, pageY: number): { x: number; y: number } {
    const { left, top } = this.canvas.getBoundingClientRect();
    return { x: pageX - left, y: pageY - top };
  }

  /** The ground under a canvas. One not laid out yet, as in an app's web view at first, will fill the window. */
  private measure({ clientWidth, clientHeight }: HTMLCanvasElement): MapGround {
    const { ground } = this;
    ground.cx = this.cx;
    ground.cz = this.cz;
    ground.mpp = this.mpp;
    ground.w = clientWidth || innerWidth;
    ground.h = clientHeight || innerHeight;
    return ground;
  }
}

function placeOf({ root }: FleetBoat): ScenePoint {
  return [root.position.x, root.position.z];
}

function clampZoom(mpp: number): number {
  return clamp(mpp, MIN_MPP, MAX_MPP);
}

function easeInOut(f: number): number {
  return f < 0.5 ? 4 * f ** 3 : 1 - (2 - 2 * f) ** 3 / 2;
}
