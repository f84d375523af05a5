import type { HemisphereLight, Material, Mesh } from 'three';
import fill from './fill.glsl?raw';

/** White light from all around, as a share of the sky light's intensity, which is taken up to a limit. */
const FILL = { share: 0.16, brightestSky: 1.4, withoutSky: 0.2 };

/** Lets a thing keep its own colours in the shade, by as much as the scene's sky is bright. */
export function fillShade<Shown extends Mesh>(mesh: Shown): Shown {
  const uFill = { value: FILL.withoutSky };
  (mesh.material as Material).onBeforeCompile = (shader) => {
    shader.uniforms.uFill = uFill;
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nuniform float uFill;')
      .replace('#include <emissivemap_fragment>', `#include <emissivemap_fragment>\n${fill}`);
  };
  let skyLight: HemisphereLight | undefined;
  const ownPart = mesh.onBeforeRender;
  mesh.onBeforeRender = (renderer, scene, camera, geometry, material, group) => {
    skyLight ??= scene.getObjectByProperty('isHemisphereLight', true) as HemisphereLight | undefined;
    if (skyLight) uFill.value = FILL.share * Math.min(FILL.brightestSky, skyLight.intensity);
    ownPart.call(mesh, renderer, scene, camera, geometry, material, group);
  };
  return mesh;
}
