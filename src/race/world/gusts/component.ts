/*
 * Lays a second mesh over the water, on the water's own geometry, and shades it by the gust
 * patches around the camera. Each frame collects the patches within reach, copies them into
 * vectors that the material holds as uniforms, and hides the mesh when there are none.
 */
import { Mesh, ShaderMaterial, Vector4 } from 'three';
import type { GustPatch } from '#race/sim/types';
import { glsl } from '#world/scene/glsl';
import { onlyOnWater } from '#world/scene/onwater';
import type { Piece, Stage } from '../piece';
import fragment from './gusts.frag.glsl?raw';
import vertex from './gusts.vert.glsl?raw';

const MOST_PATCHES = 16;
/** Metres from the camera. */
const REACH = { full: 1500, lite: 900 };
/** Under the tactical lines. */
const DRAW_ORDER = -4;

/** The wind as a sailor reads it: gusts darken the water, lulls leave it smooth and pale. */
export function makeGusts({ view, lite }: Stage): Piece {
  const { uTime, uDown, uSwell } = view.uniforms;
  // The water must be in the scene before this runs. `uWaterAt` gets its position vector itself,
  // not a copy, so it follows when the water moves.
  const water = view.scene.getObjectByName('water') as Mesh;
  // A shader array has a fixed length, so all 16 vectors exist from the start; those past `uCount`
  // keep older values.
  const patches = Array.from({ length: MOST_PATCHES }, () => new Vector4());
  const near: GustPatch[] = [];
  const reach = lite ? REACH.lite : REACH.full;
  const uCount = { value: 0 };
  const material = new ShaderMaterial({
    ...onlyOnWater,
    name: 'gusts',
    defines: { MOST_PATCHES },
    vertexShader: glsl(vertex),
    fragmentShader: glsl(fragment),
    uniforms: {
      uTime,
      uDown,
      uSwell,
      uWaterAt: { value: water.position },
      uReach: { value: reach },
      uPatches: { value: patches },
      uCount,
    },
    // Both surfaces are the same, but for the last digit.
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -4,
  });
  const gusts = new Mesh(water.geometry, material);
  gusts.name = 'gusts';
  gusts.frustumCulled = false;
  gusts.renderOrder = DRAW_ORDER;
  view.scene.add(gusts);

  return {
    frame({ wind, t }) {
      const eye = view.camera.position;
      wind.patchesNear(eye.x, eye.z, t, reach, MOST_PATCHES, near);
      for (let i = 0; i < near.length; i++) {
        const { x, z, r, s } = near[i]!;
        patches[i]!.set(x, z, r, s);
      }
      uCount.value = near.length;
      gusts.visible = near.length > 0;
    },
    // The geometry is still the water's, so only the material is freed.
    dispose() {
      gusts.removeFromParent();
      material.dispose();
    },
  };
}
