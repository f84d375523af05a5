/*
 * Checks how activity pieces are looked up by time, how an unusable answer becomes null, and how
 * marks, race line and gates turn into one list of marks and one of lines. The functions under
 * test keep no state, so the tests can run in any order.
 */
import { expect, test } from 'vitest';
import { activityAt, courseItems, loadActivity } from './activity';

const activity = {
  timelines: {
    a: [
      { t0_ms: 0, t1_ms: 10, kind: 'towing', source: 'speed' },
      { t0_ms: 10, t1_ms: 20, kind: 'race', source: 'gun' },
    ],
  },
};

// Both ends of a piece count as inside it, so at 10 both match and the first in the list is taken.
test('where two pieces meet, the earlier one counts', () => {
  expect(activityAt(activity, 'a', 10)?.kind).toBe('towing');
  expect(activityAt(activity, 'a', 11)?.kind).toBe('race');
  expect(activityAt(activity, 'a', 21)).toBeNull();
  expect(activityAt(activity, 'b', 10)).toBeNull();
  expect(activityAt(null, 'a', 10)).toBeNull();
});

test('an activity that cannot be read is not known', async () => {
  const answering = (answer: () => unknown) => ({ json: async <T>() => answer() as T });
  expect(await loadActivity(answering(() => activity))).toBe(activity);
  // An answer without timelines is treated like a failed read.
  expect(await loadActivity(answering(() => ({ bins: [] })))).toBeNull();
  expect(
    await loadActivity(
      answering(() => {
        throw new Error('HTTP 500');
      }),
    ),
  ).toBeNull();
});

// A boat is kept only for a buoy, so the third mark loses b2 but stays for its position. A missing
// name falls back to the id, then to the word mark.
test('marks without a place or a boat are left out', () => {
  const marks = [
    { id: '1', name: 'Windward', lat: 59, lon: 24 },
    { boat_id: 'b1', kind: 'buoy' },
    { id: '3', lat: 59, lon: 24, boat_id: 'b2', kind: 'rounding' },
    { id: '4', name: 'nowhere' },
  ];
  expect(courseItems({ marks }, null, null).marks).toEqual([
    { name: 'Windward', lat: 59, lon: 24, boat: null },
    { name: 'mark', lat: null, lon: null, boat: 'b1' },
    { name: '3', lat: 59, lon: 24, boat: null },
  ]);
});

test('gates win over the race line', () => {
  const line = { aLat: 1, aLon: 2, bLat: 3, bLon: 4 };
  const pin = { lat: 5, lon: 6 };
  const committee = { boat: 'rc' };
  const start = { a: committee, b: pin };
  const kinds = (gates: Parameters<typeof courseItems>[2]) =>
    courseItems(null, line, gates).lines.map(({ kind }) => kind);

  expect(courseItems(null, line, null).lines).toEqual([
    { kind: 'start', a: { lat: 1, lon: 2 }, b: { lat: 3, lon: 4 } },
  ]);
  // A finish that is the same adds no second line.
  expect(courseItems(null, line, { start, finish: 'same' }).lines).toEqual([
    { kind: 'start', a: committee, b: pin },
  ]);
  expect(kinds({ start, finish: { a: pin, b: pin } })).toEqual(['start', 'finish']);
  // Both ends are set, so the race line is not used, yet the first has no longitude and no line
  // can be drawn.
  expect(kinds({ start: { a: { lat: 5 }, b: pin } })).toEqual([]);
  expect(courseItems(null, null, null)).toEqual({ marks: [], lines: [] });
});
