/*
 * Pins how recorded boats are sorted, named, counted and posed, on hand-made rosters and tracks.
 * The roster cases pass bare rows straight to the functions. The track cases share `sample` and
 * `sailing`, which build series in epoch ms that the minute counts and pose lookups then read.
 */
import { expect, test } from 'vitest';
import type { BoatRole, ModelKey, RosterEntry, TrackSample } from '#session/types';
import { busiestMoment, movingPerMinute } from './busy';
import { fleetPoses, poseAt } from './poses';
import { fleetClass, publicName, shortName, splitRoster } from './roster';

const row = (id: string, role: BoatRole = 'sailor') => ({ id, role }) as RosterEntry;
const ids = (rows: RosterEntry[]) => rows.map(({ id }) => id).join('');

test('sailors sail, marks are drawn, the shore is left out', () => {
  const roster = [
    row('a'),
    row('c', 'coach'),
    row('b'),
    row('m', 'buoy'),
    row('j', 'committee'),
    row('s', 'station'),
  ];
  const all = splitRoster(roster);
  expect([all.fleet, all.scenery, all.left].map(ids)).toEqual(['ab', 'mj', 'cs']);
  // Asking for a coach does not bring it in: the role is looked at before the wanted ids, so `c`
  // stays left out.
  const one = splitRoster(roster, ['b', 'c']);
  expect([one.fleet, one.scenery, one.left].map(ids)).toEqual(['b', 'mj', 'acs']);
});

// A tie goes to whichever class comes first in `CLASS_IDS`, and a model without a class counts as
// an optimist, so one motorboat against one ilca gives optimist.
test.each<[ModelKey[], string]>([
  [['ilca', 'optimist', 'ilca', 'optimist'], 'optimist'],
  [['keelboat', 'ilca', 'keelboat'], 'platu'],
  [['motorboat', 'ilca'], 'optimist'],
  [[], 'optimist'],
])('a fleet of %s sails the %s', (models, cls) => {
  expect(fleetClass(models.map((model) => ({ model })))).toBe(cls);
});

test.each([
  ['Heron', '755', 'Heron'],
  ['electric-sloop-42', '755', 'Nr 755'],
  ['electric-sloop-42', 'LTU 70', 'LTU 70'],
  ['electric-sloop-42', 'brisk-lantern-8', 'Boat 3'],
  [' ', '', 'Boat 3'],
])('a boat named “%s” with “%s” on its sail is shown as %s', (name, sail, shown) => {
  expect(publicName({ name, sail }, 3)).toBe(shown);
});

test('a long name is cut to fit', () => {
  expect([shortName('Fourteen chars'), shortName('Fifteen letters')]).toEqual([
    'Fourteen chars',
    'Fifteen lette…',
  ]);
});

const MINUTE = 60_000;
/**
 * `x` is the time in seconds, so a pose's place tells which moment it was read from.
 */
const sample = (t: number, sog: number): TrackSample => ({
  t,
  x: t / 1000,
  z: 0,
  sog,
  cog: 90,
  hdg: 90,
  heel: 9,
  pitch: 0,
});
const sailing = (from: number, to: number, sog = 2) =>
  Array.from({ length: to - from }, (_, i) => sample((from + i) * MINUTE, sog));

test('the busiest stretch is where most boats move; the earlier of equals', () => {
  const fleet = new Map([
    ['a', sailing(10, 15)],
    ['b', [...sailing(12, 15), ...sailing(40, 45)]],
    ['c', sailing(42, 45)],
    ['moored', sailing(0, 60, 0.5)],
  ]);
  // Minutes 10 to 14 sum to 5 + 3 = 8 and so do 40 to 44; only a larger sum replaces the first.
  expect(busiestMoment(fleet, 5)).toBe(10 * MINUTE);
  expect(movingPerMinute(fleet, 11.5 * MINUTE, 15 * MINUTE).map(({ n }) => n)).toEqual([1, 2, 2, 2, 0]);
  expect(busiestMoment(new Map([['moored', sailing(7, 60, 0.5)]]))).toBe(7 * MINUTE);
  expect(busiestMoment(new Map([['a', []]]))).toBeNull();
});

test('a boat is held for a moment where its recording ends, and looked for where the fleet has yet to come', () => {
  const series = [sample(100_000, 2), sample(101_000, 2)];
  expect([poseAt(series, 116_000)?.x, poseAt(series, 126_000), poseAt(undefined, 0)]).toEqual([
    101,
    null,
    null,
  ]);
  const fine = new Map([['a', series]]);
  // Steps of 15 s from 45 s reach the track by 105 s; from −50 s the search ends at 70 s, still
  // too early.
  expect([
    fleetPoses({ fine }, ['a', 'b'], 45_000).length,
    fleetPoses({ fine }, ['a'], -50_000).length,
  ]).toEqual([1, 0]);
});
