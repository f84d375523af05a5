/*
 * Checks the texts of the game: how `t` fills them, how `pickLang` settles on a language, and how
 * `loadLang` fetches a table, lays it over the English and falls back when that fails. The loaded
 * tables and the warning flag live in the module and outlast a single test, so the steps of the
 * loading test build on each other and must keep their order.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { loadLang, pickLang } from './gametext';
import { EN, setStrings, t } from './strings';

// Lays an empty table over the English and gives back the real `fetch`, so that a language loaded
// by one test does not speak in the next.
afterEach(() => {
  setStrings({});
  vi.unstubAllGlobals();
});

test('texts fill in order, and an unknown key is its own text', () => {
  expect(t('leg', { i: 2, n: 3 })).toBe('Leg 2 of 3');
  expect(t('leg')).toBe('Leg {i} of {n}');
  // In a replacement string `$&` would stand for the matched text, so a value holding it must go
  // in literally. The `{n}` that came in with `what` is then filled by the later variable.
  expect(t('m_yellow', { what: '$& {n}', n: 1 })).toContain('($& 1)');
  expect([t('liveErr_nonsense'), t('toString')]).toEqual(['liveErr_nonsense', 'toString']);
});

test('the language comes from the address, then the saved choice, then the browser', () => {
  const nav = ['de', 'pl_PL', 'sv'];
  // 'xx' is no language and is passed over; the saved choice is trimmed, lowercased and cut at the
  // hyphen, which leaves 'lv'.
  expect(pickLang({ param: 'xx', saved: ' LV-lv ', nav })).toBe('lv');
  // 'de' is skipped, and 'pl_PL' is cut at the underscore and wins over 'sv' because it comes
  // earlier.
  expect(pickLang({ nav })).toBe('pl');
  expect(pickLang({ nav: 'el-GR' })).toBe('el');
  expect(pickLang({})).toBe('en');
});

test('a language loads once and lies over the English; a failed load speaks English and may be tried again', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const fetched = vi.fn(async () => new Response('gone', { status: 404 }));
  vi.stubGlobal('fetch', fetched);
  // The second call starts after the first has failed and been forgotten, so it fetches anew; both
  // end in English.
  expect([await loadLang('lt'), await loadLang('lt')]).toEqual(['en', 'en']);
  // Two failures give one warning, as the flag stays set once it has been raised.
  expect(warn).toHaveBeenCalledTimes(1);

  // Only 'play' is fit for use: an empty text, a number and a key that the English table lacks are
  // all dropped on reading, so the English shows through.
  fetched.mockImplementation(async () =>
    Response.json({ play: 'Plaukiam!', menu: '', quit: 7, nonsense: 'x' }),
  );
  expect(await loadLang('LT-lt')).toBe('lt');
  expect([t('play'), t('menu'), t('quit'), t('nonsense')]).toEqual([
    'Plaukiam!',
    EN.menu,
    EN.quit,
    'nonsense',
  ]);
  expect(globalThis.i18nLang?.()).toBe('lt');
  // An unknown language becomes English, which needs no fetch and clears the Lithuanian texts.
  await loadLang('xx');
  expect(t('play')).toBe(EN.play);
  await loadLang('lt');
  // Two failed reads and one good one; the last call found its table already kept.
  expect(fetched).toHaveBeenCalledTimes(3);
});
