import {
  BufferAttribute,
  BufferGeometry,
  type Color,
  DoubleSide,
  DynamicDrawUsage,
  Mesh,
  MeshBasicMaterial,
  type PerspectiveCamera,
  Vector3,
} from 'three';
import { clamp } from '#base/numbers';
import { SEGS } from './yarn';

/** A ribbon is a smooth curve through its joints, drawn in so many steps from each to the next. */
const SMOOTH = 2;
const POINTS = SEGS * SMOOTH + 1;
const STRIP = 2 * POINTS;
/** What each joint gives to each point of the curve, and to its direction there. */
const CURVE = curveWeights(position);
const DIRECTION = curveWeights(direction);

/** A ribbon is at least this share of its distance wide, so that it is seen from far off; up to its `far` width. */
const LEAST_WIDTH = 0.009;
/** Share of its width that a ribbon has lost at its tip. */
const NARROWS = 0.45;
/** After the water's see-through layers. */
const DRAW_ORDER = 2;
/** What is moved toward the eye stays beyond this share of its way. */
const LEAST_WAY = 0.2;

const scratchAlong = new Vector3();
const scratchPoint = new Vector3();

export interface RibbonLook {
  color: Color;
  /** 0 to 1. */
  opacity: number;
  /** Metres: from near, and at most from far off. */
  width: readonly [near: number, far: number];
  /** Shows through all that is less than so many metres nearer to the eye. */
  through: number;
}

/** All ribbons of a picture in one draw call. They are written anew each time, and turned to the eye as round yarn looks
 *  from everywhere: lying flat on the cloth they would be hairlines for the helmsman. */
export class Ribbons {
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  private readonly positions: BufferAttribute;
  private readonly colors: BufferAttribute;
  private count = 0;

  constructor(private readonly most: number) {
    const geometry = new BufferGeometry();
    this.positions = new BufferAttribute(new Float32Array(most * STRIP * 3), 3);
    this.colors = new BufferAttribute(new Float32Array(most * STRIP * 4), 4);
    geometry.setAttribute('position', this.positions.setUsage(DynamicDrawUsage));
    geometry.setAttribute('color', this.colors.setUsage(DynamicDrawUsage));
    geometry.setIndex(stripIndices(most));
    const material = new MeshBasicMaterial({
      vertexColors: true,
      transparent: true,
      depthWrite: false,
      side: DoubleSide,
      forceSinglePass: true,
      fog: false,
    });
    this.mesh = new Mesh(geometry, material);
    this.mesh.name = 'telltales';
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = DRAW_ORDER;
  }

  /** Where the picture is seen from. */
  get eye(): Vector3 {
    return this.mesh.position;
  }

  start({ position }: PerspectiveCamera): void {
    this.eye.copy(position);
    this.count = 0;
  }

  /** `joints` holds x, y and z of each, from the eye. */
  add(joints: Float32Array, { color, opacity, width: [near, far], through }: RibbonLook): void {
    if (this.count === this.most) return;
    const positions = this.positions.array;
    const colors = this.colors.array;
    let at = this.count++ * STRIP;
    for (let k = 0; k < POINTS; k++) {
      blend(joints, DIRECTION, k, scratchAlong);
      blend(joints, CURVE, k, scratchPoint);
      const distance = scratchPoint.length();
      const wide = clamp(LEAST_WIDTH * distance, near, far) * (1 - (NARROWS * k) / (POINTS - 1));
      const across = scratchAlong.cross(scratchPoint).setLength(wide / 2);
      // Nearer to the eye and smaller by as much, it looks the same but hides less.
      const way = through ? Math.max(LEAST_WAY, 1 - through / distance) : 1;
      for (let side = 1; side >= -1; side -= 2) {
        positions[at * 3] = way * (scratchPoint.x + side * across.x);
        positions[at * 3 + 1] = way * (scratchPoint.y + side * across.y);
        positions[at * 3 + 2] = way * (scratchPoint.z + side * across.z);
        colors[at * 4] = color.r;
        colors[at * 4 + 1] = color.g;
        colors[at * 4 + 2] = color.b;
        colors[at * 4 + 3] = opacity;
        at++;
      }
    }
  }

  finish(): void {
    const { mesh, count } = this;
    mesh.visible = count > 0;
    mesh.geometry.setDrawRange(0, count * (POINTS - 1) * 6);
    this.positions.needsUpdate = true;
    this.colors.needsUpdate = true;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
  }
}

function stripIndices(count: number): number[] {
  const steps = POINTS - 1;
  return Array.from({ length: count * steps }, (_, i) => {
    const a = Math.floor(i / steps) * STRIP + 2 * (i % steps);
    return [a, a + 1, a + 2, a + 1, a + 3, a + 2];
  }).flat();
}

function blend(joints: Float32Array, weights: Float32Array, k: number, result: Vector3): void {
  result.set(0, 0, 0);
  for (let j = 0; j <= SEGS; j++) {
    const weight = weights[k * (SEGS + 1) + j]!;
    result.x += weight * joints[3 * j]!;
    result.y += weight * joints[3 * j + 1]!;
    result.z += weight * joints[3 * j + 2]!;
  }
}

/** For each point the weights of all joints, given those of the four about it at a share of the way. */
function curveWeights(fourAt: (share: number) => readonly number[]): Float32Array {
  const weights = new Float32Array(POINTS * (SEGS + 1));
  for (let k = 0; k < POINTS; k++) {
    const from = Math.min(SEGS - 1, Math.floor(k / SMOOTH));
    fourAt(k / SMOOTH - from).forEach((weight, i) => {
      weights[k * (SEGS + 1) + clamp(from + i - 1, 0, SEGS)]! += weight;
    });
  }
  return weights;
}

/** Catmull-Rom. */
function position(t: number): readonly number[] {
  return [
    (-t + 2 * t ** 2 - t ** 3) / 2,
    (2 - 5 * t ** 2 + 3 * t ** 3) / 2,
    (t + 4 * t ** 2 - 3 * t ** 3) / 2,
    (t ** 3 - t ** 2) / 2,
  ];
}

function direction(t: number): readonly number[] {
  return [
    (-1 + 4 * t - 3 * t ** 2) / 2,
    (-10 * t + 9 * t ** 2) / 2,
    (1 + 8 * t - 9 * t ** 2) / 2,
    (3 * t ** 2 - 2 * t) / 2,
  ];
}
