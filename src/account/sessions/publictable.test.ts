/*
 * Checks which sessions `publicRows` keeps, their order and their minutes.
 */
import { expect, test } from 'vitest';
import { publicRows } from './publictable';

test('what strangers are shown', () => {
  const row = { boats: 2, public: true, started_at: '2026-07-04T10:00:00Z' };
  const left = ['no boats', 'private', 'merged', 'hidden', 'deleted', 'test run'];
  // Paired with `left` by index, so both lists must keep the same order. Each entry overrides one
  // thing in a row that would otherwise be shown.
  const more = [
    { boats: 0 },
    { public: false },
    { merged_into: 'x' },
    { hidden: true },
    { deleted_at: 'x' },
    { name: 'Sail with me' },
  ];
  const rows = publicRows([
    ...left.map((id, i) => ({ id, ...row, ...more[i] })),
    { id: 'stopped', ...row, stopped_at: '2026-07-04T11:25:00Z', last_activity: '2026-07-05T00:00:00Z' },
    { id: 'newest', ...row, started_at: '2026-07-05T10:00:00Z', last_activity: '2026-07-05T10:40:00Z' },
    { id: 'backwards', ...row, started_at: undefined, stopped_at: '2026-07-04T09:00:00Z' },
  ]);
  // The stop at 11:25 wins over the later activity: 85 minutes from 10:00. The row without a start
  // has no duration and sorts last.
  expect(rows.map(({ id, minutes }) => [id, minutes])).toEqual([
    ['newest', 40],
    ['stopped', 85],
    ['backwards', null],
  ]);
  expect(publicRows({ surprise: true })).toEqual([]);
});
