/*
 * Runs `tryAgain`, `within` and `readWhole` on fake timers, so that minutes of pauses pass at
 * once. Retries are judged by the moments that `failing` records, reads by streams that `line`
 * delivers at set pauses. After each test the real timers and globals come back, since the stubs
 * change what other code sees, too.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readWhole } from './readwhole';
import { tryAgain, within } from './tryagain';

const page = new EventTarget();

beforeEach(() => {
  vi.useFakeTimers();
  // Bound, because `tryAgain` calls it on `globalThis`, while an `EventTarget`'s method needs its
  // own target.
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Work that fails as often as that; `at` says when it was tried, in seconds. */
function failing(times: number, error: unknown = new TypeError('no network')) {
  const at: number[] = [];
  const began = Date.now();
  const work = async () => {
    at.push((Date.now() - began) / 1000);
    // The present try is already in `at`: with `times` 2 the first two fail and the third
    // succeeds.
    if (at.length <= times) throw error;
    return 'there';
  };
  return { work, at };
}

test('what fails is tried again after growing pauses', async () => {
  const { work, at } = failing(8);
  const result = tryAgain(work);
  await vi.runAllTimersAsync();
  expect(await result).toBe('there');
  // The pauses double from 1 s to 16 s and then stay at 30 s: 31 + 30 = 61.
  expect(at).toEqual([0, 1, 3, 7, 15, 31, 61, 91, 121]);
});

test('at once when the network returns, and soon after it', async () => {
  const { work, at } = failing(7);
  const result = tryAgain(work);
  await vi.advanceTimersByTimeAsync(40_000);
  page.dispatchEvent(new Event('online'));
  await vi.runAllTimersAsync();
  expect(await result).toBe('there');
  // The failure at 31 would wait until 61. The event ends that pause at 40 and sets the pause back
  // to 1 s, which is doubled before the next failure: so the last try comes 2 s later.
  expect(at).toEqual([0, 1, 3, 7, 15, 31, 40, 42]);
});

test.each([
  [404, 1],
  [403, 1],
  [429, 3],
  [503, 3],
])('an answer %d is asked for %d times', async (status, times) => {
  const { work, at } = failing(2, { status });
  const result = tryAgain(work).catch((error) => error.status);
  await vi.runAllTimersAsync();
  expect(await result).toBe(times === 1 ? status : 'there');
  expect(at).toHaveLength(times);
});

test('patience ends between two tries', async () => {
  const { work, at } = failing(9);
  const result = tryAgain(work, { forMs: 20_000 }).catch((error) => error.message);
  await vi.runAllTimersAsync();
  expect(await result).toBe('no network');
  // After the failure at 15 the next pause is 16 s, and 31 lies past the 20 s allowed.
  expect(at).toEqual([0, 1, 3, 7, 15]);
});

test('a file that stays unreadable is not read for ever', async () => {
  const { work, at } = failing(99, new SyntaxError('<html>'));
  const result = tryAgain(work).catch((error) => error.message);
  await vi.runAllTimersAsync();
  expect(await result).toBe('<html>');
  expect(at).toHaveLength(10);
});

test('an aborted signal ends the tries, in the middle of a pause', async () => {
  const { work, at } = failing(9);
  const abort = new AbortController();
  const result = tryAgain(work, { signal: abort.signal }).catch((error) => error.message);
  await vi.advanceTimersByTimeAsync(2000);
  abort.abort();
  expect(await result).toBe('no network');
  await vi.runAllTimersAsync();
  // The pause begun at 1 would have ended at 3; running all timers first shows that no try comes
  // then.
  expect(at).toEqual([0, 1]);
});

test('a wait ends when its time is over, or before', async () => {
  const { work } = failing(2);
  // The work succeeds only at 3 s, so a wait of 2 s gives null.
  const soon = within(2000, tryAgain(work));
  await vi.runAllTimersAsync();
  expect(await soon).toBeNull();
  expect(await within(2000, Promise.resolve('there'))).toBe('there');
  await expect(within(2000, Promise.reject(new Error('no')))).rejects.toThrow('no');
});

/** A line that brings a piece of a file after each of these pauses, and then nothing any more; after a negative one the
 *  file ends. */
function line(...pausesMs: number[]) {
  return async (_: string, { signal }: RequestInit) => {
    const body = new ReadableStream({
      // This answer is not tied to the signal by a real `fetch`, so the stream itself must fail
      // when `readWhole` aborts.
      start: (stream) => signal!.addEventListener('abort', () => stream.error(new Error('silent'))),
      async pull(stream) {
        const pause = pausesMs.shift();
        if (pause === undefined) return new Promise(() => {});
        await new Promise((done) => setTimeout(done, Math.abs(pause)));
        if (pause < 0) stream.close();
        else stream.enqueue(new TextEncoder().encode('1'));
      },
    });
    return new Response(body);
  };
}

test.each([
  ['slow', [10_000, 10_000, 10_000, -10_000], '111'],
  ['silent after a beginning', [1000, 1000], 'silent'],
])('a line that is %s', async (_, pauses, expected) => {
  vi.stubGlobal('fetch', line(...pauses));
  const text = readWhole('file').then(
    (answer) => answer.text(),
    (error) => error.message,
  );
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  expect(await text).toBe(expected);
});

test('a read that waits for a free connection is not given up as silent', async () => {
  const busy = line(10_000, 10_000, -1);
  const waiting = line(-1);
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // Alone it would be given up at 15 s. The first read's piece at 20 s moves that to 35 s, so
    // this one still gets its turn at 21 s.
    if (address === 'second') await new Promise((done) => setTimeout(done, 21_000));
    init.signal!.throwIfAborted();
    return (address === 'second' ? waiting : busy)(address, init);
  });
  const both = Promise.all([readWhole('first'), readWhole('second')]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await both).toHaveLength(2);
});
