/*
 * Checks what `settle` makes of a write whose answer fails, with `send` and `look` played from
 * lists and a fake clock that skips the waits. A 4xx on sending ends it at once; other failures
 * lead to looking until there is an answer or a refusal.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settle } from './write';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const LOST = new TypeError('Failed to fetch');
const answer = (status: number) => Object.assign(new Error(`HTTP ${status}`), { status });

/** Gives one after the other: an error fails, anything else is the answer. */
const inTurn = (...answers: unknown[]) =>
  vi.fn(async () => {
    const next = answers.shift();
    if (next instanceof Error) throw next;
    return next;
  });

// Columns after the name: what sending gives, what the looks give in turn, the result or else the
// error's status or message, the number of looks, and whether doubt was told. A 429 ends a write
// but not the looking.
test.each<[string, unknown, unknown[], unknown, number, boolean]>([
  ['done', 'new', [], 'new', 0, false],
  ['refused', answer(403), [], 403, 0, false],
  ['lost, but done', LOST, ['new'], 'new', 1, false],
  ['lost, and never arrived', LOST, [null], LOST.message, 1, false],
  ['given up by a gateway, but done', answer(504), ['new'], 'new', 1, false],
  ['lost with the line, and done', LOST, [LOST, LOST, answer(503), answer(429), 'new'], 'new', 5, true],
  ['lost with the line, and not done', LOST, [LOST, LOST, null], LOST.message, 3, true],
  ['lost, and the sign-in is over since', LOST, [LOST, answer(401)], 401, 2, false],
])('a write that is %s', async (_, sent, held, expected, looks, isDoubted) => {
  const [look, inDoubt] = [inTurn(...held), vi.fn()];
  const done = settle({ send: inTurn(sent), look, inDoubt }).catch(
    ({ status, message }) => status ?? message,
  );
  await vi.runAllTimersAsync();
  expect([await done, look.mock.calls.length, inDoubt.mock.calls.length > 0]).toEqual([
    expected,
    looks,
    isDoubted,
  ]);
});

test('what was sent without a network was not done, and what comes back is looked at once', async () => {
  const network = Object.assign(new EventTarget(), { onLine: false });
  vi.stubGlobal('navigator', network);
  // Bound, since a bare call would lose its target.
  vi.stubGlobal('addEventListener', network.addEventListener.bind(network));
  const look = inTurn(LOST, 'new');
  const write = { send: inTurn(LOST, LOST), look, inDoubt: vi.fn() };
  await expect(settle(write)).rejects.toBe(LOST);
  expect(look).not.toHaveBeenCalled();

  network.onLine = true;
  const done = settle(write);
  // Lets the send and the first look fail without moving the clock, so the wait is under way when
  // the network returns.
  await vi.advanceTimersByTimeAsync(0);
  network.dispatchEvent(new Event('online'));
  expect(await done).toBe('new');
});
