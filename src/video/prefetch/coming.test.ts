/*
 * Pins down which clips load ahead at several playback speeds, and how many a given connection
 * allows beside the clip on show.
 */
import { expect, test } from 'vitest';
import type { PlayableClip } from '../types';
import { clipsAhead, clipsBeside, comingClips, type Shown } from './coming';

test('what begins soon is loaded: the sooner, the faster the replay plays', () => {
  const clips = [-5, 0, 35, 15, 300].map((s) => ({ id: `${s}`, t0_ms: s * 1000 })) as PlayableClip[];
  const coming = (speed: number, most = 2) =>
    comingClips(clips, { t: 0, speed }, 20_000, most).map(({ id }) => id);
  expect(coming(1)).toEqual(['15']);
  // Twice the speed stretches the 20 s lead to 40 s, which takes in the start at 35 s.
  expect(coming(2)).toEqual(['15', '35']);
  expect(coming(2, 1)).toEqual(['15']);
  // Uncapped, 16 times 20 s would reach 320 s and include the clip at 300; MAX_RATE keeps it out.
  expect(coming(16, 9)).toEqual(['15', '35']);
});

test('a weak connection loads one clip at a time', () => {
  const links = [
    undefined,
    { effectiveType: '4g' },
    { effectiveType: '4g', downlink: 2 },
    { effectiveType: '3g' },
    { effectiveType: '4g', saveData: true },
  ];
  expect(links.map((link) => clipsAhead(link))).toEqual([2, 3, 2, 1, 1]);

  const shown: Shown = { id: 'a', isLoading: false, isComplete: false };
  expect([1, 2].map((most) => clipsBeside(shown, most))).toEqual([0, 2]);
  expect(clipsBeside({ ...shown, isComplete: true }, 1)).toBe(1);
  expect(clipsBeside({ ...shown, isLoading: true }, 3)).toBe(0);
});
