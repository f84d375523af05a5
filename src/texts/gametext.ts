import { readWhole } from '#base/readwhole';
import { readStored, writeStored } from '#base/storage';
import { tryAgain, within } from '#base/tryagain';
import { isLangId, LANG_KEY, LANGS, type LangId } from './languages';
import { EN, setStrings } from './strings';

export { langRow } from './langrow';
export { LANGS };

type Table = Record<string, string>;

const tables = new Map<LangId, Promise<Table>>();
/** So long a menu waits for its language. */
const PATIENCE_MS = 8000;

let warned = false;
/** The language in use, and the one chosen last, whose texts may still be on their way. */
let current: LangId = 'en';
let wished: LangId = 'en';

/** The game's language at start: the address, else the saved choice, else the first that the browser prefers. */
export function pickLang(choice: { param?: unknown; saved?: unknown; nav?: unknown }): LangId {
  const preferred = Array.isArray(choice.nav) ? choice.nav : [choice.nav];
  for (const wish of [choice.param, choice.saved, ...preferred]) {
    const id = langIdOf(wish);
    if (id) return id;
  }
  return 'en';
}

/** The language chosen on any of the site's pages, or the empty text. */
export function sharedChoice(): LangId | '' {
  return langIdOf(readStored(LANG_KEY));
}

export function rememberLang(choice: string): void {
  const id = langIdOf(choice);
  if (id) writeStored(LANG_KEY, id);
}

/** Loads a language and makes it the game's; gives the one in use, English when the table cannot be read soon. */
export async function loadLang(choice: string): Promise<LangId> {
  const id = langIdOf(choice) || 'en';
  wished = id;
  const table = id === 'en' ? {} : await within(PATIENCE_MS, tableOf(id)).catch(() => null);
  // Another one was chosen meanwhile.
  if (wished !== id) return current;
  if (table) return useTable(id, table);
  if (!warned) console.warn(`No texts for language "${id}"; using English.`);
  warned = true;
  return useTable('en', {});
}

/** Waits on for a language that `loadLang` went without; answers whether it came, and is still the one chosen. */
export function comesLate(id: LangId): Promise<boolean> {
  return Promise.resolve(tables.get(id)).then(
    (table) => table !== undefined && wished === id,
    () => false,
  );
}

function useTable(id: LangId, table: Table): LangId {
  current = id;
  setStrings(table);
  setPageLang(id);
  return id;
}

/** Tells the page, and the shared modules that ask `i18nLang`, which language the game speaks. */
function setPageLang(id: LangId): void {
  if (typeof document !== 'undefined') document.documentElement.lang = id;
  (globalThis as { i18nLang?: () => string }).i18nLang = () => id;
}

function tableOf(id: LangId): Promise<Table> {
  let table = tables.get(id);
  if (!table) {
    table = readTable(id);
    tables.set(id, table);
    // A failed read is forgotten, so that the next choice of the language tries again.
    table.catch(() => tables.delete(id));
  }
  return table;
}

async function readTable(id: LangId): Promise<Table> {
  const body: unknown = await tryAgain(async () => (await readWhole(`i18n/${id}.json`)).json());
  const entries = Object.entries(body ?? {}).filter(
    ([key, text]) => Object.hasOwn(EN, key) && typeof text === 'string' && text !== '',
  );
  return Object.fromEntries(entries);
}

/** A language id written in any case, with a region or spaces around it; the empty text for anything else. */
function langIdOf(value: unknown): LangId | '' {
  const id = String(value ?? '')
    .trim()
    .toLowerCase()
    .split(/[-_]/, 1)[0];
  return isLangId(id) ? id : '';
}
