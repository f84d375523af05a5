/** The languages of the pages and the game, in the order of every language menu. */
export const LANGS = [
  { id: 'en', label: 'English' },
  { id: 'lt', label: 'Lietuvių' },
  { id: 'lv', label: 'Latviešu' },
  { id: 'it', label: 'Italiano' },
  { id: 'pl', label: 'Polski' },
  { id: 'sv', label: 'Svenska' },
  { id: 'el', label: 'Ελληνικά' },
] as const;

export type LangId = (typeof LANGS)[number]['id'];

/** Values for the `{name}` placeholders of a text. */
export type TextVars = Readonly<Record<string, unknown>>;

/** The storage key that all pages and the game share. */
export const LANG_KEY = 'brisvane.lang';

export function isLangId(id: unknown): id is LangId {
  return LANGS.some((language) => language.id === id);
}

/** Fills placeholders in one pass: inserted values are not scanned again, unknown names stay as written. */
export function fillText(text: string, vars?: TextVars | null): string {
  if (!vars) return text;
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(vars, name) ? String(vars[name]) : placeholder,
  );
}

/** The global under which a language's dictionary script puts its table. */
export function dictionaryGlobal(id: string): string {
  return `I18N_${id.toUpperCase()}`;
}
