/*
 * Runs `write` against a stubbed `fetch` that hands out prepared statuses one by one, and checks
 * whether the promise is fulfilled or rejected.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { write } from './write';

afterEach(() => vi.unstubAllGlobals());

const LOST = null;
const answers = (...statuses: (number | null)[]) =>
  vi.stubGlobal('fetch', async () => {
    // Each request takes the next status. A null, or a list that has run out, fails as a lost
    // connection does.
    const status = statuses.shift();
    if (!status) throw new TypeError('Failed to fetch');
    // 299 stands for a request that succeeded but whose body says `ok: false`.
    return Response.json({ ok: status !== 299 }, { status });
  });

test.each<[string, (number | null)[], boolean | undefined, boolean]>([
  ['done', [200], undefined, true],
  ['refused', [403, 200], true, false],
  ['nothing to do', [299], true, false],
  ['lost, but done', [LOST], true, true],
  ['lost, and not done', [LOST], false, false],
  ['failed on the way back, then sent again', [502, 200], undefined, true],
  ['no network', [LOST, LOST], undefined, false],
])('a write that is %s', async (_, statuses, held, expected) => {
  answers(...statuses);
  // Undefined lets the default of `write` apply, which sends the request a second time; that is
  // why 502 followed by 200 counts as done.
  const look = held === undefined ? undefined : async () => held;
  const isDone = await write('/v1/x', { method: 'POST' }, look).then(
    () => true,
    () => false,
  );
  expect(isDone).toBe(expected);
});
