/*
 * Checks that `chooseLang` switches even though the dictionary script fails to load, and switches
 * again once a retry brings it. The fake `append` settles each script through its own handlers,
 * while fake timers drive the waiting.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { chooseLang } from './lang';
import { dictionaryGlobal } from './languages';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a language chosen on a broken line has its texts as soon as they can be read', async () => {
  vi.useFakeTimers();
  let isCut = true;
  let current = 'en';
  const switches: string[] = [];
  const append = async (script: HTMLScriptElement) => {
    await Promise.resolve();
    if (isCut) return script.onerror!('');
    vi.stubGlobal(dictionaryGlobal('lt'), {});
    script.onload!(new Event('load'));
  };
  vi.stubGlobal('window', {});
  vi.stubGlobal('document', { createElement: () => ({}), head: { append } });
  vi.stubGlobal('i18nLang', () => current);
  vi.stubGlobal('setI18nLang', (id: string) => {
    current = id;
    switches.push(id);
  });
  expect(await chooseLang('lt')).toBe(true);
  expect(switches).toEqual(['lt']);
  isCut = false;
  // The retry falls within these two seconds; the language is still `lt`, so the same id is set
  // again.
  await vi.advanceTimersByTimeAsync(2000);
  expect(switches).toEqual(['lt', 'lt']);
});
