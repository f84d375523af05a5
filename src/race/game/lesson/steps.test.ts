/*
 * Tests the lesson's steps by feeding `learn` frames of 0.1 s with a scripted wind angle and
 * rudder, and measuring when each step gives way to the next.
 */
import { expect, test, vi } from 'vitest';
import type { Race } from '#race/sim/race';
import { learn, newPupil, STEPS } from './steps';

vi.stubGlobal('matchMedia', () => ({ matches: false }));

const sailing = (twa: number) => ({ me: { st: { twa } }, cls: { noGo: 38 } }) as Race;

/** Seconds until the step is done, steering as told. */
function timeOf(step: number, twaAt: (s: number) => number, rudderAt: (s: number) => number): number {
  // The last frame is not added to `s`, so it ends about 0.1 s short, well within the rounding of
  // the checks.
  const pupil = { ...newPupil(), step };
  let s = 0;
  while (!learn(pupil, sailing(twaAt(s)), rudderAt(s), 0.1)) s += 0.1;
  expect(pupil.step).toBe(step + 1);
  return s;
}

test('steering both ways ends the first step early, and nobody is kept in it', () => {
  expect(
    timeOf(
      0,
      () => 90,
      (s) => (s < 1 ? -1 : 1),
    ),
  ).toBeCloseTo(2.5, 0);
  expect(
    timeOf(
      0,
      () => 90,
      () => 1,
    ),
  ).toBeCloseTo(7, 0);
});

// With a no-go angle of 38, the bow is in below 41 and out above 50.
test('the no-go zone is left behind by sailing into it and out again', () => {
  expect(
    timeOf(
      2,
      (s) => (s > 1 && s < 3 ? 20 : 60),
      () => 0,
    ),
  ).toBeCloseTo(3, 0);
  expect(
    timeOf(
      2,
      () => 60,
      () => 0,
    ),
  ).toBeCloseTo(8, 0);
  expect(STEPS).toHaveLength(4);
});
