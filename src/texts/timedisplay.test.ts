/*
 * Checks the time display with a real `Intl` but a stubbed store and a Lithuanian page: clock
 * styles, zone labels, the way back from wall clock to moment, and stored choices. Each test makes
 * its own display, which reads the store only on creation, so stored values must be put in place
 * beforehand.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTimeDisplay } from './timedisplay';

const HOUR = 3_600_000;
const stored = new Map<string, string>();

beforeEach(() => {
  stored.clear();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  });
  vi.stubGlobal('i18nLang', () => 'lt');
});
afterEach(() => vi.unstubAllGlobals());

/** Spaces before AM and PM differ between locale data releases. */
const plain = (text: string) => text.replace(/\s/g, ' ');

test('a 24-hour clock reads 00 after midnight; a 12-hour one is plain AM and PM beside Lithuanian months', () => {
  const tf = createTimeDisplay();
  // In Vilnius, three hours ahead in summer, this is 00:05:09 on 11 July.
  const justAfterMidnight = Date.UTC(2024, 6, 10, 21, 5, 9);
  tf.set('Europe/Vilnius', '24');
  expect(tf.time(justAfterMidnight, { sec: true })).toBe('00:05:09');
  expect(tf.dateTime(justAfterMidnight)).toContain('00:05');
  tf.set('Europe/Vilnius', '12');
  expect(plain(tf.time(justAfterMidnight))).toBe('12:05 AM');
  // On a 12-hour clock the date and the time are formatted apart, so the month stays Lithuanian
  // while the time is in US English.
  expect(plain(tf.dateTime(justAfterMidnight, { month: 'long' }))).toBe('liepa 12:05 AM');
  expect([tf.time(null), tf.date(''), tf.dateTime(undefined), tf.time(Number.NaN)]).toEqual(['', '', '', '']);
});

test('the zone label shows only while the wall clock differs from the venue, through the clock changes', () => {
  const tf = createTimeDisplay();
  tf.set('Europe/Istanbul', '24');
  // Istanbul stays at +3 all year, Vilnius only in summer; its summer of 2024 ended on 27 October at 01:00 UTC.
  const end = Date.UTC(2024, 9, 27, 1);
  // An hour before the change both zones are at +3 and the label is empty; at the change Vilnius
  // falls back to +2.
  expect(tf.label(end - HOUR)).toBe('');
  expect(tf.label(end)).toBe(' GMT+3');
  // Istanbul was two hours ahead of UTC in 1970; `bare` leaves the label out.
  expect(tf.time(0, { bare: true })).toBe('02:00');
  expect(tf.dayKey(Date.UTC(2024, 0, 1, 21, 30))).toBe('2024-01-02');
});

test('a wall-clock time leads back to its moment, also around clock changes on both sides of Greenwich', () => {
  const tf = createTimeDisplay();
  // For each zone, the moments in UTC when its clocks change; Lord Howe shifts by only half an
  // hour.
  const changes = {
    'Europe/Vilnius': [Date.UTC(2024, 2, 31, 1), Date.UTC(2024, 9, 27, 1)],
    'America/New_York': [Date.UTC(2024, 2, 10, 7), Date.UTC(2024, 10, 3, 6)],
    'Australia/Lord_Howe': [Date.UTC(2024, 3, 6, 15), Date.UTC(2024, 9, 5, 15, 30)],
  };
  for (const [zone, moments] of Object.entries(changes)) {
    tf.set(zone, '12');
    for (const change of moments) {
      for (let time = change - 5 * HOUR; time <= change + 5 * HOUR; time += HOUR / 4) {
        const [h, m, s] = tf.hms24(time).split(':').map(Number);
        // The reference is the moment itself, so in a repeated hour the nearer of the two
        // candidates must win.
        expect(tf.fromWall(time, h!, m!, s), `${zone} ${new Date(time).toISOString()}`).toBe(time);
      }
    }
  }
  // 03:30 was skipped that night in Vilnius, so it reads 04:30.
  tf.set('Europe/Vilnius', '24');
  // The offsets of the day before and after, +2 and +3, give 01:30 and 00:30 UTC. Neither reads
  // 03:30, so the first is returned, and it shows as 04:30.
  expect(tf.hms24(tf.fromWall(Date.UTC(2024, 2, 31, 0), 3, 30))).toBe('04:30:00');
});

test('choices are kept, refused zones fall back to the device, and the place steers only Auto', () => {
  stored.set('ve_tz', 'Mars/Olympus');
  stored.set('ve_clock', 'sundial');
  const tf = createTimeDisplay();
  expect([tf.tz, tf.zone, tf.clock]).toEqual(['', tf.sysTz, '']);

  const heard = vi.fn();
  vi.stubGlobal('dispatchEvent', heard);
  tf.setAutoHint(tf.is12Place('40', -74));
  // The place in New York's area has already set the hint to true, so repeating it sends no event.
  tf.setAutoHint(true);
  expect(heard).toHaveBeenCalledTimes(1);
  expect([tf.is12, tf.autoIs12]).toEqual([true, true]);
  tf.set('Asia/Tokyo', '24');
  // An explicit clock outranks the place, while `autoIs12` still tells what Auto would do.
  expect([tf.is12, tf.autoIs12]).toEqual([false, true]);
  expect([...stored]).toEqual([
    ['ve_tz', 'Asia/Tokyo'],
    ['ve_clock', '24'],
  ]);
  tf.set('Mars/Olympus', '');
  // A refused zone and an empty clock both become empty choices, which are removed from the store.
  expect(stored.size).toBe(0);

  tf.setAutoHint(null);
  expect([tf.is12For('', 'en-US'), tf.is12For('', 'lt'), tf.is12For('12', 'lt')]).toEqual([
    true,
    false,
    true,
  ]);
  // Empty text and null become NaN, which fails every range comparison.
  expect([tf.is12Place(55, 25), tf.is12Place('', -74), tf.is12Place(null, null)]).toEqual([
    false,
    false,
    false,
  ]);
});
