/*
 * Checks the guide in two ways. Some tests sail simulated races in which a simple helmsman turns
 * the rudder towards the guide's heading, and then judge starts, finishes, fouls and touched
 * marks. The others hand steerTo or guideStep a made-up position and look at the answer itself.
 * What the guide remembers lies in the record from makeGuide: tests of its memory pass one record
 * through several calls in order of time, while tests of single answers take a fresh one for each
 * call.
 */
import { describe, expect, test, vi } from 'vitest';
import { angDiff } from '#base/geo';
import { clamp } from '#base/numbers';
import { DT } from '#race/sim/constants';
import { ruleView } from '#race/sim/judge';
import { bestVmg } from '#race/sim/physics';
import { Race } from '#race/sim/race';
import type { ClassId, RaceFormat, SolidMark } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import {
  type GuideAdvice,
  type GuideInput,
  guideDefault,
  guideStep,
  makeGuide,
  steerTo,
  trafficOf,
} from './guide';

/** Whole races take seconds on a busy machine. */
vi.setConfig({ testTimeout: 60_000 });

const raceOf = (cls: ClassId, fmt: RaceFormat = 'full', windParams = '300,10,n,n') =>
  new Race({ venue: 'trakai', map: openWater(900), seed: 2, nAI: 0, assist: 'easy', cls, fmt, windParams });

/**
 * Traffic is left out, so the guide hears of other boats only where a caller adds it, as firstRace
 * does. Tests of single positions spread this record first and lay their own st, p or t over it.
 */
const asks = ({ me: { st, p }, course, cls, vmg, t, gunT }: Race): GuideInput => ({
  st,
  p,
  course,
  cls,
  vmg,
  t,
  gunT,
});

test.each<[ClassId, RaceFormat, string, string[]]>([
  ['optimist', 'full', '300,10,n,n', ['gd_markBeat', 'gd_round', 'gd_gateRun', 'gd_finish']],
  ['ilca', 'quick', '40,18,g,s', ['gd_markBeat', 'gd_round', 'gd_finishGate']],
  ['platu', 'quick', '120,5,n,n', ['gd_markBeat', 'gd_round', 'gd_finishGate']],
])('a beginner who does as told sails a clean race: %s, %s, %s', (cls, fmt, wind, said) => {
  const race = raceOf(cls, fmt, wind);
  const state = makeGuide();
  const keys = new Set<string>();
  let advice: GuideAdvice | null = null;
  // The time limit ends the loop for a boat that never gets home; its finished is then still null,
  // which fails the check below.
  while (race.me.p.finished === null && race.t < 900) {
    if (race.n % 6 === 0) advice = guideStep(state, asks(race));
    if (advice) keys.add(advice.key);
    // angDiff counts from its first angle to its second: 6° left to turn give half rudder, 12° or
    // more give full rudder.
    race.input.rudder = clamp(angDiff(race.me.st.hdg, advice?.heading ?? 0) / 12, -1, 1);
    race.step();
  }
  const { started, finished } = race.me.p;
  expect(started).toBeGreaterThan(0);
  expect(started).toBeLessThan(20);
  expect(finished).toBeGreaterThan(0);
  expect(race.drain().filter(({ kind }) => kind === 'ocs' || kind === 'wrongWay')).toEqual([]);
  // Other hints may come up as well, and their order is not checked.
  expect([...keys]).toEqual(expect.arrayContaining(said));
  expect(guideStep(state, asks(race))).toBeNull();
});

/** Sails after the guide as on a first visit: among others, with the arrow seen a little late. */
function firstRace(seed: number, cls: ClassId, fmt: RaceFormat = 'quick', isOver = hasFinished) {
  const map = openWater(900);
  const race = new Race({ venue: 'trakai', map, seed, cls, nAI: 5, level: 'easy', fmt });
  const state = makeGuide();
  // A queue as long as 0.4 s of steps. Each step adds the newest error and takes out the oldest,
  // so its length stays the same and the rudder answers what was true 0.4 s ago; the zeros keep it
  // amidships until then.
  const late: number[] = Array(Math.round(0.4 / DT)).fill(0);
  let heading = race.me.st.hdg;
  let againstMarks = 0;
  while (!isOver(race) && race.t < 400) {
    // guideStep has no answer for a boat that has finished, but the loop ends before it could be
    // asked for one.
    if (race.n % 6 === 0) heading = guideStep(state, { ...asks(race), traffic: trafficOf(race) })!.heading;
    late.push(angDiff(race.me.st.hdg, heading));
    // Gentler than the helmsman above: 15° off give half rudder, and full rudder takes 30°.
    race.input.rudder = clamp(late.shift()! / 30, -1, 1);
    race.step();
    if (race.markList().some((mark) => touches(race, mark))) againstMarks += DT;
  }
  const { fouls, p } = race.me;
  // A boat that never started counts as 999 s, which breaks every limit on start times: even among
  // eight races it alone lifts the mean above 120.
  return { fouls, started: p.started ?? 999, finished: p.finished !== null, againstMarks };
}

/**
 * Given to firstRace as isOver, this ends the race at the player's start, where only the start
 * time matters.
 */
const hasStarted = ({ me }: Race) => me.p.started !== null;
const hasFinished = ({ me }: Race) => me.p.finished !== null;

/**
 * The hull counts as a circle as wide as the beam, whatever its heading, with 2 cm to spare: for a
 * mark of radius 0.5 and a beam of 2, anything nearer than 1.52 m touches.
 */
const touches = ({ me: { st }, cls }: Race, { x, z, r }: SolidMark) =>
  Math.hypot(st.x - x, st.z - z) < r + cls.beam / 2 + 0.02;

// After the class come the first of eight seeds in a row, how many of those races may have a foul,
// and the limit for the mean start time in seconds. Several fouls in one race count once.
test.each<[ClassId, number, number, number]>([
  ['optimist', 1, 1, 8],
  ['platu', 15, 2, 18],
])(
  'a beginner who trusts the arrow keeps clear of the fleet, and is not late for it: %s',
  (cls, first, most, late) => {
    const races = [0, 1, 2, 3, 4, 5, 6, 7].map((i) => firstRace(first + i, cls));
    const fouled = races.filter(({ fouls }) => fouls > 0);
    expect(fouled.length).toBeLessThanOrEqual(most);
    expect(races.every(({ finished }) => finished)).toBe(true);
    expect(races.reduce((sum, { started }) => sum + started, 0) / races.length).toBeLessThan(late);
  },
);

test.each<[ClassId, number[]]>([
  ['optimist', [55, 70, 90, 96, 151, 159]],
  ['ilca', [3, 1014, 1062]],
])('a beginner whom the fleet pushes past the pin is soon led back over the line: %s', (cls, seeds) => {
  const starts = seeds.map((seed) => firstRace(seed, cls, 'full', hasStarted).started);
  expect(Math.max(...starts)).toBeLessThan(40);
});

test.each<[ClassId, number]>([
  ['platu', 506],
  ['platu', 831],
  ['optimist', 521],
])('the guide leads nobody into a mark that is already rounded: %s, %i', (cls, seed) => {
  // Seconds of contact summed over the whole race, so a brief touch passes but leaning on a mark
  // does not.
  expect(firstRace(seed, cls).againstMarks).toBeLessThan(1);
});

describe('a zig-zag in a northerly', () => {
  const cls = { length: 4 };
  /** Asks for a target so far off the wind and 500 m away; the boat sails on the given wind angle. */
  const ask = (state = makeGuide(), offWind = 0, twa = 45, t = 0, down = 150) => {
    // North is negative z and the wind blows from 0: an offWind of 0 puts the target at z -500,
    // one of 90 at x 500.
    const angle = (offWind * Math.PI) / 180;
    const target = { x: 500 * Math.sin(angle), z: -500 * Math.cos(angle) };
    const st = { x: 0, z: 0, twd: 0, twa, v: 2, irons: false };
    return steerTo(state, st, 0, 45, down, target, t, cls);
  };

  // twa is the wind's direction less the heading, so -45 here means that the boat sails 45. For a
  // target at 170, heading 150 is 20° off and -150 is 40° off, so the guide changes gybe; at 179
  // it is 29° against 31°, too little to give up the present one.
  test.each([
    ['upwind, on the tack it is on', 5, -45, { heading: 45, how: 'beat' }],
    ['upwind, on the tack nearer the mark', -20, -45, { heading: -45, how: 'beat' }],
    ['on a reach', 80, -90, { heading: 80, how: 'straight' }],
    ['downwind, on the gybe nearer the mark', 170, 150, { heading: 150, how: 'run' }],
    ['dead downwind, on the gybe it is on', 179, 150, { heading: -150, how: 'run' }],
  ])('%s', (_, offWind, twa, steering) => {
    expect(ask(makeGuide(), offWind, twa)).toMatchObject({ ...steering, turn: null });
  });

  test('a class that is fastest dead downwind goes there straight, without gybing', () => {
    expect(ask(makeGuide(), 179, 150, 0, 176).how).toBe('straight');
  });

  test('near the edge between beating and sailing straight, the guide keeps to what it said', () => {
    // The shared record matters: the same 49° is a beat when it comes first, but stays straight
    // after 52°, until 46° brings the beat back.
    const state = makeGuide();
    expect([49, 52, 49, 46].map((offWind) => ask(state, offWind).how)).toEqual([
      'beat',
      'straight',
      'straight',
      'beat',
    ]);
  });

  test('tacks at the layline, and says so until the boat has tacked', () => {
    const state = makeGuide();
    // The boat sails -45 and the other tack would be 45. A target at 48 is not yet far enough past
    // that to call the tack, one at 49 is. The call stands while the boat is head to wind at 12
    // and ends once twa has changed sides. At 14.5, 3.5 s after the first call, a new one is still
    // held back; at 23 it comes.
    const said: [offWind: number, twa: number, t: number][] = [
      [0, 45, 0],
      [48, 45, 10],
      [49, 45, 11],
      [49, 0, 12],
      [48, -45, 13],
      // A wind shift puts the boat past the layline again: the next tack is called, but not at once.
      [-49, -45, 13.5],
      [-49, -45, 14.5],
      [-49, -45, 23],
    ];
    expect(said.map(([offWind, twa, t]) => ask(state, offWind, twa, t).turn)).toEqual([
      null,
      null,
      'tack',
      'tack',
      null,
      null,
      null,
      'tack',
    ]);
  });

  test('takes over the tack that the player chose, unless it leads past the mark', () => {
    const headings = (offWind: number) => {
      const state = makeGuide();
      ask(state, offWind, 45, 0);
      return [10, 11, 12, 13].map((t) => ask(state, offWind, -45, t).heading);
    };
    // The player has gone over to heading 45. With the target at -8 the guide gives in from the
    // third call, 2 s after the first; with it at -49 that tack leads 94° away from the target,
    // and the guide insists on -45.
    expect(headings(-8)).toEqual([-45, -45, 45, 45]);
    expect(headings(-49)).toEqual([-45, -45, -45, -45]);
  });

  test('a clock set back to a new start ends old calls to tack', () => {
    const race = raceOf('ilca');
    const state = makeGuide();
    const input = asks(race);
    guideStep(state, { ...input, t: -1 });
    // Left as it is, a call lasting until 7 would stand for 37 s after the clock has gone back to
    // -30.
    Object.assign(state, { flipT: -1, tackUntil: 7 });
    guideStep(state, { ...input, t: -30 });
    expect(state.tackUntil).toBeLessThan(-30);
  });
});

describe('what a boat is told', () => {
  const race = raceOf('ilca');
  const { course, cls } = race;
  /** At metres upwind and to starboard of the line's middle, or of a mark. */
  const spotFrom = (up: number, right: number, from = course.origin) => {
    const { u, c } = course;
    return { x: from.x + up * u[0] + right * c[0], z: from.z + up * u[1] + right * c[1] };
  };
  const told = (
    up: number,
    right: number,
    more: Partial<GuideInput>,
    irons = false,
    from = course.origin,
  ) => {
    const { u, c, twd } = course;
    const { x, z } = spotFrom(up, right, from);
    const st = { x, z, twd, twa: 45, v: 2, irons };
    const p = { leg: 0, ocs: false, finished: null };
    // Fields in more come last and win: where it brings its own st, the up and right given to told
    // have no effect.
    const advice = guideStep(makeGuide(), { ...asks(race), vmg: bestVmg(cls, 5), st, p, ...more })!;
    const dx = advice.target.x - from.x;
    const dz = advice.target.z - from.z;
    return {
      ...advice,
      up: Math.round(dx * u[0] + dz * u[1]),
      right: Math.round(dx * c[0] + dz * c[1]),
    };
  };

  test.each([
    ['early over the line', 3, 0, { t: -10 }, 'gd_back'],
    ['still over it', -1, 0, { t: 5, p: { leg: 0, ocs: true, finished: null } }, 'gd_back'],
    ['far off with time in hand', -10, -60, { t: -29 }, 'gd_early'],
    ['at the line a little early', -4, 0, { t: -7 }, 'gd_slow'],
    ['after the gun', -30, 0, { t: 1 }, 'gd_go'],
  ])('%s', (_, up, right, more, base) => {
    expect(told(up, right, more).base).toBe(base);
  });

  test('in irons, how to get out first', () => {
    const { key, heading } = told(-30, 0, { t: 1 }, true);
    // With twa 45 the boat points 45° to the left of the wind, so -75 means bearing away by 30° on
    // the same side.
    expect([key, angDiff(course.twd, heading)]).toEqual(['gd_irons', expect.closeTo(-75)]);
  });

  test('in irons below the committee boat, not to bear away into it', () => {
    const { x, z } = spotFrom(-1, 0);
    const me = {
      ...ruleView(),
      x,
      z,
      hdg: course.twd - 45,
      twa: 45,
      v: 0.5,
      length: cls.length,
      beam: cls.beam,
    };
    // The obstacle lies 5 m off, just where the usual way out of irons would lead. With a radius
    // of 2.5 it fills 30° to either side, as the sine of 30° is a half, so the heading has to
    // differ by more than that. The traffic's own boat must stand at the same spot as the one
    // given to told.
    const ahead = (course.twd - 75) * (Math.PI / 180);
    const boat = { x: x + 5 * Math.sin(ahead), z: z - 5 * Math.cos(ahead), r: 2.5 } as SolidMark;
    const traffic = { me, others: [], marks: [boat], roomOf: () => null, tws: 5 };
    const { heading } = told(-1, 0, { t: 1, traffic }, true);
    expect(Math.abs(angDiff(heading, course.twd - 75))).toBeGreaterThan(30);
  });

  test('with no way on, to bear away before a tack', () => {
    const past = (v: number) => {
      // Both boats stand at the same place on the same tack and differ only in speed. The slow one
      // is kept left of the wind, where it already points; the other is sent across to the right.
      const { x, z } = spotFrom(-30, -150);
      const st = { x, z, twd: course.twd, twa: 45, v, irons: false };
      return told(0, 0, { t: 60, p: { leg: 1, ocs: false, finished: null }, st }).heading;
    };
    expect([0.3, 2].map((v) => Math.sign(angDiff(past(v), course.twd)))).toEqual([1, -1]);
  });

  test('round a mark, on the side where it is to be left', () => {
    const mark = course.marks['W']!;
    const rounding = (side: 'port' | 'stbd') => {
      const legs = course.legs.map((leg) => (leg.kind === 'round' ? { ...leg, side } : leg));
      // Positions for a starboard rounding are flipped to the other side of the mark, and the
      // answers are flipped back, so both roundings can be compared number by number.
      const mirror = side === 'port' ? 1 : -1;
      const p = { leg: 1, ocs: false, finished: null };
      return [
        [-200, 0],
        [-2, 10],
        [6, 6],
        [10, -2],
        [3, -10],
      ].map(([up, right]) => {
        const spot = told(up!, mirror * right!, { t: 60, p, course: { ...course, legs } }, false, mark);
        return [spot.base, spot.up, mirror * spot.right];
      });
    };
    const toPort = rounding('port');
    expect(toPort.map(([base]) => base)).toEqual(['gd_mark', ...Array(4).fill('gd_round')]);
    // Up its starboard side, over it, and down on the other side.
    expect(toPort.map(([, up, right]) => [Math.sign(Number(up)), Math.sign(Number(right))])).toEqual([
      [1, 1],
      [1, 1],
      [1, 1],
      [1, -1],
      [-1, -1],
    ]);
    expect(rounding('stbd')).toEqual(toPort.map(([base, ...at]) => [`${base}R`, ...at]));
  });

  test('of a recorded session, to its own finish line', () => {
    const a = { x: 100, z: 0 };
    const b = { x: 140, z: 0 };
    const finish = { a, b, mid: { x: 120, z: 0 } };
    const p = { leg: course.legs.length - 1, ocs: false, finished: null };
    // The line lies along z 0. From either side the target has to be beyond it, so that the boat
    // sails across and not just up to it.
    const targets = [-50, 50].map((z) => {
      const st = { x: 120, z, twd: 90, twa: 90, v: 2, irons: false };
      return guideStep(makeGuide(), { ...asks(race), p, st, course: { ...course, generic: true, finish } });
    });
    expect(targets.map((advice) => Math.sign(advice!.target.z))).toEqual([1, -1]);
  });
});

test('who has the guide at first', () => {
  const easy = { assist: 'easy', races: 9 } as const;
  const sailor = { assist: 'sailor', races: 3 } as const;
  // Without a choice, easy has the guide even after 9 races, and sailor has it at 2 but no longer
  // at 3. The player's choice outweighs both, and the url outweighs the choice.
  expect([
    guideDefault(easy),
    guideDefault(sailor),
    guideDefault({ assist: 'sailor', races: 2 }),
    guideDefault({ ...sailor, choice: true }),
    guideDefault({ ...easy, choice: false }),
    guideDefault({ ...easy, choice: true, url: '0' }),
    guideDefault({ ...sailor, choice: false, url: '1' }),
  ]).toEqual([true, false, true, true, false, false, true]);
});
