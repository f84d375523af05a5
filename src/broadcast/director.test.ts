/*
 * Plays made-up moments to the director and checks which shots come, and when. Most cases build on
 * moment, a quiet race in which only WIDE, LEADER and ONBOARD compete, and override what they
 * need. film runs the clock through one director and notes the changes; other cases call update
 * themselves, because the director keeps its shot and memory between calls.
 */
import { describe, expect, test } from 'vitest';
import { Director } from './director';
import { transition } from './director/choice';
import type { DirectedBoat, DirectorState } from './director/types';

const SECOND = 1000;

/** Six boats in a line, far from each other. */
function fleet(
  over: (boat: DirectedBoat, place: number) => Partial<DirectedBoat> = () => ({}),
): DirectedBoat[] {
  return Array.from({ length: 6 }, (_, place) => {
    // Neighbours lie 100 m apart, and boats of 4 m duel only within 16 m, so there is no DUEL
    // unless a test moves them.
    const boat = { id: `b${place + 1}`, x: 0, y: -100 * place, sog: 3, rank: place + 1 };
    const usual: DirectedBoat = { ...boat, status: 'racing', manoeuvre: false, len: 4 };
    return { ...usual, ...over(usual, place) };
  });
}

function moment(t: number, more: Partial<DirectorState> = {}): DirectorState {
  return {
    t,
    training: false,
    gunMs: null,
    boats: fleet(),
    nextMark: null,
    finishNear: false,
    finishCrossedAt: null,
    tacks: [],
    fastestId: null,
    leaderId: 'b1',
    ...more,
  };
}

/** Each change of the picture: the second, and what came. */
function film(director: Director, seconds: number, at: (t: number) => Partial<DirectorState> = () => ({})) {
  const changes: string[] = [];
  // The clock moves in quarter seconds and includes the last moment, so a change can show up to
  // 250 ms after its limit.
  for (let t = 0; t <= seconds * SECOND; t += 250) {
    const { shot, changed } = director.update(moment(t, at(t)));
    if (changed) changes.push(`${t / SECOND} ${[shot.kind, ...shot.ids].join(' ')}`);
  }
  return changes;
}

describe('a race seen as a film', () => {
  test('in the middle of a leg', () => {
    // Once shown, WIDE falls from 52 to 28, so after 10 s ONBOARD with 46 beats it by the 15
    // needed, and LEADER with 40 does not. ONBOARD ends after 6 s. LEADER then stays for the full
    // 20 s, as no rival reaches 55.
    expect(film(new Director(), 102)).toEqual([
      '0 WIDE',
      '10 ONBOARD b1',
      '16 LEADER b1',
      '36 WIDE',
      '56 LEADER b1',
      '76 ONBOARD b1',
      '82 LEADER b1',
      '102 WIDE',
    ]);
  });

  test('the start is shown from a minute before the gun', () => {
    const shots = film(new Director(), 112, () => ({ gunMs: 90 * SECOND }));
    // START holds from 30 s up to and including 110 s, 20 s after the gun; the next step is
    // 110.25.
    expect(shots).toEqual(['0 WIDE', '10 ONBOARD b1', '16 LEADER b1', '30 START', '110.25 WIDE']);
  });

  test('a finish waits until the shot before it was seen, a start does not', () => {
    const shots = film(new Director(), 8, (t) => ({
      finishNear: t >= SECOND,
      gunMs: t >= 6 * SECOND ? 6 * SECOND : null,
    }));
    // The finish is near from 1 s but waits for the 4 s every shot gets; START cuts in after only
    // 2 s of FINISH.
    expect(shots).toEqual(['0 WIDE', '4 FINISH', '6 START']);
  });

  test.each([
    ['stays for a boat that is coming in', true, ['0 FINISH']],
    ['is left while the others are still at a mark', false, ['0 FINISH', '4 MARK']],
  ])('a finish %s', (_what, isFinish, shots) => {
    const nextMark = { x: 0, y: 50, isFinish };
    // The first boat is 50 m from the mark, so MARK is on the list in both cases; isFinish alone
    // decides whether it takes over.
    expect(film(new Director(), 5, (t) => ({ nextMark, finishNear: t < 2 * SECOND }))).toEqual(shots);
  });

  test('a better shot waits for the end of a manoeuvre, but not for ever', () => {
    const busy = fleet((_, place) => ({ manoeuvre: place === 0 }));
    const director = new Director();
    film(director, 16);
    expect(director.shot!.kind).toBe('LEADER');
    const mark = { boats: busy, nextMark: { x: 0, y: 50 } };
    // LEADER has stood since 16 s, so this is 27.75 s, just short of the 20 s plus 8 s of grace
    // for a busy boat.
    expect(director.update(moment(43.75 * SECOND, mark)).changed).toBe(false);
    expect(director.update(moment(44 * SECOND, mark)).shot.kind).toBe('MARK');
  });
});

test.each([
  [0, 'b1 b2', 62],
  [2, 'b3 b4', 58],
  [4, 'b5 b6', 54],
])('the best pair that sails close together is the duel (%i)', (behind, pair, score) => {
  const director = new Director();
  // Moves all boats after the given place 90 m closer, which leaves one gap of 10 m and the others
  // at 100 m.
  const boats = fleet(({ y }, place) => ({ y: place > behind ? y + 90 : y }));
  director.update(moment(0, { boats }));
  expect(director.list.find(({ kind }) => kind === 'DUEL')).toMatchObject({ ids: pair.split(' '), score });
});

test('in a training a tack is shown to its end', () => {
  const tacks = [{ id: 'b3', t0: 7 * SECOND, t1: 13 * SECOND }];
  const shots = film(new Director(), 17, () => ({ training: true, fastestId: 'b2', leaderId: null, tacks }));
  // The tack is on offer from 4 s, but WIDE must stand for 5 s first. It ends 3 s after t1, at 16
  // s, when ONBOARD with 46 beats FASTEST with 42.
  expect(shots).toEqual(['0 WIDE', '5 TACK b3', '16 ONBOARD b2']);
});

describe('by hand', () => {
  test('a followed boat stays through a start until the director may choose again', () => {
    const director = new Director();
    const start = { gunMs: 30 * SECOND };
    director.follow('b4');
    expect(director.update(moment(0, start)).shot).toEqual({ kind: 'FOLLOW', ids: ['b4'] });
    expect(director.update(moment(30 * SECOND, start)).changed).toBe(false);
    director.auto();
    expect(director.update(moment(31 * SECOND, start)).shot.kind).toBe('START');
  });

  test('steps walk the list round its ends and hold', () => {
    const director = new Director();
    director.update(moment(0));
    const kinds = ([1, 1, 1, -1] as const).map((direction) => {
      director.step(direction);
      return director.update(moment(SECOND)).shot.kind;
    });
    // The list changes between steps: WIDE drops to the end once shown, and ONBOARD leaves the
    // list after its own turn.
    expect(kinds).toEqual(['ONBOARD', 'LEADER', 'WIDE', 'LEADER']);
    expect(director.update(moment(300 * SECOND)).changed).toBe(false);
    director.hold();
    expect(director.mode).toBe('auto');
  });

  test('after a seek back the shot has its time anew', () => {
    const director = new Director();
    director.update(moment(1000 * SECOND));
    // More than 5 s back, so the shot's time is counted from 100 s; otherwise its age would be
    // negative and it would stay on.
    expect(director.update(moment(100 * SECOND)).changed).toBe(false);
    expect(director.update(moment(109 * SECOND)).changed).toBe(false);
    expect(director.update(moment(120 * SECOND)).changed).toBe(true);
  });
});

test.each([
  ['LEADER a', 'DUEL far b', 'cut'],
  ['LEADER a', 'DUEL near b', 'ease'],
  ['WIDE', 'LEADER a', 'ease'],
  ['LEADER a', 'ONBOARD a', 'cut'],
  ['START', 'WIDE', 'cut'],
])('from %s to %s: %s', (from, to, way) => {
  const places: Record<string, { x: number; y: number }> = {
    a: { x: 0, y: 0 },
    far: { x: 500, y: 0 },
    near: { x: 300, y: 0 },
  };
  const shotOf = (text: string) => {
    const [kind, ...ids] = text.split(' ');
    return { kind: kind as 'WIDE', ids };
  };
  // Only the first boat of each shot is looked up; 500 m is over the limit of 400 m and 300 m is
  // not. Without a boat on one side, distance plays no part.
  const state = moment(0, { posOf: (id) => places[id] ?? null });
  expect(transition(shotOf(from), shotOf(to), state)).toBe(way);
});
