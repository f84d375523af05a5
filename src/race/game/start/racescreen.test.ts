/*
 * Sails a race without opponents, with the sheet as takeSheet leaves it, and expects the player's
 * boat not to capsize.
 */
import { expect, test } from 'vitest';
import { Race } from '#race/sim/race';
import { openWater } from '#race/sim/watermap';
import type { Game } from '../game';
import { takeSheet } from './racescreen';

test.each([
  ['sailor', 'ilca', 8, 7],
  ['sailor', 'ilca', 22, 7],
  ['sailor', 'optimist', 28, 7],
  ['easy', 'ilca', 22, 2],
] as const)(
  'in the first seconds, in %s mode the %s stays upright by itself in %d knots',
  (assist, cls, knots, seed) => {
    // 8 knots are about 4.1 m/s and 22 about 11.3, on either side of takeSheet's limit of 7.
    const windParams = `0,${knots},n,n`;
    const race = new Race({
      venue: 'trakai',
      map: openWater(600),
      seed,
      nAI: 0,
      cls,
      windParams,
      assist,
    });
    const game = { input: {} } as Game;
    takeSheet(game, race);
    race.input.sheet = game.input.sheet;
    for (let i = 0; i < 5 * 60; i++) race.step();
    expect(race.me.st.capsized).toBe(0);
  },
);
