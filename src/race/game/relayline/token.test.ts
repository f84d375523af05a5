/*
 * Checks how long a proof of work is kept and shared, and when there is none. The hello comes from
 * a stubbed `fetch`, and the modules are loaded anew for each test because both the token and the
 * hello are kept in them.
 */
import { createHash } from 'node:crypto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const NOW_S = 1_790_000_000;
const challengeOf = (bits: number, left = 1800) => `a1.0123456789abcdef.${bits}.${NOW_S + left}.signature_-`;

/** What the relay says next, and how often it was asked. */
let hello: unknown;
const relay = vi.fn(async () => new Response(JSON.stringify(hello)));
let powToken: typeof import('./token').powToken;

beforeEach(async () => {
  // Only `Date` is faked; timers run as usual.
  vi.useFakeTimers({ now: NOW_S * 1000, toFake: ['Date'] });
  vi.stubGlobal('fetch', relay);
  vi.resetModules();
  relay.mockClear();
  ({ powToken } = await import('./token'));
});
afterEach(() => vi.useRealTimers());

test('one search serves all who ask, until the token is about to run out or was refused', async () => {
  hello = { on: true, pow: challengeOf(8) };
  const [token, same] = await Promise.all([powToken(), powToken()]);
  expect(same).toBe(token);
  const [, challenge, counter] = /^(.*)\.(\d+)$/.exec(token!)!;
  // Eight zero bits make the first byte of the hash 0.
  expect(createHash('sha256').update(`${challenge}:${counter}`).digest()[0]).toBe(0);

  // This leaves 61 seconds, just over the 60 at which a new token is earned.
  vi.setSystemTime((NOW_S + 1739) * 1000);
  expect(await powToken()).toBe(token);
  hello = { on: true, pow: challengeOf(0, 9999) };
  expect(await powToken(true)).toBe(`${challengeOf(0, 9999)}.0`);
  // One request served the first three calls, and the refusal made the second.
  expect(relay).toHaveBeenCalledTimes(2);
});

// The nonsense has a sixth field in front, so it fails the challenge pattern.
test.each([
  ['is closed', { on: false, pow: challengeOf(0) }],
  ['asks for nothing', { on: true }],
  ['asks for more than can be found', { on: true, pow: challengeOf(60) }],
  ['asks for nonsense', { on: true, pow: `x.${challengeOf(4)}` }],
  ['says nothing that can be read', null],
])('a relay that %s gets no token', async (_, said) => {
  hello = said;
  expect(await powToken()).toBeNull();
});
