/*
 * Checks the survey's rules without a card or storage: when it is due, which last line the answers
 * lead to, and how a saved game joins the counters.
 */
import { expect, test } from 'vitest';
import { type Answers, due, endLine, newState, restoreInto, type SurveyState } from './rules';

const MINUTE = 60_000;

// After "Not now" at 3 races the second time comes at 3 + 5 = 8, so 7 is too early even with 99
// minutes played.
test.each<[Partial<SurveyState>, boolean]>([
  [{ races: 2, ms: 14 * MINUTE }, false],
  [{ races: 3 }, true],
  [{ races: 1, ms: 20 * MINUTE }, true],
  [{ races: 7, notNowAt: 3, ms: 99 * MINUTE }, false],
  [{ races: 8, notNowAt: 3 }, true],
  [{ races: 30, notNowAt: 3, askedAgain: true }, false],
  [{ races: 9, done: true }, false],
])('after %j the survey is due: %s', (state, expected) => {
  expect(due({ ...newState(), ...state }, false)).toBe(expected);
  expect(due({ ...newState(), ...state }, true)).toBe(false);
});

// Option 1 of question 2 counts only if question 1 was answered with 1 or higher.
test.each<[Answers, string | null]>([
  [{ 1: [1], 2: [1] }, 'parent'],
  [{ 1: [0], 2: [1] }, null],
  [{ 1: [0], 2: [0, 2] }, 'parent'],
  [{ 1: [3], 2: [0, 4] }, null],
  [{}, null],
])('answers %j end with %s', (answers, line) => {
  expect(endLine(answers)).toBe(line);
});

test('a saved game adds to the counters, and never spoils them', () => {
  const state = { ...newState(), races: 4, ms: 10 };
  restoreInto(state, { races: 2, ms: 500, notNowAt: 2, askedAgain: true });
  expect(state).toEqual({ races: 4, ms: 500, notNowAt: 2, askedAgain: true, done: false });
  // Both '9' and -1 count as 0, so the larger 4 and 500 stay.
  for (const saved of [null, 'x', { races: '9', ms: -1, notNowAt: null, done: 'no' }]) {
    restoreInto(state, saved);
  }
  expect(state).toMatchObject({ races: 4, ms: 500, notNowAt: 2, done: false });
});
