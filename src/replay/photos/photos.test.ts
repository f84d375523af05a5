/*
 * Checks the choice and fading of photos as pure functions, then drives a `PhotoReader` with a
 * mocked `json` and made-up wall time. Every test starts with a new reader over a session of 35
 * minutes, which makes four tiles.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '#session/api';
import { nearestTo, opacityAt, type Photo, shownAt } from './moments';
import { PhotoReader } from './reader';

const MINUTE = 60_000;
const at = (...seconds: number[]): Photo[] => seconds.map((s) => ({ t: s * 1000, url: `${s}.jpg` }));

test('the three photos nearest to the playhead float, and fade in and out', () => {
  const shown = (photos: Photo[]) =>
    photos.slice(...shownAt(photos, 100_000, [0, 0])).map(({ t }) => t / 1000);
  // Just outside both limits: 14 s after the one was taken, 9 s before the other.
  expect(shown(at(86, 109))).toEqual([]);
  expect(shown(at(87, 108))).toEqual([87, 108]);
  expect(shown(at(90, 97, 99, 101, 107))).toEqual([97, 99, 101]);
  expect(shown(at(93, 98, 99, 107)), 'of two as near, the earlier').toEqual([93, 98, 99]);
  // At 105.5 the photo is 5.5 s ahead: (8 - 5.5) / 5 = 0.5. At 90 it is 10 s past: (13 - 10) / 6 =
  // 0.5.
  expect([105.5, 100, 93, 90, 86].map((s) => opacityAt(at(s)[0]!, 100_000))).toEqual([0.5, 1, 1, 0.5, 0]);
  expect(nearestTo(at(90, 98, 102), 100_000)?.t).toBe(98_000);
  expect(nearestTo([], 0)).toBeUndefined();
});

const json = vi.fn();
let photos: Photo[];
let reader: PhotoReader;
beforeEach(() => {
  photos = [];
  json.mockReset().mockResolvedValue({ captures: [] });
  const api = { json, abs: (url: string) => `https://api.test${url}` };
  reader = new PhotoReader(api, { start: 0, end: 35 * MINUTE }, 'a b', (more) => photos.push(...more));
});
afterEach(() => void vi.useRealTimers());

/** Lets the reader take its turns for some seconds; answers the minute and the seconds that each read asked about. */
async function readFor(seconds: number, from = 0) {
  // Forgets earlier calls but keeps the answers queued with the `Once` mocks.
  json.mockClear();
  for (let ms = 0; ms < seconds * 1000; ms += 100) {
    reader.step(from + ms, 25 * MINUTE);
    // Lets the pending read settle; until then `step` does nothing.
    await new Promise(setImmediate);
  }
  return json.mock.calls.map(([path]) => {
    const query = new URLSearchParams(path.split('?')[1]);
    expect(query.get('boat')).toBe('a b');
    return [Number(query.get('at_ms')) / MINUTE, Number(query.get('span_s'))];
  });
}

test('photos are read from the playhead outward, a crowded stretch in halves', async () => {
  // Exactly the reader's limit, so the stretch counts as crowded. Times start at 1 because the
  // reader drops a `t_ms` of 0.
  const crowd = Array.from({ length: 48 }, (_, n) => ({ t_ms: n + 1, url: `/${n}.jpg` }));
  json
    .mockResolvedValueOnce({ captures: crowd })
    .mockResolvedValueOnce({ captures: [{ t_ms: 5, url: null }] });
  // The crowded tile at 25 is followed by its halves; then 35 comes before 15, as the later of two
  // equally far tiles goes first.
  expect(await readFor(10)).toEqual([
    [25, 300],
    [22.5, 150],
    [27.5, 150],
    [35, 300],
    [15, 300],
    [5, 300],
  ]);
  // The capture without a url is dropped.
  expect(photos).toHaveLength(48);
  expect(photos[0]).toEqual({ t: 1, url: 'https://api.test/0.jpg' });
});

test('a failed read is made up for later; a refusal ends it', async () => {
  json.mockRejectedValueOnce(new Error('no network'));
  // The failure puts off the next read until 5400 ms, beyond these five seconds.
  expect(await readFor(5)).toEqual([[25, 300]]);
  json.mockRejectedValueOnce(new ApiError('/captures', 403));
  // The failed tile went to the back of the queue, so 35 is next; the 403 then empties the queue.
  expect(await readFor(20, 6000)).toEqual([[35, 300]]);
});
