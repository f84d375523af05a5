/*
 * Checks that the day key follows the UTC calendar and that a seed changes with both the day and
 * the text.
 */
import { expect, test } from 'vitest';
import { dailySeed, dayKey } from './daily';

test('a day is the same one all round the world, and each has its own race at each venue', () => {
  // Half past eleven at five hours behind UTC is 04:30 the next day there.
  expect(dayKey(new Date('2025-07-01T23:30:00-05:00'))).toBe('2025-07-02');
  const today = dayKey();
  expect(dailySeed(today, 'trakai')).toBe(dailySeed(dayKey(new Date()), 'trakai'));
  const seeds = [
    ['2025-07-01', 'trakai'],
    ['2025-07-02', 'trakai'],
    ['2025-07-01', 'trakai:mine'],
  ].map(([day, text]) => dailySeed(day!, text!));
  expect(new Set(seeds).size).toBe(3);
});
