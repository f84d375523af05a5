import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { buildSailGeometry, NU, NV, shapeSail } from '#world/optimist/sail/cloth';
import { sailYZ } from '#world/optimist/sail/plan';
import { type Cloth, Tie } from './cloth';
import { clothOf } from './modelcloth';

const geometry = buildSailGeometry();
shapeSail(geometry, 0.6, 1, 0, 0);
const drawn = geometry.getAttribute('position').array as Cloth;

test('the cloth read from a model lies where the model has it', () => {
  const read = clothOf([geometry], sailYZ);
  for (const [i, j] of [
    [3, 3],
    [7, 6],
    [11, 9],
  ] as const) {
    const at = (j * NU + i) * 3;
    expect(read[at]).toBeCloseTo(drawn[at]!, 2);
  }
  // Level rows, for sails that are known by their model alone.
  const level = clothOf([geometry]);
  const row = Math.floor(NV / 2) * NU * 3;
  expect(level[row + 1]).toBe(level[row + 3 * (NU - 1) + 1]);
});

test('a yarn that is laid out from its tie follows the cloth in every direction', () => {
  const tie = new Tie(drawn, 0.4, 0.5);
  const from = tie.drape(drawn, 0, 0, new Vector3());
  for (let j = 4; j <= 8; j++) {
    for (let i = 3; i <= 9; i++) {
      const point = new Vector3().fromArray(drawn, (j * NU + i) * 3);
      const laid = tie.drape(drawn, from.z - point.z, point.y - from.y, new Vector3());
      expect(laid.distanceTo(point)).toBeLessThan(0.01);
    }
  }
});
