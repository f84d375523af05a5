/*
 * Checks that `readPrefs` settles each preference by itself: a valid address value, else a valid
 * stored one, else the default. The expected column lists only what differs from `defaults`.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { readPrefs } from './prefs';

afterEach(() => vi.unstubAllGlobals());

const defaults = {
  track: 'boat',
  tail: '2',
  units: 'kn',
  labels: '1',
  rings: '0',
  marks: '1',
  names: 'real',
  layers: 'auto',
};

test.each([
  ['nothing given', {}, null, {}],
  [
    'the address before the storage',
    { track: 'speed' },
    { track: 'acc', tail: '10' },
    { track: 'speed', tail: '10' },
  ],
  ['nonsense in the address', { track: 'x' }, { track: 'acc' }, { track: 'acc' }],
  ['nonsense stored', {}, { track: 'x', units: 5, layers: 'grid,x' }, {}],
  ['layers in their own order', { layers: 'lay,grid' }, null, { layers: 'grid,lay' }],
  ['layers off', { layers: 'off' }, { layers: 'wind' }, { layers: '' }],
  ['a storage that holds something else', { rings: '1' }, 'text', { rings: '1' }],
])('preferences: %s', (_, address, stored, expected) => {
  // A null row is stored as the text "null", which parses but is no object, so nothing counts as
  // stored.
  vi.stubGlobal('localStorage', { getItem: () => JSON.stringify(stored) });
  const values: Record<string, string> = address;
  // A key missing from the address reads as an empty text, which is no valid choice.
  expect(readPrefs((key) => values[key] ?? '')).toEqual({ ...defaults, ...expected });
});
