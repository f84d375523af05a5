/*
 * Checks the dictionaries on disk as well as the code that judges and writes them. Each language's
 * file of both kinds has to come through `faultsOf` with nothing to report, while the other tests
 * pin down the wording of single faults and the text of the two forms.
 */
import { describe, expect, test } from 'vitest';
import { dictionaryOf, faultsOf, type Kind, LANGUAGES } from './dictionaries';
import { faultIn } from './dictionaries/faults';
import { gameForm, siteForm } from './dictionaries/form';

/** What is missing shows in English: `npx tsx tools/dictionaries.ts site lt` lists it for the translator. */
describe.each<Kind>(['site', 'game'])('the %s speaks', (kind) => {
  const dictionary = dictionaryOf(kind);
  // Compared with an empty list rather than counted, so that a failure prints the faults
  // themselves.
  test.each(LANGUAGES)('%s', (language) => expect(faultsOf(dictionary, language)).toEqual([]));
});

// The third column is the expected fault, null where the translation passes. Placeholders and tags
// may change places, but not their number or their letters.
test.each([
  ['{n} of {n} boats', 'Iš {n} valčių {n}', null],
  ['{n} of {n} boats', 'Iš {n} valčių', 'placeholders: {n} {n} became {n}'],
  ['{n} boats', '{N} valčių', 'placeholders: {n} became {N}'],
  ['Sail <b>{t}</b>', '<b>{t}</b> plaukti', null],
  ['Sail <b>{t}</b>', '{t} plaukti', 'markup: </b> <b> became none'],
  ['One\nTwo', 'Vienas du', 'line breaks: \n became none'],
  ['Boat', ' ', 'no text'],
])('"%s" as "%s"', (english, value, fault) => {
  expect(faultIn(english, value)).toBe(fault);
});

test('the files stand in the forms that the pages read', () => {
  const entries = [
    ['A "b"', 'Ą „b“'],
    ['⛵', 'x'],
  ] as const;
  const script = siteForm.write(entries, 'lt');
  // The first two lines are the head's comments, which are left out here.
  expect(script.split('\n').slice(2)).toEqual([
    'window.I18N_LT = {',
    '  "A \\"b\\"": "Ą „b“",',
    '  "⛵": "x"',
    '};',
    '',
  ]);
  expect(siteForm.read(script, 'lt')).toEqual(Object.fromEntries(entries));
  expect(gameForm.write(entries, 'lt')).toBe('{\n "A \\"b\\"": "Ą „b“",\n "⛵": "x"\n}\n');
});
