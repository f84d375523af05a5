import type { Material, WebGLProgramParametersWithUniforms } from 'three';
import clothGlow from './clothglow.glsl?raw';

/** The sky's light from which on cloth glows fully. */
const FULL_DAYLIGHT = '0.6';

/** Lets a material's glow fade with the day. */
export function glowByDay(material: Material): void {
  material.onBeforeCompile = addClothGlow;
}

function addClothGlow(shader: WebGLProgramParametersWithUniforms): void {
  shader.fragmentShader = shader.fragmentShader.replace(
    '#include <emissivemap_fragment>',
    `#include <emissivemap_fragment>\n${clothGlow.replace('FULL_DAYLIGHT', FULL_DAYLIGHT)}`,
  );
}
