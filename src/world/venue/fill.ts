import { type HemisphereLight, MeshLambertMaterial, type Scene } from 'three';
import fill from './fill.glsl?raw';

/** White light from all around, as a share of the sky light's intensity, which is taken up to a limit. */
const FILL = { share: 0.16, brightestSky: 1.4, withoutSky: 0.2 };

/** What buildings are painted with: vertex colours that keep their own hue in the shade. */
export interface FilledMaterial {
  material: MeshLambertMaterial;
  /** Fits the fill to the scene's sky light; called before each render. */
  follow(scene: Scene): void;
}

export function makeFilledMaterial(): FilledMaterial {
  const uFill = { value: FILL.withoutSky };
  const material = new MeshLambertMaterial({ vertexColors: true });
  material.onBeforeCompile = (shader) => {
    shader.uniforms.uFill = uFill;
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', '#include <common>\nuniform float uFill;')
      .replace('#include <emissivemap_fragment>', `#include <emissivemap_fragment>\n${fill}`);
  };
  let skyLight: HemisphereLight | undefined;
  return {
    material,
    follow(scene) {
      skyLight ??= scene.getObjectByProperty('isHemisphereLight', true) as HemisphereLight | undefined;
      if (skyLight) uFill.value = FILL.share * Math.min(FILL.brightestSky, skyLight.intensity);
    },
  };
}
