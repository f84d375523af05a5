/*
 * Checks what `readBoard` keeps of good, damaged and useless answers, and whose names the boats
 * end up with.
 */
import { expect, test } from 'vitest';
import { readBoard } from './readboard';

/**
 * Only b1 has a viewer's name; b2 below has no name at all and is called by its id.
 */
const called: Record<string, string> = { b1: 'Seagull' };
const nameOf = (id: string) => called[id] ?? null;

test('a board is taken as it is, with the viewer’s names', () => {
  const boats = [
    { boat_id: 'b1', name: 'LTU 1', status: 'racing', rank: 1, next: { id: 'w', name: 'Windward' } },
  ];
  const events = [{ kind: 'finish', t_ms: 5, boat: 'b1', name: 'LTU 1', place: 1 }];
  // A null ladder is no record, so it is missing from the result.
  const board = { t_ms: 1e12, phase: 'racing', boats, events, ladder: null };
  expect(readBoard({ training: false, board }, nameOf)).toEqual({
    training: false,
    board: {
      t_ms: 1e12,
      phase: 'racing',
      boats: [{ ...boats[0], name: 'Seagull' }],
      events: [{ ...events[0], name: 'Seagull' }],
    },
  });
});

test('of a spoilt board the sound part is left, and nobody has finished without a time', () => {
  // The first three have no usable `boat_id` and go. Of b2 the rank is beyond 1e7, the gap is no
  // number, and a finish with text for its time is dropped whole, which turns the status to
  // unknown.
  const boats = [
    null,
    'b0',
    { status: 'racing' },
    { boat_id: 'b2', status: 'finished', finish: { t_ms: 'NaN', elapsed_s: 3 }, rank: 1e300, gap_m: {} },
  ];
  // A latitude of 1e9 costs the start line all four coordinates, while the flag beside it stays.
  const lines = { start: { aLat: 1e9, aLon: 2, bLat: 3, bLon: 4 }, finish_same: true };
  const course = { marks: [{ id: 'w', name: 'Windward', lat: null, lon: 2 }], entries: 'none' };
  expect(readBoard({ board: { t_ms: 7, boats, lines, course } }, nameOf)!.board).toEqual({
    t_ms: 7,
    boats: [{ boat_id: 'b2', name: 'b2', status: 'unknown' }],
    lines: { finish_same: true },
    course: { marks: [] },
    events: undefined,
  });
});

test.each([null, '<!doctype html>', [], {}, { board: { boats: [] } }, { board: { t_ms: 1, boats: 'all' } }])(
  'no board: %j',
  (answer) => {
    expect(readBoard(answer, nameOf)).toBeNull();
  },
);
