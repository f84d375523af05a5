import { angDiff, wrap360 } from '#base/geo';
import { clamp } from '#base/numbers';
import type { Race } from '#race/sim/race';
import type { BoatClass, BoatState, Course } from '#race/sim/types';
import type { View } from '#world/scene/scene';
import type { CameraMode } from '../piece';
import { makeOrbit, type OrbitPose, orbitBy, orbitInit, orbitPose, orbitZoom, viewDistance } from './orbit';

const DEG = Math.PI / 180;

/** Lengths are in hull lengths where a name ends in `L`, else metres; angles in degrees. */
const CHASE = { fov: 60, followS: 0.55, height: 3.2, heightL: 1.1, aheadShare: 0.45, targetL: 0.35 };
const HELM = {
  fov: { upright: 78, wide: 70 },
  /** How far to windward the eye is, in hull widths: inside the rail. An upright screen shows too little of the boat from
   *  further out. */
  outOfBeam: { upright: 0.13, wide: 0.35 },
  /** An upright screen looks lower, where the boat is. */
  down: { upright: 2.5, wide: 0 },
  aftL: 0.3,
  height: { least: 0.9, ofL: 0.2 },
  lookAhead: 40,
  lookHeight: 0.5,
  /** Share of the heel that the horizon shows. */
  roll: 0.35,
  leastHeel: 1,
  /** Crossing to the other side takes a moment, seconds. */
  crossS: 0.25,
};
const TOP = { fov: 55, ofLeg: 0.75, least: 110, most: 520, below: 0.12, above: 0.18 };
const FREE = { fov: 60 };

const LOOK = {
  perPx: { yaw: 0.3, pitch: 0.2 },
  mostYaw: 170,
  pitch: [-35, 40],
  zoom: [0.45, 2.6],
  /** The view stays where it was turned for so long, and then goes back. */
  restMs: 2000,
  easeS: 0.45,
} as const;

const scratchPose: OrbitPose = { tx: 0, ty: 0, tz: 0, px: 0, py: 0, pz: 0 };

/** Places the page's camera on or about the player's boat. */
export class RaceCamera {
  /** `hdg` is what the chasing camera follows; it snaps to the boat's while `init` is false. */
  readonly cam = { mode: 'chase' as CameraMode, hdg: 0, init: false };
  /** How far the viewer has turned and pulled the view; `at` is the page's monotonic ms of the last turn. */
  readonly look = { yaw: 0, pitch: 0, zoom: 1, at: 0, lock: false };
  readonly orbit = makeOrbit();
  /** The side that the helmsman sits on: 1 to starboard, −1 to port, and between them while crossing. */
  private seat = 0;

  constructor(private readonly view: View) {}

  /** Turns the view by a drag of so many px. */
  turn(dx: number, dy: number): void {
    if (this.cam.mode === 'free') {
      orbitBy(this.orbit, dx, dy);
      return;
    }
    const { look } = this;
    look.yaw = clamp(look.yaw - LOOK.perPx.yaw * dx, -LOOK.mostYaw, LOOK.mostYaw);
    look.pitch = clamp(look.pitch + LOOK.perPx.pitch * dy, ...LOOK.pitch);
    look.at = performance.now();
  }

  /** A factor above 1 goes further away. */
  zoom(factor: number): void {
    if (this.cam.mode === 'free') orbitZoom(this.orbit, factor);
    else this.look.zoom = clamp(this.look.zoom * factor, ...LOOK.zoom);
  }

  /** `dt` is in seconds; without any nothing eases. `heel` is the boat's as it is drawn, which comes up more gently than
   *  the simulation's. */
  place({ me: { st }, cls, course }: Race, dt: number, heel = st.heel): void {
    const { camera } = this.view;
    this.changeSeat(heel, st.boomSide, dt);
    this.follow(st.hdg, dt);
    this.easeBack(dt);
    camera.up.set(0, 1, 0);
    const bob = this.view.swellAt(st.x, st.z);
    switch (this.cam.mode) {
      case 'helm':
        this.sit(st, cls, heel, bob);
        break;
      case 'free':
        this.circle(st, cls, bob);
        break;
      case 'top':
        this.overlook(st, course);
        break;
      default:
        this.chase(st, cls, bob);
    }
    camera.updateProjectionMatrix();
    // Whoever projects something in this frame sees it through this frame's camera.
    camera.updateMatrixWorld();
  }

  private follow(hdg: number, dt: number): void {
    const { cam } = this;
    const share = cam.init ? 1 - Math.exp(-dt / CHASE.followS) : 1;
    cam.hdg = wrap360(cam.hdg + angDiff(cam.hdg, hdg) * share);
    cam.init = true;
  }

  private easeBack(dt: number): void {
    const { look } = this;
    if (look.lock || performance.now() - look.at <= LOOK.restMs) return;
    const left = Math.exp(-dt / LOOK.easeS);
    look.yaw *= left;
    look.pitch *= left;
  }

  private chase({ x, z }: BoatState, { length }: BoatClass, bob: number): void {
    const { cam, look, view } = this;
    const { camera } = view;
    const distance = viewDistance(length, look.zoom);
    const height =
      (CHASE.heightL * length + CHASE.height) * look.zoom + Math.sin(look.pitch * DEG) * distance;
    const ahead = (cam.hdg + look.yaw) * DEG;
    const east = Math.sin(ahead) * distance;
    const south = -Math.cos(ahead) * distance;
    camera.fov = CHASE.fov;
    camera.position.set(x - east, bob + height, z - south);
    camera.lookAt(x + CHASE.aheadShare * east, bob + CHASE.targetL * length, z + CHASE.aheadShare * south);
  }

  /** Moves the helmsman to the windward side. */
  private changeSeat(heel: number, boomSide: number, dt: number): void {
    const leeSide = Math.abs(heel) > HELM.leastHeel ? Math.sign(heel) : boomSide || 1;
    const share = this.cam.init ? 1 - Math.exp(-dt / HELM.crossS) : 1;
    this.seat += (-leeSide - this.seat) * share;
  }

  private sit({ x, z, hdg }: BoatState, { length, beam }: BoatClass, heel: number, bob: number): void {
    const { cam, look, view } = this;
    const { camera, size } = view;
    const screen = size.width < size.height ? 'upright' : 'wide';
    const out = this.seat * beam * HELM.outOfBeam[screen];
    const aft = HELM.aftL * length;
    const [sin, cos] = [Math.sin(hdg * DEG), Math.cos(hdg * DEG)];
    camera.fov = HELM.fov[screen];
    camera.position.set(
      x - aft * sin + out * cos,
      bob + Math.max(HELM.height.least, HELM.height.ofL * length),
      z + aft * cos + out * sin,
    );
    const toward = (cam.hdg + look.yaw) * DEG;
    const up = HELM.lookAhead * Math.tan(look.pitch * DEG) - HELM.down[screen];
    camera.lookAt(
      x + HELM.lookAhead * Math.sin(toward),
      bob + HELM.lookHeight + up,
      z - HELM.lookAhead * Math.cos(toward),
    );
    camera.rotateZ(-HELM.roll * heel * DEG);
  }

  private circle({ x, z, hdg }: BoatState, { length }: BoatClass, bob: number): void {
    const { camera } = this.view;
    const { px, py, pz, tx, ty, tz } = orbitPose(orbitInit(this.orbit, hdg), x, z, length, bob, scratchPose);
    camera.fov = FREE.fov;
    camera.position.set(px, py, pz);
    camera.lookAt(tx, ty, tz);
  }

  /** From high above, with the wind blowing down the screen. */
  private overlook({ x, z }: BoatState, { u: [ux, uz], L }: Course): void {
    const { camera } = this.view;
    const height = clamp(TOP.ofLeg * L, TOP.least, TOP.most);
    camera.fov = TOP.fov;
    camera.up.set(ux, 0, uz);
    camera.position.set(x - TOP.below * height * ux, height, z - TOP.below * height * uz);
    camera.lookAt(x + TOP.above * height * ux, 0, z + TOP.above * height * uz);
  }
}
