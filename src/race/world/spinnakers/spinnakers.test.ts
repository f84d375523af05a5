import { Object3D } from 'three';
import { expect, test } from 'vitest';
import { CLASSES } from '#race/sim/classes';
import { makeBoat } from '#race/sim/physics';
import { poseKite } from './component';

test('a kite goes up as a streak, fills on the side away from the main, and swings over in a gybe', () => {
  const kite = new Object3D();
  const st = makeBoat(0, 0, 0);
  const pose = (more: object, dt = 10) => {
    poseKite(kite, Object.assign(st, more), CLASSES.platu, dt);
    return kite.position.y + kite.scale.y;
  };
  pose({ spinUp: 0.02, boomSide: 1 });
  expect(kite.visible).toBe(false);
  expect(pose({ spinUp: 0.3 })).toBeCloseTo(3.49);
  expect([kite.visible, kite.scale.x, kite.position.x]).toEqual([true, 0.35, 0]);
  expect(pose({ spinUp: 1 })).toBeCloseTo(9.3);
  expect([kite.scale.x, kite.position.x]).toEqual([expect.closeTo(2.3), expect.closeTo(1)]);
  pose({ boomSide: -1, spinGybe: 3 }, 1 / 60);
  expect(kite.position.x).toBeGreaterThan(0.9);
  pose({});
  expect(kite.position.x).toBeCloseTo(-1);
  pose({ spinUp: 0, shrimp: 2 });
  expect([kite.visible, kite.position.y]).toEqual([true, 0.2]);
});
