/*
 * Checks what is left of a typed place name: markup and unseen characters become spaces, long
 * names are cut at 80, and single letters, bare numbers, links and addresses give null.
 */
import { expect, test } from 'vitest';
import { cleanName } from './cleanname';

test.each([
  ['  Lake   Galvė ', 'Lake Galvė'],
  ['<b>Garda</b>', 'Garda'],
  ['a < b\u200b\nc', 'a b c'],
  ['x'.repeat(100), 'x'.repeat(80)],
  ['St. Ives Bay', 'St. Ives Bay'],
  ['青い海', '青い海'],
  ['A', null],
  ['2026', null],
  ['me@lake', null],
  ['see WWW.lake', null],
  ['lake.com', null],
  ['http://x y', null],
  [7, null],
])('%j is the place %j', (typed, name) => {
  expect(cleanName(typed)).toBe(name);
});
