import {
  type Camera,
  DoubleSide,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  ShaderMaterial,
  Vector2,
  Vector3,
} from 'three';
import { smooth } from '#base/numbers';
import { mulberry32 } from '#base/rng';
import { glsl } from '#world/scene/glsl';
import { onlyOnWater } from '#world/scene/onwater';
import { LAYER_ORDER } from '../onwater/draworder';
import pixelWide from '../onwater/pixelwide.glsl?raw';
import { strip } from '../onwater/strip';
import type { WaterUniforms } from '../onwater/uniforms';
import { bearingVec } from './layermath';
import fragment from './streak.frag.glsl?raw';
import vertex from './streak.vert.glsl?raw';

/** The same field at every visit. */
const SEED = 12_345;

/** How fast streaks drift, as a share of the wind and up to a wind of so many m/s. */
const DRIFT = { share: 0.55, upTo: 14 };
/** Streaks that drifted farther, metres, start over: the shader's numbers would be too coarse to move them smoothly. */
const FARTHEST_DRIFT = 100_000;

/** The square of water that has streaks is at least so wide, metres. It doubles until the camera's height is within
 *  these shares of its width, and its middle lies up to another share of it ahead of the camera. */
const SQUARE = { least: 140, height: { least: 1 / 16, most: 1 / 6 }, ahead: 0.3 };
/** From higher up one sees the course, not the breeze: there they fade away, metres. */
const FADES = { from: 150, to: 450 };
/** Lengths hold for a square of this side. */
const COMMON_SIDE = 160;
/** A streak bends with the waves so many times. */
const PIECES = 10;

const scratchEye = new Vector3();
const scratchView = new Vector3();

/** Dashes that drift over the water with the wind. */
export class Streaks extends Mesh<InstancedBufferGeometry, ShaderMaterial> {
  private side = SQUARE.least;
  private readonly downwind: [number, number] = [0, 0];

  constructor(
    uniforms: WaterUniforms,
    readonly amount: number,
  ) {
    const material = new ShaderMaterial({
      ...onlyOnWater,
      name: 'layer-streaks',
      vertexShader: glsl(pixelWide + vertex),
      fragmentShader: fragment,
      defines: { PIECES },
      uniforms: {
        ...uniforms,
        uCentre: { value: new Vector2() },
        uSide: { value: COMMON_SIDE },
        uDrift: { value: new Vector2() },
        uDownwind: { value: new Vector2() },
        uLength: { value: 1 },
        uOpacity: { value: 1 },
      },
      side: DoubleSide,
      depthTest: false,
    });
    super(new InstancedBufferGeometry(), material);
    this.name = 'layer-streaks';
    this.frustumCulled = false;
    this.renderOrder = LAYER_ORDER.streaks;
    this.visible = false;
    const seeds = Float32Array.from({ length: 3 * amount }, mulberry32(SEED));
    this.geometry.setAttribute('streakSeed', new InstancedBufferAttribute(seeds, 3));
    this.geometry.setIndex(strip(PIECES));
    this.geometry.instanceCount = amount;
  }

  drift(twd: number, mps: number, dt: number): void {
    const metres = DRIFT.share * Math.min(DRIFT.upTo, mps) * dt;
    const [x, z] = bearingVec(twd + 180, this.downwind);
    const drift = this.material.uniforms.uDrift!.value as Vector2;
    drift.set(drift.x + x * metres, drift.y + z * metres);
    if (Math.max(Math.abs(drift.x), Math.abs(drift.y)) > FARTHEST_DRIFT) drift.set(0, 0);
  }

  showBefore(camera: Camera, twd: number, mps: number): void {
    const { uCentre, uSide, uDownwind, uLength, uOpacity } = this.material.uniforms;
    const eye = scratchEye.setFromMatrixPosition(camera.matrixWorld);
    this.fitSide(eye.y);
    const { side } = this;
    const view = camera.getWorldDirection(scratchView);
    const level = Math.hypot(view.x, view.z);
    const ahead = view.y < 0 ? (eye.y * level) / -view.y : Infinity;
    const share = Math.min(ahead, SQUARE.ahead * side) / Math.max(level, 1e-6);
    (uCentre!.value as Vector2).set(eye.x + share * view.x, eye.z + share * view.z);
    (uDownwind!.value as Vector2).fromArray(bearingVec(twd + 180, this.downwind));
    uSide!.value = side;
    uLength!.value = (Math.max(1.5, 0.7 * mps) * side) / COMMON_SIDE;
    uOpacity!.value = Math.min(0.75, 0.25 + mps / 14) * smooth(FADES.to, FADES.from, eye.y);
    this.visible = eye.y < FADES.to;
  }

  override dispose(): void {
    super.dispose();
    this.geometry.dispose();
    this.material.dispose();
  }

  private fitSide(height: number): void {
    const { least, height: shares } = SQUARE;
    while (height > shares.most * this.side) this.side *= 2;
    while (this.side > least && height < shares.least * this.side) this.side /= 2;
  }
}
