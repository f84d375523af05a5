/*
 * Checks the editor's wording, the order of its list and the panel's position, all through
 * functions that need no page. Clips are made by the parser of the service's list, so a test names
 * just the fields it is about.
 */
import { expect, test } from 'vitest';
import { parseClipList } from '../clips/record';
import type { Clip } from '../types';
import { placeIn } from './place';
import { byUrgency, statusLine } from './status';
import { deleteQuestion } from './tools';

/**
 * The parser fills in what the row leaves out: an empty one comes out as a ready clip.
 */
const clip = (row: object): Clip => parseClipList({ videos: [{ id: 'a', ...row }] }).rows[0]!;

// Progress is rounded down and stops at 99 while processing lasts; being hidden goes before any
// other state.
test.each([
  [{ status: 'processing', progress: 100 }, 'processing 99 %'],
  [{ status: 'processing', progress: 42.9 }, 'processing 42 %'],
  [{ status: 'processing' }, 'processing 0 %'],
  [{ status: 'failed' }, 'failed: unknown reason'],
  [{ status: 'needs_time', hidden: true }, 'hidden — nobody sees it'],
  [{}, 'ready'],
])('the state of %j', (row, text) => {
  expect(statusLine(clip(row)).text).toBe(text);
});

test('what needs the editor stands above what doesn’t', () => {
  const rows = ['ready', 'failed', 'review', 'queued', 'processing'].map((status) => clip({ status }));
  expect(rows.sort(byUrgency).map(({ status }) => status)).toEqual([
    'processing',
    'queued',
    'review',
    'failed',
    'ready',
  ]);
});

test('what deleting says of coming back', () => {
  // A failed clip can't come back, whatever number of days is given; with 0 days the text names no
  // period.
  expect(deleteQuestion(clip({ status: 'failed' }), 60)).toContain('cannot be restored');
  expect(deleteQuestion(clip({}), 0)).toBe('Delete this video? An admin can restore it.');
  expect(deleteQuestion(clip({}), 60)).toContain('kept for 60 days');
});

test('the panel keeps clear of bars and player', () => {
  // The height is 700 - 56 - 2 * 8 = 628 and the left edge 1280 - 360 - 8 = 912. A player from 900
  // to 1270 covers that, so the panel moves to 900 - 360 - 8 = 532.
  const room = { width: 1280, height: 800, top: 56, bottom: 700, player: null };
  expect(placeIn(room)).toEqual({ left: 912, width: 360, maxHeight: 628, top: null, bottom: 108 });
  expect(placeIn({ ...room, player: { left: 900, right: 1270 } }).left).toBe(532);
  expect(placeIn({ ...room, player: { left: 8, right: 500 } }).left).toBe(912);
  // Only 110 px are free between the bars, so the least height of 160 holds and the panel lies
  // over them.
  const low = { ...room, width: 844, height: 390, bottom: 182, player: { left: 354, right: 844 } };
  expect(placeIn(low)).toEqual({ left: 8, width: 338, maxHeight: 160, top: null, bottom: 166 });
  expect(placeIn({ ...room, width: 400, bottom: 100 })).toEqual({
    left: 8,
    width: 384,
    maxHeight: 160,
    top: 64,
    bottom: null,
  });
});
