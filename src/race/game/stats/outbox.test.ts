/*
 * Drives the outbox with fake timers and a fake `fetch`, which serves both the relay's hello and
 * its answers to batches. The tests set `hello` and `statuses` before they open an outbox, let
 * time pass, and then compare what arrived in `sent` and `beacons`. The order matters, since the
 * constructor asks for the hello at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const POW = 'a1.0123456789abcdef.0.1890000000.signature';
const EVERY_MS = 15_000;

/** What the relay answers to its next batches, and what it was sent. */
let statuses: number[];
let hello: object;
let sent: { token?: string; pow?: string; events: string[] }[];
let beacons: string[];
let token: string;

/**
 * The modules are loaded anew, so that nothing they remember from one test reaches the next.
 */
async function openOutbox() {
  vi.resetModules();
  const { Outbox } = await import('./outbox');
  return new Outbox(() => token);
}

/**
 * Moves no time, but lets promises that are already under way go on.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
  [statuses, sent, beacons, token, hello] = [[], [], [], '', { on: true }];
  vi.stubGlobal('location', { href: 'https://game.example/race/', origin: 'https://game.example' });
  vi.stubGlobal('navigator', { sendBeacon: (_: string, body: string) => beacons.push(body) > 0 });
  vi.stubGlobal('fetch', async (address: string, { headers, body }: RequestInit) => {
    if (address.endsWith('hello.json')) return new Response(JSON.stringify(hello));
    const { ev, pow } = JSON.parse(String(body));
    const events = ev.map(({ k }: { k: string }) => k);
    sent.push({ events, pow, token: (headers as Record<string, string>)['Authorization'] });
    // Answers are used up in order, and 200 follows when none is left. A 0 stands for a request
    // that fails without an answer.
    const status = statuses.shift() ?? 200;
    if (!status) throw new TypeError('offline');
    return new Response('', { status });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('the newest events wait for the relay and go in batches, seldom; a hidden page sends at once', async () => {
  const outbox = await openOutbox();
  // All 250 are added before the hello is there. The queue holds 200, so e0 to e49 drop out, and
  // the first batch of 40 is e50 to e89.
  for (let i = 0; i < 250; i++) outbox.add(`e${i}`, {});
  await settle();
  expect(sent.map(({ events }) => [events[0], events.length])).toEqual([['e50', 40]]);
  // Does nothing, as the first batch went just now and the interval has not passed.
  outbox.flush();
  await vi.advanceTimersByTimeAsync(EVERY_MS - 1);
  expect(sent).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(sent[1]!.events[0]).toBe('e90');

  await vi.advanceTimersByTimeAsync(5000);
  outbox.flush(true);
  expect(JSON.parse(beacons[0]!).ev[0].k).toBe('e130');
  // The beacon started the interval again. With the old one, a third batch would have gone 10 s
  // after the beacon.
  await vi.advanceTimersByTimeAsync(EVERY_MS - 1);
  expect(sent).toHaveLength(2);
  token = 'mine';
  // A beacon can't carry the Authorization header, so with a token even a hidden page uses
  // `fetch`.
  outbox.flush(true);
  expect(sent[2]).toMatchObject({ token: 'Bearer mine' });
  expect(beacons).toHaveLength(1);
});

test('a refused batch goes again with a new token, once', async () => {
  hello = { on: true, pow: POW };
  // The first 403 puts "a" back in front of "b" and renews the proof of work. The second 403 comes
  // after that one renewal, so "c" is lost and "d" goes alone.
  statuses = [403, 200, 403];
  const outbox = await openOutbox();
  outbox.add('a', { sent: '', unsaid: undefined });
  await settle();
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  for (const event of ['b', 'c', 'd']) {
    outbox.add(event, {});
    await vi.advanceTimersByTimeAsync(EVERY_MS);
  }
  expect(sent.map(({ events }) => events)).toEqual([['a'], ['a', 'b'], ['c'], ['d']]);
  expect(sent[1]!.pow).toBe(`${POW}.0`);
});

test.each([
  ['is closed', { on: false }, [], 0],
  ['keeps none', { on: true, stats: false }, [], 0],
  ['fails', { on: true }, [503], 1],
  ['falls silent', { on: true }, [0], 1],
])('a relay that %s is sent nothing more', async (_, said, answers, batches) => {
  hello = said;
  statuses = answers;
  const outbox = await openOutbox();
  outbox.add('a', {});
  await settle();
  outbox.add('b', {});
  await vi.advanceTimersByTimeAsync(3 * EVERY_MS);
  // Not even a page that is being hidden sends now, because `on` is false and the queue is empty.
  outbox.flush(true);
  expect([sent.length, beacons.length]).toEqual([batches, 0]);
});
