/*
 * Checks the order in which `pickHome` chooses: live, last watched, own, then listed. A row
 * compares only the id of the pick, undefined when there is none.
 */
import { expect, test } from 'vitest';
import { type HomeChoices, pickHome } from './homepick';

const finished = { id: 'finished', boats: 5, status: 'stopped' };
const resume = { sid: 'watched', at: 1000, uid: 'me' };
/**
 * Each row spoils one field of `finished`, so every condition of a showable session is tested
 * alone.
 */
const unusable = [
  { ...finished, id: 'running', status: 'active' },
  { ...finished, id: 'paused', status: 'paused' },
  { ...finished, id: 'empty', boats: 0 },
  { ...finished, id: 'merged', merged_into: 'other' },
  { ...finished, id: 'deleted', deleted_at: '2026-01-01' },
];

// A stored `uid` must equal the viewer's, and a missing one counts as null: 'me' against null is
// refused, while missing on both sides matches.
test.each<[string, HomeChoices, string | undefined]>([
  [
    'a session on the water first',
    { live: [{ id: 'idle', idle: true }, { id: 'live' }], resume, uid: 'me' },
    'live',
  ],
  ['then what was last watched', { resume, uid: 'me', mine: [finished] }, 'watched'],
  ['by this very viewer', { resume, uid: null, list: [finished] }, 'finished'],
  ['a signed-out visit goes on signed out', { resume: { sid: 'watched', at: 1 } }, 'watched'],
  ['then an own one', { uid: 'me', mine: [{ ...finished, id: 'own' }], list: [finished] }, 'own'],
  ['the newest that can be shown', { mine: unusable, list: [...unusable, finished] }, 'finished'],
  ['none', { list: unusable }, undefined],
])('the front door opens %s', (_, choices, id) => {
  expect(pickHome(choices)?.id).toBe(id);
});
