/*
 * Poses the sheet of water at many fillings and heels, and checks that each corner, in the boat's
 * frame, stays below the gunwale and inside the hull.
 */
import { Mesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { HL, station } from '#world/optimist/hull/lines';
import { poseBilge } from './component';
import { bilgeGeometry, WATER } from './surface';

test('however full and however heeled, the water stays in the boat', () => {
  const sheet = new Mesh(bilgeGeometry());
  const points = sheet.geometry.getAttribute('position');
  const corner = new Vector3();
  for (let water = 0.05; water <= 1; water += 0.05) {
    for (let heel = -60; heel <= 60; heel += 10) {
      poseBilge(sheet, { water, heel, capsized: 0 });
      sheet.updateMatrixWorld();
      for (let i = 0; i < points.count; i++) {
        corner.fromBufferAttribute(points, i).applyMatrix4(sheet.matrixWorld);
        expect(corner.y).toBeLessThanOrEqual(WATER.rail + 0.001);
        // The sheet's corners lie at z = t * HL, so dividing by HL gives back the station to
        // compare with.
        expect(Math.abs(corner.x)).toBeLessThan(station(corner.z / HL).bs);
      }
    }
  }
});
