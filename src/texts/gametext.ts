import { readStored, writeStored } from '#base/storage';
import { isLangId, LANG_KEY, LANGS, type LangId } from './languages';
import { EN, setStrings } from './strings';

export { langRow } from './langrow';
export { LANGS };

type Table = Record<string, string>;

const tables = new Map<LangId, Promise<Table>>();
let warned = false;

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

/** Loads a language and makes it the game's; gives the one in use, English when the table cannot be read. */
export async function loadLang(choice: string): Promise<LangId> {
  const id = langIdOf(choice) || 'en';
  if (id === 'en') return useTable('en', {});
  try {
    return useTable(id, await tableOf(id));
  } catch (reason) {
    if (!warned) console.warn(`No texts for language "${id}" (${reasonText(reason)}); using English.`);
    warned = true;
    return useTable('en', {});
  }
}

function useTable(id: LangId, table: Table): LangId {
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
  const answer = await fetch(`i18n/${id}.json`, { credentials: 'omit' });
  if (!answer.ok) throw new Error(String(answer.status));
  const body: unknown = await answer.json();
  const entries = Object.entries(body ?? {}).filter(
    ([key, text]) => Object.hasOwn(EN, key) && typeof text === 'string' && text !== '',
  );
  return Object.fromEntries(entries);
}

function reasonText(reason: unknown): string {
  return reason instanceof Error ? reason.message : String(reason);
}

/** A language id written in any case, with a region or spaces around it; the empty text for anything else. */
function langIdOf(value: unknown): LangId | '' {
  const id = String(value ?? '')
    .trim()
    .toLowerCase()
    .split(/[-_]/, 1)[0];
  return isLangId(id) ? id : '';
}
