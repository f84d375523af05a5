/*
 * Checks which boats the filter leaves out, and how the "race" choice behaves before and after the
 * activity is known. A plain object takes the place of the page, and its `apply` does nothing, so
 * the tests look only at the resulting sets.
 */
import { expect, test } from 'vitest';
import type { Activity, Pose, RosterEntry } from '#session/types';
import type { ReplayPage } from '../page';
import { BoatFilter, nearestIds } from './filter';

test('the nearest boats, the first of the list among equals; nobody around a boat that is nowhere', () => {
  const places = new Map([
    ['far', { x: 90, z: 0 }],
    ['me', { x: 0, z: 0 }],
    ['west', { x: -10, z: 0 }],
    ['east', { x: 10, z: 0 }],
    ['south', { x: 0, z: 20 }],
  ]);
  // West and east are equally far, 10² = 100 each, so the order of the map decides and west wins.
  expect([...nearestIds('me', places, 1)]).toEqual(['me', 'west']);
  expect([...nearestIds('me', places, 3)]).toEqual(['me', 'west', 'east', 'south']);
  expect([...nearestIds('ashore', places, 3)]).toEqual(['ashore']);
});

/** Boats in a row, 10 m apart; the last is the committee's. */
function fleetOf(filter: string, activity: Activity | null = null) {
  const roster = ['a', 'b', 'c', 'd', 'e', 'f', 'club'].map((id) => ({
    id,
    role: id === 'club' ? 'committee' : 'sailor',
  })) as RosterEntry[];
  // The committee's id is not in the string of letters, so `indexOf` gives −1 and it lies at x =
  // −10.
  const page = {
    url: { filter },
    roster,
    my: roster[0],
    clock: { t: 0 },
    activity,
    tracks: { sample: (id: string) => ({ x: 10 * 'abcdef'.indexOf(id), z: 0 }) as Pose },
    hidden: { byViewer: new Set(['b']), filteredOut: new Set<string>(), apply() {} },
  };
  return { page, filter: new BoatFilter(page as unknown as ReplayPage) };
}

test('a filter leaves out neither the own boat nor the committee’s, and passes over hidden ones', () => {
  const { page, filter } = fleetOf('near3');
  // From a at 0, the hidden b is no neighbour, so c, d and e are the three nearest. That leaves b
  // and f out.
  expect([...page.hidden.filteredOut]).toEqual(['b', 'f']);
  page.my = page.roster.at(-1);
  // From 55, the nearest are f at 5 m, e at 15 m and d at 25 m.
  page.tracks.sample = (id) => ({ x: id === 'club' ? 55 : 10 * 'abcdef'.indexOf(id), z: 0 }) as Pose;
  filter.apply();
  expect([...page.hidden.filteredOut]).toEqual(['a', 'b', 'c']);
});

test('"race" waits for what the boats did, and gives way where none raced', () => {
  const raced = (kind: string) => ({ timelines: { c: [{ t0_ms: 0, t1_ms: 1, kind, source: 'course' }] } });
  const { page, filter } = fleetOf('race');
  expect([page.url.filter, filter.inForce, page.hidden.filteredOut.size]).toEqual(['race', 'all', 0]);
  page.activity = raced('race');
  filter.activityCame();
  expect([...page.hidden.filteredOut]).toEqual(['b', 'd', 'e', 'f']);
  page.activity = raced('transit');
  filter.activityCame();
  // With the activity known and nobody racing, the choice itself falls back to "all", not just its
  // effect.
  expect([page.url.filter, page.hidden.filteredOut.size]).toEqual(['all', 0]);
  expect(fleetOf('nonsense').page.url.filter).toBe('all');
});
