/*
 * Checks with a faked service that Accuracy rounds times to 5-second steps, reads each step once
 * and drops a request made during another read.
 */
import { expect, test } from 'vitest';
import { Accuracy } from './accuracy';
import type { Api } from './api';

test('seeking about within a few seconds reads once, and never two at a time', async () => {
  const asked: string[] = [];
  const api = {
    json: async (path: string) => {
      asked.push(path);
      if (path.endsWith('=20000')) throw new Error('offline');
      return { accuracy: { a: { sigma_m: 2 } } };
    },
  } as unknown as Api;
  const accuracy = new Accuracy(api);
  const settled = () => new Promise((resolve) => setTimeout(resolve));
  expect(accuracy.entryAt('a', 9000)).toBeUndefined();
  expect(accuracy.entryAt('a', 19_000)).toBeUndefined();
  await settled();
  // 12, 8 and 11 seconds all round to 10, the step already read for 9 seconds.
  for (const t of [12_000, 8000, 11_000]) expect(accuracy.entryAt('a', t)).toEqual({ sigma_m: 2 });
  expect(accuracy.entryAt('b', 9000)).toBeNull();
  expect(asked).toEqual(['/accuracy-at?at=10000']);

  accuracy.entryAt('a', 19_000);
  await settled();
  // The failed read is kept as an empty answer for a while, hence null and no third request.
  expect(accuracy.entryAt('a', 19_000)).toBeNull();
  expect(asked).toHaveLength(2);
});
