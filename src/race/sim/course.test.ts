/*
 * Checks how a course is laid and how a boat's progress round it is told. Courses come from
 * layCourse on open water, and positions are mostly given as metres along and across the wind, so
 * the expected numbers don't depend on where the seed puts the course. The progress tests drive
 * updateProgress through sail, which walks a boat between points and gathers the events. Progress
 * objects are changed in place, so successive sails with the same one continue its race.
 */
import { describe, expect, test } from 'vitest';
import { angDiff } from '#base/geo';
import type { Bridge } from '#base/obstacles';
import { bearing } from './angles';
import { CLASSES } from './classes';
import { layCourse, lineLength } from './course';
import { across, along, legTarget } from './course/frame';
import { crosses, makeProgress, ranking, remaining, updateProgress } from './course/progress';
import type { BoatProgress, Course, CourseEvent, WaterMap } from './types';
import { bridgeDist, openWater } from './watermap';

const { optimist, ilca, platu } = CLASSES;
const lay = (more: Partial<Parameters<typeof layCourse>[0]> = {}) =>
  layCourse({ map: openWater(600), cls: optimist, seed: 5, twd: 300, ...more });

describe('laying a course', () => {
  test('lies square to the wind, and the same for everybody', () => {
    const course = lay()!;
    const { marks, origin } = course;
    expect(lay()).toEqual(course);
    expect(lay({ seed: 6 })!.origin).not.toEqual(origin);
    const toMark = bearing(marks['W']!.x - origin.x, marks['W']!.z - origin.z);
    expect(Math.abs(angDiff(300, toMark))).toBeLessThan(1e-6);
    // Adding 0 turns a rounded -0 into 0, which toEqual tells apart.
    const places = Object.fromEntries(
      Object.values(marks).map(({ id, x, z }) => [
        id,
        [along(course, x, z), across(course, x, z)].map((metres) => Math.round(metres * 10) / 10 + 0),
      ]),
    );
    expect(places).toEqual({ W: [160, 0], G1: [-40, -10], G2: [-40, 10], pin: [0, -14], boat: [0, 14] });
  });

  test('has the legs of its format', () => {
    const two = lay({ laps: 2 })!;
    // From the mark at 160 to the gate at -40 is 200 m; the last leg is only the 40 m from gate to
    // line.
    expect(two.len).toEqual([0, 160, 200, 200, 200, 40]);
    expect(two.legs.map(({ kind }) => kind)).toEqual(['start', 'round', 'gate', 'round', 'gate', 'finish']);
    // A quick race ignores the two laps asked for. Its gate lies 84 / 4 = 21 m below the line, so
    // the run is 105 m.
    const quick = lay({ fmt: 'quick', laps: 2 })!;
    expect(quick).toMatchObject({ laps: 1, lapCode: 0, len: [0, 84, 105] });
    // Leg 9 is past the end and is clamped to the last, whose target is midway between the gate's
    // marks.
    const gate = legTarget(quick, 9)!;
    expect([along(quick, gate.x, gate.z), across(quick, gate.x, gate.z)].map(Math.round)).toEqual([-21, 0]);
  });

  test('makes the line longer for a large fleet', () => {
    // Six Optimists need only 20.79 m, so the class minimum of 28 holds; ten need 1.5 × 2.31 × 10
    // = 34.65, rounded to 35.
    expect([lineLength(optimist, 6), lineLength(optimist, 10), lineLength(platu, 10)]).toEqual([28, 35, 113]);
  });

  test('shrinks on small water, the line less than the legs, until there is no room', () => {
    const sizes = [400, 240, 200, 170, 130].map((half) => {
      const course = lay({ map: openWater(half), cls: ilca });
      return course && [course.L, course.lineM];
    });
    expect(sizes[0]).toEqual([260, 50]);
    expect(sizes.at(-1)).toBeNull();
    const smallest = sizes.filter((size) => size !== null).at(-1)!;
    // A leg under 200 m means at most 7 tenths of 260, yet the line stops at 8 tenths of 50, which
    // is 40.
    expect(smallest[0]).toBeLessThan(200);
    expect(smallest[1]).toBe(40);
  });

  test('keeps off bridges and near the wanted middle', () => {
    const bridge: Bridge = {
      id: 'b',
      name: 'Bridge',
      line: [
        [-600, 0],
        [600, 0],
      ],
      piers: [],
      estimated: false,
    };
    const map: WaterMap = { ...openWater(600), bridges: [bridge] };
    const north = lay({ map, focus: [0, -300] })!;
    const south = lay({ map, focus: [0, 300] })!;
    expect([north.origin.z < 0, south.origin.z > 0]).toEqual([true, true]);
    for (const { marks } of [north, south]) {
      // Distance alone would let a course lie astride the bridge, so all its marks must also share
      // one side.
      const sides = Object.values(marks).map(({ z }) => Math.sign(z));
      expect(new Set(sides).size).toBe(1);
      // findSpot's bridge gap is never less than 5 m plus the 14 m of shore room an Optimist
      // needs.
      for (const { x, z } of Object.values(marks)) expect(bridgeDist(bridge, x, z)).toBeGreaterThan(19);
    }
  });
});

describe('progress round the course', () => {
  const full = lay()!;
  const quick = lay({ fmt: 'quick' })!;

  /** Sails straight between points given as [along, across], a metre a step, with the gun at 0. */
  function sail(p: BoatProgress, course: Course, points: [number, number][], from = 1): CourseEvent[] {
    const { origin, u, c } = course;
    const at = ([up, right]: [number, number]) =>
      [origin.x + up * u[0] + right * c[0], origin.z + up * u[1] + right * c[1]] as const;
    const events: CourseEvent[] = [];
    let t = from;
    let [x, z] = at(points[0]!);
    for (const point of points.slice(1)) {
      const [toX, toZ] = at(point);
      // Steps of at most a metre keep the angle swept in each one small, as round adds up the turn
      // step by step.
      const steps = Math.ceil(Math.hypot(toX - x, toZ - z));
      const [dx, dz] = [(toX - x) / steps, (toZ - z) / steps];
      for (let i = 0; i < steps; i++) {
        events.push(...updateProgress(p, course, x, z, x + dx, z + dz, t++, 0));
        x += dx;
        z += dz;
      }
    }
    return events;
  }

  // Passes the mark at 160 from right to left above it, which leaves it to port.
  const upAndRound: [number, number][] = [
    [-20, 0],
    [150, 8],
    [168, 8],
    [168, -8],
    [150, -8],
  ];

  test('a full course is started, rounded and finished through the line', () => {
    const p = makeProgress();
    const events = sail(p, full, [...upAndRound, [-50, 0], [-50, 20], [10, 13]]);
    expect(events).toEqual(['started', 'rounded', 'rounded', 'finished']);
    expect(p).toMatchObject({ leg: 4, started: p.splits[0], finished: p.splits[3] });
    expect(remaining(p, full, 0, 0)).toBe(0);
    expect(
      sail(p, full, [
        [-20, 0],
        [20, 0],
      ]),
    ).toEqual([]);
  });

  test('a quick course ends in the gate, passed downwind between its marks', () => {
    const p: BoatProgress = { ...makeProgress(), leg: 2 };
    // The gate reaches 10 + 2 = 12 m to each side, so 12.5 misses. The way back through the middle
    // goes upwind and doesn't count.
    expect(
      sail(p, quick, [
        [-10, 12.5],
        [-30, 12.5],
        [-30, 0],
        [-10, 0],
      ]),
    ).toEqual([]);
    expect(
      sail(p, quick, [
        [-10, 11.5],
        [-30, 11.5],
      ]),
    ).toEqual(['finished']);
  });

  test('over at the gun, a boat must come back before it can start', () => {
    const p = makeProgress();
    // The clock runs from -50 to -39 here, so the line is crossed before the gun and nothing is
    // told.
    expect(
      sail(
        p,
        full,
        [
          [-9, 0],
          [3, 0],
        ],
        -50,
      ),
    ).toEqual([]);
    // The first step after the gun finds the boat above the line. Dipping below it clears her even
    // 40 m out to the side, but starting still takes a proper crossing.
    expect(
      sail(p, full, [
        [3, 0],
        [20, 0],
        [3, 40],
        [-5, 40],
        [-5, 0],
        [5, 0],
      ]),
    ).toEqual(['ocs', 'ocs-clear', 'started']);
  });

  // Half the line plus the margin is 14 + 2 = 16 m, on either side.
  test.each([
    [15.9, ['started']],
    [16.5, []],
    [-15.9, ['started']],
    [-16.5, []],
  ])('crossing %d m from the middle of a line 28 m long', (right, events) => {
    expect(
      sail(makeProgress(), full, [
        [-5, right],
        [5, right],
      ]),
    ).toEqual(events);
  });

  test('the wrong way round is told once and can be put right', () => {
    const p: BoatProgress = { ...makeProgress(), leg: 1 };
    const wrong: [number, number][] = [
      [150, -8],
      [168, -8],
      [168, 8],
      [150, 8],
    ];
    expect(sail(p, full, wrong)).toEqual(['wrong-way']);
    // Sailing back unwinds the sweep of about -283 degrees to zero. The boat never leaves the
    // mark's surroundings, so the warning isn't repeated.
    expect(sail(p, full, [...wrong].reverse())).toEqual([]);
    expect(
      sail(p, full, [
        [150, -8],
        [150, 8],
        [168, 8],
        [168, -8],
        [150, -8],
      ]),
    ).toEqual(['rounded']);

    const afresh: BoatProgress = { ...makeProgress(), leg: 1 };
    sail(afresh, full, wrong);
    // At 100 the boat is 60 m from the mark, beyond twice the 25 m detection radius, so the wrong
    // turn is forgotten. Otherwise the right turn would only cancel it.
    expect(sail(afresh, full, [[150, 8], [100, 8], ...upAndRound.slice(1)])).toEqual(['rounded']);
  });

  test('what is left to sail counts along the wind', () => {
    const p = makeProgress();
    const { origin, u } = full;
    const left = (up: number) => Math.round(remaining(p, full, origin.x + up * u[0], origin.z + up * u[1]));
    // Before the start the first beat is counted already: from -30 that is 190 + 200 + 40 = 430.
    expect([left(-30), left(60)]).toEqual([430, 340]);
    p.leg = 1;
    // Ten metres above the mark count as -10, so 240 becomes 230.
    expect(left(170)).toBe(230);
    p.leg = 2;
    expect(left(100)).toBe(180);
    p.leg = 9;
    expect(left(-40)).toBe(40);
  });

  test('a recorded course is sailed by its own marks and finish line', () => {
    const [a, b] = [
      { x: 0, z: -100 },
      { x: 40, z: -100 },
    ];
    const recorded: Course = {
      ...full,
      generic: true,
      origin: { x: 0, z: 0 },
      u: [0, -1],
      c: [1, 0],
      marks: { k0: { id: 'k0', name: 'M', kind: 'mark', side: 'stbd', x: 0, z: -200 } },
      legs: [
        { kind: 'start', dir: 'up', target: 'k0' },
        { kind: 'round', dir: 'up', target: 'k0', mark: 'k0', side: 'stbd' },
        { kind: 'finish', dir: 'down', target: 'line' },
      ],
      len: [0, 200, 100],
      alongOf: { line: 0 },
      finish: { a, b, mid: { x: 20, z: -100 } },
    };
    const p = makeProgress();
    // A recorded course measures straight to the mark, 200 m, and adds the 100 m of the last leg.
    expect(remaining(p, recorded, 0, 0)).toBe(300);
    // The finish at 100 is also crossed on the way up, but counts only once the mark has been
    // rounded clockwise.
    const events = sail(p, recorded, [
      [-5, 0],
      [190, -8],
      [208, -8],
      [208, 8],
      [190, 8],
      [90, 20],
    ]);
    expect(events).toEqual(['started', 'rounded', 'finished']);
    // A target without a mark has no distance to measure, so nothing is left to sail.
    const free: Course = { ...recorded, legs: [{ kind: 'start', dir: 'up', target: 'none' }], len: [0] };
    expect(remaining(makeProgress(), free, 50, 50)).toBe(0);
  });
});

test('a step crosses a line only where it is, or beside it within the margin', () => {
  const a = { x: 0, z: 0 };
  const b = { x: 10, z: 0 };
  const down = (x: number, margin?: number) => crosses(x, -1, x, 1, a, b, margin);
  // The margin of 2 stretches the segment to run from -2 to 12: 11 is then inside, -3 is not.
  expect([down(5), down(11), down(11, 2), down(-3, 2)]).toEqual([true, false, true, false]);
  expect(crosses(5, 1, 5, 3, a, b)).toBe(false);
});

test('a fleet is ranked by finish, then by what is left', () => {
  const row = (id: string, rem: number, finished: number | null = null) => ({ id, rem, finished });
  const rows = [row('a', 50), row('b', 9), row('c', 0, 200), row('d', 70, 100), row('e', 9)];
  // Finish time beats the 70 m that d still shows, and b stays before e because the sort keeps
  // ties in order.
  expect(ranking(rows).map(({ id }) => id)).toEqual(['d', 'c', 'b', 'e', 'a']);
});
