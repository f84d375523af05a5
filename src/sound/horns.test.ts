/*
 * Checks which horns `hornTimes` gives for a race record: those counted back from the gun, and
 * recorded horns and signals at their own times.
 */
import { expect, test } from 'vitest';
import { hornTimes, type RaceRecord } from './horns';

const MINUTE = 60_000;
const GUN = 100 * MINUTE;

/** Each horn as its minutes after the gun and its pattern. */
const heard = (race: RaceRecord) => hornTimes(race).map(({ t, pattern }) => [(t - GUN) / MINUTE, pattern]);

test('the start sequence is heard as long as it was', () => {
  const last = [
    [-1, '1long'],
    [0, '1short'],
  ];
  const five = [[-5, '1short'], [-4, '1short'], ...last];
  expect(heard({ gun_ms: GUN })).toEqual(five);
  // The override wins over `gun_ms`; the line above shows that 5 minutes is also the length
  // without `seq_min`.
  expect(heard({ gun_override_ms: GUN, gun_ms: 5, seq_min: 5 })).toEqual(five);
  expect(heard({ gun_ms: GUN, seq_min: 4 })).toEqual([[-4, '1short'], ...last]);
  expect(heard({ gun_ms: GUN, seq_min: 3 })).toEqual([[-3, '1short'], ...last]);
  // With 1 minute the short opening horn takes the place of the long one.
  expect(heard({ gun_ms: GUN, seq_min: 1 })).toEqual([
    [-1, '1short'],
    [0, '1short'],
  ]);
});

test('recorded horns and signals, but no tests and none twice', () => {
  const race: RaceRecord = {
    horns: [
      { fire_at_ms: 9000, pattern: 'a tune' },
      { fire_at_ms: 20_000, test: true },
    ],
    signals: [
      { kind: 'abandon', t_ms: 30_000 },
      { kind: 'a kind to come', t_ms: 40_000 },
      { kind: 'postpone' },
    ],
  };
  // An unknown pattern comes back as one short; an unknown kind or a signal without a time gives
  // nothing.
  expect(hornTimes(race)).toEqual([
    { t: 9000, pattern: '1short' },
    { t: 30_000, pattern: '3' },
  ]);
  const at = (...times: number[]) =>
    hornTimes({ horns: times.map((fire_at_ms) => ({ fire_at_ms })) }).map(({ t }) => t);
  // 2000 and 3000 each follow another time by 1000 ms and are dropped; 3600 comes 1600 ms after
  // 2000 and stays.
  expect(at(1000, 2000, 3000)).toEqual([1000]);
  expect(at(1000, 2000, 3600)).toEqual([1000, 3600]);
  expect(hornTimes(null)).toEqual([]);
});
