/*
 * Builds a sail's standard material and patches its fragment shader when three.js compiles it. The
 * patch adds the sky fill, a print that reads the right way round on both faces, and the
 * translucency code with its sun uniforms.
 */
import {
  Color,
  DoubleSide,
  MeshStandardMaterial,
  Vector3,
  type WebGLProgramParametersWithUniforms,
} from 'three';
import { addSkyFill } from '../../materials/skyfill';
import { colorKey } from '../parts/cache';
import { ORANGE } from '../parts/palette';
import type { ColorLike } from '../types';
import translucency from './cloth.glsl?raw';
import { sailTexture } from './print';

/** Read by every sail; whoever draws the boats writes them once a frame. */
export const SAIL_UNIFORMS = {
  /** Toward the sun, in the camera's view space. */
  uSunView: { value: new Vector3(0, 1, 0) },
  uSunTint: { value: new Color(1, 0.96, 0.86) },
};

/** The material of one boat's printed sail; its owner releases it and its `map`. */
export function makeSailMaterial(
  number: string | number = '755',
  accent: ColorLike = ORANGE,
  { nation = 'LTU', size = 512 }: { nation?: string; size?: number } = {},
): MeshStandardMaterial {
  // A number of 0 or an empty string both give a sail without a number.
  const material = new MeshStandardMaterial({
    map: sailTexture({ number: number ? String(number) : '', accent: cssColor(accent), nation, size }),
    roughness: 0.78,
    side: DoubleSide,
    emissive: 0xffffff,
    emissiveIntensity: 0,
  });
  material.onBeforeCompile = shadeCloth;
  return material;
}

function shadeCloth(shader: WebGLProgramParametersWithUniforms): void {
  addSkyFill(shader);
  // Copies references to the `{ value }` holders, so later writes must go through `value`; a
  // replaced holder would not reach shaders already compiled.
  Object.assign(shader.uniforms, SAIL_UNIFORMS);
  // `replace` leaves the source unchanged if an include is not found, so these names must match
  // three.js's chunks exactly.
  shader.fragmentShader = shader.fragmentShader
    .replace('#include <common>', '#include <common>\nuniform vec3 uSunView;\nuniform vec3 uSunTint;')
    .replace('#include <map_fragment>', PRINT_READABLE_FROM_BEHIND)
    .replace('#include <emissivemap_fragment>', `#include <emissivemap_fragment>\n${translucency}`);
}

/**
 * Seen from behind, u = 0.2 samples the print at 0.8, which undoes the mirroring.
 */
const PRINT_READABLE_FROM_BEHIND = `
  diffuseColor *= texture2D(map, gl_FrontFacing ? vMapUv : vec2(1.0 - vMapUv.x, vMapUv.y));`;

function cssColor(color: ColorLike): string {
  // Padding keeps leading zeros: 0x06263a becomes '#06263a', not '#6263a'.
  return typeof color === 'string' ? color : `#${colorKey(color).toString(16).padStart(6, '0')}`;
}
