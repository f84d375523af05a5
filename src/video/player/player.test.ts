/*
 * Checks the arithmetic of the player without a page: where it floats, how map and video share a
 * window, how a corner resizes it, and what the buffered ranges say. The tables start from a few
 * shared rooms and change single sides of them, so an edit to a shared room moves the expected
 * numbers of many rows.
 */
import { expect, test } from 'vitest';
import { bufferedAhead, bufferedShare, inBuffered } from './instep/buffered';
import { type Chosen, clampWidth, floatingBox, type Room, resizeFrom } from './layout/floating';
import { type SplitPanes, type SplitRoom, splitMode, splitPanes } from './layout/split';

const WIDE = 9 / 16;
const room: Room = { width: 1280, height: 720, top: 60, bottom: 560 };
const phone: Room = { ...room, width: 390, height: 844 };
/**
 * Nobody has moved or resized the player: null leaves width and place to the code under test.
 */
const usual: Chosen = { width: null, place: null, isExpanded: false };

// The gaps can be read from the numbers: 952 + 320 is 1272, 8 short of the window's 1280, and on
// the phone 374 is 390 less 8 on both sides.
test.each<[string, Room, Partial<Chosen>, object]>([
  ['in its corner', room, {}, { left: 952, top: 290, width: 320, height: 180 }],
  ['expanded', room, { isExpanded: true }, { left: 265, top: 108, width: 750, height: 422 }],
  ['on a phone', phone, { isExpanded: true }, { left: 8, top: 68, width: 374 }],
  ['beside the boat on a low phone', { ...phone, height: 664, bottom: 412 }, {}, { left: 142, width: 240 }],
  [
    'below the top bar of a low window',
    { ...room, width: 844, height: 390, bottom: 256 },
    {},
    { top: 60, width: 190 },
  ],
  ['from a larger window', room, { width: 420, place: { left: 2000, top: -50 } }, { left: 856, top: 4 }],
  [
    'on the smallest phone',
    { width: 320, height: 568, top: 120, bottom: 312 },
    {},
    { left: 122, top: 128, width: 190 },
  ],
])('the player stands %s', (_where, at, chosen, box) => {
  // Only the sides named in a row are compared, so a row may leave out what it isn't about.
  expect(floatingBox(at, WIDE, { ...usual, ...chosen })).toMatchObject(box);
});

const tall: SplitRoom = { width: 390, height: 844, top: 60, left: 0, aspect: WIDE };
const flat: SplitRoom = { ...tall, width: 844, height: 390 };
const desk: SplitRoom = { ...tall, width: 1280, height: 720 };

// Boxes are left, top, width, height. The divider takes 16: on the desk the map's 522 + 16 is the
// video's left, 538. A share of 0.3 gives the video 384 of 1280, while 0.99 still leaves the map
// 300.
test.each<[string, SplitRoom, number | null, Partial<Record<keyof SplitPanes, number[]>>]>([
  [
    'a phone',
    tall,
    null,
    { video: [0, 60, 390, 301], divider: [0, 361, 390, 16], canvas: [0, 377, 390, 467] },
  ],
  ['a phone on its side', flat, null, { video: [354, 60, 490, 330], map: [0, 0, 338, 390] }],
  ['a desk', desk, null, { video: [538, 60, 742, 499], canvas: [0, 0, 1280, 720], map: [0, 0, 522, 720] }],
  ['a desk with an open sheet', { ...desk, left: 338 }, null, { video: [734, 60, 546, 389] }],
  ['a desk, the divider far left', desk, 0.99, { map: [0, 0, 300, 720] }],
  ['a desk, as chosen', desk, 0.3, { video: [896, 60, 384, 298], map: [0, 0, 880, 720] }],
])('map and video share the window of %s', (_device, at, share, expected) => {
  const panes = splitPanes(splitMode(at.width, at.height), at, share);
  for (const [name, box] of Object.entries(expected)) {
    const { left, top, width, height } = panes[name as keyof SplitPanes]!;
    expect([left, top, width, height], name).toEqual(box);
  }
});

// With stats, a share covers video and numbers together: 0.7 of the 784 below the top is 549,
// which is 437 + 112. On its side, the phone's video already reaches the bottom, 60 + 330 = 390,
// and the stats are null.
test.each<[string, SplitRoom, number | null, Partial<Record<keyof SplitPanes, number[] | null>>]>([
  [
    'a desk',
    desk,
    null,
    { video: [538, 60, 742, 499], stats: [538, 559, 742, 161], canvas: [0, 0, 522, 720] },
  ],
  ['a phone', tall, null, { video: [0, 60, 390, 301], stats: [0, 361, 390, 112], map: [0, 489, 390, 355] }],
  ['a phone, as chosen', tall, 0.7, { video: [0, 60, 390, 437], stats: [0, 497, 390, 112] }],
  ['a phone on its side', flat, null, { video: [354, 60, 490, 330], stats: null }],
  ['a small phone', { ...tall, height: 664, top: 112 }, null, { video: [0, 112, 390, 276], stats: null }],
])('the numbers have their place on %s, or leave it to the video', (_device, at, share, expected) => {
  const panes = splitPanes(splitMode(at.width, at.height), at, share, true);
  for (const [name, box] of Object.entries(expected)) {
    const rect = panes[name as keyof SplitPanes];
    // A null pane passes through as null, so a row can demand that there are no stats.
    expect(rect && [rect.left, rect.top, rect.width, rect.height], name).toEqual(box);
  }
});

test('a corner resizes the player within the window, and the other corner stays', () => {
  const start = { left: 952, top: 298, width: 320, height: 180 };
  // Pulling the upper left corner 100 to the left widens 320 to 420, and 420 × 9 / 16 rounds to
  // 236. The lower right corner stays at 1272, 478.
  expect(resizeFrom(start, 'nw', -100, room)).toEqual({ left: 852, top: 242, width: 420, height: 236 });
  expect(resizeFrom(start, 'se', 100, room)).toEqual({ left: 952, top: 298, width: 420, height: 236 });
  expect([2000, 100].map((width) => clampWidth(width, WIDE, room))).toEqual([1106, 240]);
});

test('what is buffered is known for any second', () => {
  const spans = [
    [0, 4],
    [10, 15],
  ] as const;
  // Has the shape of the browser's TimeRanges, where start and end are asked for by index.
  const ranges = { length: 2, start: (i: number) => spans[i]![0], end: (i: number) => spans[i]![1] };
  // A little slack is allowed at the edges: 4.4 still counts for the span that ends at 4, and 9.95
  // for the one that begins at 10, but 4.6 doesn't.
  expect([4.4, 4.6, 9.95].map((second) => inBuffered(ranges, second))).toEqual([true, false, true]);
  expect([1, 4.4, 12].map((second) => bufferedAhead(ranges, second))).toEqual([3, 0, 3]);
  // Only what lies within the length counts: 4 s and 2 s of 12 make 0.5, though the second span
  // runs on to 15. A length of 0 gives 0, not NaN.
  expect([bufferedShare(ranges, 12), bufferedShare(ranges, 0)]).toEqual([0.5, 0]);
});
