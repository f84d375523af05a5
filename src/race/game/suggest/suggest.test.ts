/*
 * Sends a named lake through `Suggest` once per row, with `fetch` faked and `powToken` mocked to
 * give null, then checks the message and the name left in the draft.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { Account } from '../account';
import { Suggest } from './suggest';

vi.mock('../relayline/token', () => ({ powToken: async () => null }));
afterEach(() => void vi.unstubAllGlobals());

// The log-in page has status 200 and must still count as a failure; the 429 gets words of its own.
test.each([
  ['thanked', 'We read every suggestion', () => Response.json({ ok: true })],
  ['thanked without a word', 'We read every suggestion', () => new Response(null)],
  ["sent a harbour's log-in page", 'That did not work', () => new Response('<!doctype html>')],
  ['refused by a page of the server', 'That is 5', () => new Response('<html>', { status: 429 })],
])('whoever suggests a place and is %s reads "%s"', async (_, words, answer) => {
  vi.stubGlobal('fetch', async () => answer());
  const suggest = new Suggest({ token: 'token', onChange() {} } as unknown as Account, 'LT');
  Object.assign(suggest.draft, { name: 'Galvė', type: 'lake' });
  await suggest.send();
  expect(suggest.draft.msg).toContain(words);
  // Only thanks empty the name; after a failure it stays for another try.
  expect(suggest.draft.name).toBe(words.startsWith('We') ? '' : 'Galvė');
});
