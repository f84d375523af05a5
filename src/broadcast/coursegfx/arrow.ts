import {
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  Mesh,
  type PerspectiveCamera,
  ShaderMaterial,
  Vector2,
  Vector3,
} from 'three';
import { glsl } from '#world/scene/glsl';
import { onlyOnWater } from '#world/scene/onwater';
import type { View } from '#world/scene/scene';
import type { ClearPicture } from '../tvs';
import type { CoursePicture } from '../types';
import fragment from './arrow.frag.glsl?raw';
import vertex from './arrow.vert.glsl?raw';

/** Shares of the arrow's length; its middle is 0. */
const SHAFT = { from: -0.5, to: 0.25, halfWidth: 0.045 };
const HEAD = { tip: 0.5, halfWidth: 0.2 };
/** It bends with the waves so many times. */
const PIECES = 24;
/** Over the boats' tracks. */
const ORDER = 2;
/** Seen flatter it is no arrow: the eye's height as a share of its distance. */
const LEAST_PITCH = 0.35;

const scratchEnd = new Vector3();

/** Lies on the water and points where the wind blows to. */
export class WindArrow extends Mesh<BufferGeometry, ShaderMaterial> {
  constructor({ uniforms: { uTime, uDown, uSwell } }: View) {
    const material = new ShaderMaterial({
      ...onlyOnWater,
      name: 'tv-wind-arrow',
      vertexShader: glsl(vertex),
      fragmentShader: fragment,
      uniforms: {
        uTime,
        uDown,
        uSwell,
        uMiddle: { value: new Vector2() },
        uDownwind: { value: new Vector2() },
        uLength: { value: 1 },
      },
      side: DoubleSide,
      depthTest: false,
    });
    super(shape(), material);
    this.name = 'tv-wind-arrow';
    this.frustumCulled = false;
    this.renderOrder = ORDER;
    this.visible = false;
  }

  /** It shows only as a whole: from nearby or behind a panel it would be a white stripe. */
  place(
    wind: CoursePicture['wind'],
    camera: PerspectiveCamera,
    width: number,
    height: number,
    free: ClearPicture | null | undefined,
  ): void {
    this.visible = wind !== null;
    if (!wind) return;
    const { uMiddle, uDownwind, uLength } = this.material.uniforms;
    const to = ((wind.twd + 180) * Math.PI) / 180;
    uMiddle!.value.set(wind.c[0], wind.c[1]);
    uDownwind!.value.set(Math.sin(to), -Math.cos(to));
    uLength!.value = wind.len;
    const { x0, y0, x1, y1 } = free ?? { x0: 0, y0: 0, x1: width, y1: height };
    const isFree = (along: number) => {
      const [x, z] = [wind.c[0] + along * Math.sin(to), wind.c[1] - along * Math.cos(to)];
      const away = camera.position.distanceTo(scratchEnd.set(x, 0, z));
      if (camera.position.y < LEAST_PITCH * away) return false;
      scratchEnd.project(camera);
      const across = ((scratchEnd.x + 1) / 2) * width;
      const down = ((1 - scratchEnd.y) / 2) * height;
      return scratchEnd.z < 1 && across > x0 && across < x1 && down > y0 && down < y1;
    };
    this.visible = isFree(-wind.len / 2) && isFree(wind.len / 2);
  }

  override dispose(): void {
    this.geometry.dispose();
    this.material.dispose();
  }
}

/** Pairs of points across the arrow, from its tail to its tip. */
function shape(): BufferGeometry {
  const points: number[] = [];
  const index: number[] = [];
  const addRun = (from: number, to: number, widthFrom: number, widthTo: number) => {
    for (let i = 0; i <= PIECES; i++) {
      const share = i / PIECES;
      const along = from + (to - from) * share;
      const half = widthFrom + (widthTo - widthFrom) * share;
      const at = points.length / 3;
      points.push(-half, 0, along, half, 0, along);
      if (i < PIECES) index.push(at, at + 1, at + 2, at + 1, at + 3, at + 2);
    }
  };
  addRun(SHAFT.from, SHAFT.to, SHAFT.halfWidth, SHAFT.halfWidth);
  addRun(SHAFT.to, HEAD.tip, HEAD.halfWidth, 0);
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(Float32Array.from(points), 3));
  geometry.setIndex(index);
  return geometry;
}
