import { BufferAttribute, BufferGeometry, type Color, DynamicDrawUsage, Points } from 'three';
import { dropMaterial } from '#world/fleet/splash';
import { THRUSTERS } from '#world/mark/parts';

/** Points behind each thruster. */
const EACH = 16;
const SIZE = 0.32;
const LEAST_THRUST = 0.3;
/** Metres: the foam begins `behind` the thruster and streams `idle` to `idle + full` far. `perS` is how many times a
 *  second each of its points begins anew. */
const STREAM = { behind: 0.11, idle: 0.9, full: 1.2, height: 0.16, aside: 0.14, perS: 1.6 };
/** The golden share spreads points without a pattern. */
const UNEVEN = 0.618;
const DRAW_ORDER = 4;

/** The foam that a driving mark leaves. */
export class Wash {
  readonly points: Points<BufferGeometry, ReturnType<typeof dropMaterial>>;
  private readonly positions = new BufferAttribute(new Float32Array(3 * 2 * EACH), 3);
  private readonly colors = new BufferAttribute(new Float32Array(4 * 2 * EACH).fill(1), 4);

  constructor() {
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', this.positions.setUsage(DynamicDrawUsage));
    geometry.setAttribute('color', this.colors.setUsage(DynamicDrawUsage));
    const material = dropMaterial();
    material.size = SIZE;
    material.vertexColors = true;
    this.points = new Points(geometry, material);
    this.points.frustumCulled = false;
    this.points.renderOrder = DRAW_ORDER;
  }

  get light(): Color {
    return this.points.material.color;
  }

  stream(thrust: number, timeS: number): void {
    this.points.visible = thrust > LEAST_THRUST;
    if (!this.points.visible) return;
    const reach = STREAM.idle + STREAM.full * thrust;
    const strength = 0.9 * Math.min(1, 2.5 * (thrust - LEAST_THRUST));
    for (let i = 0; i < 2 * EACH; i++) {
      const { x, z } = THRUSTERS[i < EACH ? 0 : 1]!;
      const age = (STREAM.perS * timeS + UNEVEN * i) % 1;
      const aside = (age * STREAM.aside * (((7 * i) % 5) - 2)) / 2;
      const height = STREAM.height + 0.03 * Math.sin(2.3 * i);
      this.positions.setXYZ(i, x + aside, height, z - STREAM.behind - age * reach);
      this.colors.setW(i, strength * (1 - age) ** 2);
    }
    this.positions.needsUpdate = this.colors.needsUpdate = true;
  }

  dispose(): void {
    const { geometry, material } = this.points;
    geometry.dispose();
    material.map?.dispose();
    material.dispose();
    this.points.removeFromParent();
  }
}
