/*
 * Checks the line of text that sums up a race's wind, for a chosen wind, a stored text that does
 * not parse and a race's own wind, which fills in what the choice leaves open.
 */
import { expect, test } from 'vitest';
import { KN } from '#race/sim/physics';
import { windSummary } from './summary';

/**
 * 338 / 45 rounds to 8, which wraps to 0 and reads N; 9.6 rounds to 10 kn.
 */
const seeded = { twd0: 338, tws0: 9.6 * KN };

test.each([
  [
    'the own wind, with a time of day',
    ['315,12,g,x', null, 'sunset'],
    '12 kn from 315° NW · Gusty · Shifty · Sunset',
  ],
  ['the usual direction, before a race', ['u,10,n,n', null, null], '10 kn · Some gusts · Some shifts'],
  [
    'the usual direction, in a race',
    ['u,10,n,n', seeded, null],
    '10 kn from 338° N · Some gusts · Some shifts',
  ],
  ['the wind of a seed', [null, seeded, null], '10 kn from 338° N · 🎲 Surprise me'],
  ['a stored text that is no wind', ['gale!', null, null], '🎲 Surprise me'],
] as [string, Parameters<typeof windSummary>, string][])('%s', (_, wind, text) =>
  expect(windSummary(...wind)).toBe(text),
);
