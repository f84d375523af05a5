import { readStored, writeStored } from '#base/storage';
import { dictionaryGlobal, fillText, isLangId, LANG_KEY, type LangId, type TextVars } from './languages';

// A page script: every page of the site loads it first and relies on the globals it defines.
let active = languageAtLoad();
document.documentElement.lang = active;

window.t = translate;
window.applyI18n = translateMarkup;
window.i18nLang = () => active;
window.setI18nLang = switchLanguage;

if (document.readyState === 'loading') {
  document.addEventListener('DOMContentLoaded', () => translateMarkup());
} else {
  translateMarkup();
}

/** The address decides, then the choice stored by any page, then the browser's languages. */
function languageAtLoad(): LangId {
  const asked = new URLSearchParams(location.search).get('lang');
  if (isLangId(asked)) {
    writeStored(LANG_KEY, asked);
    return asked;
  }
  const preferred = navigator.languages?.length ? navigator.languages : [navigator.language || 'en'];
  const wishes = [readStored(LANG_KEY), ...preferred.map((tag) => tag.slice(0, 2).toLowerCase())];
  return wishes.find(isLangId) ?? 'en';
}

/** Looks the English text up at every call: a dictionary may arrive after the page has started. */
function translate(en: string, vars?: TextVars | null): string {
  const globals = window as unknown as Record<string, Record<string, unknown> | undefined>;
  const entry = active === 'en' ? undefined : globals[dictionaryGlobal(active)]?.[en];
  return fillText(typeof entry === 'string' && entry ? entry : en, vars);
}

/** The elements keep their English, so that every translation starts from it. */
function translateMarkup(root: ParentNode = document): void {
  for (const element of root.querySelectorAll('[data-i18n]')) {
    const en = remembered(element, 'data-i18n-en', () => element.innerHTML.trim());
    element.innerHTML = translate(en);
  }
  for (const element of root.querySelectorAll('[data-i18n-title]')) {
    const en = remembered(element, 'data-i18n-title-en', () => element.getAttribute('title') ?? '');
    element.setAttribute('title', translate(en));
  }
}

function remembered(element: Element, attribute: string, read: () => string): string {
  const known = element.getAttribute(attribute);
  if (known) return known;
  const en = read();
  element.setAttribute(attribute, en);
  return en;
}

function switchLanguage(id: string): void {
  if (!isLangId(id)) return;
  active = id;
  writeStored(LANG_KEY, id);
  document.documentElement.lang = id;
  translateMarkup();
  window.dispatchEvent(new CustomEvent('i18n-change', { detail: id }));
}
