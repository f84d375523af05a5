import type { Mesh, MeshLambertMaterial } from 'three';
import crags from './crags.glsl?raw';

/** Breaks up mountainsides, which the ground's own points are too far apart to draw; level land stays plain. */
export function addCrags(ground: Mesh): Mesh {
  const material = ground.material as MeshLambertMaterial;
  const ownPart = material.onBeforeCompile;
  material.onBeforeCompile = (shader, renderer) => {
    ownPart(shader, renderer);
    shader.vertexShader = shader.vertexShader
      .replace('#include <common>', '#include <common>\nvarying vec3 vGround;\nvarying float vLevel;')
      .replace('#include <begin_vertex>', '#include <begin_vertex>\nvGround = position;\nvLevel = normal.y;');
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <common>', `#include <common>\n${crags}`)
      .replace(
        '#include <color_fragment>',
        '#include <color_fragment>\ndiffuseColor.rgb = addCrags(diffuseColor.rgb);',
      );
  };
  return ground;
}
