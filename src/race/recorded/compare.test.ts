/*
 * Checks what counts as sailing, both for the player's boat, stepped one moment at a time, and for
 * a recorded boat, whose numbers are worked out from its samples.
 */
import { expect, test } from 'vitest';
import type { TrackSample } from '#session/types';
import { newMe, stepMe } from './ownstats';
import { sailedStats } from './results';

const turn = (...angles: number[]) => {
  const me = newMe();
  for (const twa of angles) stepMe(me, { x: 0, z: 0, v: 2, twa }, 1);
  return [me.tacks, me.gybes];
};

test('a tack and a gybe count once the boat is clear of the wind’s axis', () => {
  // Crossing the axis is not enough: -14 does not count yet, while -16 below does. For a gybe,
  // -164 is likewise 16° past dead downwind.
  expect(turn(40, 10, -10, -14)).toEqual([0, 0]);
  expect(turn(40, 10, -10, -16, -40)).toEqual([1, 0]);
  expect(turn(170, 160, -175, -164)).toEqual([0, 1]);
  expect(turn(40, -5, 5, 40)).toEqual([0, 0]);
});

test('being put somewhere else is no sailing', () => {
  const me = newMe();
  for (const x of [0, 3, 28, 30]) stepMe(me, { x, z: 0, v: x === 30 ? 0.2 : 2, twa: 90 }, 0.5);
  // The 25 m from 3 to 28 are left out, so the distance is 3 + 2.
  expect(me).toMatchObject({ dist: 5, moving: 1.5, top: 2 });
});

test('neither a jump in the data nor a hole is sailed by a recorded boat', () => {
  const at = (second: number, x: number): TrackSample => {
    return { t: second * 1000, x, z: 0, sog: 2, cog: 90, hdg: 90, heel: null, pitch: null };
  };
  const series = [at(0, 0), at(1, 2), at(2, 47), at(3, 49), at(60, 60), at(61, 62)];
  // The 45 m jump and the hole from 3 s to 60 s drop out, which leaves three steps of 2 m and one
  // second each.
  expect(sailedStats(series, 0, 90_000)).toEqual({ dist: 6, secs: 3, avg: 2 });
  expect(sailedStats(series, 70_000, 90_000)).toBeNull();
});
