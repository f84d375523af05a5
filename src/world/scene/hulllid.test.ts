/*
 * Shoots vertical rays at the lid of a real hull and compares the heights at which they hit.
 */
import { Raycaster, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { hullFor } from '../optimist/hull';
import { makeHullLid } from './hulllid';

test('a lid covers the whole hull at its gunwale, seen from above only', () => {
  const lid = makeHullLid(hullFor(1).shell);
  // Starts one metre above or below and yields undefined on a miss; the raycaster skips faces
  // turned away from it.
  const hit = (x: number, z: number, from: 1 | -1) =>
    new Raycaster(new Vector3(x, from, z), new Vector3(0, -from, 0)).intersectObject(lid)[0]?.point.y;
  expect(hit(0.05, 0.01, 1)).toBeCloseTo(0.27, 2);
  expect(hit(-0.45, -1.1, 1)).toBeCloseTo(0.284, 2);
  expect(hit(0.36, 1.14, 1)).toBeCloseTo(0.367, 2);
  expect(hit(0.6, 0, 1)).toBeUndefined();
  expect(hit(0.05, 0.01, -1)).toBeUndefined();
});
