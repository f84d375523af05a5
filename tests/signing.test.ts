import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { filesBelow } from '../tools/site/hash';

/** The one place that knows which servers may hear who is signed in. */
const DECIDES = 'src/session/request.ts';

test('every signed request goes where sign-ins may go', () => {
  const pastIt = filesBelow('src').filter((file) => {
    if (file === DECIDES || file.endsWith('.test.ts')) return false;
    const source = readFileSync(file, 'utf8');
    const signsItself = /\bfetch\(/.test(source) && /\bheaders\b(?!\.get\()/.test(source);
    return signsItself || (source.includes('setRequestHeader') && !source.includes('headersFor'));
  });
  expect(pastIt).toEqual([]);
});
