/*
 * Tests the challenge link and the race numbers without a game or a page. A three-sample ghost
 * goes out through `challenge` and is read back with `decode`, while `numbersOf` gets plain
 * objects.
 */
import { expect, test } from 'vitest';
import { decode } from '#race/sim/ghost';
import type { Ghost } from '#race/sim/types';
import { numbersOf } from './numbers';
import { challenge } from './share';

const ghost: Ghost = {
  venue: 'trakai',
  cls: 'ilca',
  seed: 7,
  laps: 0,
  rate: 5,
  t0: -30,
  finish: 181.5,
  x: [0, 1, 2],
  z: [0, -1, -2],
  h: [10, 20, 30],
  heel: [0, 1, 2],
  boom: [5, 5, 5],
};

test('a challenge holds the track and the wind, and nothing of the address it was made at', () => {
  // The address has both a query and an old hash, so a cut at only one of them would show.
  const link = challenge('https://sail.test/race/?app=1&venue=riga#g=old', ghost, 'u,10,n,n')!;
  const [address, hash] = link.split('#');
  expect(address).toBe('https://sail.test/race/');
  const keys = new URLSearchParams(hash);
  expect(keys.get('w')).toBe('u,10,n,n');
  expect(decode(keys.get('g'))).toMatchObject({ venue: 'trakai', seed: 7, finish: 181.5, x: ghost.x });
  expect(challenge(address!, ghost, null)).not.toContain('&w=');
});

test('a race that no link can hold gives none', () => {
  // 60,000 samples in three of the columns make the track too long for a link.
  const long = Array.from({ length: 60_000 }, (_, i) => (i * 37) % 900);
  expect(challenge('https://sail.test/', { ...ghost, x: long, z: long, h: long }, null)).toBeNull();
});

test('the numbers of a race: legs from the start on, and a dash for the loss in tacks when there were none', () => {
  const race = { windParams: null, wind: { twd0: 0, tws0: 5 } } as Parameters<typeof numbersOf>[1];
  const sailed = { splits: [2, 62.5, 122.5], vmgBest: 1, luff: 2.4, tight: 1, penDone: 1 };
  // Null as the wind text, unlike undefined, keeps the default `windSummary` from being called.
  // Trim loss is 2.4 + 1, rounded to 3; penalties are one done and one not.
  const smooth = Object.fromEntries(numbersOf({ ...sailed, tacks: 0, tackLoss: 0, unserved: 1 }, race, null));
  expect(smooth).toMatchObject({
    splits: '1:00.5 · 1:00.0',
    tackLoss: '–',
    trimLoss: '3 s',
    penalties: '2 (1 not done)',
  });
});
