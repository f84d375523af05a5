/*
 * Drives the track store and its sample helpers with made-up fixes, a clock that moves only when
 * told and, where reads matter, a service answered by hand. The first tests and the last take pure
 * helpers alone; those between follow samples from an overview, a detail chunk or a live tail into
 * the store's maps and out again as poses, series and sums. Reads are kept in the order they were
 * asked for, so `reads[1]` exists only once the store has asked twice. Timed steps rest on the
 * store's own waits: 6 s before an overview is read again, 15 s after a failed chunk.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { makeProjector } from '#base/geo';
import type { Api } from './api';
import { Tracks } from './tracks';
import { CHUNK_MS, chunkToFetch, cumStats, fleetCentre, mergeTail, toSample } from './tracks/samples';
import type { TrackWindow, WindowPoint } from './types';

/**
 * Five minutes to the hour is no ten-minute mark on the clock, so chunks counted from anything but
 * the session's start would miss the expected keys.
 */
const START = Date.UTC(2025, 6, 5, 11, 55);
const MINUTE = 60_000;
const proj = makeProjector(55, 21);

/** Points every `step` seconds from `from` to `to`, both included, all at a longitude that tells the source. */
function points(from: number, to: number, step = 1, lon = 21, sog = 2): WindowPoint[] {
  // When the span is no multiple of the step, the last point falls short of `to`; 0 to 8 s by 4
  // gives three points.
  const count = Math.floor((to - from) / (step * 1000)) + 1;
  return Array.from({ length: count }, (_, i) => [from + i * step * 1000, lon, 55, sog, 90]);
}

/** A service whose reads are answered by hand. */
function fakeService() {
  const reads: { path: string; answer(win: TrackWindow): Promise<void>; fail(): Promise<void> }[] = [];
  const json = (path: string) =>
    new Promise<TrackWindow>((resolve, reject) => {
      // Moving the clock by nothing still runs the waiting promise callbacks, so the store has
      // taken the answer in by the time a test goes on.
      const settled = () => vi.advanceTimersByTimeAsync(0).then(() => undefined);
      reads.push({
        path,
        answer(win) {
          resolve(win);
          return settled();
        },
        fail() {
          reject(new Error('offline'));
          return settled();
        },
      });
    });
  return { reads, api: { json } as unknown as Api };
}

/**
 * Without a client `ensure` asks for nothing, so such a test hands in its windows itself. The
 * hour's length leaves room for later chunks; tests that need a near end pass their own.
 */
function storeOf(api: Api | null = null, end = START + 60 * MINUTE) {
  return new Tracks(api, proj, { start: START, end }, [{ id: 'a' }, { id: 'b' }]);
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe('a point', () => {
  const sample = (fixed: boolean, ...rest: (number | null)[]) =>
    toSample([START, 21, 55, ...rest], proj, fixed);

  test('has an attitude only in the boat’s frame', () => {
    expect(sample(false, 2, 90, 10, 3)).toMatchObject({ heel: null, pitch: null });
    expect(sample(true, 2, 90, 10, 3)).toMatchObject({ heel: 10, pitch: 3 });
    // The two values added at the end give heel and heading even with the phone's frame unturned;
    // the pitch of 3 still belongs to that frame and stays out.
    expect(sample(false, 2, 90, 10, 3, 8, 95)).toMatchObject({ heel: 8, pitch: null, hdg: 95 });
    // A heel of 120 is refused, and the pitch measured with it goes too.
    expect(sample(true, 2, 90, 120, 3)).toMatchObject({ heel: null, pitch: null });
  });

  test('takes the course for a heading once it moves', () => {
    expect([sample(false, 0.3, 80).hdg, sample(false, 0.6, 80).hdg, sample(false).hdg]).toEqual([
      null,
      80,
      null,
    ]);
  });
});

test('a tail replaces what was held from its start on', () => {
  const times = (...list: number[]) => list.map((t) => ({ t }));
  // 10 and 20 lie before 25 and stay; the held 30 gives way to the new one. The tail may come
  // unsorted and with doubles, yet each time comes out once and in order.
  expect(mergeTail(times(10, 20, 30), times(30, 25, 25, 40), 25)).toEqual(times(10, 20, 25, 30, 40));
  expect(mergeTail(null, times(3, 1), 2)).toEqual(times(3));
});

// Columns after the name: playhead in minutes, starts of the chunks held, whether the last seek
// went back, and the chunk expected. The session runs from 0 to 30 minutes.
test.each<[string, number, number[], boolean, number | null]>([
  ['the chunk under the playhead first', 10.5, [], false, 10],
  ['then the one ahead', 10.5, [10], false, 20],
  ['early in a chunk the one before too', 10.5, [10, 20], false, 0],
  ['later on no more', 15, [10, 20], false, null],
  ['after a seek back the one before comes sooner', 19, [10], true, 0],
  ['none before the session', 0.5, [0, 10], false, null],
  ['none from its end on', 25, [20], false, null],
])('chunks: %s', (_what, t, have, back, chunk) => {
  const held = new Set(have.map((minute) => minute * MINUTE));
  expect(chunkToFetch(t * MINUTE, 0, 30 * MINUTE, held, back)).toBe(chunk === null ? null : chunk * MINUTE);
});

describe('the overview', () => {
  test('moves an answer’s times once', async () => {
    const store = storeOf();
    const win = { boats: { a: points(START, START + 8000, 4), stranger: points(START, START) }, step_s: 4 };
    await store.loadOverview(win);
    // The same object comes in twice. A 4 s step moves times by 3 s, written into the window's own
    // points; a second move would give 6, 10 and 14 s.
    await store.resetAll(win);
    expect(store.coarse.get('a')!.map((sample) => sample.t - START)).toEqual([3000, 7000, 11_000]);
    expect([store.hasData('a'), store.hasData('b'), store.coarse.has('stranger')]).toEqual([
      true,
      false,
      false,
    ]);
  });

  test('is read again until the service has settled the positions', async () => {
    const { api, reads } = fakeService();
    const store = storeOf(api);
    await store.loadOverview({ boats: { a: points(START, START) }, lane_plan_why: 'building' });
    await vi.advanceTimersByTimeAsync(6000);
    await reads[0]!.answer({ boats: { b: points(START, START) }, lane_plan_why: 'building' });
    // An answer that is still building only starts the next wait; its points are not taken in.
    expect(store.hasData('b')).toBe(false);
    await vi.advanceTimersByTimeAsync(6000);
    await reads[1]!.answer({ boats: { b: points(START, START) }, lane_plan: {} });
    // The settled answer replaces everything, so `a`, known only from the first overview, is gone.
    expect([store.hasData('a'), store.hasData('b')]).toEqual([false, true]);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(reads).toHaveLength(2);
  });

  test('waits for a hidden page to be shown before it is read again', async () => {
    const page = Object.assign(new EventTarget(), { visibilityState: 'hidden' });
    vi.stubGlobal('document', page);
    const { api, reads } = fakeService();
    await storeOf(api).loadOverview({ boats: {}, lane_plan_why: 'building' });
    await vi.advanceTimersByTimeAsync(60_000);
    expect(reads).toHaveLength(0);
    page.visibilityState = 'visible';
    page.dispatchEvent(new Event('visibilitychange'));
    // The listener runs within `dispatchEvent`, so the read is there without moving the clock.
    expect(reads).toHaveLength(1);
  });
});

describe('the detail', () => {
  test('is read one chunk at a time, and gives the poses where it is there', async () => {
    const { api, reads } = fakeService();
    const store = storeOf(api);
    await store.loadOverview({ boats: { a: points(START, START + 20 * MINUTE, 10) } });
    store.onUpdate = vi.fn();
    store.ensure(START + 5 * MINUTE);
    // Asks for nothing, as the first chunk is still on its way and only one is read at a time.
    store.ensure(START + 15 * MINUTE);
    expect(reads.map((read) => read.path)).toEqual([
      `/window?from=${START - 30_000}&to=${START + 630_000}&step=1`,
    ]);
    expect(store.sample('a', START + MINUTE)!.fine).toBe(false);

    await reads[0]!.answer({ boats: { a: points(START - 30_000, START + 630_000, 1, 21.001) } });
    expect(store.onUpdate).toHaveBeenCalledExactlyOnceWith(START);
    // The answer holds 661 points with its margins. Those before the chunk and from its end on are
    // dropped, which leaves seconds 0 to 599.
    expect(store.fine.get('a')).toHaveLength(600);
    expect(store.sample('a', START + MINUTE)).toMatchObject({ fine: true, x: expect.closeTo(63.8, 1) });
    expect(store.sample('a', START + 11 * MINUTE)).toMatchObject({ fine: false, x: 0 });
    // The overview has 121 samples, 10 s apart; the 61 from minute 10 to minute 20 fill in where
    // no detail is read.
    expect(store.series('a')).toHaveLength(600 + 61);
  });

  test('leaves the middle of a hole to the overview', () => {
    const store = storeOf();
    store.ingest({ boats: { a: points(START, START + 5 * MINUTE, 10) } }, store.coarse);
    const detail = [...points(START, START + MINUTE), ...points(START + 2 * MINUTE, START + 3 * MINUTE)];
    store.ingest({ boats: { a: detail } }, store.fine);
    // `ingest` does not mark chunks, and without this mark `sample` would pass over the detail.
    store.chunks.set(START, 'ok');
    const fineAt = (second: number) => store.sample('a', START + second * 1000)!.fine;
    // The hole runs from 60 to 120 s, longer than the 30 s allowed. The detail still answers up to
    // 20 s from either edge.
    expect([80, 81, 99, 100].map(fineAt)).toEqual([true, false, false, true]);
  });

  test('takes what is sound of an answer that is not', async () => {
    const { reads, api } = fakeService();
    const tracks = storeOf(api);
    tracks.ensure(START);
    const sound = points(START, START + CHUNK_MS);
    const boats = { x: null, b: 'none', a: [null, [null, 21, 55], ...sound] };
    await reads[0]!.answer({ boats, mount_corrected: 1 } as unknown as TrackWindow);
    expect(tracks.sample('a', START + MINUTE)).toMatchObject({ fine: true });
    tracks.ensure(START);
    await reads[1]!.answer(null as unknown as TrackWindow);
    expect(tracks.chunks.get(START + CHUNK_MS)).toBe('err');
  });

  test('rests after a failure and drops an answer to what was reset', async () => {
    const { api, reads } = fakeService();
    // The session ends within its first chunk; a longer one would let `ensure` go on to the next
    // chunk after the failure.
    const store = storeOf(api, START + 5 * MINUTE);
    store.ensure(START);
    await reads[0]!.fail();
    store.ensure(START);
    expect(reads).toHaveLength(1);
    await vi.advanceTimersByTimeAsync(15_000);
    store.ensure(START);
    expect(reads).toHaveLength(2);

    await store.resetAll({ boats: {} });
    // This answer belongs to the era before the reset, so it neither adds samples nor marks its
    // chunk.
    await reads[1]!.answer({ boats: { a: points(START, START) } });
    expect([store.fine.size, store.chunks.size]).toEqual([0, 0]);
    store.ensure(START);
    expect(reads).toHaveLength(3);
  });
});

describe('a live tail', () => {
  const from = START + 9 * MINUTE;
  const newest = START + 21 * MINUTE;

  test('marks the chunks it covers, moves the end and tells what changed', () => {
    const store = storeOf(null, START + 10 * MINUTE);
    const told: unknown[] = [];
    store.onUpdate = (...change) => told.push(change);
    const tail = { boats: { a: points(from - MINUTE, newest, 60) } };
    expect(store.applyTail(tail, from)).toEqual({ newest, unknown: [] });
    const chunks = [START, START + CHUNK_MS, START + 2 * CHUNK_MS];
    // The tail holds only the last minute of the first chunk, which stays unmarked so that its
    // detail can still be read.
    expect(chunks.map((chunk) => store.chunks.get(chunk))).toEqual([undefined, 'ok', 'ok']);
    expect(told).toEqual(chunks.map((chunk) => [chunk, from]));
    expect(store.meta.end).toBe(newest);
    expect(store.coarse.get('a')![0]!.t).toBe(from);
  });

  test('keeps a newcomer’s samples until it is on the roster', () => {
    const store = storeOf();
    expect(store.applyTail({ boats: { c: points(from, from + 5000) } }, from)).toEqual({
      newest: from + 5000,
      unknown: ['c'],
    });
    expect(store.hasData('c')).toBe(false);
    store.addBoats(['c']);
    // Samples kept aside go into the overview and the detail alike, six in each.
    expect([store.coarse.get('c')!.length, store.fine.get('c')!.length, store.pending.size]).toEqual([
      6, 6, 0,
    ]);
  });
});

test('merged boats get their history and their detail again', async () => {
  const { api, reads } = fakeService();
  const store = storeOf(api);
  store.chunks.set(START, 'ok').set(START + 2 * CHUNK_MS, 'ok');
  // The end bounds which chunks are told of; with the default hour there would be seven.
  store.meta.end = START + 2 * CHUNK_MS;
  const told: number[] = [];
  store.onUpdate = (chunk) => told.push(chunk);
  // Awaited only after the answer below, since it cannot finish before.
  const reloaded = store.reloadFor(['b'], START);
  await reads[0]!.answer({ boats: { a: points(START, START), b: points(START, START) }, step_s: 3 });
  await reloaded;
  expect([store.hasData('a'), store.coarse.get('b')![0]!.t]).toEqual([false, START + 2000]);
  // Only the chunk at the playhead and the next are forgotten, to be read again with the merged
  // boat in them.
  expect([...store.chunks.keys()]).toEqual([START + 2 * CHUNK_MS]);
  expect(told, 'its older track shows, too').toEqual([START, START + CHUNK_MS, START + 2 * CHUNK_MS]);
});

describe('sums', () => {
  test('run to a moment and leave out what was not sailing', () => {
    const store = storeOf();
    store.ingest({ boats: { a: points(START, START + 100_000, 10) } }, store.coarse);
    const stats = (seconds: number) => store.statsAt('a', START + seconds * 1000);
    expect(stats(-1)).toEqual({ dist: 0, moving: 0, top: 0 });
    // All fixes share one place, so the 30 m come from speed: 2 m/s for 15 s, the second leg
    // counted by half.
    expect(stats(15)).toEqual({ dist: 30, moving: 15, top: 2 });
    expect(stats(500)).toEqual({ dist: 200, moving: 100, top: 2 });
    expect(store.statsAt('b', START)).toBeNull();

    const towed = { t0_ms: START, t1_ms: START + 45_000, kind: 'tow', source: 'auto' };
    store.setActivity({ timelines: { a: [towed] }, rules: { tow: { distance: 'excluded' } } });
    // Five of the ten 20 m legs drop out: the one from 40 to 50 s goes whole, though the tow ends
    // at 45 s. `setActivity` must forget the earlier sums, or this would still be 200.
    expect(store.distanceAt('a', START + 500_000)).toBe(100);
  });

  test('neither a hole nor a wild speed makes a long leg', () => {
    const at = (second: number, sog: number) => toSample([second * 1000, 21, 55, sog], proj, false);
    // The leg of 1000 s counts as 10 s, hence 20 m. Both legs that touch the 68 m/s add nothing,
    // not even to the top speed.
    expect(cumStats([at(0, 2), at(1000, 2), at(1001, 68), at(1002, 2)], 10_000)).toEqual({
      dist: [0, 20, 20, 20],
      moving: [0, 10, 10, 10],
      top: [0, 2, 2, 2],
    });
  });
});

test('a boat without a pose has an anchor, and playback begins where it set off', () => {
  const store = storeOf();
  const fixes = [...points(START, START + 2000, 1, 21, 0.4), ...points(START + 900_000, START + 900_000)];
  store.ingest({ boats: { a: fixes, b: fixes.slice(0, 3) } }, store.coarse);
  expect(store.sample('a', START + 400_000)).toBeNull();
  // At 0.4 m/s the fix has no heading, so the anchor shows its course of 90.
  expect(store.anchorAt('a', START + 400_000)).toMatchObject({ t: START + 2000, hdg: 90 });
  expect(store.anchorAt('a', 0)?.t).toBe(START);
  expect(store.gapAround('a', START + 400_000)).toEqual({ before: START + 2000, after: START + 900_000 });
  // `b` never passes 1 m/s and falls back to its first sample; `none` has no samples and gets the
  // session's start.
  expect([store.firstMoving('a'), store.firstMoving('b'), store.firstMoving('none')]).toEqual([
    START + 900_000,
    START,
    START,
  ]);
});

test('the fleet outvotes a lone station', () => {
  const fixesAt = (lat: number, count: number) =>
    Array.from({ length: count }, (_, i): WindowPoint => [i, 21, lat]);
  const boats = {
    pier: fixesAt(55.2, 500),
    a: fixesAt(55, 30),
    b: fixesAt(55.01, 10),
    gone: [[0, null, null] as WindowPoint],
  };
  const centre = fleetCentre({ boats })!;
  // The mean of `a` and `b` by their fixes: (30 × 55 + 10 × 55.01) / 40. Counting the pier's 500
  // fixes would pull it to about 55.185.
  expect(centre[0]).toBeCloseTo(55.0025, 8);
  expect(fleetCentre({ boats }, new Set(['pier']))![0]).toBeCloseTo(55.2, 8);
  expect(fleetCentre({ boats: {} })).toBeNull();
});
