/*
 * Keeps the translation files in step with the English texts: it finds the faults of a file, lists
 * what it lacks and merges new translations into it. Both kinds are brought down to a
 * `Dictionary`, so checking and merging work alike for either. The command at the end runs only
 * when this module is the program that was started, which lets others import the functions without
 * side effects.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import { LANGS } from '#texts/languages';
import { EN } from '#texts/strings';
import { faultIn } from './dictionaries/faults';
import { type Form, gameForm, siteForm } from './dictionaries/form';
import { byCodePoint, collectTexts } from './texts';

export const LANGUAGES = LANGS.map(({ id }) => id).filter((id) => id !== 'en');

export interface Dictionary {
  form: Form;
  /** The English texts by key, in the order of the files. */
  english: ReadonlyMap<string, string>;
}

export type Kind = 'site' | 'game';

export function dictionaryOf(kind: Kind): Dictionary {
  // The site's texts serve as their own keys, while the game's have keys of their own in `EN`.
  const english =
    kind === 'game' ? Object.entries(EN) : collectTexts().keys.map((key) => [key, key] as const);
  const form = kind === 'game' ? gameForm : siteForm;
  return { form, english: new Map([...english].sort(([a], [b]) => byCodePoint(a, b))) };
}

/** Everything that is wrong with one file; each fault names its entry. */
export function faultsOf({ form, english }: Dictionary, language: string): string[] {
  const text = readFileSync(`${form.folder}/${form.fileOf(language)}`, 'utf8');
  const entries = form.read(text, language);
  const faults = [...english].flatMap(([key, words]) => {
    // A key may be any English wording, so only own properties count: a text such as "constructor"
    // would otherwise be found on the prototype.
    const fault = Object.hasOwn(entries, key) ? faultIn(words, entries[key]) : 'missing';
    return fault ? [`${key}: ${fault}`] : [];
  });
  const spare = Object.keys(entries).filter((key) => !english.has(key));
  faults.push(...spare.map((key) => `${key}: nobody asks for it`));
  const isInForm = text === form.write(Object.entries(entries), language);
  const order = [...english.keys()].filter((key) => Object.hasOwn(entries, key)).join('\n');
  // Form and order are looked at only when the entries have no fault, so that one spare entry is
  // not reported twice. Rewriting the entries and comparing the whole text also catches a changed
  // indent or head.
  if (!faults.length && (!isInForm || Object.keys(entries).join('\n') !== order)) {
    faults.push('The file has another form or order than the tool writes.');
  }
  return faults;
}

/** Lays new translations over a language's file and drops what nobody asks for any more; answers what was refused. */
export function merge(
  { form, english }: Dictionary,
  language: string,
  news: Record<string, string>,
): string[] {
  const file = `${form.folder}/${form.fileOf(language)}`;
  // The later spread wins, so a new translation replaces the known one of the same key.
  const known = { ...readKnown(form, file, language), ...news };
  const refused: string[] = [];
  const entries = [...english].flatMap(([key, words]) => {
    if (!Object.hasOwn(known, key)) return [];
    // Known entries are checked again together with the new ones. One whose English text now has
    // other placeholders is refused as well and leaves the file.
    const fault = faultIn(words, known[key]);
    if (fault) refused.push(`${key}: ${fault}`);
    return fault ? [] : [[key, known[key]!] as const];
  });
  refused.push(
    ...Object.keys(news)
      .filter((key) => !english.has(key))
      .map((key) => `${key}: nobody asks for it`),
  );
  mkdirSync(form.folder, { recursive: true });
  writeFileSync(file, form.write(entries, language));
  return refused;
}

function readKnown(form: Form, file: string, language: string): Record<string, string> {
  let text: string;
  try {
    text = readFileSync(file, 'utf8');
  } catch {
    // A file that cannot be read counts as empty, which lets the first merge create it. Parsing
    // stays outside the `try`, so a file in a wrong form still throws instead of being overwritten
    // as if it were empty.
    return {};
  }
  return form.read(text, language);
}

/** `dictionaries.ts site lt` prints, as JSON, the English texts that still lack a translation; with a JSON file of
 *  translations as a third word it takes those in. */
if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  const [kind, language = '', file] = process.argv.slice(2);
  if ((kind !== 'site' && kind !== 'game') || !LANGUAGES.some((id) => id === language)) {
    console.error(
      `Usage: npx tsx tools/dictionaries.ts site|game ${LANGUAGES.join('|')} [translations.json]`,
    );
    process.exit(1);
  }
  const dictionary = dictionaryOf(kind);
  const { form, english } = dictionary;
  if (file) {
    const refused = merge(dictionary, language, JSON.parse(readFileSync(file, 'utf8')));
    for (const fault of refused) console.error(fault);
    // Translations that passed are already written by now, even if others were refused; the exit
    // code only tells that some were.
    process.exitCode = refused.length ? 1 : 0;
  } else {
    const known = readKnown(form, `${form.folder}/${form.fileOf(language)}`, language);
    // Only absent keys are listed. An entry that is there but faulty is for `faultsOf` to report.
    const missing = [...english].filter(([key]) => !Object.hasOwn(known, key));
    console.log(JSON.stringify(Object.fromEntries(missing), null, 1));
  }
}
