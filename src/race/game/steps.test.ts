/*
 * Checks that the number of race steps follows the time that passed and not the number of frames.
 */
import { expect, test } from 'vitest';
import type { Race } from '#race/sim/race';
import { Steps } from './steps';

test('short frames add up, and of a long one only what a frame can sail counts', () => {
  let sailed = 0;
  const race = { step: () => sailed++ } as unknown as Race;
  const steps = new Steps();
  for (let frame = 0; frame < 144; frame++) steps.run(race, 1 / 144);
  expect(Math.abs(sailed - 60)).toBeLessThanOrEqual(1);

  sailed = 0;
  // A quarter of a second is about 15 steps. Ten are sailed and the rest is dropped, so the empty
  // frame after it adds none.
  steps.run(race, 0.25);
  steps.run(race, 0);
  expect(sailed).toBe(10);
});
