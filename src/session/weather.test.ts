/*
 * Drives `Weather` against a service that answers only when told, so the time between asking and
 * hearing can be looked at. A test asks for a moment, which sends the read for its ten-minute
 * bucket, then answers that bucket's path and asks again. NOON opens a bucket, so centres lie at
 * minutes 5, 15, 25 and 35.
 */
import { expect, test, vi } from 'vitest';
import { makeProjector } from '#base/geo';
import { Weather } from './weather';

const MINUTE = 60_000;
const NOON = Date.UTC(2024, 5, 1, 12);

/** A service whose answers are given one by one: each path waits until `answer` names it. */
function service() {
  // Keyed by path: a second read of the same path takes the place of the first, so `answer`
  // settles the newer one, as the refresh test needs.
  const waiting = new Map<string, { give: (value: unknown) => void; fail: (error: Error) => void }>();
  const asked: string[] = [];
  return {
    asked,
    json<Answer>(path: string): Promise<Answer> {
      asked.push(path);
      return new Promise((give, fail) => {
        waiting.set(path, { give: give as (value: unknown) => void, fail });
      });
    },
    async answer(path: string, value: unknown) {
      if (value instanceof Error) waiting.get(path)!.fail(value);
      else waiting.get(path)!.give(value);
      // Lets `Weather` store the answer before the test goes on. With fake timers this waits until
      // the clock is moved.
      await new Promise((done) => setTimeout(done));
    },
  };
}

const windPath = (minute: number) => `/wind-at?t=${NOON + minute * MINUTE}`;

test('a bucket is read once; while it is on its way its neighbour answers', async () => {
  const api = service();
  // A centre that is not finite adds nothing to the path, just like null, so `windPath` fits as it
  // is.
  const weather = new Weather(api, [Number.NaN, 25]);
  weather.windAt(NOON + 9 * MINUTE);
  weather.windAt(NOON + 9.9 * MINUTE);
  await api.answer(windPath(5), { wind: { twd: 200, mps: 4 }, label: 'Pier' });
  expect(weather.version).toBe(1);

  // Minute 10 opens the next bucket: its own read starts now, and the value from 10 minutes
  // earlier stands in.
  expect(weather.windAt(NOON + 10 * MINUTE)).toMatchObject({ twd: 200, bucket: NOON + 5 * MINUTE });
  expect(weather.windState(NOON + 10 * MINUTE)).toBe('loading');
  await api.answer(windPath(15), { wind: null });
  expect(weather.windAt(NOON + 10 * MINUTE)).toBeNull();
  expect(weather.windState(NOON + 10 * MINUTE)).toBe('none');

  // The earlier neighbour is looked at first, and its "none" is an answer.
  weather.windAt(NOON + 30 * MINUTE);
  await api.answer(windPath(35), { wind: { twd: 210, mps: 5 } });
  expect(weather.windAt(NOON + 20 * MINUTE)).toBeNull();
  expect(api.asked).toEqual([windPath(5), windPath(15), windPath(35), windPath(25)]);
});

test('a read that failed is no answer: it is made again', async () => {
  vi.useFakeTimers();
  const api = service();
  const weather = new Weather(api, null);
  weather.windAt(NOON + 5 * MINUTE);
  // Not awaited: the timeout inside `answer` runs on the fake clock, which moves only further
  // down.
  void api.answer(windPath(5), { wind: { twd: 200, mps: 4 } });
  weather.windAt(NOON + 15 * MINUTE);
  void api.answer(windPath(15), new Error('no network'));
  // A failed bucket stays marked as on its way for 15 s: at 14 s asking sends nothing, at 16 s it
  // is forgotten and read again.
  await vi.advanceTimersByTimeAsync(14_000);
  expect(weather.windAt(NOON + 15 * MINUTE)?.twd).toBe(200);
  expect(weather.windState(NOON + 15 * MINUTE)).toBe('loading');
  expect(api.asked).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(2000);
  weather.windAt(NOON + 15 * MINUTE);
  void api.answer(windPath(15), { wind: { twd: 230, mps: 4 } });
  await vi.advanceTimersByTimeAsync(0);
  expect(weather.windAt(NOON + 15 * MINUTE)?.twd).toBe(230);
  vi.useRealTimers();
});

test('station reads name the place of the boats', () => {
  const api = service();
  new Weather(api, [59.123456, 24.5]).windAt(NOON);
  expect(api.asked).toEqual([`${windPath(5)}&lat=59.1235&lon=24.5000`]);
});

test('a hand-set wind outranks the stations and borrows their speed', async () => {
  const api = service();
  const weather = new Weather(api, null);
  weather.setManual([{ from_ms: NOON + MINUTE, twd: 90, cur_dir: 10, cur_mps: 0.3 }]);
  // The station's speed is still on its way, so 0 is used until it comes.
  expect(weather.windAt(NOON + MINUTE)).toMatchObject({ twd: 90, mps: 0, label: 'manual' });
  expect(weather.windState(NOON + MINUTE)).toBe('ok');
  expect(weather.windState(NOON)).toBe('loading');
  await api.answer(windPath(5), { wind: { twd: 200, mps: 4 } });
  const reading = weather.windAt(NOON + MINUTE);
  expect(reading).toMatchObject({ twd: 90, mps: 4 });
  // The same entry, speed and bucket give the very same record, so asking every frame makes no new
  // ones.
  expect(weather.windAt(NOON + 2 * MINUTE)).toBe(reading);
  expect(weather.windAt(NOON)?.twd).toBe(200);
  expect(weather.currentAt(NOON)).toBeNull();
  expect(weather.currentAt(NOON + MINUTE)).toMatchObject({ dir: 10, mps: 0.3 });

  weather.setManual('no list');
  expect(weather.windAt(NOON + MINUTE)?.twd).toBe(200);
});

test('a refresh replaces a reading only by a wind', async () => {
  const api = service();
  const weather = new Weather(api, null);
  weather.refresh(NOON);
  expect(api.asked).toEqual([]);
  weather.windAt(NOON);
  await api.answer(windPath(5), { wind: { twd: 200, mps: 4 } });
  weather.refresh(NOON);
  await api.answer(windPath(5), { wind: null });
  expect(weather.windAt(NOON)?.twd).toBe(200);
  weather.refresh(NOON);
  await api.answer(windPath(5), { wind: { twd: 230, mps: 4 } });
  expect(weather.windAt(NOON)?.twd).toBe(230);
  // The first read and the last refresh count; the refresh that brought no wind changed nothing.
  expect(weather.version).toBe(2);
});

test('waves come from the nearest point that has a height', async () => {
  const api = service();
  const weather = new Weather(api, null);
  const projector = makeProjector(59, 24);
  expect(weather.waveAt(NOON, 0, 0, projector)).toBeNull();
  const near = { lat: 59.01, lon: 24, hs_m: 0.4 };
  const far = { lat: 59.1, lon: 24, hs_m: 0.9 };
  await api.answer(`/wavefield?at=${NOON + 5 * MINUTE}`, { points: [{ lat: 59, lon: 24 }, far, near] });
  expect(weather.waveAt(NOON, 0, 0, projector)).toBe(near);
  // North is negative z. 0.1 degrees of latitude is about 11 km, so `far` is some 900 m away and
  // `near` almost 11 km.
  expect(weather.waveAt(NOON, 0, -12_000, projector)).toBe(far);
  expect(weather.version).toBe(0);
});
