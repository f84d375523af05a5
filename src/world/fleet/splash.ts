import {
  BufferAttribute,
  BufferGeometry,
  DataTexture,
  DynamicDrawUsage,
  LinearFilter,
  type Object3D,
  Points,
  PointsMaterial,
} from 'three';
import type { Pose } from '#session/types';
import type { SplashEvent } from './splash/events';

export const DROPS_SMALL = 25;
export const DROPS_BIG = 60;
/** The share of a burst that flies at the stern. */
export const TRANSOM_SHARE = 0.18;

const RING_SIZE = 300;
const LEAST_STERN_DROPS = 3;
const GRAVITY = 9.8;
/** Droplets that are not alive wait down here, metres. */
const PARKED = -1000;
/** The share of the boat's own speed that its spray keeps. */
const CARRIED = 0.8;
const START_HEIGHT = 0.12;
const SPRITE_PX = 32;

/** What a burst reads of the boat that throws it. */
interface SplashingBoat {
  root: Object3D;
  /** Metres. */
  length: number;
  beam: number;
  /** Degrees. */
  hdg: number | null;
  s: Pose | null;
}

/** Every boat's spray: one ring of droplets, drawn in one call. */
export class Splash {
  readonly pts: Points<BufferGeometry, PointsMaterial>;
  /** Firing is allowed. */
  on = true;
  /** Some droplet may be alive. */
  dirty = false;
  /** Droplets ever fired. */
  k = 0;
  readonly n: number;
  private readonly position: Float32Array;
  private readonly velocity: Float32Array;
  /** Seconds left. */
  private readonly life: Float32Array;
  /** The water's height where each droplet started. */
  private readonly floor: Float32Array;
  private readonly positions: BufferAttribute;

  constructor(scene: Object3D, n = RING_SIZE) {
    this.n = n;
    this.position = new Float32Array(3 * n);
    this.velocity = new Float32Array(3 * n);
    this.life = new Float32Array(n);
    this.floor = new Float32Array(n);
    for (let slot = 0; slot < n; slot++) this.position[3 * slot + 1] = PARKED;
    this.positions = new BufferAttribute(this.position, 3).setUsage(DynamicDrawUsage);
    this.pts = new Points(new BufferGeometry().setAttribute('position', this.positions), dropMaterial());
    this.pts.name = 'splash';
    this.pts.frustumCulled = false;
    this.pts.renderOrder = 4;
    scene.add(this.pts);
  }

  /** Lets spray be seen and fired, or neither. */
  show(on: boolean): void {
    this.on = on;
    this.pts.visible = on;
  }

  /** Throws one splash along the boat's low side and a little at its stern. */
  burst(b: SplashingBoat | null | undefined, ev: Pick<SplashEvent, 'i' | 'side'>): void {
    if (!this.on || !b?.root) return;
    const length = b.length || 2;
    const halfBeam = Math.min(Math.max(0.3, 0.5 * (b.beam || 1)), 0.18 * length + 0.2);
    // Starboard is -x in a boat's own frame.
    const outward = ev.side === 1 ? -1 : 1;
    const count = ev.i >= 2 ? DROPS_BIG : DROPS_SMALL;
    const alongSide = count - Math.max(LEAST_STERN_DROPS, Math.round(TRANSOM_SHARE * count));
    for (let drop = 0; drop < count; drop++) {
      const speedForward = (Math.random() - 0.3) * 0.5;
      if (drop < alongSide) {
        const forward = Math.random() * 0.45 * length;
        this.fire(b, outward * halfBeam, forward, outward * (1 + Math.random()), speedForward);
      } else {
        const aside = (Math.random() - 0.5) * 2 * halfBeam;
        const forward = -0.45 * length + (Math.random() - 0.5) * 0.2 * length;
        this.fire(b, aside, forward, (Math.random() - 0.5) * 0.8, speedForward);
      }
    }
    this.dirty = true;
    this.positions.needsUpdate = true;
  }

  /** Moves the droplets by this many seconds. */
  update(dt: number): void {
    if (!this.dirty) return;
    this.dirty = false;
    for (let slot = 0; slot < this.n; slot++) {
      if (this.life[slot]! <= 0) continue;
      this.move(slot, dt);
      if (this.life[slot]! > 0) this.dirty = true;
    }
    this.positions.needsUpdate = true;
  }

  dispose(): void {
    this.pts.removeFromParent();
    this.pts.geometry.dispose();
    this.pts.material.map?.dispose();
    this.pts.material.dispose();
  }

  /** Starts the next droplet of the ring; place and speed are in the boat's frame. */
  private fire(b: SplashingBoat, x: number, z: number, speedX: number, speedZ: number): void {
    const slot = this.k++ % this.n;
    const at = 3 * slot;
    const base = b.root.position;
    const cos = Math.cos(b.root.rotation.y);
    const sin = Math.sin(b.root.rotation.y);
    const heading = ((b.hdg ?? 0) * Math.PI) / 180;
    const drift = CARRIED * (b.s?.sog ?? 0);
    this.position[at] = base.x + x * cos + z * sin;
    this.position[at + 1] = base.y + START_HEIGHT;
    this.position[at + 2] = base.z - x * sin + z * cos;
    this.velocity[at] = speedX * cos + speedZ * sin + drift * Math.sin(heading);
    this.velocity[at + 1] = 1.5 + Math.random();
    this.velocity[at + 2] = -speedX * sin + speedZ * cos - drift * Math.cos(heading);
    this.life[slot] = 0.5 + 0.3 * Math.random();
    this.floor[slot] = base.y;
  }

  private move(slot: number, dt: number): void {
    const at = 3 * slot;
    this.life[slot]! -= dt;
    this.velocity[at + 1]! -= GRAVITY * dt;
    const height = this.position[at + 1]! + this.velocity[at + 1]! * dt;
    if (this.life[slot]! <= 0 || height < this.floor[slot]!) {
      this.life[slot] = 0;
      this.position[at + 1] = PARKED;
      return;
    }
    this.position[at]! += this.velocity[at]! * dt;
    this.position[at + 1] = height;
    this.position[at + 2]! += this.velocity[at + 2]! * dt;
  }
}

export function dropMaterial(): PointsMaterial {
  return new PointsMaterial({
    map: dropSprite(),
    size: 0.2,
    sizeAttenuation: true,
    transparent: true,
    opacity: 0.85,
    depthWrite: false,
  });
}

/** A soft white dot: white everywhere, so that no dark rim shows where it fades. */
function dropSprite(): DataTexture {
  const pixels = new Uint8Array(4 * SPRITE_PX * SPRITE_PX).fill(255);
  const centre = SPRITE_PX / 2;
  for (let i = 0; i < SPRITE_PX * SPRITE_PX; i++) {
    const x = (i % SPRITE_PX) + 0.5 - centre;
    const y = Math.floor(i / SPRITE_PX) + 0.5 - centre;
    pixels[4 * i + 3] = 255 * dropOpacity(Math.hypot(x, y) / centre);
  }
  const sprite = new DataTexture(pixels, SPRITE_PX, SPRITE_PX);
  sprite.magFilter = LinearFilter;
  sprite.minFilter = LinearFilter;
  sprite.needsUpdate = true;
  return sprite;
}

/** Opaque in the middle, 0.9 at 55 % of the radius, gone at the edge. */
function dropOpacity(radius: number): number {
  if (radius <= 0.55) return 1 - (0.1 * radius) / 0.55;
  return Math.max(0, (0.9 * (1 - radius)) / 0.45);
}
