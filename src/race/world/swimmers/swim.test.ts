import { expect, test } from 'vitest';
import { CLASSES } from '#race/sim/classes';
import { makeBoat } from '#race/sim/physics';
import { isInWater, swimmerAt } from './swim';

test('a sailor swims from the sail round the stern to the centreboard', () => {
  // Heading north, the mast in the water to starboard.
  const st = { ...makeBoat(100, 50, 0), capsized: 2, heel: 86 };
  const places = [0, 0.15, 0.3, 0.9].map((rec) => {
    const { x, z } = swimmerAt({ ...st, rec }, CLASSES.ilca, { x: 0, z: 0 });
    return [x - 100, z - 50].map((metres) => Number(metres.toFixed(1)) + 0);
  });
  expect(places).toEqual([
    [1.4, 0],
    [0, 2.7],
    [-0.8, 0],
    [-0.8, 0],
  ]);
});

test('an ILCA is righted from its board, an Optimist from the water', () => {
  const inWater = (capsized: number, recPhase: 'swim' | 'board' | null) =>
    [CLASSES.ilca, CLASSES.optimist].map((cls) =>
      isInWater({ ...makeBoat(0, 0, 0), capsized, recPhase }, cls),
    );
  expect(inWater(0, null)).toEqual([false, false]);
  expect(inWater(1, 'swim')).toEqual([true, true]);
  expect(inWater(5, 'board')).toEqual([false, true]);
});
