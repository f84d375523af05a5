import {
  type Color,
  DoubleSide,
  DynamicDrawUsage,
  InstancedBufferGeometry,
  InstancedInterleavedBuffer,
  InterleavedBufferAttribute,
  Mesh,
  ShaderMaterial,
} from 'three';
import { glsl } from '#world/scene/glsl';
import { onlyOnWater } from '#world/scene/onwater';
import { LAYER_ORDER } from './draworder';
import pixelWide from './pixelwide.glsl?raw';
import { strip } from './strip';
import fragment from './stroke.frag.glsl?raw';
import vertex from './stroke.vert.glsl?raw';
import type { WaterUniforms } from './uniforms';

/** How a line or ring looks. */
export interface Look {
  color: Color;
  alpha: number;
  /** CSS px. */
  width: number;
  /** How much of the opacity is left at the far end. */
  fadesTo?: number;
  /** Metres of a dash with its gap. */
  dash?: number;
}

/** The most lines and rings in a picture; more are left out. */
const ROOM = 200;
/** Each bends with the waves so many times. */
const PIECES = 96;
/** What the shader reads of each, in this order: names and floats. */
const FIELDS = { strokePlace: 4, strokeRadius: 1, strokePaint: 4, strokeLook: 2, strokeDash: 2 };
const FLOATS = Object.values(FIELDS).reduce((sum, size) => sum + size, 0);

/** Lines and rings on the water, of the same width on the screen wherever they lie. */
export class Strokes extends Mesh<InstancedBufferGeometry, ShaderMaterial> {
  private readonly buffer = new InstancedInterleavedBuffer(new Float32Array(ROOM * FLOATS), FLOATS);

  constructor(uniforms: WaterUniforms) {
    const material = new ShaderMaterial({
      ...onlyOnWater,
      name: 'layer-ribbons',
      vertexShader: glsl(pixelWide + vertex),
      fragmentShader: fragment,
      defines: { PIECES },
      uniforms: { ...uniforms },
      side: DoubleSide,
      depthTest: false,
    });
    super(new InstancedBufferGeometry(), material);
    this.name = 'layer-ribbons';
    this.frustumCulled = false;
    this.renderOrder = LAYER_ORDER.strokes;
    this.buffer.setUsage(DynamicDrawUsage);
    let offset = 0;
    for (const [name, size] of Object.entries(FIELDS)) {
      this.geometry.setAttribute(name, new InterleavedBufferAttribute(this.buffer, size, offset));
      offset += size;
    }
    this.geometry.setIndex(strip(PIECES));
    this.begin();
  }

  get drawn(): number {
    return this.geometry.instanceCount;
  }

  /** Begins a new picture. */
  begin(): void {
    this.geometry.instanceCount = 0;
    this.visible = false;
  }

  /** `before` is how much of a longer, dashed line lies before this piece, metres. */
  line(ax: number, az: number, bx: number, bz: number, look: Look, before = 0): void {
    this.write(ax, az, bx, bz, 0, look, look.alpha, before);
  }

  ring({ x, z }: { x: number; z: number }, radius: number, look: Look, alpha = look.alpha): void {
    this.write(x, z, 0, 0, radius, look, alpha, 0);
  }

  override dispose(): void {
    super.dispose();
    this.geometry.dispose();
    this.material.dispose();
  }

  private write(
    ax: number,
    az: number,
    bx: number,
    bz: number,
    radius: number,
    { color, width, fadesTo = 1, dash = 0 }: Look,
    alpha: number,
    before: number,
  ): void {
    if (this.drawn === ROOM) return;
    const { array } = this.buffer;
    let at = this.geometry.instanceCount++ * FLOATS;
    array[at++] = ax;
    array[at++] = az;
    array[at++] = bx;
    array[at++] = bz;
    array[at++] = radius;
    array[at++] = color.r;
    array[at++] = color.g;
    array[at++] = color.b;
    array[at++] = alpha;
    array[at++] = width / 2;
    array[at++] = fadesTo;
    array[at++] = dash;
    array[at] = before;
    this.buffer.needsUpdate = true;
    this.visible = true;
  }
}
