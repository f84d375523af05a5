/*
 * Adds up the gust patches left in the uniforms and compares the sum with the wind's own gust, at
 * the same moment and at points around the camera.
 */
import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import type { Race } from '#race/sim/race';
import { makeWind } from '#race/sim/wind';
import { makeUniforms } from '#world/scene/uniforms';
import { makeGusts } from './gusts';
import type { Stage } from './piece';

test('the water is darkest and palest where the wind says', () => {
  const view = { camera: new PerspectiveCamera(), uniforms: makeUniforms() };
  const gusts = makeGusts({ view } as unknown as Stage);
  const wind = makeWind(21, { twd: 130, tws: 6, gustK: 1.6 });
  const { uPatches, uPatchCount } = view.uniforms;
  const eye = view.camera.position.set(400, 5, -250);
  gusts.frame({ wind, t: 90 } as Race, 0);
  const painted = (px: number, pz: number) =>
    uPatches.value.slice(0, uPatchCount.value).reduce((sum, { x, y, z, w }) => {
      // A patch has its centre in x and y (the world's z), its radius in z and its strength in w.
      // At two radii q is 4 and exp(-16) is next to nothing, so the cut leaves no step.
      const q = ((px - x) ** 2 + (pz - y) ** 2) / z ** 2;
      return sum + (q < 4 ? w * Math.exp(-q * q) : 0);
    }, 0);
  for (let i = 0; i < 200; i++) {
    // A grid of 20 by 10 points, reaching 190 m to either side of the eye in x and 180 m in z.
    const [x, z] = [eye.x + 20 * (i % 20) - 190, eye.z + 40 * Math.floor(i / 20) - 180];
    // Patches too faint to tell are left out.
    expect(Math.abs(painted(x, z) - wind.at(x, z, 90).gust)).toBeLessThan(0.06);
  }
  gusts.dispose();
  expect(uPatchCount.value).toBe(0);
});
