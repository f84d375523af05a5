import { tryAgain, within } from '#base/tryagain';
import { dictionaryGlobal, fillText, isLangId, type TextVars } from './languages';

export { LANGS } from './languages';

/** The page runtime's globals; none of them exists headless, and the game page has only `i18nLang`. */
const page = globalThis as typeof globalThis & Pick<Window, 't'>;
/** So long a choice waits for its texts. */
const PATIENCE_MS = 8000;
const dictionaryLoads = new Map<string, Promise<void>>();

/** The text in the page's language; English with its placeholders filled where no page runtime is present. */
export function t(en: string, vars?: TextVars): string {
  return typeof page.t === 'function' ? page.t(en, vars) : fillText(en, vars);
}

/** The page's language id. */
export function lang(): string {
  return (typeof page.i18nLang === 'function' && page.i18nLang()) || 'en';
}

/** Calls `listener` after every switch of the page's language, for the rest of the page's life. */
export function onLang(listener: () => void): void {
  if (typeof window === 'undefined') return;
  window.addEventListener('i18n-change', () => listener());
}

/** Switches the page's language, loading its dictionary first if need be; false when it cannot switch. */
export async function chooseLang(id: string): Promise<boolean> {
  if (typeof window === 'undefined' || typeof page.setI18nLang !== 'function' || !isLangId(id)) return false;
  if (id !== 'en' && !(dictionaryGlobal(id) in globalThis)) {
    // Without its dictionary the language still becomes the page's; its texts show in English until it comes.
    await within(PATIENCE_MS, loadDictionary(id)).catch(() => undefined);
  }
  page.setI18nLang(id);
  void awaitDictionary();
  return true;
}

/** The dictionary of the page's language may not have come yet: the texts change as soon as it is there. */
export async function awaitDictionary(): Promise<void> {
  const id = lang();
  if (id === 'en' || !isLangId(id) || dictionaryGlobal(id) in globalThis) return;
  await tryAgain(() => loadDictionary(id));
  if (lang() === id) page.setI18nLang?.(id);
}

function loadDictionary(id: string): Promise<void> {
  let load = dictionaryLoads.get(id);
  if (!load) {
    load = new Promise<void>((resolve, reject) => {
      const script = document.createElement('script');
      script.src = `../i18n/${id}.js`;
      script.onload = () => resolve();
      script.onerror = () => {
        dictionaryLoads.delete(id);
        reject(new Error(`No dictionary for ${id}`));
      };
      document.head.append(script);
    });
    dictionaryLoads.set(id, load);
  }
  return load;
}

/** A text as it begins a line. It also tells apart what only English calls the same: "tack" is the manoeuvre and "Tack"
 *  the side, "all" the boats and "All" the time. */
export function capital(text: string): string {
  return text.charAt(0).toLocaleUpperCase(lang()) + text.slice(1);
}
