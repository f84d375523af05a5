/*
 * Feeds `cleanList` raw rows, broken ones included, and checks which group each lands in, what
 * `applyHiding` then folds away, and which names count as test runs. Lists are compared as strings
 * of ids, so a wrong group and a wrong order both show.
 */
import { expect, test } from 'vitest';
import { applyHiding, cleanList, isSailWith } from './rows';

/**
 * Takes two-digit hours only, since nothing pads them.
 */
const at = (hour: number) => `2026-07-04T${hour}:00:00Z`;
const ids = (rows: readonly { id: string }[]) => rows.map(({ id }) => id).join(' ');

test('a list in its groups, newest first, whatever the service has in it', () => {
  const groups = cleanList([
    { id: 'old', boats: 3, started_at: at(10), status: 'stopped' },
    { id: 'new', boats: 3, started_at: at(12), last_activity: at(13), join_code: 'CODE' },
    { id: 'undated', boats: 1, started_at: 'soon', name: { surprise: true } },
    { id: 'pinned', pinned: true, boats: 0, started_at: at(11) },
    { id: 'nobody', started_at: at(11) },
    { id: 'racing', status: 'active', started_at: at(10) },
    { id: 'ashore', status: 'paused', started_at: at(11) },
    { id: 'merged', merged_into: 'old', boats: 3 },
    { id: 'deleted', deleted_at: at(10), boats: 3 },
    { boats: 3 },
    null as never,
  ]);
  expect(ids(groups.live)).toBe('ashore racing');
  // By start: 12, 11 and 10 o'clock, then the unreadable date, which sorts as 0. The pinned one is
  // here in spite of its 0 boats.
  expect(ids(groups.past)).toBe('new pinned old undated');
  expect(ids(groups.empty)).toBe('nobody');
  // Without a name the join code stands in, and without a stop time the last activity is the end.
  expect(groups.past[0]).toMatchObject({ name: 'CODE', end: Date.parse(at(13)) });
  expect(groups.past[3]).toMatchObject({ name: 'session', start: null });
  expect(cleanList(undefined)).toEqual({ live: [], past: [], empty: [] });
});

test('what is folded away, and what stays because it is on show', () => {
  const row = (id: string, more: object) => ({ id, boats: 1, ...more });
  const sail = { name: 'SAIL WITH science' };
  const groups = cleanList([
    row('plain', {}),
    row('sail', sail),
    row('hidden', { hidden: true }),
    row('both', { hidden: true, ...sail }),
    row('shown', { hidden: true, ...sail }),
  ]);
  const hide = (more: object) => {
    const { past, nSail, nHidden } = applyHiding(groups, { keepId: 'shown', ...more });
    return [ids(past), nSail, nHidden];
  };
  // A row that is both hidden and a test run counts as hidden only, so the counts are 1 and 2. The
  // kept row is in neither.
  expect(hide({})).toEqual(['plain shown', 1, 2]);
  expect(hide({ hideSail: false })).toEqual(['plain sail shown', 1, 2]);
  // Being hidden decides first: "both" comes back although test runs are still left out.
  expect(hide({ showHidden: true })).toEqual(['plain hidden both shown', 1, 2]);
});

test.each([
  ['  Sail with science', true],
  ['sail with', true],
  ['Sail without', false],
  ['Sailwith me', false],
  [null, false],
])('a phone’s test run: %s', (name, expected) => expect(isSailWith(name)).toBe(expected));
