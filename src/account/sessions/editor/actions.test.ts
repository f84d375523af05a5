/*
 * Runs a deletion whose answer never arrives, against a fake service whose lists still hold the
 * session, so the look afterwards must report failure.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { SignIn } from '../../signin';
import { SessionActions } from './actions';
import type { EditorHost } from './host';

afterEach(() => vi.unstubAllGlobals());

test('a session opened the evening before is not taken for deleted when the answer got lost', async () => {
  vi.stubGlobal('fetch', async (address: string, { method = 'GET' }: RequestInit) => {
    if (method === 'DELETE') throw new TypeError('Failed to fetch');
    // A start of 00:20 on 5 July makes the lookup ask for 5 and 4 July; only the latter has the
    // row.
    const sessions = address.includes('from=2026-07-04') ? [{ id: 'night-race' }] : [];
    return Response.json({ sessions });
  });
  const said: string[] = [];
  const host = {
    // Declining would also return false, before any DELETE is sent.
    confirm: async () => true,
    toast: (text: string) => said.push(text),
    shown: () => ({ id: '' }),
  };
  const user = { role: 'coach' };
  // Without a user, the lookup throws 401 instead of reading lists.
  const signIn = { user, whoami: async () => user, token: () => 'mine' };
  const actions = new SessionActions(signIn as unknown as SignIn, host as unknown as EditorHost, () => {});
  const start = Date.parse('2026-07-05T00:20Z');
  expect(await actions.delete({ id: 'night-race', name: 'Night race', start, boats: 3 })).toBe(false);
  expect(said.join()).not.toContain('deleted');
});
