/*
 * Drives a BinStore through an API whose answers each test hands out one by one, under fake
 * timers, so that the order of answers and the length of pauses are exact. A call on the store
 * puts questions into `api.asked`, `api.give` settles one of them, and the summed distance then
 * tells whose bars were counted. The last two tests leave the store out and check the summing
 * alone.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '#session/api';
import { type ActivityBins, combineBins } from './bins';
import { BinStore } from './binstore';

/**
 * With equal times in every answer the slices line up, so distances simply add up: 2 from one boat
 * and 3 from another read as 5.
 */
const answer = (dist_m: number, more = {}) => ({
  from_ms: 0,
  to_ms: 150,
  step_ms: 1,
  bins: 150,
  rows: [{ b: 2, dist_m, ...more }],
});

/** Answers when told to, the oldest question first. */
class SlowApi {
  readonly asked: string[] = [];
  private readonly waiting: { who: string; answer(what: unknown): void }[] = [];

  readonly json = <Answer>(path: string): Promise<Answer> => {
    // A path without a boat is the question for the whole fleet.
    const who = /boat=(.*)/.exec(path)?.[1] ?? 'fleet';
    this.asked.push(who);
    return new Promise((resolve, reject) => {
      const answer = (what: unknown) => (what instanceof Error ? reject(what) : resolve(what as Answer));
      this.waiting.push({ who, answer });
    });
  };

  async give(who: string, what: unknown): Promise<void> {
    const [question] = this.waiting.splice(
      this.waiting.findIndex((one) => one.who === who),
      1,
    );
    question!.answer(what);
    // Advancing by nothing still runs the promises behind the answer, so the store has taken it
    // and asked its next question before the test goes on.
    await vi.advanceTimersByTimeAsync(0);
  }
}

let api: SlowApi;
let store: BinStore;
const onBoat = vi.fn();
const distance = () => store.data?.rows[0]?.dist_m;

beforeEach(() => {
  vi.useFakeTimers();
  api = new SlowApi();
  store = new BinStore(api, () => {}, onBoat.mockClear());
});
afterEach(() => void vi.useRealTimers());

test('the whole fleet is one read; hiding a boat reads the others two at a time, and nothing twice', async () => {
  store.show(['a', 'b', 'c'], true);
  await api.give('fleet', answer(9));
  store.show(['a', 'b', 'c'], false);
  expect(api.asked).toEqual(['fleet', 'a', 'b']);
  await api.give('b', answer(2));
  // The answer for b freed a place for c; a and c are still out, hence 2 so far and loading.
  expect([api.asked.at(-1), distance(), store.loading]).toEqual(['c', 2, true]);
  // Without a list of rows the answer is held as null, which counts as read: a is neither waited
  // for nor asked again.
  await api.give('a', { rows: null });
  await api.give('c', answer(3));
  expect([distance(), store.loading], 'a boat without bars holds nobody back').toEqual([5, false]);
  store.show(['a', 'b', 'c'], true);
  expect(distance()).toBe(9);
  store.show(['b'], false);
  expect([distance(), api.asked.length]).toEqual([2, 4]);
});

test('bars wait for the line, however long it is down', async () => {
  store.show(['a'], false);
  for (const pause of [1000, 2000, 4000]) {
    // Only an ApiError counts towards the limited retries; this one is thrown on to `tryAgain`.
    await api.give('a', new TypeError('no network'));
    await vi.advanceTimersByTimeAsync(pause);
  }
  expect(store.loading).toBe(true);
  await api.give('a', answer(4));
  expect(distance()).toBe(4);
});

test('a busy service is asked again after growing pauses, and given up at last', async () => {
  const busy = new ApiError('/activity', 429);
  store.show(['a'], false);
  // 1500 ms times the number of failures so far; the next question comes at that very millisecond,
  // not one earlier.
  for (const pause of [1500, 3000, 4500, 6000, 7500]) {
    await api.give('a', busy);
    const before = api.asked.length;
    await vi.advanceTimersByTimeAsync(pause - 1);
    expect(api.asked.length).toBe(before);
    await vi.advanceTimersByTimeAsync(1);
    expect(api.asked.length).toBe(before + 1);
  }
  // The sixth failure exceeds the five retries, so null is held and loading ends.
  await api.give('a', busy);
  expect([store.loading, store.data]).toEqual([false, null]);
});

test('after a cut, an answer from before it counts no more', async () => {
  store.showSingle('a');
  store.reset();
  // The reset has asked for a once more, so two questions wait. The older one is answered first,
  // and its era is over.
  await api.give('a', answer(1));
  expect([store.data, store.loading]).toEqual([null, true]);
  await api.give('a', answer(4));
  expect(distance()).toBe(4);
});

test('a session that grew has the longest waiting boats read again, and keeps what cannot be', async () => {
  const boats = [...'abcdefgh'];
  store.show(boats, false);
  for (const boat of boats) await api.give(boat, answer(1));
  api.asked.length = 0;
  const reloadAll = async (what: unknown) => {
    vi.advanceTimersByTime(60_000);
    const done = store.reload();
    // The length is looked up on each turn, because every answer lets a worker ask for the next
    // boat.
    for (let n = 0; n < api.asked.length; n++) await api.give(api.asked[n]!, what);
    await done;
    return api.asked.splice(0).join('');
  };
  expect(await reloadAll(answer(2))).toBe('abcdef');
  // Six boats at 2 and two still at 1.
  expect(distance()).toBe(14);
  // g and h have never been reloaded and come first; a to d follow in their old order, as their
  // times are equal.
  expect(await reloadAll(new Error('no network'))).toBe('ghabcd');
  expect(distance()).toBe(14);
});

test('answers are summed up slice by slice', () => {
  const all = [
    answer(10, { sog_avg: 1, acc_avg: null, acc_worst: 3 }),
    null,
    answer(5, { sog_avg: 3, acc_avg: 2, acc_worst: 7 }),
  ];
  // Speed is the plain mean of 1 and 3. The null accuracy is not counted as a boat, so its mean
  // stays 2.
  const sums = { dist_m: 15, sog_avg: 2, boats: 2, acc_avg: 2, acc_boats: 1, acc_worst: 7 };
  expect(combineBins(all)).toMatchObject({ bins: 150, rows: [{ b: 2, ...sums }] });
  expect(combineBins([null])).toBeNull();
});

test('answers from different moments of a growing session are summed up by their time', () => {
  const bins = (to_ms: number, rows: object[]) =>
    ({ from_ms: 0, to_ms, step_ms: to_ms / 4, bins: 4, rows }) as ActivityBins;
  const before = bins(400, [
    { b: 2, dist_m: 20, sog_avg: 1 },
    { b: 4, dist_m: 40, sog_avg: 4 },
  ]);
  // A slice is 200 ms here, and 100 ms there.
  const now = bins(800, [{ b: 4, dist_m: 7, sog_avg: 2 }]);
  const { to_ms, rows } = combineBins([before, now])!;
  expect([to_ms, ...rows.map(({ b, dist_m, sog_avg }) => [b, dist_m, sog_avg])]).toEqual([
    800,
    [1, 20, 1],
    [2, 40, 4],
    [4, 7, 2],
  ]);
  // Slices are now 125 ms long. The 20 m of 100–200 ms are split at 125 into 5 and 15, the 40 m of
  // 300–400 ms at 375 into 30 and 10.
  const between = combineBins([before, bins(500, [])])!;
  expect(between.rows.map(({ b, dist_m }) => [b, Math.round(dist_m!)])).toEqual([
    [1, 5],
    [2, 15],
    [3, 30],
    [4, 10],
  ]);
});
