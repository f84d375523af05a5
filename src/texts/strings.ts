import { handlingTexts } from './english/handling';
import { instrumentsTexts } from './english/instruments';
import { liveTexts } from './english/live';
import { menuTexts } from './english/menu';
import { raceTexts } from './english/race';
import { recordedTexts } from './english/recorded';
import type { TextVars } from './languages';

const english = {
  ...menuTexts,
  ...raceTexts,
  ...handlingTexts,
  ...instrumentsTexts,
  ...liveTexts,
  ...recordedTexts,
};
/** For keys that are put together, so that the compiler finds a text that is missing. */
export type TextKey = keyof typeof english;

/** Every text of the game in English, by key. */
export const EN: Readonly<Record<string, string>> = english;

let active = EN;

/** Lays a language's texts over the English; an empty table restores English. */
export function setStrings(table: Readonly<Record<string, string>>): void {
  active = { ...EN, ...table };
}

/**
 * The text of a key in the game's language, or the key itself when there is none: callers recognise a missing
 * key by that. Values are filled in one after another, so a value may hold the placeholder of a later one.
 */
export function t(key: string, vars?: TextVars): string {
  let text = Object.hasOwn(active, key) ? active[key]! : key;
  for (const name in vars) text = text.replaceAll(`{${name}}`, () => String(vars[name]));
  return text;
}
