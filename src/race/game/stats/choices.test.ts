/*
 * Checks which changes between a snapshot and later preferences are told, and in how much detail.
 */
import { expect, test } from 'vitest';
import type { GamePrefs } from '../prefs';
import { changes, snapshot } from './choices';

test('picks are told with their value, settings without, and words of the player’s own never', () => {
  const before = {
    hull: '#ffffff',
    cam: 'chase',
    sail: '7',
    nation: '',
    layers: ['grid'],
  } as unknown as GamePrefs;
  const after = { ...before, hull: '#FF5B2E', cam: 'helm', sail: '2811', nation: 'LTU' } as GamePrefs;
  expect(changes(snapshot(before), before)).toEqual([]);
  // Nation and number changed together give a single 'sail' entry without either text, and the
  // colour comes out in lower case.
  expect(changes(snapshot(before), after)).toEqual([
    ['setting', { what: 'camera' }],
    ['pick', { what: 'hull', id: '#ff5b2e' }],
    ['setting', { what: 'sail' }],
  ]);
});
