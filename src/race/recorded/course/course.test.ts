/*
 * Lays courses from small session records and checks their legs, line ends and finish, then what
 * is done with a course: moving the marks that boats carry, guessing progress across a hole in a
 * recording, and placing the player's boat beside the fleet. Positions can be read straight off
 * the coordinates, because x is the longitude and z the negated latitude: a mark at lat 80 lies at
 * z -80, to the north.
 */
import { describe, expect, test } from 'vitest';
import { CLASSES } from '#race/sim/classes';
import { makeProgress } from '#race/sim/course';
import type { Point, RecordedPose } from '#race/sim/types';
import type { Gates } from '#session/activity';
import type { TrackSample } from '#session/types';
import { CarriedMarks } from './carried';
import { guessProgress } from './holes';
import { type CourseWish, courseFromSession } from './laid';
import { gunOf, lineEnds, type RaceSetup } from './setup';
import { spawnBeside } from './spawn';

const cls = CLASSES.optimist;
/** A degree is a metre, north up. */
const wish: CourseWish = { toXZ: (lat, lon) => [lon, -lat], boatAt: () => null, twd: 0, cls };
const mark = (id: string, lat: number, lon = 0, more = {}) => ({
  id,
  name: `The ${id} mark`,
  lat,
  lon,
  ...more,
});
const line = { aLat: 0, aLon: -10, bLat: 0, bLon: 10 };
const lay = (setup: Partial<RaceSetup>, more: Partial<CourseWish> = {}) =>
  courseFromSession(
    { course: { marks: [mark('m1', 80)] }, line, gates: null, ...setup },
    { ...wish, ...more },
  );

describe('a session’s course', () => {
  test('is sailed in its own order, every lap, to where it was set to finish', () => {
    const marks = [mark('m1', 80), mark('m2', 10, 5, { rounding: 'stbd' })];
    const sequence = ['start', 'm1', 'gone', 'm2', 'm1', 'finish'];
    const course = lay({ course: { marks, sequence, laps: 2 } })!;
    // Ids that belong to no placed mark, here start, gone and finish, are skipped. The start leg
    // already aims at the first mark, hence k0 twice; each lap then adds k0 k1 k0.
    expect(course.legs.map(({ target }) => target).join(' ')).toBe('k0 k0 k1 k0 k0 k1 k0 line');
    expect(course.legs.slice(1, 3).map(({ side, dir }) => `${side} ${dir}`)).toEqual([
      'port up',
      'stbd down',
    ]);
    expect(course.len.slice(0, 2)).toEqual([0, 80]);
    expect([course.marks['k0']!.name, course.marks['pin']!.x]).toEqual(['The m1 mark', -10]);
    // Sailed the other way, the line's other end is the pin.
    const south = lay({ course: { marks: [mark('m1', -80)] } })!;
    // With the first mark to the south, the course looks toward +z and its right-hand side is
    // west, so the end at x 10 becomes the pin.
    expect([south.marks['pin']!.x, south.u[1]]).toEqual([10, 1]);
  });

  // Each row spoils one part of a course that could otherwise be laid. The short line measures 2.5
  // m, less than the 3 m needed, and an empty sequence still counts as an order, so no mark is
  // left to round.
  test.each<[string, Partial<RaceSetup>, Partial<CourseWish>?]>([
    ['a line', { line: null }],
    ['a line long enough', { line: { ...line, bLon: -7.5 } }],
    ['marks', { course: { marks: [] } }],
    ['a mark that lies anywhere', { course: { marks: [{ id: 'm1', lat: 1e300, lon: 0 }] } }],
    ['an order', { course: { marks: [mark('m1', 80)], sequence: [] } }],
  ])('is none without %s', (_, setup) => {
    expect(lay(setup)).toBeNull();
  });

  test('lies where the boats are that carry it', () => {
    const end = (boat: string) => ({ boat, lat: 50, lon: 50 });
    const gates: Gates = { start: { a: end('pin'), b: end('away') }, finish: null };
    const boatAt = (id: string): Point | null => (id === 'pin' ? { x: 30, z: -50 } : null);
    const course = lay({ gates }, { boatAt })!;
    // The boat called away has no position, so that end falls back on its own lon of 50. Without a
    // finish the last leg is a rounding.
    expect([course.marks['pin']!.x, course.marks['boat']!.x, course.finish]).toEqual([30, 50, null]);
    expect(course.legs.at(-1)!.kind).toBe('round');
  });

  test('the committee’s word on gun and finish', () => {
    // An override of 0 counts as none, so gun_ms decides.
    expect(gunOf({ race: { gun_override_ms: 0, gun_ms: 5, state: 'started', start_at_ms: 3 } })).toBe(5);
    expect(gunOf({ gun_override_ms: 7, gun_ms: 5 })).toBe(7);
    expect([gunOf({ state: 'sequence', start_at_ms: 3 }), gunOf({ race: null }), gunOf(null)]).toEqual([
      null,
      null,
      null,
    ]);
    const start = { a: { lat: 1, lon: 1 }, b: { lat: 2, lon: 2 } };
    // A finish that is not mentioned means the starting line is used again; an explicit null means
    // there is none.
    expect([lineEnds(line, { start })!.finish, lineEnds(line, { start, finish: null })!.finish]).toEqual([
      'same',
      null,
    ]);
  });
});

const still = (t: number, x: number): TrackSample => ({
  t,
  x,
  z: 0,
  sog: 0,
  cog: null,
  hdg: null,
  heel: null,
  pitch: null,
});

test('a carried mark is where it was when boats passed it, and stays there for those who come later', () => {
  const buoy = { id: 'm1', lat: 80, lon: 0, kind: 'buoy', boat_id: 'robot' };
  const course = lay({ course: { marks: [buoy] } })!;
  // Laid anew after ten seconds, and taken ashore after twenty.
  const fine = new Map([
    ['robot', Array.from({ length: 40 }, (_, s) => still(s * 1000, s < 10 ? 5 : s < 20 ? 60 : 900))],
  ]);
  const marks = new CarriedMarks(course, { fine }, 0);
  const xAt = (ms: number) => {
    marks.place(ms);
    return course.marks['k0']!.x;
  };
  // A moment before fromMs is held at it, so -5000 reads the place at 0.
  expect([-5000, 15_000, 30_000].map(xAt)).toEqual([5, 60, 900]);
  marks.stayAfter([{ id: 'a', started: 1, finished: null, leg: 2, splits: [1, 15] }]);
  // The only boat passed the mark 15 s into the race, so from then on it stays at 60 and never
  // reaches 900.
  expect([5000, 30_000].map(xAt)).toEqual([5, 60]);
});

test('in a hole a boat can have come only as far as there was time for', () => {
  const course = lay({ course: { marks: [mark('m1', 80), mark('m2', 0, 150)] } })!;
  const p = { ...makeProgress(), leg: 1, started: 3, splits: [3] };
  const legs = (seconds: number, to: Point) =>
    guessProgress(p, course, { x: 0, z: -60, t: 10 }, { ...to, t: 10 + seconds }).map(({ leg }) => leg);
  // Up to m1 and back is 20 + 20 = 40 m. At 4 m/s five seconds allow 20 m, too little, and twenty
  // allow 80 m, enough for this leg but not for the 170 m on to m2.
  expect(legs(5, { x: 0, z: -60 })).toEqual([]);
  expect(legs(20, { x: 0, z: -60 })).toEqual([2]);
  // Time would allow more here, but the finish leg is never guessed.
  expect(legs(200, { x: 150, z: -10 })).toEqual([2, 3]);
  const [first] = guessProgress(p, course, { x: 0, z: -60, t: 10 }, { x: 0, z: -60, t: 30 });
  // The mark is reached halfway along the 40 m, so its split is halfway through the hole: 10 + 20
  // / 2 = 20.
  expect(first!.splits).toEqual([3, 20]);
});

describe('the player starts', () => {
  const boat = (x: number, z: number, hdg: number | null = 90, sog = 3): RecordedPose => ({
    x,
    z,
    hdg,
    heel: 0,
    pitch: 0,
    sog,
  });
  const start = (poses: RecordedPose[], isWater = (_x: number, _z: number) => true) => {
    const spawn = spawnBeside(poses, { twd: 0, length: 2, isWater });
    return spawn && [spawn.x, spawn.z, spawn.hdg, spawn.v].map((value) => Math.round(value * 10) / 10);
  };

  // The wind comes from the north, so leeward is +z. Expected are x, z, heading and speed, rounded
  // to tenths.
  test.each<[string, RecordedPose[], number[]]>([
    ['to leeward of a boat, sailing as it does', [boat(0, 0)], [0, 8, 90, 3]],
    ['further off where another one is in the way', [boat(0, 0), boat(0, 6), boat(0, -6)], [0, 12.8, 90, 3]],
    ['close-hauled beside one that lies head to wind', [boat(0, 0, 330, 0)], [0, 8, 305, 0.6]],
    ['reaching where no heading is known', [boat(0, 0, null, 9)], [0, 8, 135, 4]],
    [
      'in the fleet and not with the one that is far off',
      [boat(0, 0), boat(30, 0), boat(9000, 0)],
      [30, 8, 90, 3],
    ],
  ])('%s', (_, poses, expected) => expect(start(poses)).toEqual(expected));

  test('on the water nearest to a fleet ashore, and away from the shore ahead', () => {
    const [x, , , v] = start([boat(0, 0)], (east) => east > 50)!;
    expect([x! > 56 && x! < 100, v]).toEqual([true, 0.6]);
    // Heading 90 would soon meet the shore at x 20, so the boat starts close-hauled the other way.
    expect(start([boat(0, 0)], (east) => east < 20)![2]).toBe(305);
    // Without any water, or without a fleet, there is no place to start.
    expect([start([boat(0, 0)], () => false), start([])]).toEqual([null, null]);
  });
});
