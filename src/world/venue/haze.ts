import { type IUniform, type Material, Mesh, type Object3D, type Scene, ShaderMaterial } from 'three';
import { glsl } from '../scene/glsl';
import haze from './haze.glsl?raw';

const PARS = glsl(`
#include <common>
#include <sunglow>
uniform vec3 uFogColor;
uniform float uFogNear;
uniform float uFogFar;
`);

/** Lets things fade into the sky behind them instead of one fog colour, in a scene whose water does so. */
export function hazeLikeWater(things: Object3D, scene: Scene): void {
  const water = scene.getObjectByName('water');
  if (!(water instanceof Mesh && water.material instanceof ShaderMaterial)) return;
  const { uniforms } = water.material;
  const hazed = new Set<Material>();
  things.traverse((thing) => {
    if (thing instanceof Mesh && !hazed.has(thing.material)) {
      addHaze(thing.material, uniforms);
      hazed.add(thing.material);
    }
  });
}

function addHaze(material: Material, uniforms: Record<string, IUniform>): void {
  const { uSunDir, uSunColor, uGlow, uFogColor, uFogNear, uFogFar } = uniforms;
  const ownPart = material.onBeforeCompile;
  material.onBeforeCompile = (shader, renderer) => {
    ownPart(shader, renderer);
    Object.assign(shader.uniforms, { uSunDir, uSunColor, uGlow, uFogColor, uFogNear, uFogFar });
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', PARS)
      .replace('#include <opaque_fragment>', `#include <opaque_fragment>\n${haze}`)
      .replace('#include <fog_fragment>', '');
  };
  // Programs are told apart by this text, and the function above reads the same for every material.
  material.customProgramCacheKey = () => `haze ${ownPart}`;
}
