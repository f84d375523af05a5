/*
 * Checks the collector of dictionary keys on the real sources and on small snippets, where each
 * row holds a file name, its code, the expected keys and the expected faults.
 */
import { expect, test } from 'vitest';
import { collectTexts, textsIn } from './texts';

test('every text of the pages can be collected for the dictionaries', () => {
  const { keys, faults } = collectTexts();
  expect(faults).toEqual([]);
  expect(keys).toEqual(expect.arrayContaining(['Coach boat', 'Open the full 3D view', 'Back 10 s (←)']));
});

const say = "import { lang, t as say } from '#texts/lang';\n";

test.each([
  ['a.ts', `${say}say('One {n}', { n: say("Two") });`, ['One {n}', 'Two'], []],
  ['a.ts', `${say}say(late ? \`A\nB\` : 'C');`, ['A\nB', 'C'], []],
  ['a.ts', `${say}\nsay(late ? 'A' : b);`, [], ['a.ts:3']],
  ['a.ts', `${say}say(\`\${n} boats\`);`, [], ['a.ts:2']],
  ['a.ts', "import { t } from '#texts/strings';\nt(key);", [], []],
  [
    'a.html',
    '<a title="Up ↗" class="x" data-i18n-title><i>⛵</i><b id="b" data-i18n>\n Fair <i>wind</i> </b></a>',
    ['Fair <i>wind</i>', 'Up ↗'],
    [],
  ],
])('%s: %s', (file, code, keys, faults) => {
  expect(textsIn(file, code)).toEqual({ keys, faults });
});
