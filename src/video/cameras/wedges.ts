/*
 * Draws the sight of the cameras as one instanced mesh: a single flat grid is shared, and two
 * per-instance attributes carry each camera's place and paint to the shaders. For a new picture
 * the caller runs `begin`, then `paint` once per camera, at most MOST_CAMERAS times, since the
 * arrays hold no more.
 */
import {
  type Color,
  DoubleSide,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  PlaneGeometry,
  ShaderMaterial,
} from 'three';
import { LAYER_ORDER } from '#views/onwater/draworder';
import { glsl } from '#world/scene/glsl';
import { onlyOnWater } from '#world/scene/onwater';
import type { View } from '#world/scene/scene';
import { type ActiveCamera, MOST_CAMERAS, SIGHT_M } from './active';
import fragment from './wedge.frag.glsl?raw';
import vertex from './wedge.vert.glsl?raw';

/** Pieces across and along, so that it bends with the waves. */
const PIECES = { across: 14, along: 24 };
const DEG = Math.PI / 180;

/** What the cameras see, painted on the water. */
export class Wedges extends Mesh<InstancedBufferGeometry, ShaderMaterial> {
  private readonly places = perWedge();
  private readonly paints = perWedge();

  constructor({ uTime, uDown, uSwell }: View['uniforms']) {
    const material = new ShaderMaterial({
      ...onlyOnWater,
      name: 'camera-wedges',
      vertexShader: glsl(vertex),
      fragmentShader: fragment,
      defines: { SIGHT_M: SIGHT_M.toFixed(1) },
      uniforms: { uTime, uDown, uSwell },
      side: DoubleSide,
      depthTest: false,
    });
    super(new InstancedBufferGeometry(), material);
    // After the shift x runs from -1 to 1 and y from 0 to 1, the same for every wedge.
    const sight = new PlaneGeometry(2, 1, PIECES.across, PIECES.along).translate(0, 0.5, 0);
    this.geometry.setIndex(sight.index);
    this.geometry.setAttribute('position', sight.getAttribute('position'));
    this.geometry.setAttribute('wedgePlace', this.places);
    this.geometry.setAttribute('wedgePaint', this.paints);
    this.name = 'camera-wedges';
    // The geometry's bounds know only the small shared grid, not where the instances stand, so
    // culling by them could drop wedges that are in sight.
    this.frustumCulled = false;
    this.renderOrder = LAYER_ORDER.strokes;
    this.begin();
  }

  /** Begins a new picture. */
  begin(): void {
    this.geometry.instanceCount = 0;
  }

  paint({ x, z, az, clip, opacity }: ActiveCamera, { r, g, b }: Color): void {
    const i = this.geometry.instanceCount++;
    // The shader gets radians: a field of view of 60° is stored as a half angle of about 0.52.
    this.places.setXYZW(i, x, z, az * DEG, (clip.hfov_deg / 2) * DEG);
    this.paints.setXYZW(i, r, g, b, opacity);
    this.places.needsUpdate = this.paints.needsUpdate = true;
  }
}

function perWedge(): InstancedBufferAttribute {
  return new InstancedBufferAttribute(new Float32Array(4 * MOST_CAMERAS), 4).setUsage(DynamicDrawUsage);
}
