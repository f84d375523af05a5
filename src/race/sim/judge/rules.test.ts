/*
 * Checks the rules on pairs of boats placed by hand in a wind from the north, where a smaller z is
 * farther upwind. It covers who gives way, who gets mark-room, how far apart hulls are and when a
 * penalty turn is complete. The `boat` helper derives the wind angle from the heading, so most
 * cases need only a position and a course.
 */
import { describe, expect, test } from 'vitest';
import type { RuleBoat } from '../types';
import {
  contact,
  hullGap,
  makePenalty,
  rightOfWay,
  roomAtZoneEntry,
  tackOf,
  touchesMark,
  updatePenalty,
} from './rules';

/** A boat in a northerly: its heading gives its wind angle. */
function boat(id: string, x: number, z: number, hdg: number, more: Partial<RuleBoat> = {}): RuleBoat {
  // Wraps the angle to -180 up to, but not including, 180: heading 45 gives -45, port tack, and
  // 315 gives 45, starboard.
  const twa = ((360 - hdg + 180) % 360) - 180;
  return { id, x, z, hdg, twa, v: 2, length: 4, beam: 1, ...more };
}

describe('right of way', () => {
  const port = boat('p', 0, 0, 45);
  const starboard = boat('s', 3, 0, 315);
  // Heading 331 is 29° off the wind and counts as tacking, while 330 is exactly 30° off and is a
  // course. Of headings 20 and 350 the second is nearer the wind, 10° against 20°, and gives way.
  test.each([
    ['port keeps clear of starboard', port, starboard, 'p', 'port'],
    ['even starboard, while it tacks', port, boat('t', 3, 0, 331), 't', 'tacking'],
    ['30° is a course', port, boat('s', 3, 0, 330), 'p', 'port'],
    ['the one nearer the wind of two that tack', boat('a', 0, 0, 20), boat('b', 3, 0, 350), 'b', 'tacking'],
    ['the second of two that tack alike', boat('a', 0, 0, 10), boat('b', 3, 0, 350), 'b', 'tacking'],
    ['windward, upwind on starboard', boat('lee', -2, 1, 315), boat('wind', 0, -1, 315), 'wind', 'windward'],
    ['windward, upwind on port', boat('lee', 2, 1, 45), boat('wind', 0, -1, 45), 'wind', 'windward'],
    ['windward, on a reach', boat('wind', 0, -2, 88), boat('lee', 0, 0, 92), 'wind', 'windward'],
    ['clear astern', boat('behind', 0, 0, 90), boat('ahead', 4.5, 1, 80), 'behind', 'astern'],
  ])('%s', (_, a, b, giveWay, rule) => {
    expect(rightOfWay(a, b)).toMatchObject({ giveWay, rule });
    // The answer must not depend on the order of the boats, except in the tie at 10° either side
    // of the wind, which goes against the second argument. The row is recognised by the word in
    // its title.
    if (!_.includes('second')) expect(rightOfWay(b, a)).toMatchObject({ giveWay, rule });
  });

  test('mark-room comes before every other rule', () => {
    expect(rightOfWay(port, starboard, { room: 'p' })).toEqual({ giveWay: 's', standOn: 'p', rule: 'room' });
    expect(rightOfWay(port, starboard, { room: null }).rule).toBe('port');
  });

  test('running by the lee, the boom tells the tack', () => {
    const running = boat('r', 0, 0, 175);
    expect(running.twa).toBe(-175);
    expect([
      tackOf(running),
      tackOf({ ...running, boomSide: -1 }),
      tackOf({ ...running, boomSide: 1 }),
    ]).toEqual(['P', 'S', 'P']);
  });
});

test('mark-room goes to the inside boat, or to the one clear ahead', () => {
  const mark = { x: 0, z: 0 };
  // Both head straight downwind, so the wind angles are given by hand to put the boats on opposite
  // tacks. The inside boat is about 6.3 m from the mark, the other about 7.1 m.
  const inside = boat('in', 2, -6, 180, { twa: 178 });
  const outside = boat('out', 5, -5, 180, { twa: -178 });
  expect(roomAtZoneEntry(outside, inside, mark, false)).toBe('in');
  // The last argument is true for an upwind leg, where this same pair gets no room.
  expect(roomAtZoneEntry(outside, inside, mark, true)).toBeNull();
  // Nearer the mark, yet behind.
  const behind = boat('behind', 0, -7, 90);
  expect(roomAtZoneEntry(behind, boat('ahead', 6, -7, 90), mark, false)).toBe('ahead');
});

describe('hulls', () => {
  test.each([
    ['side by side', boat('b', 1.5, 0, 0), 1.5],
    ['crossing', boat('b', 1, 1, 90), 0],
    ['bow to side', boat('b', 2.5, 0, 90), 0.5],
    ['end to end', boat('b', 0, -5, 0), 1],
    ['end to end, other way round', boat('b', 0, 5, 180), 1],
    ['in the same place', boat('b', 0, 0, 0), 0],
    ['corner to corner', boat('b', 3, -8, 0), 5],
  ])('%s', (_, b, gap) => {
    const a = boat('a', 0, 0, 0);
    expect(hullGap(a, b)).toBeCloseTo(gap, 9);
    expect(hullGap(b, a)).toBeCloseTo(gap, 9);
    expect(contact(a, b)).toBe(gap < 0.9);
  });

  test('touch a mark along their whole length', () => {
    const a = boat('a', 0, 0, 90);
    // The bow is at x = 2, so the first two marks lie beside the hull near its end, just inside
    // and just outside the default reach. The mark at x = 3 is 1 m ahead of the bow, and a radius
    // of 0.4 no longer reaches it.
    const touches = [1.05, 1.15].map((aside) => touchesMark(a, { x: 1.9, z: aside }));
    expect([...touches, touchesMark(a, { x: 3, z: 0 }), touchesMark(a, { x: 3, z: 0 }, 0.4)]).toEqual([
      true,
      false,
      true,
      false,
    ]);
  });
});

describe('a penalty turn', () => {
  /** Turns by so many degrees from north in a northerly, in steps. */
  function turn(legs: number[]) {
    const penalty = makePenalty('port');
    let hdg = 50;
    for (const degrees of legs) {
      for (let turned = 0; turned < Math.abs(degrees); turned += 2) {
        // Adding 360 before the remainder keeps the heading from going negative on a turn to the
        // left past north.
        const next = (hdg + 2 * Math.sign(degrees) + 360) % 360;
        updatePenalty(penalty, hdg, next, boat('', 0, 0, hdg).twa, boat('', 0, 0, next).twa);
        hdg = next;
      }
    }
    return penalty;
  }

  // What counts is the net turn, not the sum: 200 and back ends at nothing, while 200 and then
  // -540 leaves 340 the other way, which is enough.
  test.each([
    ['all the way round', [330], true],
    ['all the way the other way', [-340], true],
    ['not quite round', [326], false],
    ['there and back', [200, -200], false],
    ['there, back and on round', [200, -540], true],
  ])('%s', (_, legs, done) => {
    expect(turn(legs).done).toBe(done);
  });
});
