import { expect, test } from 'vitest';
import { Race } from '#race/sim/race';
import { openWater } from '#race/sim/watermap';
import type { Game } from '../game';
import { takeSheet } from './racescreen';

test.each([
  ['ilca', 8],
  ['ilca', 22],
  ['optimist', 28],
] as const)('in the first seconds, a sailor’s %s stays upright by itself in %d knots', (cls, knots) => {
  const windParams = `0,${knots},n,n`;
  const race = new Race({
    venue: 'trakai',
    map: openWater(600),
    seed: 7,
    nAI: 0,
    cls,
    windParams,
    assist: 'sailor',
  });
  const game = { input: {} } as Game;
  takeSheet(game, race);
  race.input.sheet = game.input.sheet;
  for (let i = 0; i < 5 * 60; i++) race.step();
  expect(race.me.st.capsized).toBe(0);
});
