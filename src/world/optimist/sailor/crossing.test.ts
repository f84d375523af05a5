/*
 * Steps the crossing state machine through time with a fixed boom angle per stretch, and checks
 * side, phase and kind afterwards. The state is changed in place, so successive runs in a test
 * continue one story.
 */
import { expect, test } from 'vitest';
import type { CrossState } from '../types';
import { type CrossHints, newCross, stepCross } from './crossing';

const DT = 0.02;

function run(state: CrossState, seconds: number, boom: number, hints: CrossHints): CrossState {
  // The small allowance keeps rounding in the summed time from adding a step.
  for (let t = 0; t < seconds - 1e-9; t += DT) stepCross(state, boom, DT, hints);
  return state;
}

test('in a tack the sailor ducks, waits for the boom, and comes up on the new side', () => {
  const state = run(newCross(1), 1.5, 0.2, { want: -0.2 });
  expect(state).toMatchObject({ active: true, kind: 'tack', p: 0.5 });
  run(state, 1, -0.2, { want: -0.2 });
  expect(state).toMatchObject({ active: false, side: -1 });
});

test('a wish taken back early drops the tack, and holds off the next one', () => {
  // After about 0.1 s of resolve, 0.2 s of crossing gives a phase near 0.17, below the 0.3 up to
  // which it can be dropped.
  const state = run(newCross(1), 0.3, 0.2, { want: -0.2 });
  expect(state.active).toBe(true);
  run(state, 0.1, 0.2, { want: 0.2 });
  expect(state).toMatchObject({ active: false, side: 1 });
  run(state, 0.5, 0.2, { want: -0.2 });
  expect(state.active).toBe(false);
});

test('a tack that fails halfway brings the sailor back to the old side', () => {
  const state = run(newCross(1), 1.5, 0.2, { want: -0.2 });
  run(state, 1.5, 0.2, { want: 0.2 });
  expect(state).toMatchObject({ active: false, side: 1 });
});

test('a side that is asked for is taken and kept, though the boom stays where it is', () => {
  const state = run(newCross(1), 1.3, 0.3, { helmSide: -0.2 });
  expect(state).toMatchObject({ active: false, side: -1 });
  run(state, 2, 0.3, { helmSide: -1 });
  expect(state).toMatchObject({ active: false, side: -1 });
  // Called back on the way.
  run(state, 0.3, 0.3, { helmSide: 1 });
  // Turning back at phase 0.25 mirrors it to 0.75, so 0.3 s more completes the way.
  run(state, 1.2, 0.3, { helmSide: -1 });
  expect(state).toMatchObject({ active: false, side: -1 });
});

test('a boom found on the other side starts a crossing in the middle, even while cooling down', () => {
  const state = { ...newCross(1), cool: 1 };
  // The threshold of 0.04 itself does not count as over.
  expect(stepCross(state, -0.04, DT).active).toBe(false);
  expect(stepCross(state, -0.05, DT)).toMatchObject({ active: true, p: 0.5, to: -1 });
});

test('a measured jump sets the phase, whatever the boom does', () => {
  // The 400 ms jump is drawn out to 400 × 1.6 + 400 = 1040 ms, so the phase is 0 at 580 and 1 at
  // 1620.
  const jump = { c0: 900, c1: 1300, mid: 1100, from: 1, to: -1 } as const;
  const at = (state: CrossState, t: number) => stepCross(state, 0.2, DT, { win: { ...jump, t } });
  const state = newCross(1);
  expect(at(state, 580).active).toBe(false);
  expect(at(state, 1100)).toMatchObject({ active: true, p: 0.5, kind: 'gybe' });
  // Steps a copy, so that `state` stays halfway for the last check.
  expect(at({ ...state }, 1620)).toMatchObject({ side: -1, win: false });
  // The playhead jumps elsewhere: the sailor sits where the boom says, not halfway across.
  expect(stepCross(state, 0.2, DT)).toMatchObject({ active: false, side: 1 });
});
