/*
 * Checks `layOutCourse` on a small race whose geometry can be worked out by hand. Places are given
 * in scene metres, turned into latitudes and longitudes for the board, and turned back by the same
 * projector inside the code under test. Each test changes a few fields of one shared moment and
 * looks at which pieces are drawn and where.
 */
import { expect, test } from 'vitest';
import { makeProjector } from '#base/geo';
import type { BoardRow, RaceBoard } from '../board';
import type { ScenePoint } from '../types';
import { type CourseMoment, layOutCourse } from './course';

/**
 * Not 0, which would count as a gun not yet set and keep the start line for good.
 */
const GUN = 1_000_000;
const { toXZ, toLatLon } = makeProjector(54.65, 24.93);

/** A line at the origin, a mark 400 m north of it, and another 400 m east of that one. */
const board: RaceBoard = {
  gun_ms: GUN,
  phase: 'racing',
  lines: { start: { ...end('a', -30, 0), ...end('b', 30, 0) }, finish_same: true },
  course: {
    marks: [mark('n', 0, -400), mark('e', 400, -400)],
    entries: [{ id: 's' }, { id: 'n' }, { id: 'e' }],
  },
  boats: [row('first', 1, 'n'), row('last', 1, 'n')],
};
/**
 * Scene z grows to the south, so these two are 190 m and 295 m short of the mark at z = -400.
 */
const boats = new Map<string, ScenePoint>([
  ['first', [20, -210]],
  ['last', [-40, -105]],
]);
const moment: CourseMoment = {
  board,
  t: GUN + 30_000,
  twd: 0,
  training: false,
  toXZ,
  boats,
  boatClass: 'optimist',
};

test('the ladder reaches from the next mark to behind the last boat, and shows where the leader is', () => {
  // The 10 is the step from before; a ladder is drawn, so the leg's own step of 25 replaces it.
  const { picture, step, next } = layOutCourse(moment, 10);
  expect(step).toBe(25);
  expect(next).toMatchObject({ id: 'n', leg: 1 });
  const along = picture.rungs!.map((rung) => rung.along);
  expect(Math.max(...along)).toBeCloseTo(0);
  // The ladder goes one step further back than the last boat: -295 - 25 = -320, well within the
  // limit of 1.3 * 400 = 520 m.
  expect(Math.min(...along)).toBeLessThanOrEqual(-295 - 25);
  expect(picture.rungs!.filter(({ lead }) => lead).map((rung) => rung.along)).toEqual([-200]);
  // To windward of the boats, which come from the south.
  for (const [, [, z]] of picture.lay!) expect(z).toBeGreaterThan(-400);
  // South of the line, as the wind comes from the north: the arrow lies at about x = -140, z =
  // 100.
  expect(picture.wind!.c[1]).toBeGreaterThan(0);
});

test.each<
  [string, Partial<CourseMoment>, { laylines: boolean; ladder: boolean; start: boolean; arrow: boolean }]
>([
  ['a beat', {}, { laylines: true, ladder: true, start: true, arrow: true }],
  [
    'a minute after the gun',
    { t: GUN + 60_000 },
    { laylines: true, ladder: true, start: false, arrow: true },
  ],
  ['a reach', { twd: 90 }, { laylines: false, ladder: true, start: true, arrow: true }],
  ['no wind', { twd: null }, { laylines: false, ladder: true, start: true, arrow: false }],
  ['a training', { training: true }, { laylines: false, ladder: false, start: true, arrow: true }],
  ['no board', { board: null }, { laylines: false, ladder: false, start: false, arrow: true }],
])('%s', (_what, change, drawn) => {
  // At exactly 60 s the start line is already gone, as the comparison is strict. The ladder
  // survives that: without a start to measure from, the course's radius stands in for the leg's
  // length.
  const { picture } = layOutCourse({ ...moment, ...change }, 10);
  const { lay, rungs, start, wind } = picture;
  expect({ laylines: !!lay, ladder: !!rungs, start: !!start, arrow: !!wind }).toEqual(drawn);
});

test('a later leg runs from the mark before it, and the finish shows once somebody is bound for it', () => {
  const onReach = { ...board, boats: [row('first', 2, 'e'), row('last', 1, 'n')] };
  const { picture } = layOutCourse({ ...moment, board: onReach }, 10);
  const { a, b } = picture.rungs![0]!;
  // The leg runs east from `n` to `e` across a north wind, a reach, so the rungs stand square to
  // the leg and both ends share their x.
  expect(a[0]).toBeCloseTo(b[0], 0);
  expect(picture.finish).toBeNull();

  const homeward = layOutCourse({ ...moment, board: { ...board, boats: [row('first', 3, 'finish')] } }, 10);
  // `finish_same` makes the start line the finish, and the target is its middle, the origin.
  expect(homeward.next!.pos![0]).toBeCloseTo(0, 1);
  expect(homeward.picture.finish).toHaveLength(2);
});

/**
 * Computed keys widen to plain strings in TypeScript, hence the assertion.
 */
function end<End extends 'a' | 'b'>(which: End, x: number, z: number) {
  const [lat, lon] = toLatLon(x, z);
  return { [`${which}Lat`]: lat, [`${which}Lon`]: lon } as { [Key in `${End}Lat` | `${End}Lon`]: number };
}

function mark(id: string, x: number, z: number) {
  const [lat, lon] = toLatLon(x, z);
  return { id, name: id.toUpperCase(), lat, lon };
}

function row(id: string, leg: number, next: string): BoardRow {
  return { boat_id: id, name: id, status: 'racing', leg, legs: 3, next: { id: next, name: next } };
}
