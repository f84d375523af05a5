/*
 * Checks how things that don't race are labelled, which of them the flat map lists, and which ids
 * the 3D picture shows. The last two tests each put a buoy close to a course mark and expect it to
 * vanish, as the mark is drawn already.
 */
import { expect, test } from 'vitest';
import { labelOf, objectsOf, rosterOf, shownIds } from './objects';

// "Old Grey Pelican" has just the 16 letters allowed; one more and the kind is shown instead. A
// generic word is kept for a buoy, but not for a coach.
test.each([
  ['coach', 'COACH BOAT', 'Coach'],
  ['coach', 'Old Grey Pelican', 'Old Grey Pelican'],
  ['coach', 'Old Grey Pelican!', 'Coach'],
  ['committee', ' ', 'Committee'],
  ['buoy', 'b1234abcd', 'Buoy'],
  ['buoy', 'buoy', 'buoy'],
] as const)('a %s called "%s" is labelled "%s"', (kind, name, label) => {
  expect(labelOf(kind, name)).toBe(label);
});

test('the flat map shows what does not race once, and no buoy that is a mark', () => {
  // Degrees of latitude in a metre, so that a buoy can be put 8 or 12 m north of the mark, either
  // side of the 10 m limit.
  const metre = 1 / 111_320;
  const buoy = (boat_id: string, metres: number) => ({
    boat_id,
    role: 'buoy',
    lat: 55 + metres * metre,
    lon: 25,
  });
  const roster = rosterOf([
    { boat_id: 'near', role: 'buoy' },
    { boat_id: 'rib', role: 'coach', display_name: 'Rib' },
    { boat_id: 'lost', role: 'coach' },
    { boat_id: 'pier', role: 'station' },
    { boat_id: 'gone', role: 'coach', state: 'removed' },
    { boat_id: 'sailor', role: 'sailor' },
  ]);
  expect([...roster.keys()]).toEqual(['near', 'rib', 'lost']);
  // "near" is offered twice, but is done with after the first time. "lost" has no position from
  // any source.
  const objects = objectsOf({
    others: [buoy('near', 8), buoy('far', 12), { boat_id: 'sailor', role: 'sailor', lat: 55, lon: 25 }],
    roster,
    marks: [{ id: 'm1', name: '1', lat: 55, lon: 25 }],
    posAt: (id) => (id === 'rib' ? { lat: 55, lon: 25.001, cog: 90 } : null),
  });
  expect(objects.map(({ id, name, cog }) => [id, name, cog])).toEqual([
    ['far', '', null],
    ['rib', 'Rib', 90],
  ]);
});

test('the 3D picture shows the board’s boats, those beside the race, and each mark once', () => {
  // "mark" lies 5 m from the course mark, as 3, 4 and 5 make a right triangle. "adrift" has no
  // place and can't be compared, so it stays.
  const places: Record<string, [number, number]> = { mark: [3, 4], buoy: [30, 0] };
  const shown = shownIds({
    roster: [
      { id: 'a', role: 'sailor' },
      { id: 'b', role: 'sailor' },
      { id: 'coach', role: 'coach' },
      { id: 'pier', role: 'station' },
      { id: 'mark', role: 'buoy' },
      { id: 'buoy', role: 'buoy' },
      { id: 'adrift', role: 'buoy' },
    ],
    boatIds: ['a'],
    otherIds: ['mark'],
    markPts: [[0, 0]],
    posOf: (id) => places[id],
  });
  // Sorted because a set keeps the order of insertion, which is not what is tested.
  expect([...shown].sort()).toEqual(['a', 'adrift', 'buoy', 'coach']);
});
