/*
 * Chooses how finely each boat of the fleet is drawn: by its plain model, or by a mid or high
 * Optimist shape. `measure` passes frame times to the governor; `update` lets the governor move
 * its tier, then sizes, ranks and assigns the boats under that tier's budget. `setLevel` builds a
 * shape when it is first needed, keeps it on the boat and shows one shape at a time. The moment of
 * the last build goes back to the governor, so that a build's own cost does not lower the tier.
 */
import { Frustum, Matrix4, type PerspectiveCamera, Sphere, Vector3 } from 'three';
import { makeOptimist, makeOptimistMid, SAIL_UNIFORMS } from '../optimist/optimist';
import type { MidOptimistHandle, OptimistHandle } from '../optimist/types';
import type { View } from '../scene/scene';
import type { DrawPool } from './detail/drawpool';
import { Governor, TIERS } from './detail/governor';
import { assignLevels, rankBoats } from './detail/levels';
import type { Templates } from './models';
import { printSail } from './print';
import { type FleetBoat, HIGH, type Level, LOW, MID } from './types';

type LodMode = 'high' | 'mid' | 'low' | 'auto';

export interface LodInfo {
  mode: LodMode;
  tier: number;
  fps: number | null;
  /** Visible boats of each level. */
  high: number;
  mid: number;
  low: number;
}

/** What the detail reads of its fleet. */
interface DetailFleet {
  readonly view: View;
  readonly boats: ReadonlyMap<string, FleetBoat>;
  readonly templates: Templates;
  readonly pool: DrawPool;
  myId: string | null;
  hidden: ReadonlySet<string>;
}

const LOD_EVERY_MS = 500;
const PHONE_WIDTH = 600;
/** The ball around a boat that must be in sight, and the share of its length that counts when it is not. */
const SIGHT = { radius: 2.5, height: 1.2, hiddenShare: 0.25, nearest: 0.5 };
const USUAL_FOV = 60;
const FIXED_LEVEL = { high: HIGH, mid: MID, low: LOW } as const;

const scratchFrustum = new Frustum();
const scratchMatrix = new Matrix4();
const scratchSphere = new Sphere(new Vector3(), SIGHT.radius);
const scratchEye = new Vector3();

/** Draws near Optimists finely, as far as the frame rate allows. */
export class Detail {
  readonly mode = modeInAddress();
  readonly isPhone = isPhone();
  readonly governor = new Governor(this.isPhone);
  readonly info: LodInfo = { mode: this.mode, tier: this.governor.tier, fps: null, high: 0, mid: 0, low: 0 };
  /** Boats drawn finer than their model. */
  shown = 0;
  private decidedAt = 0;
  private builtAt = -Infinity;
  private readonly candidates: FleetBoat[] = [];
  private readonly assign = (b: FleetBoat, level: Level) => this.setLevel(b, level);

  constructor(
    private readonly fleet: DetailFleet,
    /** Told of a boat that is now drawn by another of its fine shapes. */
    private readonly onFiner: (b: FleetBoat) => void,
  ) {}

  /** Feeds one frame to the governor; `now` is wall ms. */
  measure(now: number): void {
    this.governor.measure(now, isIdling());
  }

  /** Decides all levels anew, twice a second. */
  update(now: number): void {
    if (this.decidedAt && now - this.decidedAt < LOD_EVERY_MS) return;
    this.decidedAt = now;
    // The governor must read the window before it is emptied. In a fixed mode it is not asked at
    // all, so its tier stays put.
    if (this.mode === 'auto') this.governor.govern(now, this.builtAt);
    this.governor.emptyWindow();
    this.decide();
  }

  setLevel(b: FleetBoat, level: Level): void {
    if (level === b.lvl) return;
    let shown = level;
    try {
      this.build(b, level);
    } catch (error) {
      console.warn('boat detail', b.info.id, error);
      // `decide` passes over boats without `proc`, so a failed build is not tried again at the
      // next decision. The boat falls back to its model.
      b.proc = false;
      shown = LOW;
    }
    b.lvl = shown;
    b.model.visible = shown === LOW;
    if (b.hi) b.hi.group.visible = shown === HIGH;
    if (b.mid) b.mid.group.visible = shown === MID;
    if (shown !== LOW) this.onFiner(b);
  }

  /** Light shines through the cloth from where the sun stands for the camera. */
  lightSails(): void {
    if (!this.shown) return;
    const { uniforms, camera } = this.fleet.view;
    SAIL_UNIFORMS.uSunView.value.copy(uniforms.uSunDir.value).transformDirection(camera.matrixWorldInverse);
    SAIL_UNIFORMS.uSunTint.value.copy(uniforms.uSunColor.value);
  }

  private decide(): void {
    const { candidates, mode } = this;
    const { boats, hidden, view } = this.fleet;
    candidates.length = 0;
    for (const b of boats.values()) if (b.proc && b.visible && !hidden.has(b.info.id)) candidates.push(b);
    if (!candidates.length) return;

    // The map wins over a fixed mode. Neither looks at size or budget, so `px`, `mine` and
    // `onScreen` keep their last values here.
    if (view.mapMode || mode !== 'auto') {
      const level = view.mapMode ? LOW : FIXED_LEVEL[mode as Exclude<LodMode, 'auto'>];
      for (const b of candidates) this.setLevel(b, level);
    } else {
      // The order matters: `rankBoats` reads the fresh `px` and `mine`, and `assignLevels` spends
      // the budget in the order the ranking leaves.
      this.sizeUp(candidates);
      rankBoats(candidates);
      assignLevels(candidates, TIERS[this.governor.tier]!, this.assign);
    }
    this.countLevels();
  }

  /** How long every boat is on the screen. */
  private sizeUp(boats: FleetBoat[]): void {
    const { camera, renderer } = this.fleet.view;
    camera.updateMatrixWorld();
    scratchMatrix.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    scratchFrustum.setFromProjectionMatrix(scratchMatrix);
    scratchEye.setFromMatrixPosition(camera.matrixWorld);
    const focal = focalLength(camera, renderer.domElement.clientHeight || globalThis.innerHeight);
    for (const b of boats) {
      // The floor keeps the division below from blowing up when the camera sits on the boat.
      const distance = Math.max(SIGHT.nearest, scratchEye.distanceTo(b.root.position));
      // `copy` answers the sphere's own centre, so the boat's position itself is not raised.
      scratchSphere.center.copy(b.root.position).y += SIGHT.height;
      b.onScreen = scratchFrustum.intersectsSphere(scratchSphere);
      const px = (b.length * focal) / distance;
      // With a focal length of 693 px, a 2.5 m boat 25 m away measures 69 px, enough for high. Out
      // of sight it counts as 17 px, which can still earn mid, so a quick turn of the camera need
      // not find it coarse.
      b.px = (Number.isFinite(px) ? px : 0) * (b.onScreen ? 1 : SIGHT.hiddenShare);
      b.mine = b.info.id === this.fleet.myId;
    }
  }

  private countLevels(): void {
    const { info, governor } = this;
    info.high = info.mid = info.low = 0;
    for (const b of this.fleet.boats.values()) {
      if (!b.visible) continue;
      if (b.lvl === HIGH) info.high++;
      else if (b.lvl === MID) info.mid++;
      else info.low++;
    }
    info.tier = governor.tier;
    info.fps = governor.fps && Math.round(governor.fps);
    this.shown = info.high + info.mid;
  }

  private build(b: FleetBoat, level: Level): void {
    // A shape is built once per boat and level; coming back to that level only makes it visible
    // again.
    if (level === LOW || (level === HIGH ? b.hi : b.mid)) return;
    if (!b.sailMat) printSail(b, this.isPhone);
    const accent = b.info.accent ?? b.info.color;
    const options = { hull: b.hullColor, accent, vest: accent, sailMat: b.sailMat! };
    const template = this.fleet.templates.get('optimist')!;
    if (level === HIGH) {
      const boat = makeOptimist(template, options);
      this.adopt(b, boat);
      b.hi = boat;
    } else {
      const boat = makeOptimistMid(template, options);
      this.adopt(b, boat);
      b.mid = boat;
    }
  }

  private adopt(b: FleetBoat, boat: OptimistHandle | MidOptimistHandle): void {
    boat.sail.frustumCulled = true;
    boat.group.traverse((node) => {
      node.userData.boatId = b.info.id;
    });
    boat.group.visible = false;
    b.att.add(boat.group);
    this.fleet.pool.take(boat.group);
    // `govern` subtracts this from the `now` given to `update`, so both must run on the
    // `performance.now` clock. A slow window that ends within 550 ms of a build does not count as
    // slow.
    this.builtAt = performance.now();
  }
}

/**
 * Answers how many pixels one metre covers at a distance of one metre. Dividing by 360 halves the
 * angle and turns it into radians in one step: 60 degrees on 800 px gives 400 / tan 30°, about
 * 693.
 */
function focalLength(camera: PerspectiveCamera, heightPx: number): number {
  const halfFov = ((camera.fov ?? USUAL_FOV) * Math.PI) / 360;
  return (heightPx / 2 / Math.tan(halfFov)) * Math.max(0.01, camera.zoom ?? 1);
}

function modeInAddress(): LodMode {
  // The query comes before the hash, and the defaults let this run where there is no `location`.
  // Case does not matter, and an unknown value means 'auto'.
  const { search = '', hash = '' } = globalThis.location ?? {};
  const asked =
    new URLSearchParams(search).get('boatlod') ?? new URLSearchParams(hash.slice(1)).get('boatlod');
  const mode = asked?.toLowerCase();
  return mode === 'high' || mode === 'mid' || mode === 'low' ? mode : 'auto';
}

function isPhone(): boolean {
  // If no width is known, the comparison with `undefined` is false, so only a coarse pointer can
  // then make it a phone.
  const width = globalThis.innerWidth || globalThis.screen?.width;
  return !!globalThis.matchMedia?.('(pointer: coarse)').matches || width < PHONE_WIDTH;
}

/** Whether the page draws less often than it could: hidden, or a replay at rest. */
function isIdling(): boolean {
  const { __replayhub: replay, document: page } = globalThis as {
    __replayhub?: { stats?: { idle?: boolean } };
    document?: Document;
  };
  return !!page?.hidden || replay?.stats?.idle === true;
}
