/*
 * Gives ghostsOf a friend's ghost of the same race, ending at a chosen distance from the course's
 * origin, and counts what is kept.
 */
import { expect, test } from 'vitest';
import { CLASSES } from '#race/sim/classes';
import { layCourse } from '#race/sim/course';
import type { Race } from '#race/sim/race';
import { openWater } from '#race/sim/watermap';
import type { Game } from '../game';
import { ghostsOf } from './ghosts';

test('a friend’s ghost is left out when the place has been drawn anew, and its course lies elsewhere', () => {
  const cls = CLASSES.optimist;
  const course = layCourse({ map: openWater(), cls, seed: 7, twd: 300 })!;
  const race = { course, cls, seed: 7, options: { venue: 'riga' }, windParams: null } as unknown as Race;
  const { x, z } = course.origin;
  const ghostsEndingAt = (endX: number) => {
    // The laps must equal the course's lapCode, or fits would accept the ghost without measuring.
    const friend = { seed: 7, cls: cls.id, venue: 'riga', laps: course.lapCode, x: [endX], z: [z] };
    return ghostsOf({ prefs: {}, ghosts: { get: () => null }, friend } as unknown as Game, race);
  };
  // The limit is half the line's length plus 15 m.
  expect(ghostsEndingAt(x + 5)).toHaveLength(1);
  expect(ghostsEndingAt(x + 1300)).toHaveLength(0);
});
