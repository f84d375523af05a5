/*
 * Places boats by hand in a quiet race and checks what is called: collisions, warnings, touched
 * marks, mark-room, own propulsion, answers to hails and dirty air. `fleet` builds the race and
 * `put` sets a boat's position and heading. `drift` takes the place of sailing with straight-line
 * motion, then runs the contacts and the judge over it. Events gather in the race until they are
 * drained, so each check sees what was raised since the drain before it, and the order of checks
 * within a test matters.
 */
import { describe, expect, test } from 'vitest';
import { angDiff } from '#base/geo';
import { dirOf } from './angles';
import { DT } from './constants';
import { foul, judge, kinEvent } from './judge';
import { contacts } from './judge/contacts';
import { dirtyAir } from './judge/dirtyair';
import { Race } from './race';
import type { KineticsBreach, RaceBoat, RaceEventKind, RaceOptions } from './types';
import { openWater } from './watermap';

/** A race in a northerly, under way, that only moves when told to; its boats lie far from any mark. */
function fleet(nAI = 1, more: Partial<RaceOptions> = {}) {
  const race = new Race({
    venue: 'trakai',
    cls: 'ilca',
    map: openWater(900),
    seed: 3,
    windParams: '0,10,n,n',
    nAI,
    ...more,
  });
  race.t = 60;
  // Empties the list, so that nothing raised while the race was built is counted by a test.
  race.drain();
  race.boats.forEach((boat, i) => {
    Object.assign(boat.p, { leg: 1, started: 2, gunSeen: true });
    put(boat, 300 + 50 * i, 300, 315);
  });
  // With `nAI` 0 there is no rival, whatever the type says; such tests take only `race` and `me`.
  return { race, me: race.me, rival: race.boats[1]! };
}

function put({ st }: RaceBoat, x: number, z: number, hdg: number, v = 2): void {
  // The wind comes from 0, so the heading alone gives the wind angle, and the boom's side has to
  // agree with its sign.
  Object.assign(st, { x, z, hdg, v, twa: angDiff(hdg, 0), boomSide: angDiff(hdg, 0) >= 0 ? -1 : 1 });
}

/** Boats go straight on, whatever they meet, for so many seconds. */
function drift(race: Race, seconds: number): void {
  for (let n = 0; n < seconds * 60; n++) {
    // The views are taken before the boats move and before `contacts` can push them apart.
    const views = race.boats.map((boat) => race.rb(boat));
    for (const { st } of race.boats) {
      const [x, z] = dirOf(st.hdg);
      st.x += x * st.v * DT;
      st.z += z * st.v * DT;
    }
    contacts(race);
    // Contacts are looked for at every step, the judge comes only at every sixth, ten times a
    // second.
    if (n % 6 === 0) judge(race, views);
    race.t += DT;
  }
}

const calls = (race: Race, ...kinds: RaceEventKind[]) =>
  race.drain().filter(({ kind }) => kinds.length === 0 || kinds.includes(kind));

describe('hulls that meet', () => {
  /** On port, the rival runs into the player on starboard, square to it. */
  function collide(more?: Partial<RaceOptions>) {
    const it = fleet(1, more);
    put(it.me, 0, 0, 315);
    // Both cover about 1.4 metres a second sideways, so they close the 5 metres in less than two
    // seconds, well within the five that are drifted.
    put(it.rival, -5, 0, 45);
    return it;
  }

  test('are pushed apart at once, and the foul is called all the same, once', () => {
    const { race, rival } = collide();
    drift(race, 5);
    // Another boat's penalty raises no event of its own; it shows only in `pen` below.
    expect(calls(race, 'foul', 'penalty')).toEqual([
      expect.objectContaining({ kind: 'foul', id: 'ai0', rule: 'port', victim: 'me', victimMine: true }),
    ]);
    expect(rival).toMatchObject({ fouls: 1, pen: { reason: 'port', done: false } });
    const gap = Math.hypot(rival.st.x - race.me.st.x, rival.st.z - race.me.st.z);
    expect(gap).toBeGreaterThan(1.2);
  });

  test('only bump while the fleet sorts itself out', () => {
    const { race } = collide();
    // Sets the clock back to the start of the sequence, where a collision is a bump without a
    // penalty.
    race.t = race.gunT - race.seq;
    drift(race, 5);
    expect(calls(race).map(({ kind }) => kind)).toContain('bump');
    expect(race.boats.map(({ pen }) => pen)).toEqual([null, null]);
  });

  test('of another screen are moved and judged there', () => {
    const { race, me, rival } = collide({ live: { aiRemote: true } });
    const { x, z } = rival.st;
    // Half a metre apart, the hulls overlap. As long as the remote rival has not been seen, it
    // pushes nobody.
    put(me, x + 0.5, z, 315, 0);
    contacts(race);
    expect(me.st.x).toBe(x + 0.5);
    rival.net!.seen = true;
    contacts(race);
    judge(
      race,
      race.boats.map((boat) => race.rb(boat)),
    );
    expect([rival.st.x, rival.st.z]).toEqual([x, z]);
    // The player alone gives way, since the rival's place is not this device's to change, and no
    // foul is called for the contact.
    expect(me.st.x).toBeGreaterThan(x + 1.2);
    expect(calls(race).map(({ kind }) => kind)).toEqual(['bump']);
  });
});

test('the player is warned of a boat that it has to keep clear of, and not again for a while', () => {
  const { race, me, rival } = fleet();
  put(me, 0, 0, 45, 0);
  put(rival, 6, 0, 315, 0);
  const warned = [
    expect.objectContaining({ kind: 'keepClear', id: 'me', rule: 'port' }),
    expect.objectContaining({ kind: 'hail', id: 'ai0', hail: 'starboard' }),
  ];
  // Neither boat has any speed, so the situation stays the same and only time can bring a second
  // warning: none comes within 7.5 seconds, and one does in the second after.
  drift(race, 7.5);
  expect(calls(race)).toEqual(warned);
  drift(race, 1);
  expect(calls(race)).toEqual(warned);
});

// The last column tells whether the mark counts on that leg: the same touch is a foul on one leg
// and nothing on another.
test.each([
  ['the pin, before the start', 'pin', 0, true],
  ['the pin, on the beat', 'pin', 1, false],
  ['the pin, at the finish', 'pin', 3, true],
  ['the gate, before the start', 'G1', 0, false],
  ['the gate, on the run', 'G1', 2, true],
  ['the windward mark, before the start', 'W', 0, false],
  ['the windward mark, on the beat', 'W', 1, true],
])('touching %s', (_, id, leg, called) => {
  const { race, me } = fleet(0);
  Object.assign(me.p, { leg, started: leg > 0 ? 2 : null });
  const mark = race.course.marks[id]!;
  put(me, mark.x + 0.5, mark.z, 0, 0);
  // The boat lies still beside the mark and is judged some thirty times, yet a touch may be called
  // only once.
  drift(race, 3);
  expect(calls(race, 'foul')).toHaveLength(called ? 1 : 0);
  expect(me.stats.rules.mark ?? 0).toBe(called ? 1 : 0);
});

test('mark-room is fixed at the zone and lasts until both boats have left it', () => {
  const { race, me, rival } = fleet();
  const { course } = race;
  const { x, z } = course.marks['G1']!;
  // Moves both boats and judges once. The pair's room stays in the race between calls, so the
  // expectations below build on each other and cannot be reordered.
  const roomAfter = (mine: number, its: number) => {
    put(me, x, z - mine, 170);
    put(rival, x + 3, z - its, 190);
    judge(
      race,
      race.boats.map((boat) => race.rb(boat)),
    );
    return race.pairRoom.get('ai0|me') ?? null;
  };
  me.p.leg = 2;
  rival.p.leg = 2;
  const { zoneR } = course;
  expect(roomAfter(zoneR + 2, zoneR + 2)).toBeNull();
  // The player is inside the zone, while the rival, 3 metres to the side, is just outside it, so
  // the player gets the room. It keeps it when the rival comes closer, and still at one and a half
  // zones; by 1.7 it is gone.
  expect(roomAfter(zoneR - 1, zoneR)).toBe('me');
  expect(roomAfter(zoneR, 0)).toBe('me');
  expect(roomAfter(1.5 * zoneR, 1.5 * zoneR)).toBe('me');
  expect(roomAfter(1.7 * zoneR, 1.7 * zoneR)).toBeNull();
});

describe('own propulsion', () => {
  const breach = (race: Race, n: number, what: KineticsBreach = 'rock') => {
    kinEvent(race, race.me, { kind: 'breach', what, n });
    return race.drain().map(({ kind }) => kind);
  };

  test('costs a flag and a turn, then time while the turn is owed, then another turn', () => {
    const { race, me } = fleet(0, { assist: 'sailor' });
    expect(breach(race, 1)).toEqual(['yellowFlag', 'penalty']);
    // The first turn is still owed, so there is a foul but no second penalty, and `unserved`
    // counts it.
    expect(breach(race, 2)).toEqual(['foul']);
    expect(me).toMatchObject({ yellow: 1, fouls: 1, unserved: 1, pen: { reason: 'kinetics' } });
    // Stands for the turn having been done; the next breach can then bring a new one.
    me.pen = null;
    expect(breach(race, 3)).toEqual(['foul', 'penalty']);
    expect(me).toMatchObject({ fouls: 2, unserved: 1, stats: { rules: { kinetics: 3 } } });
  });

  test('is only explained to a beginner', () => {
    // No `assist` is asked for here, and under the default a breach counts nowhere, not even in
    // the statistics.
    const { race, me } = fleet(0);
    expect(breach(race, 1, 'scull')).toEqual(['k42tip']);
    expect(me).toMatchObject({ yellow: 0, pen: null, stats: { rules: {} } });
  });
});

describe('hailing', () => {
  const replies = (race: Race, kind: Parameters<Race['hail']>[0]) => {
    race.hail(kind);
    return race.drain().map(({ id, reply }) => [id, reply]);
  };

  test('gets the answer of the boats that hear it', () => {
    const { race, me, rival } = fleet();
    // `fleet` sets the boats 50 metres apart, too far for a hail to be heard.
    expect(replies(race, 'room')).toEqual([[null, 'reply_nobody']]);
    put(me, 0, 0, 315);
    put(rival, -8, 0, 45);
    expect(replies(race, 'starboard')).toEqual([['ai0', 'reply_behind']]);
    expect(rival.ai!.hailUntil).toBe(race.t + 5);
    // The tacks are now swapped: the player is on port and has no right to what it calls for.
    put(me, 0, 0, 45);
    put(rival, 8, 0, 315);
    expect(replies(race, 'starboard')).toEqual([['ai0', 'reply_hold']]);
    expect(replies(race, 'room')).toEqual([['ai0', 'reply_noRoom']]);
    expect(replies(race, 'protest')).toEqual([['ai0', 'reply_youFouled']]);
  });

  test('a boat that fouled the player answers for it, until the race starts anew', () => {
    const { race, me, rival } = fleet();
    put(rival, me.st.x + 8, me.st.z, 45);
    foul(race, rival, me, 'port');
    race.drain();
    race.t += 20;
    // Twenty seconds after the foul the penalty is still open, so the rival says it is turning.
    // With the penalty cleared it says it is done, and ten seconds later the foul no longer
    // counts.
    expect(replies(race, 'protest')).toEqual([['ai0', 'reply_turning']]);
    rival.pen = null;
    expect(replies(race, 'protest')).toEqual([['ai0', 'reply_done']]);
    race.t += 10;
    expect(replies(race, 'protest')).toEqual([['ai0', 'reply_noFoul']]);
  });
});

test('dirty air adds up to a limit, and heads the boat in it', () => {
  const { race, me } = fleet(2);
  const [, one, two] = race.boats as [RaceBoat, RaceBoat, RaceBoat];
  const air = { aws: 6, awa: 0 };
  put(me, 0, 0, 320);
  put(one, 0, -5, 315);
  Object.assign(one.st, air, { awa: 45 });
  dirtyAir(race);
  const alone = me.shadow;
  expect(alone).toBeGreaterThan(0.1);
  // The shift grows with the shadow, 4 degrees for 0.3: a shadow of 0.15 would give −2.
  expect(me.shadowShift).toBeCloseTo((-4 * alone) / 0.3, 9);
  // The boat to windward gets nothing back from the one behind it.
  expect(one.shadow).toBe(0);
  put(two, 0.5, -5, 315);
  Object.assign(two.st, air, { awa: 45 });
  dirtyAir(race);
  expect(me.shadow).toBeGreaterThan(alone);
  // The second boat adds to the first, but the sum stops at 0.4.
  expect(me.shadow).toBeLessThanOrEqual(0.4);
  me.p.finished = 50;
  dirtyAir(race);
  // A finished boat is left out, and its old shadow must be reset, not merely kept from growing.
  expect(me.shadow).toBe(0);
});
