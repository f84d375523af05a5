/*
 * Checks how the player's choices are put together from defaults, storage and the page's address,
 * and that bad values from either source do no harm. A Map stands in for the browser's storage and
 * is emptied after each test, so that no test sees another's record.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { loadPrefs, PREFS_KEY, soundPrefs, storePrefs } from './prefs';

const stored = new Map<string, string>();
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, value: string) => stored.set(key, value),
});
afterEach(() => stored.clear());

/**
 * Without a record the storage is left as it is, so a second load reads what the test stored in
 * between.
 */
const load = (query = '', record?: unknown) => {
  if (record !== undefined) stored.set(PREFS_KEY, JSON.stringify(record));
  return loadPrefs(new URLSearchParams(query));
};

test('choices come back at the next visit', () => {
  const { prefs, isFirstVisit } = load();
  expect(isFirstVisit).toBe(true);
  Object.assign(prefs, { cls: 'platu', assist: 'sailor', races: 3, guideBy: { easy: false } });
  storePrefs(prefs);
  expect(load()).toEqual({ prefs, isFirstVisit: false });
});

test.each([
  ['broken', '{"cls":'],
  ['a list', '[1]'],
  ['null', 'null'],
])('%s storage counts as none', (_, text) => {
  const fresh = load();
  stored.set(PREFS_KEY, text);
  expect(load()).toEqual(fresh);
});

// A field fails as a whole: 12 rivals are over the limit of 9 and give the default 5, and the one
// unknown layer drops the stored list, which leaves all six defaults.
test('of a record from elsewhere only valid fields are taken, and unknown ones kept', () => {
  const { prefs } = load('', {
    seen: true,
    cls: 'catamaran',
    layers: ['grid', 'depth'],
    ai: 12,
    hull: 'red;}',
    wind: 'strong',
    rig: 'ilca4',
    toCome: 1,
  });
  expect(prefs).toMatchObject({
    cls: 'optimist',
    ai: 5,
    hull: '#ffffff',
    wind: null,
    rig: 'ilca4',
    toCome: 1,
  });
  expect(prefs.layers).toHaveLength(6);
  expect(soundPrefs('text')).toEqual({});
});

// A wind or a lap count also changes mode or length, unless the address names that itself. Invalid
// laps such as 7 leave the length alone. Layers are sifted one by one here, unlike a stored list,
// so wind and grid survive beside an unknown name.
test.each([
  ['wind=u,10,n,n', { mode: 'custom', wind: 'u,10,n,n' }],
  ['wind=u,10,n,n&mode=daily', { mode: 'daily', wind: 'u,10,n,n' }],
  ['wind=', { mode: 'daily', wind: null }],
  ['laps=2', { len: 'full', laps: 2 }],
  ['laps=2&len=quick', { len: 'quick', laps: 2 }],
  ['laps=7', { len: 'quick', laps: 1 }],
  ['layers=0', { layers: [] }],
  ['layers=wind,depth,grid', { layers: ['wind', 'grid'] }],
  ['ai=10', { ai: 5 }],
  ['ai=0', { ai: 0 }],
  ['boat=ilca&venue=riga&cam=top&seq=60', { cls: 'ilca', venue: 'riga', cam: 'top', seq: 60 }],
  ['boat=constructor&cam=&mode=x', { cls: 'optimist', cam: 'chase', mode: 'daily' }],
])('the address %s', (query, expected) => {
  expect(load(query).prefs).toMatchObject(expected);
});

// The record lacks the seen mark, so it counts as a first visit and its steering is overruled. The
// address is applied after that and wins.
test('a first visit is easy unless the address says otherwise', () => {
  expect(load('', { assist: 'sailor' }).prefs.assist).toBe('easy');
  expect(load('assist=sailor').prefs.assist).toBe('sailor');
});

// With soundSet stored, the app leaves the player's choice of silence alone.
test('inside the app the sound is on until the player has chosen', () => {
  expect(load('app=1').prefs.sound).toBe(true);
  expect(load('app=1', { seen: true, sound: false, soundSet: true }).prefs.sound).toBe(false);
});
