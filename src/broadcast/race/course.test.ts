/*
 * Checks the reckoning behind the race display on small cases that can be followed by hand: flat
 * coordinates, the axis of a leg, laylines, the next mark, the ladder, gaps, and when a race is
 * over. Points are [east, north] in metres, and most cases put the mark at the origin with the
 * wind from north, so the expected numbers can be read straight off. Several cases sit right on a
 * limit, and moving that limit breaks them.
 */
import { describe, expect, test } from 'vitest';
import type { BoardRow, RaceBoard } from '../board';
import { bearing, enu, type Point2, unit } from './flat';
import { gapsMetres } from './gaps';
import { ladderStep, rungOf, rungs } from './ladder';
import { laylines, legAxis, nextMark } from './legs';
import { raceOver, resultStatus } from './outcome';

const MINUTE = 60_000;

/**
 * Only what a case is about needs to be given in `more`, which also wins over the defaults.
 */
function row(boat_id: string, status: string, more: Partial<BoardRow> = {}): BoardRow {
  return { boat_id, name: boat_id.toUpperCase(), status, ...more };
}

/**
 * One digit means less than 0.05 off. A missing point fails too.
 */
function expectPoint(point: Point2 | undefined, [x, y]: Point2) {
  expect(point?.[0]).toBeCloseTo(x, 1);
  expect(point?.[1]).toBeCloseTo(y, 1);
}

test('positions become metres east and north, and bearings run clockwise from north', () => {
  // A thousandth of a degree is 111.32 m northwards, but eastwards that times cos 55°, 63.85 m.
  expectPoint(enu(55, 24)(55.001, 24.001), [63.85, 111.32]);
  const to = (x: number, y: number) => bearing([0, 0], [x, y]);
  expect([to(0, 1), to(1, 0), to(0, -1), to(-1, 0)]).toEqual([0, 90, 180, 270]);
});

// Up to 60° off the wind a leg is "up", from 120° on it is "down", both limits included. Wind 350
// and leg 140 are 150° apart, hence "down", along 350 − 180 = 170. Without wind the leg is its own
// axis.
test.each([
  { twd: 0, leg: 30, kind: 'up', along: 0 },
  { twd: 0, leg: 60, kind: 'up', along: 0 },
  { twd: 0, leg: 90, kind: 'reach', along: 90 },
  { twd: 0, leg: 120, kind: 'down', along: 180 },
  { twd: 350, leg: 140, kind: 'down', along: 170 },
  { twd: null, leg: 45, kind: 'reach', along: 45 },
  { twd: 200, leg: null, kind: 'up', along: 200 },
])('in wind $twd a leg towards $leg is "$kind", measured along $along', ({ twd, leg, kind, along }) => {
  const result = legAxis(twd, leg);
  expect(result?.kind).toBe(kind);
  expectPoint(result?.axis, unit(along));
});

test('without wind there is no axis for an unknown leg, and no laylines', () => {
  expect(legAxis(undefined, null)).toBeNull();
  expect(laylines([0, 0], null, 90, 100)).toEqual([]);
});

test('laylines lie downwind of a windward mark and upwind of a leeward one', () => {
  // `b` is the far end of a line, 100 m from the mark. Upwind each line stands at half the tacking
  // angle of 90°: 100 · cos 45° = 70.7. On the run the two lines change sides.
  const ends = (downwind: boolean) => laylines([0, 0], 0, 90, 100, downwind).map(({ b }) => b);
  const [starboard, port] = ends(false);
  expectPoint(starboard, [70.7, -70.7]);
  expectPoint(port, [-70.7, -70.7]);
  const [starboardRun, portRun] = ends(true);
  expectPoint(starboardRun, [-23.3, 97.2]);
  expectPoint(portRun, [23.3, 97.2]);
});

test('the next mark is one of the course, the finish line, or somewhere unknown', () => {
  const course = {
    marks: [
      { id: 'm1', name: 'Top', lat: 2, lon: 1 },
      { id: 'm2', name: 'Gate' },
    ],
  };
  // The projection swaps the two, so lat 2, lon 1 becomes [1, 2]. [7, 7] stands for the finish
  // line.
  const posOf = (id: string) => {
    const boat = row('a', 'racing', { next: { id, name: '' } });
    return nextMark(boat, course, (lat, lon): Point2 => [lon, lat], [7, 7])?.pos;
  };
  // A mark without a position and one that the course doesn't have still give an answer, with a
  // null position; a boat with no next mark gives null as a whole.
  expect(['m1', 'finish', 'm2', 'gone'].map(posOf)).toEqual([[1, 2], [7, 7], null, null]);
  expect(nextMark(row('a', 'racing'), course, () => 0, 0)).toBeNull();
});

describe('the ladder', () => {
  test('has wider steps on longer courses', () => {
    // Each limit is tried from both sides: 249 has steps of 10, 250 of 25. Lengths that make no
    // sense get 25.
    const sizes = [249, 250, 699, 700, 1599, 1600, 0, -5, null];
    expect(sizes.map(ladderStep)).toEqual([10, 25, 25, 50, 50, 100, 25, 25, 25]);
  });

  test('covers the range with whole steps from the mark', () => {
    // The range is widened to whole steps: −95 / 25 = −3.8 goes down to rung −4, at −100.
    const ladder = rungs([0, 0], [0, 1], -95, 0, 25, 60);
    expect(ladder.map(({ k, along }) => [k, along])).toEqual([
      [-4, -100],
      [-3, -75],
      [-2, -50],
      [-1, -25],
      [0, 0],
    ]);
    expect(ladder[0]).toMatchObject({ a: [60, -100], b: [-60, -100] });
    // 60 m below the mark is −2.4 steps, which belongs to rung −2. The 30 m to the side don't
    // count.
    expect(rungOf([0, 0], [0, 1], [30, -60], 25)).toBe(-2);
  });

  test('ends after 80 rungs, and is empty without a range', () => {
    // Steps of 10 would make some 10,000 rungs here; the 80 kept begin at the far end.
    const long = rungs([0, 0], [0, 1], -100_000, 0, 10, 60);
    expect([long.length, long[0]?.along]).toEqual([80, -100_000]);
    expect(rungs([0, 0], [0, 1], 0, -1, 10, 60)).toEqual([]);
    expect(rungs([0, 0], [0, 1], 0, 100, 0, 60)).toEqual([]);
  });
});

test('gaps are measured along the leg, and by progress to boats on another leg', () => {
  // "first" is the boat the others are measured from; "done" has finished and gets no gap.
  // "legBefore" is 10 m behind along the axis, yet it sails another leg, so progress decides: 1500
  // − 1200 = 300.
  const rows = [
    row('done', 'finished'),
    row('first', 'racing', { leg: 2, progress_m: 1500 }),
    row('behind', 'racing', { leg: 2, progress_m: 900 }),
    row('ahead', 'racing', { leg: 2 }),
    row('legBefore', 'racing', { leg: 1, progress_m: 1200 }),
    row('byBoard', 'racing', { leg: 2, gap_m: 41.5 }),
    row('untold', 'racing', { leg: 2 }),
    row('unseen', 'racing', { leg: 2, gap_m: 10 }),
  ];
  const north: Record<string, number> = {
    first: 100,
    behind: 60,
    ahead: 130,
    legBefore: 90,
    byBoard: 0,
    untold: 0,
  };
  const position = (id: string): Point2 | null => (id in north ? [500, north[id]!] : null);
  // Without an axis the board's own gap is taken, 41.5 rounded to 42, or null if it has none.
  const axisOf = ({ boat_id }: BoardRow) => (/byBoard|untold/.test(boat_id) ? null : legAxis(0, 0));
  // "ahead" is 30 m past the leader, and its gap stops at 0 instead of going negative. "unseen"
  // has no position and is left out, although the board knows its gap.
  expect(Object.fromEntries(gapsMetres(rows, position, axisOf))).toEqual({
    first: 0,
    behind: 40,
    ahead: 0,
    legBefore: 300,
    byBoard: 42,
    untold: null,
  });
  // Without a position for the leader there is nothing to measure from, so nobody gets a gap.
  expect(gapsMetres(rows, (id) => (id === 'first' ? null : [0, 0]), axisOf).size).toBe(0);
});

describe('the race is over', () => {
  // The first finish is at 0, so the minutes of a case count from it. `second` comes 5 minutes
  // later and is listed first in one case: counted from there, 15.1 minutes would be too few.
  const winner = row('a', 'finished', { finish: { t_ms: 0, elapsed_s: 600 } });
  const second = row('b', 'finished', { finish: { t_ms: 5 * MINUTE, elapsed_s: 900 } });
  // Has started too early and not come back, so nobody waits for it; with `ocs_cleared` it is
  // waited for again.
  const early = row('c', 'racing', { ocs: true });
  const cases: { what: string; board: RaceBoard; minutes: number; over: boolean }[] = [
    { what: 'not while nobody has finished', board: { boats: [early] }, minutes: 900, over: false },
    {
      what: 'not while others race',
      board: { boats: [winner, row('d', 'racing')] },
      minutes: 15,
      over: false,
    },
    {
      what: '15 minutes after the first finish',
      board: { boats: [second, winner, row('d', 'racing')] },
      minutes: 15.1,
      over: true,
    },
    { what: 'once the rest started too early', board: { boats: [winner, early] }, minutes: 0, over: true },
    {
      what: 'not while one who came back races',
      board: { boats: [winner, { ...early, ocs_cleared: true }] },
      minutes: 1,
      over: false,
    },
    { what: 'when the board says so', board: { phase: 'finished' }, minutes: 0, over: true },
  ];
  test.each(cases)('$what', ({ board, minutes, over }) => {
    expect(raceOver(board, minutes * MINUTE)).toBe(over);
  });
});

// A finish outweighs an early start, and an early start outweighs racing. Once cleared it no
// longer matters, and the status decides.
test.each([
  [row('a', 'finished', { ocs: true }), 'FIN'],
  [row('a', 'racing', { ocs: true }), 'OCS'],
  [row('a', 'retired', { ocs: true, ocs_cleared: true }), 'DNF'],
  [row('a', 'prestart'), 'DNS'],
])('%o is listed as %s', (boat, listed) => {
  expect(resultStatus(boat)).toBe(listed);
});
