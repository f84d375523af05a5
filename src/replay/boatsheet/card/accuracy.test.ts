/*
 * Checks `accWords` with the playhead at 0, where a fix at 12 000 ms is beyond the 10 s limit and
 * so gets its time named.
 */
import { expect, test } from 'vitest';
import { accWords } from './accuracy';

test.each([
  [{ sigma_m: 0.62, algo: 'ppk-upload-v1', t_ms: 0 }, '±62 cm', 'precise (PPK)'],
  [{ sigma_m: 1.44, algo: 'phone-raw' }, '±1.4 m', 'live GPS'],
  [{ algo: 'new-one', t_ms: 12_000 }, '—', 'new-one, accuracy not measured · fix 00:00:12'],
  [null, '—', 'no fix near this moment'],
])('%o reads %s, %s', (entry, value, words) => {
  expect(accWords(entry, 0)).toEqual({ value, words });
});
