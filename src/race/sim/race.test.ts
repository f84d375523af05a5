/*
 * Runs the race without a page: builds a `Race` on open water from a fixed seed, steps it, and
 * reads its boats, result and events. `race` gives the defaults that a test overrides. `sail`
 * steps and drains, and calls a hook before each step through which a test sets controls, pins a
 * boat or changes its bookkeeping. Because a seed must sail the same everywhere, placings and
 * complete event lists are compared exactly. The later tests play the other screens and the
 * recordings that a race can take boats from.
 */
import { describe, expect, test, vi } from 'vitest';
import { angDiff } from '#base/geo';
import type { Bridge } from '#base/obstacles';
import { mulberry32 } from '#base/rng';
import { CLASS_IDS } from './classes';
import { remaining } from './course';
import { decode } from './ghost';
import { encode } from './ghost/code';
import { makePenalty } from './judge/rules';
import { Race } from './race';
import { WATCHDOG_S } from './race/watchdog';
import type {
  Point,
  Pulse,
  RaceBoat,
  RaceEvent,
  RaceOptions,
  RaceResult,
  RecordedBoat,
  RemoteSample,
  StartsOutcome,
} from './types';
import { openWater } from './watermap';

/** Whole races take seconds on a busy machine. */
vi.setConfig({ testTimeout: 60_000 });

/**
 * Each call builds a race of its own, and `more` comes last, so a test can replace any of these
 * defaults.
 */
const race = (more: Partial<RaceOptions> = {}) =>
  new Race({ venue: 'trakai', map: openWater(600), seed: 7, windParams: '300,10,n,n', ...more });

/** Sails on for some seconds, and tells what happened. */
function sail(it: Race, seconds: number, each?: (step: number) => void): RaceEvent[] {
  const events: RaceEvent[] = [];
  for (let step = 0; step < 60 * seconds; step++) {
    // Called before the step, so what it writes is what the step starts from.
    each?.(step);
    it.step();
    // Drained at each step, since a race keeps no more than 200 waiting events and a long run
    // would lose its first ones. Events from before the call, such as the reset, come with the
    // first batch.
    if (it.events.length) events.push(...it.drain());
  }
  return events;
}

/**
 * Copies the values out, because the state object itself goes on changing as the boat sails.
 */
const place = ({ id, sail, st }: RaceBoat) => [id, sail, st.x, st.z, st.hdg, st.v];
const places = ({ boats }: Race) => boats.map(place);
const sailorsOf = ({ boats }: Race) => boats.filter(({ kind }) => kind === 'ai');
const kindsOf = (events: RaceEvent[], id: string) =>
  events.filter((event) => event.id === id).map(({ kind }) => kind);

describe('placing the fleet', () => {
  test('the same seed gives everybody the same places, numbers and headings', () => {
    const one = race({ seed: -1 });
    const placed = places(one);
    // Seeds are taken as unsigned 32-bit numbers, so −1 and 2³² − 1 are the same seed.
    expect(places(race({ seed: 2 ** 32 - 1 }))).toEqual(placed);
    expect(places(race({ seed: 3 }))).not.toEqual(placed);
    sail(one, 20);
    one.reset();
    expect(places(one)).toEqual(placed);
    // A reset empties the list before it reports itself, so nothing of the 20 s sailed is left in
    // it.
    expect([one.t, one.drain().map(({ kind }) => kind)]).toEqual([-30, ['reset']]);
  });

  test('keeps to its limits', () => {
    const sailors = (more: Partial<RaceOptions>) => sailorsOf(race(more)).length;
    // Twelve is cut to nine, a negative number counts as none, and five sail when nothing is said.
    expect([12, 0, -1, undefined].map((nAI) => sailors({ nAI }))).toEqual([9, 0, 0, 5]);
    expect(sailors({ nAI: 9, mode: 'free' })).toBe(0);
    // Only 60 is taken as another length of the sequence; 45 falls back to the usual 30 s. Free
    // sailing has no countdown.
    expect([race({ seq: 45 }).t, race({ seq: 60 }).t, race({ mode: 'free' }).t]).toEqual([-30, -60, 0]);
    // The course is laid in the constructor, so water that is too small shows there and not at the
    // first step.
    expect(() => race({ map: openWater(20) })).toThrow('no course');
  });

  test('a guest of a live room has the host’s fleet, sailed elsewhere', () => {
    const remotes = [{ id: 'h2', sail: '9', color: '#123456' }];
    const host = race({ live: { remotes } });
    const guest = race({ live: { remotes, aiRemote: true } });
    // Host and guest must agree on the places without exchanging them, although five of the boats
    // are sailors here and remote ones there.
    expect(places(guest)).toEqual(places(host));
    expect(guest.boats.map(({ kind }) => kind)).toEqual(['player', ...Array(6).fill('remote')]);
    // The id is in the race already, so no second boat is added.
    expect(guest.addRemote(remotes[0]!)).toBeNull();
  });
});

describe('a whole race', () => {
  const options: Partial<RaceOptions> = { autopilot: 'hard', nAI: 3, fmt: 'quick', seed: 11 };

  /** Until everybody is home. */
  function sailHome(it: Race, each?: () => void): RaceEvent[] {
    const events: RaceEvent[] = [];
    // The limit of 900 s ends the loop even if a boat never gets home; the checks after it then
    // fail instead of hanging.
    while (it.t < 900 && it.boats.some(({ finishTime }) => finishTime === undefined)) {
      events.push(...sail(it, 1, each));
    }
    return events;
  }

  test('is sailed to its result, the same way each time', () => {
    const it = race(options);
    const events = sailHome(it);
    const course = ['started', 'rounded', 'finished'];
    for (const { id } of it.boats) {
      // Other kinds are filtered out first. What is left must be each of the three once, in this
      // order.
      expect(kindsOf(events, id).filter((kind) => course.includes(kind))).toEqual(course);
    }
    const result = it.result as RaceResult;
    // Four boats are the player and three sailors. The time that counts is the time sailed plus
    // what penalties added.
    expect(result).toMatchObject({ n: 4, auto: true, time: result.raw + result.added });
    expect(result.splits).toHaveLength(3);
    expect(result.tips.length).toBeGreaterThan(0);
    expect(it.positions().findIndex(({ id }) => id === 'me') + 1).toBe(result.place);
    // With the course done there is nowhere left to point the player to.
    expect(it.next()).toBeNull();
    // The ghost goes through its written form and back, and must still know which race it belongs
    // to.
    expect(decode(encode(it.ghost!))).toMatchObject({ seed: 11, cls: 'optimist', laps: 0 });

    // Another race beside it must not lean on the same scratch records.
    const again = race(options);
    const beside = race({ cls: 'platu', nAI: 2 });
    // `beside` takes a step before each step of `again`. The two share module-level records such
    // as the frame in `step`, so anything left over from the other boats would show as a different
    // event list.
    expect(sailHome(again, () => beside.step())).toEqual(events);
    expect(places(again)).toEqual(places(it));
  });

  test('penalty turns not done cost time, and the place', () => {
    const it = race(options);
    sailHome(it, () => {
      // Written again at each step of the leg, so the debt still stands when she finishes.
      if (it.me.p.leg === 2) it.me.unserved = 20;
    });
    const result = it.result as RaceResult;
    // Twenty turns at 30 s each make 600 s.
    expect(result).toMatchObject({ added: 600, time: result.raw + 600 });
    expect(it.positions().at(-1)!.id).toBe('me');
    // The ghost carries the time with the penalties, not the time sailed.
    expect(it.ghost!.finish).toBe(result.time);
  });

  test('whoever owes a turn gets a place only once nobody behind can take it', () => {
    let overtaken = 0;
    for (const seed of [11, 12]) {
      const it = race({ ...options, seed, nAI: 6 });
      const { me, course } = it;
      const said: (number | null)[] = [];
      let atTheLine = 0;
      sailHome(it, () => {
        const isNear = me.p.leg === 2 && remaining(me.p, course, me.st.x, me.st.z) < 1;
        // Given just before the line, so she finishes owing the turn and has no time to do it.
        // `??=` leaves a penalty she already has in place.
        if (isNear) me.pen ??= makePenalty('port');
        const place = (it.result as RaceResult | null)?.place;
        // Undefined means that there is no result yet, null that there is one whose place is still
        // open. Only changes are noted.
        if (place === undefined || place === said.at(-1)) return;
        // The boats home at the moment the result appears, she among them: the place she would
        // have without the penalty.
        if (!said.length) atTheLine = it.boats.filter(({ p }) => p.finished !== null).length;
        said.push(place);
      });
      const place = it.positions().findIndex(({ id }) => id === 'me') + 1;
      // The place is told once and is final: first open, then the same as in the standings.
      expect(said).toEqual([null, place]);
      if (place > atTheLine) overtaken++;
    }
    // Makes sure that in at least one of the two races somebody did get past her, or the test
    // would prove nothing.
    expect(overtaken).toBeGreaterThan(0);
  });
});

test('a stuck sailor is helped, then brought round the course, then home', () => {
  const it = race({ nAI: 1, level: 'hard' });
  const sailor = it.boats[1]!;
  const { x, z } = sailor.st;
  // Put back to the same spot before each step, so she can make no way by herself.
  const events = sail(it, 220, () => Object.assign(sailor.st, { x, z }));
  const rescues = events.filter(({ kind }) => kind === 'watchdog');
  expect(rescues.map(({ lvl }) => lvl)).toEqual([1, 2, 3]);
  rescues.forEach(({ t }, i) => {
    // Help may come at most half a second after its time is up.
    expect(t - WATCHDOG_S[i]!).toBeLessThan(0.5);
  });
  // A leg number equal to the count of legs means that none is left.
  expect(sailor.p).toMatchObject({ leg: it.course.legs.length });
  expect(sailor.finishTime).toBeGreaterThan(150);
});

test('a stuck sailor that fouls again and again is brought home too', () => {
  const it = race({ nAI: 1, level: 'hard' });
  const sailor = it.boats[1]!;
  const { x, z } = sailor.st;
  sail(it, 360, (step) => {
    Object.assign(sailor.st, { x, z });
    // Every 20 s she gets a penalty that is already served. The rescue has to come through all the
    // same, and not start waiting anew each time.
    if (step % 1200 === 0) sailor.pen = { ...makePenalty('port'), done: true };
  });
  expect(sailor.penDone).toBeGreaterThan(5);
  expect(sailor.finishTime).toBeLessThan(320);
});

test('sailors in a strong wind have reefed before the gun', () => {
  const it = race({ cls: 'platu', windParams: '300,22,c,s', map: openWater(900) });
  // 25 s of the 30 before the gun, so the reefs are looked at while the boats still wait.
  sail(it, 25);
  expect(sailorsOf(it).map(({ st }) => st.reef)).toEqual(Array(5).fill(1));
});

test('a boat pushed over the finish line has finished, one held beside a mark has not rounded it', () => {
  const it = race({ nAI: 0 });
  const { me, course } = it;
  const { W } = course.marks;
  /** Metres upwind of a place, and to starboard. */
  const put = ({ x, z }: Point, up: number, right = 0) => {
    // `u` is the unit vector upwind and `c` the one to starboard, so the distances hold however
    // the course is turned.
    const [u, c] = [course.u, course.c];
    Object.assign(me.st, { x: x + up * u[0] + right * c[0], z: z + up * u[1] + right * c[1] });
  };
  const nearMark = () => put(W!, 0, 3);
  sail(it, 31);
  me.p.leg = 1;
  // Brings her to the mark first. The leap there may itself count as an angle swept, so `sweep` is
  // set to zero afterwards.
  sail(it, 0.1, nearMark);
  me.p.sweep = 0;
  sail(it, 60, nearMark);
  expect(Math.abs(me.p.sweep)).toBeLessThan(0.1);

  me.p.leg = course.legs.length - 1;
  put(course.origin, -1);
  // The judge looks at every sixth step, and 0.1 s is six steps. He thus sees her once on each
  // side of the line, a metre below it and a metre above; without this call he would miss the
  // crossing.
  sail(it, 0.1);
  put(course.origin, 1);
  expect(kindsOf(sail(it, 0.1), 'me')).toContain('finished');
});

test('on the way to the gate a boat goes to its marks, not to the ends of the start line', () => {
  const it = race({ nAI: 0 });
  it.me.p.leg = 2;
  const goingTo = it.markList().filter((mark) => it.goingTo(it.me, mark));
  // The leg aims at the gate as a whole, so both of its marks match by their kind.
  expect(goingTo.map(({ id }) => id)).toEqual(['G1', 'G2']);
});

test('no control, however wild, brings NaN or infinity into the race', () => {
  const draw = mulberry32(99);
  const wild = [Number.NaN, Number.POSITIVE_INFINITY, -1e300, -1, 0, 0.5, 1, 1e300];
  const pick = () => wild[Math.floor(draw() * wild.length)]!;
  const pulses: Pulse[] = ['pump', 'flatten', 'bail', 'right'];
  for (const cls of CLASS_IDS) {
    for (const knots of [2, 15, 30]) {
      const it = race({ cls, windParams: `u,${knots},g,x`, seed: knots, nAI: 3, map: openWater(500) });
      sail(it, 120, (step) => {
        // New controls every seventh step. The race decides every sixth, so the changes wander
        // through all positions between two decisions.
        if (step % 7) return;
        const { input } = it;
        for (const key of ['rudder', 'sheet', 'hike', 'depower'] as const) input[key] = pick();
        for (const key of ['spin', 'board', 'bail', 'right', 'reef'] as const) input[key] = draw() < 0.5;
        it.press(pulses[Math.floor(draw() * pulses.length)]!);
        if (step % 700 === 0) it.assist = draw() < 0.5 ? 'easy' : 'sailor';
      });
      const numbers = it.boats.flatMap(({ st, stats }) => [...Object.values(st), ...Object.values(stats)]);
      // `flat` opens the lists among the values, so numbers inside them are checked as well.
      expect(numbers.flat().filter((value) => typeof value === 'number' && !Number.isFinite(value))).toEqual(
        [],
      );
    }
  }
});

test('a held clock waits while the boats sail on', () => {
  const it = race({ mode: 'starts' });
  const placed = places(it);
  it.hold = true;
  sail(it, 60);
  // 3,600 steps are counted although the clock has not moved, and nothing was recorded or judged
  // in that time.
  expect([it.t, it.n, it.recorder.t0, it.result]).toEqual([-30, 3600, null, null]);
  expect(places(it)).not.toEqual(placed);
});

test('a practice start is judged once, 12 s after the gun', () => {
  const it = race({ mode: 'starts', nAI: 0 });
  const { origin, u } = it.course;
  const events = sail(it, 50, () => {
    // Held 12 m below the line until a second after the gun, which makes the gap at the gun known.
    if (it.t < 1) Object.assign(it.me.st, { x: origin.x - 12 * u[0], z: origin.z - 12 * u[1] });
  });
  const verdict = it.result as StartsOutcome;
  expect(verdict).toMatchObject({ starts: true, ocs: false, crossed: it.me.p.started });
  expect(verdict.gunGap).toBeCloseTo(12, 0);
  // The run goes on to 20 s after the gun, long enough for a second verdict to show itself.
  expect(events.filter(({ kind }) => kind === 'startsResult').map(({ t }) => Math.round(t))).toEqual([12]);
});

test('only the last 200 events wait to be read', () => {
  const it = race({ nAI: 0 });
  // Takes the reset out, so that only the events made below are counted.
  it.drain();
  for (let lvl = 0; lvl <= 200; lvl++) it.emit('watchdog', null, { lvl });
  const waiting = it.drain();
  // 201 events were sent, numbered from 0. The oldest is dropped, so the first one waiting is
  // number 1, and reading them empties the list.
  expect([waiting.length, waiting[0]!.lvl, it.drain().length]).toEqual([200, 1, 0]);
});

test('the player’s boat is put elsewhere as the same object', () => {
  const it = race({ mode: 'free' });
  sail(it, 30);
  const { st } = it.me;
  // An optional field that a new boat does not have. Copying the new state over the old would
  // leave it standing, so it has to be deleted.
  st.pitch = 4;
  it.reseat({ x: 5, z: 6, hdg: 210, v: 1 });
  expect(it.me.st).toBe(st);
  // The wind is from 300° and the heading 210°, so it comes in at 90° from starboard: boom to
  // port, crew to starboard.
  expect(st).toMatchObject({ x: 5, z: 6, twa: 90, boomSide: -1, crewSide: 1, tacks: 0 });
  expect([st.hikeSlow, Object.hasOwn(st, 'pitch')]).toEqual([0, false]);
});

test('a bridge too low for the mast stops the boat gently, and says so', () => {
  const bridge: Bridge = {
    id: 'b',
    name: 'Low Bridge',
    clearance: 2,
    width: 8,
    line: [
      [-300, 0],
      [300, 0],
    ],
    piers: [],
    estimated: false,
  };
  // She starts 40 m south of the bridge and steers north into it. The course is borrowed from an
  // ordinary race, so it does not have to be laid for the wind chosen here.
  const it = race({
    map: { ...openWater(600), bridges: [bridge] },
    mode: 'free',
    windParams: '90,10,c,s',
    course: race().course,
    spawn: { x: 0, z: 40, hdg: 0, v: 1 },
  });
  const events = sail(it, 60, () => {
    it.input.rudder = angDiff(it.me.st.hdg, 0) / 20;
  });
  expect(kindsOf(events, 'me')).toContain('bridgeLow');
  expect(kindsOf(events, 'me')).not.toContain('aground');
  expect(events.find(({ kind }) => kind === 'bridgeLow')).toMatchObject({ name: 'Low Bridge', clearance: 2 });
  // Still on the near side, so she was stopped and did not slip through.
  expect(it.me.st.z).toBeGreaterThan(0);
});

describe('boats of other screens', () => {
  const sample = (t: number, more: Partial<RemoteSample>): RemoteSample => ({
    ...{ t, x: 0, z: 0, hdg: 0, heel: 0, boom: 10, v: 2, leg: 1, flags: 0 },
    ...more,
  });
  const withRemote = (...samples: RemoteSample[]) => {
    const it = race({ nAI: 0, live: { remotes: [{ id: 'h1', sail: '1', color: '#ffffff' }] } });
    for (const each of samples) it.pushRemote('h1', each);
    // The player is first in `boats`, and without sailors the remote boat comes next.
    return { it, boat: it.boats[1]! };
  };

  test('are drawn between their states, the short way round', () => {
    const { it, boat } = withRemote(
      sample(4, { x: 10, hdg: 350 }),
      sample(4.2, { x: 12, hdg: 10, leg: 2 }),
      sample(4.1, { x: 99 }),
    );
    it.t = 4.25;
    it.step();
    // She is drawn 0.15 s behind the clock, so at 4.25 the moment shown is 4.1, halfway from 10 to
    // 12. The sample for 4.1 came after a newer one and is passed over; used, it would put her at
    // 99.
    expect(boat.st.x).toBeCloseTo(11, 6);
    expect(Math.abs(angDiff(boat.st.hdg, 0))).toBeLessThan(1e-6);
    // The leg is not blended: it stays that of the earlier state until the later one is reached.
    expect([boat.p.leg, boat.st.boomSide]).toEqual([1, 1]);
  });

  test('glide on for half a second when their states are late', () => {
    const { it, boat } = withRemote(sample(10, { hdg: 90, flags: 2 }));
    it.t = 11;
    it.step();
    // The moment shown is 0.85 s past the only state, but she glides for 0.5 s at most: 2 m/s give
    // 1 m.
    expect(boat.st.x).toBeCloseTo(1, 6);
    expect(boat.st.capsized).toBe(1);
  });

  test('go on without a leap when late states come, and while the clock waits', () => {
    const { it, boat } = withRemote(sample(10, { x: 0, hdg: 90 }));
    // How far she moves along x in each step, so that a leap shows as one large value.
    const metres = (steps: number) =>
      Array.from({ length: steps }, () => {
        const { x } = boat.st;
        it.step();
        return boat.st.x - x;
      });
    it.t = 10.5;
    it.step();
    // The boat slowed down, unseen; then it had sailed on for two seconds.
    it.pushRemote('h1', sample(10.5, { x: 0.4, hdg: 90, v: 0.8 }));
    // She had been drawn ahead of where she really was. She may ease back by less than 2 cm a
    // step, but not jump.
    expect(Math.min(...metres(60))).toBeGreaterThan(-0.02);
    it.t = 12.5;
    it.pushRemote('h1', sample(12.5, { x: 4.4, hdg: 90 }));
    // Now she has metres to make up, and spreads them over many steps.
    expect(Math.max(...metres(60))).toBeLessThan(0.3);
    expect(boat.st.x).toBeGreaterThan(5);

    it.hold = true;
    it.pushRemote('h1', sample(12.5, { x: 9, hdg: 90, v: 0 }));
    metres(120);
    // The race clock stands, yet the newer state is still approached, so a held race does not
    // freeze the others.
    expect(boat.st.x).toBeCloseTo(9, 1);
  });

  test('finish by what the other screen tells', () => {
    const { it, boat } = withRemote();
    it.drain();
    it.remoteFinish('h1', Number.NaN, 0);
    // A time that is not a number is ignored, and a proper one can still follow.
    expect(boat.finishTime).toBeUndefined();
    it.remoteFinish('h1', 300, 2);
    it.remoteFinish('h1', 200, 0);
    // 300 s and two turns of 30 s make 360. The second report changes nothing, and neither sends
    // an event.
    expect([boat.finishTime, it.drain()]).toEqual([360, []]);
  });
});

test('a recorded boat does not sail across a hole in its recording', () => {
  const { course } = race();
  const at = (metres: number) => ({
    x: course.origin.x + metres * course.u[0],
    z: course.origin.z + metres * course.u[1],
  });
  const recorded = (id: string, pose: (t: number) => number | null): RecordedBoat => ({
    ...{ id, boatId: id, name: 'Name', short: '', sail: '', model: 'optimist', scenery: false },
    pose: (t) => {
      const up = pose(t);
      return up === null ? null : { ...at(up), hdg: null, heel: 0, pitch: 0, sog: 2 };
    },
  });
  const it = race({
    course,
    nAI: 0,
    recorded: [
      recorded('r:a', (t) => 2 * t - 10),
      recorded('r:b', (t) => (t > 4 && t < 6 ? null : 2 * t - 10)),
    ],
  });
  const events = sail(it, 40);
  // Being found on the other side after a hole is not a start, since nobody saw her cross.
  expect([kindsOf(events, 'r:a'), kindsOf(events, 'r:b')]).toEqual([['started'], []]);
});
