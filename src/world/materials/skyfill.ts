import type { Material, WebGLProgramParametersWithUniforms } from 'three';
import skyFill from './skyfill.glsl?raw';

/** White light from all around, as a share of the sky's. */
const SKY_FILL = '0.16';

/** Keeps a material's own colour in the shade. */
export function withSkyFill<T extends Material>(material: T): T {
  material.onBeforeCompile = addSkyFill;
  return material;
}

/** The same for a material with an `onBeforeCompile` of its own, which calls this. */
export function addSkyFill(shader: WebGLProgramParametersWithUniforms): void {
  shader.fragmentShader = shader.fragmentShader.replace(
    '#include <emissivemap_fragment>',
    `#include <emissivemap_fragment>\n${skyFill.replace('SKY_FILL', SKY_FILL)}`,
  );
}
