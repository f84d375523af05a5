/*
 * Loads the page script afresh for each simulated page view against stubbed browser globals, then
 * checks how it picks a language, looks texts up and switches markup. Importing the script runs it
 * at once, so `openPage` sets the address and browser languages first, and the assertions then use
 * the globals it defined. The map behind `localStorage` outlasts a page view within one test and
 * is emptied before the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

/** As much of an element as the runtime touches. */
class FakeElement {
  attributes = new Map<string, string>();
  constructor(public innerHTML = '') {}
  getAttribute = (name: string) => this.attributes.get(name) ?? null;
  setAttribute = (name: string, value: string) => this.attributes.set(name, value);
}

const stored = new Map<string, string>();
const heading = new FakeElement();
const button = new FakeElement();

beforeEach(() => {
  stored.clear();
  heading.innerHTML = ' Fair <b>wind</b> ';
  heading.attributes.clear();
  button.attributes.clear();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  vi.stubGlobal('document', {
    documentElement: {},
    readyState: 'complete',
    // One element per query, so each loop of `translateMarkup` works on its own: the heading for
    // texts, the button for titles.
    querySelectorAll: (selector: string) => [selector === '[data-i18n]' ? heading : button],
  });
  // With `window` as the global object, what the script defines there can be called by bare name,
  // and it finds `I18N_LT` there.
  vi.stubGlobal('window', globalThis);
  vi.stubGlobal('dispatchEvent', vi.fn());
  vi.stubGlobal('I18N_LT', {
    'Fair <b>wind</b>': 'Gero <b>vėjo</b>',
    '{n} boats': 'Laivų: {n} {n}',
    Empty: '',
  });
});
afterEach(() => vi.unstubAllGlobals());

async function openPage(search: string, languages: string[]): Promise<void> {
  vi.stubGlobal('location', { search });
  vi.stubGlobal('navigator', { languages });
  // Without this the second import would return the cached module and the language would not be
  // decided again.
  vi.resetModules();
  await import('./i18n');
}

test('the address, the stored choice and the browser decide the language in this order', async () => {
  await openPage('?lang=PL', ['de', 'lt-LT']);
  // `PL` fails the exact match, so it is neither used nor stored; `de` is unknown and `lt-LT` is
  // cut to `lt`.
  expect([i18nLang?.(), stored.size]).toEqual(['lt', 0]);
  await openPage('?lang=pl', ['lt']);
  expect([i18nLang?.(), stored.get('brisvane.lang')]).toEqual(['pl', 'pl']);
  await openPage('', ['lt']);
  expect(i18nLang?.()).toBe('pl');
});

test('texts come from the dictionary with their values filled once, else in English', async () => {
  await openPage('', ['lt']);
  expect(window.t?.('{n} boats', { n: '{n}', other: 1 })).toBe('Laivų: {n} {n}');
  expect(window.t?.('{n} boats')).toBe('Laivų: {n} {n}');
  expect(window.t?.('Empty {who} {n}', { n: 0 })).toBe('Empty {who} 0');
  // An empty entry counts as missing, and the inherited `toString` is a function rather than a
  // string, so both keys come back unchanged.
  expect([window.t?.('Empty'), window.t?.('toString')]).toEqual(['Empty', 'toString']);
});

test('the markup switches from its remembered English, never from a translation', async () => {
  await openPage('', ['lt']);
  expect(heading.innerHTML).toBe('Gero <b>vėjo</b>');
  expect(button.getAttribute('title')).toBe('');
  setI18nLang?.('en');
  expect(heading.innerHTML).toBe('Fair <b>wind</b>');
  // An unknown id returns before anything changes, which is why only two events are counted below.
  setI18nLang?.('xx');
  setI18nLang?.('lt');
  expect(heading.innerHTML).toBe('Gero <b>vėjo</b>');
  expect(vi.mocked(dispatchEvent).mock.calls.map(([event]) => (event as CustomEvent).detail)).toEqual([
    'en',
    'lt',
  ]);
});
