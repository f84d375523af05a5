/*
 * Checks how the copies of a game on a device and in an account are merged, and how the result is
 * packed to fit the relay. The races are really encoded, because the merge decodes ghosts to
 * compare their finish times apart from the recorded best times. The tables therefore pair times
 * and ghosts that disagree. No relay or storage is involved.
 */
import { expect, test } from 'vitest';
import { type GhostEntry, ghostFrom, makeRecorder } from '#race/sim/ghost';
import { encode } from '#race/sim/ghost/code';
import { type Choices, makeBlob, mergeChoices, mergeCourses } from './savedgame';

/** The code of a race that took so many seconds. */
function ghost(finish: number | null): string {
  // A null `finish` gives a readable ghost of an unfinished race, which the merge ranks as
  // infinitely slow.
  const recorder = makeRecorder({ venue: 'trakai', cls: 'ilca', seed: 1, laps: 1 });
  recorder.push(0, { x: finish ?? 0, z: 0, hdg: 0, heel: 0, boom: 0 });
  return encode(ghostFrom(recorder, finish));
}

const [g90, g95, g100, unfinished] = [ghost(90), ghost(95), ghost(100), ghost(null)];
/**
 * The last race differs from the best one, so a merge that touched it would show.
 */
const own95 = { best: g95, bestTime: 95, last: g100, lastTime: 100 };

// Each row gives the account's entry, the device's and the result. Time and ghost are judged
// separately: for 90 with the ghost of 100, the time becomes min(95, 90) = 90, but 100 is not
// below 95, so the old ghost stays. An invalid time discards its whole entry, even with a faster
// ghost.
test.each<[string, unknown, GhostEntry | undefined, GhostEntry | undefined]>([
  ['a better race from elsewhere', { bestTime: 90, best: g90 }, own95, { ...own95, bestTime: 90, best: g90 }],
  ['a worse one', { bestTime: 100, best: g100 }, own95, own95],
  ['a course that is new here', { bestTime: 90, best: g90 }, undefined, { bestTime: 90, best: g90 }],
  ['a course that only this device knows', undefined, own95, own95],
  ['a better time whose ghost was too long', { bestTime: 90 }, own95, { ...own95, bestTime: 90 }],
  ['a better time with a worse ghost', { bestTime: 90, best: g100 }, own95, { ...own95, bestTime: 90 }],
  [
    'the ghost that a time lacked here',
    { bestTime: 90, best: g90 },
    { bestTime: 90 },
    { bestTime: 90, best: g90 },
  ],
  ['a broken ghost', { bestTime: 90, best: 'AB*' }, own95, { ...own95, bestTime: 90 }],
  ['a race that never ended', { bestTime: 90, best: unfinished }, own95, { ...own95, bestTime: 90 }],
  ['an absurd time', { bestTime: -1, best: g90 }, own95, own95],
  ['a time in words', { bestTime: '90', best: g90 }, own95, own95],
  ['nothing in its place', null, own95, own95],
  [
    'a course that was only sailed, not finished',
    { bestTime: 90 },
    { last: unfinished },
    { last: unfinished, bestTime: 90 },
  ],
])('two devices meet with %s', (_, saved, own, merged) => {
  const here: Record<string, GhostEntry> = own ? { course: own } : {};
  // Undefined leaves the course out altogether, whereas null stays as an entry that is no record.
  const there = saved === undefined ? {} : { course: saved };
  expect(mergeCourses(there, here)).toEqual(merged ? { course: merged } : {});
});

// `[[own95]]` passes a list holding a sound entry; taken for a record, it would add a course named
// '0'.
test.each([[null], ['<html>'], [[own95]], [7]])('%j is no list of courses and takes none away', (saved) => {
  expect(mergeCourses(saved, { a: own95 })).toEqual({ a: own95 });
});

test('a full device forgets first what the account still has', () => {
  const merged = mergeCourses({ old: { bestTime: 90 }, b: { bestTime: 99 } }, { a: own95, b: own95 });
  // The keys are compared because `toEqual` ignores their order. `b` is known to both sides and
  // keeps the device's place; only `old` goes in front.
  expect(Object.keys(merged)).toEqual(['old', 'a', 'b']);
});

const before: Choices = { venue: 'trakai', ai: 5, layers: ['grid'], cam: 'chase' };

// `changed` and `expected` list only differences from `before`. In the second row `venue` was
// changed here and stays 'nida', while `ai` is still 5 and takes the account's 2.
test.each<[string, unknown, Choices, Choices]>([
  ['older than the account', { venue: 'garda', ai: 2 }, {}, { venue: 'garda', ai: 2 }],
  ['changed since', { venue: 'garda', ai: 2 }, { venue: 'nida' }, { venue: 'nida', ai: 2 }],
  ['taught, when the account is not', { learned: false }, { learned: true }, { learned: true }],
  ['not taught, when the account is', { learned: true }, {}, { learned: true }],
  ['met by nonsense', { venue: 7, ai: 99, layers: 'all', cam: 'drone' }, {}, {}],
  ['met by nothing', undefined, { ai: 3 }, { ai: 3 }],
  ['met by what belongs to another device', { nation: 'LTU', phone: false }, {}, {}],
])('a device %s', (_, saved, changed, expected) => {
  expect(mergeChoices(saved, { ...before, ...changed }, before)).toEqual({ ...before, ...expected });
});

test('a saved game has the newest ghosts that fit, and every time', () => {
  const long = 'x'.repeat(30_000);
  // Times are placed first, then ghosts from the newest back. The ghost of `third` takes 30,012 of
  // at most 60,000 characters, leaving too little for `second` but enough for `first`. `sailed`
  // has no best time and is left out.
  const blob = makeBlob(before, {
    first: { bestTime: 1, best: 'short' },
    second: { bestTime: 2, best: long },
    third: { bestTime: 3, best: long },
    sailed: { last: long },
  });
  expect(blob.ghosts).toEqual({
    first: { bestTime: 1, best: 'short' },
    second: { bestTime: 2 },
    third: { bestTime: 3, best: long },
  });
});

test('a saved game always fits, and only the oldest times ever miss it', () => {
  // Each time costs 39 characters, so all 3000 would need 117,000 and roughly half fit.
  const courses = Object.fromEntries(
    Array.from({ length: 3000 }, (_, i) => [`trakai|ilca|${1000 + i}|0`, { bestTime: 100, best: g90 }]),
  );
  const blob = makeBlob(before, courses);
  const kept = Object.keys(blob.ghosts);
  expect(JSON.stringify(blob).length).toBeLessThanOrEqual(60_000);
  expect(kept.length).toBeGreaterThan(1000);
  // Besides the number, this proves that the kept courses are an unbroken run of the newest, in
  // their old order.
  expect(kept).toEqual(Object.keys(courses).slice(-kept.length));
});
