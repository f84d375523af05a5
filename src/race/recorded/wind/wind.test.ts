/*
 * Checks the wind of a recording on its way from the service's answers to what a race feels: the
 * easing between readings, the gusts and a seek on top of them, the choice of moments to ask for,
 * and the second try after a failed request.
 */
import { expect, test, vi } from 'vitest';
import type { Api } from '#session/api';
import { makeRecordedWind, seekWind } from './field';
import { readWind, windTimes } from './read';
import { addReadings, windAtMs } from './series';

const MINUTE = 60_000;
/**
 * A new list for each call, since `addReadings` changes the one it is given.
 */
const readings = () => [
  { t: 0, twd: 350, tws: 4 },
  { t: 10 * MINUTE, twd: 10, tws: 6 },
];

test('the wind goes from reading to reading, the short way and without a kink', () => {
  const speedAt = (minutes: number) => windAtMs(readings(), minutes * MINUTE)!.tws;
  // At 2.5 minutes a quarter of the way eases to 0.15625, and 4 + 2 × 0.15625 = 4.3125.
  expect([-5, 0, 2.5, 5, 10, 99].map(speedAt)).toEqual([4, 4, 4.3125, 5, 6, 6]);
  expect(windAtMs(readings(), 5 * MINUTE)!.twd % 360).toBeCloseTo(0, 8);
  expect(windAtMs([], 0)).toBeNull();
});

test('a race feels the recorded wind with gusts on it, and another moment’s after a seek', () => {
  const series = readings();
  const wind = makeRecordedWind(series, { seed: 3, gustK: 0 });
  // Works apart from its object, and after the seek too, because it reads `wind.t0Ms` through the
  // closure.
  const { at } = wind;
  expect(Math.abs(at(0, 0, 600).tws - 6)).toBeLessThan(0.5);
  expect(at(0, 0, 600).twd).toBeCloseTo(10, 5);
  const patches = wind.patchesNear(0, 0, 0, 1e4);

  // The reading at 0 is already known and is dropped, which leaves three.
  addReadings(series, [
    { t: 60 * MINUTE, twd: 90, tws: 0 },
    { t: 0, twd: 1, tws: 1 },
  ]);
  seekWind(wind, 60 * MINUTE, 60 * MINUTE);
  expect(at(0, 0, 0)).toMatchObject({ twd: expect.closeTo(90, 5), tws: 0.3 });
  expect([series.length, wind.twd0, wind.patchesNear(0, 0, 0, 1e4)]).toEqual([3, 90, patches]);
});

test('few readings are asked for, the ends among them', () => {
  expect([windTimes([0, 47 * MINUTE]).length, windTimes([0, 30.5 * MINUTE]).length]).toEqual([11, 8]);
  const long = windTimes([0, 600 * MINUTE]);
  expect([long.length, long.at(-1)]).toEqual([12, 600 * MINUTE]);
  expect(windTimes([7, 7])).toEqual([7]);
});

test('a broken line is not told as a session without wind', async () => {
  vi.useFakeTimers();
  let reads = 0;
  const json = async () => {
    if (++reads === 1) throw new TypeError('Failed to fetch');
    return { wind: { twd: 200, mps: 5 } };
  };
  const reading = readWind({ json } as unknown as Api, [54, 24], [0, 0]);
  // Runs the wait between the tries; awaiting the reading first would hang on the fake clock.
  await vi.runAllTimersAsync();
  expect(await reading).toMatchObject({ note: 'sessWindRec', series: [{ twd: 200, tws: 5 }] });
  vi.useRealTimers();
});
