import { expect, test } from 'vitest';
import type { Api } from '#session/api';
import { Accuracy, accWords } from './accuracy';

test.each([
  [{ sigma_m: 0.62, algo: 'ppk-upload-v1', t_ms: 0 }, '±62 cm', 'precise (PPK)'],
  [{ sigma_m: 1.44, algo: 'phone-raw' }, '±1.4 m', 'live GPS'],
  [{ algo: 'new-one', t_ms: 12_000 }, '—', 'new-one, accuracy not measured · fix 00:00:12'],
  [null, '—', 'no fix near this moment'],
])('%o reads %s, %s', (entry, value, words) => {
  expect(accWords(entry, 0)).toEqual({ value, words });
});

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
  expect(accuracy.cellAt('a', 9000)).toBeNull();
  expect(accuracy.cellAt('a', 19_000)).toBeNull();
  await settled();
  for (const t of [12_000, 8000, 11_000]) expect(accuracy.cellAt('a', t)?.value).toBe('±2.0 m');
  expect(accuracy.cellAt('b', 9000)?.why).toBe('no fix near this moment');
  expect(asked).toEqual(['/accuracy-at?at=10000']);

  accuracy.cellAt('a', 19_000);
  await settled();
  expect(accuracy.cellAt('a', 19_000)?.value).toBe('—');
  expect(asked).toHaveLength(2);
});
