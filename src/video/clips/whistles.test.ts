/*
 * Checks how whistles heard by several cameras are merged into marks, and how the marks around a
 * moment are found.
 */
import { expect, test } from 'vitest';
import type { PlayableClip } from '../types';
import { nextWhistle, whistleMarks } from './whistles';

test('a blast that several cameras heard is one mark, and the marks before and after any moment are found', () => {
  const clip = (id: string, whistles: [number, number][], has_audio = true) =>
    ({
      id,
      has_audio,
      whistles: whistles.map(([t_ms, conf]) => ({ t_ms, conf, dur_s: 1 })),
    }) as Partial<PlayableClip> as PlayableClip;
  const blasts: [number, number][] = [
    [1000, 0.6],
    [8000, 0.9],
    [8500, 0.6],
    [9000, 0.5],
  ];
  // 8500 falls to the surer 8000, less than 700 ms before it; 9000 stays, as it is measured from
  // the kept 8000.
  const marks = whistleMarks([clip('a', blasts), clip('b', [[1500, 0.9]]), clip('mute', [[5000, 1]], false)]);
  expect(marks.map(({ t_ms, clip }) => [t_ms, clip.id])).toEqual([
    [1500, 'b'],
    [8000, 'a'],
    [9000, 'a'],
  ]);
  // Forward from 7700 only marks after 8100 count, back from 9000 only those before 7500.
  const found = [nextWhistle(marks, 7700, 1), nextWhistle(marks, 9000, -1), nextWhistle(marks, 9000, 1)];
  expect(found.map((mark) => mark?.t_ms)).toEqual([9000, 1500, undefined]);
});
