import { hypot, smooth } from '#base/numbers';
import type { GustPatch } from '#race/sim/types';
import { PATCH_DRIFT, TILE } from '#race/sim/wind';
import { MOST_PATCHES } from '#world/scene/uniforms';
import type { Piece, Stage } from './piece';

/** Metres from the camera. At half a tile the wind's patches come round again on the other side: they are gone by then. */
const SEEN = { fades: 500, ends: TILE / 2 };

/** The wind as a sailor reads it: tells the water where to be dark with gusts, and where pale and smooth. */
export function makeGusts({ view }: Stage): Piece {
  const { uPatches, uPatchCount, uPatchDrift } = view.uniforms;
  const near: GustPatch[] = [];
  return {
    frame({ wind, t }) {
      const eye = view.camera.position;
      wind.patchesNear(eye.x, eye.z, t, SEEN.ends, MOST_PATCHES, near);
      for (let i = 0; i < near.length; i++) {
        const { x, z, r, s } = near[i]!;
        const distance = hypot(x - eye.x, z - eye.z);
        uPatches.value[i]!.set(x, z, r, s * (1 - smooth(SEEN.fades, SEEN.ends, distance)));
      }
      uPatchCount.value = near.length;
      uPatchDrift.value = PATCH_DRIFT * wind.tws0 * t;
    },
    dispose() {
      uPatchCount.value = 0;
    },
  };
}
