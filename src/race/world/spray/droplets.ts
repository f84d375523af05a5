import { BufferAttribute, BufferGeometry, DynamicDrawUsage, Points } from 'three';
import { dropMaterial } from '#world/fleet/splash';

const GRAVITY = 9.8;
/** Droplets that are not alive wait down here, metres. */
const PARKED = -100;
/** Metres. */
const SIZE = 0.1;
const DRAW_ORDER = 4;

/** Droplets in flight, kept in a ring buffer and drawn in one call. */
export class Droplets {
  readonly points: Points<BufferGeometry, ReturnType<typeof dropMaterial>>;
  private readonly position: Float32Array;
  private readonly velocity: Float32Array;
  /** Seconds left. */
  private readonly life: Float32Array;
  private readonly positions: BufferAttribute;
  private next = 0;
  private isMoving = false;

  constructor(private readonly n: number) {
    this.position = new Float32Array(3 * n).fill(PARKED);
    this.velocity = new Float32Array(3 * n);
    this.life = new Float32Array(n);
    this.positions = new BufferAttribute(this.position, 3).setUsage(DynamicDrawUsage);
    this.points = new Points(new BufferGeometry().setAttribute('position', this.positions), dropMaterial());
    this.points.material.size = SIZE;
    this.points.name = 'spray';
    this.points.frustumCulled = false;
    this.points.renderOrder = DRAW_ORDER;
  }

  /** Takes the place of the oldest one. */
  throw(x: number, y: number, z: number, speedX: number, speedY: number, speedZ: number, life: number): void {
    const slot = this.next;
    this.next = (slot + 1) % this.n;
    const at = 3 * slot;
    this.position[at] = x;
    this.position[at + 1] = y;
    this.position[at + 2] = z;
    this.velocity[at] = speedX;
    this.velocity[at + 1] = speedY;
    this.velocity[at + 2] = speedZ;
    this.life[slot] = life;
    this.isMoving = true;
  }

  update(dt: number): void {
    this.points.visible = this.isMoving;
    if (!this.isMoving) return;
    this.isMoving = false;
    for (let slot = 0; slot < this.n; slot++) {
      if (this.life[slot]! <= 0) continue;
      this.move(slot, dt);
      if (this.life[slot]! > 0) this.isMoving = true;
    }
    this.positions.needsUpdate = true;
  }

  dispose(): void {
    this.points.removeFromParent();
    this.points.geometry.dispose();
    this.points.material.map?.dispose();
    this.points.material.dispose();
  }

  private move(slot: number, dt: number): void {
    const at = 3 * slot;
    this.life[slot]! -= dt;
    if (this.life[slot]! <= 0) {
      this.position[at + 1] = PARKED;
      return;
    }
    this.velocity[at + 1]! -= GRAVITY * dt;
    for (let axis = at; axis < at + 3; axis++) this.position[axis]! += this.velocity[axis]! * dt;
  }
}
