/*
 * Runs `Clips` against a fake clock, a stubbed `document` and a stubbed `fetch`, so that hours of
 * polling and renewing pass at once. Each test queues what the service says in `answers` and reads
 * from `asked` which sign-in every request carried. The last test needs none of this and checks
 * `poseAt` alone.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Api } from '#session/api';
import type { CameraPose, CameraSample } from '../types';
import { Clips } from './clips';
import { poseAt } from './poses';

const MINUTE = 60_000;
const ready = { id: 'a', t0_ms: 1000, dur_s: 12, url: '/v1/a.mp4' };

let answers: (object | null)[];
let asked: (string | null)[];
let token: string;
let page: EventTarget & { hidden?: boolean };
let clips: Clips;

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 6, 1) });
  answers = [];
  asked = [];
  token = '';
  page = new EventTarget();
  vi.stubGlobal('document', page);
  vi.stubGlobal('fetch', async (_address: string, { headers }: RequestInit) => {
    asked.push(new Headers(headers).get('authorization'));
    // The last answer stays in the queue and serves all further reads; a null makes the request
    // fail with 502.
    const answer = answers.length > 1 ? answers.shift() : answers[0];
    return new Response(answer ? JSON.stringify(answer) : 'gone', { status: answer ? 200 : 502 });
  });
  clips = new Clips({ api: new Api('http://localhost', 'race'), token: () => token });
});
afterEach(() => {
  // Must come first: it clears a timer of the fake clock and takes its listener off the stubbed
  // `document`.
  clips.dispose();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const readsAfter = async (ms: number) => {
  const before = asked.length;
  await vi.advanceTimersByTimeAsync(ms);
  return asked.length - before;
};

test('playable clips are listed by their start; an open clip plays on when it is hidden', async () => {
  const rows = [
    { ...ready, id: 'late', t0_ms: 9000 },
    ready,
    { ...ready, id: 'hidden', hidden: true },
    { ...ready, id: 'worked on', status: 'processing' },
    { ...ready, id: 'no length', dur_s: 0 },
    { ...ready, id: 'no file', url: undefined },
    { ...ready, id: 'no time', t0_ms: null },
    { t0_ms: 5 },
    null,
  ];
  answers = [{ videos: rows, can_add: true }];
  await clips.load();
  expect(clips.playable.map(({ id }) => id)).toEqual(['a', 'late']);
  // Of nine rows, null and the one without an id are dropped.
  expect(clips.rows).toHaveLength(7);
  const successors = clips.rows.map((row) => clips.successor(row)?.id ?? null);
  expect(successors).toEqual(['late', 'a', 'hidden', 'worked on', null, null, null]);
  // Six rows have a start, playable or not, and the other five start at 1000, before this one.
  expect(clips.numbers.get('late')).toBe(6);
});

test('the list is read again for clips on their way, before addresses end, and after a failure', async () => {
  answers = [{ videos: [{ ...ready, audio_removing: true }] }];
  await clips.load();
  // The sound still being removed keeps the list polled every 5 s: at 5 s and at 10 s.
  expect(await readsAfter(10_500)).toBe(2);
  page.hidden = true;
  // The read already planned for 15 s still happens; only then does `plan` see the hidden page and
  // set no further timer.
  await readsAfter(5000);
  expect(await readsAfter(MINUTE)).toBe(0);
  page.hidden = false;
  // The earliest end counts, and an address is renewed 10 minutes before it: 70 - 10 puts the next
  // read at 60 minutes.
  answers = [{ videos: [{ ...ready, url_exp_ms: Date.now() + 70 * MINUTE }, ready] }];
  page.dispatchEvent(new Event('visibilitychange'));
  expect(await readsAfter(59 * MINUTE)).toBe(0);
  answers = [null, { videos: [] }];
  // The renewal at 60 minutes fails, the retry 30 s later succeeds, and an empty list plans
  // nothing more.
  expect(await readsAfter(2 * MINUTE)).toBe(2);
  expect(clips.playable).toEqual([]);
});

test('another viewer reads anew, and a slow answer for the one before is dropped', async () => {
  token = 'coach';
  answers = [{ videos: [ready] }, { videos: [], locked: 1 }];
  const slow = clips.load();
  token = '';
  // `authChanged` starts the second read itself and notes its token at once, so asking again finds
  // no change.
  expect(clips.authChanged()).toBe(true);
  expect(clips.authChanged()).toBe(false);
  await slow;
  await vi.advanceTimersByTimeAsync(0);
  expect(asked).toEqual(['Bearer coach', null]);
  expect([clips.playable.length, clips.locked]).toEqual([0, 1]);
});

test('the camera turns the short way round and stands still outside its track', () => {
  const samples: CameraSample[] = [
    [0, 54, 24, 350, 0, 0, 1],
    [10, 55, 25, 10, 4, 0, 1],
  ];
  const at = (second: number) => {
    const pose = {} as CameraPose;
    expect(poseAt(samples, second, pose)).toBe(true);
    return [pose.lat, pose.az, pose.el];
  };
  // From 350° to 10° is a turn of 20°, so halfway is 360°, written as 0. Seconds -3 and 12 take
  // the first and last sample.
  expect([-3, 5, 12].map(at)).toEqual([
    [54, 350, 0],
    [54.5, 0, 2],
    [55, 10, 4],
  ]);
});
