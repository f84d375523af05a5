/*
 * Checks who may merge two sessions, when they count as near in time, what warnings a merge gets
 * and how a span is read from the service's fields. Times are hours added to a fixed UTC day, so
 * each limit can be met to the millisecond.
 */
import { expect, test } from 'vitest';
import { isNear, mergeable, mergeWarn, type SessionSpan, spanOf } from './near';

const HOUR = 3_600_000;
const DAY = Date.UTC(2026, 6, 4);

test.each([
  ['an admin’s clubs', 'admin', 'OTHER', true],
  ['a coach’s club', 'coach', 'CLUB', true],
  ['a club that nobody knows', 'coach', '', true],
  ['another club', 'coach', 'OTHER', false],
  ['a sailor', 'sailor', 'CLUB', false],
  ['a stranger', undefined, 'CLUB', false],
])('who may merge: %s', (_, role, club, expected) => {
  const shown = { id: 'shown', club: 'CLUB' };
  const user = role ? { role } : null;
  expect(mergeable({ id: 'other', club }, shown, user)).toBe(expected);
  expect(mergeable({ id: 'shown', club }, shown, user)).toBe(false);
});

test('near in time: within two hours of either end', () => {
  const shown = { start: DAY + 4 * HOUR, end: DAY + 5 * HOUR };
  const near = (start: number, end: number | null = null) => isNear({ start, end }, shown);
  // The session on show ends at hour 5, so a start at hour 7 is still near and one millisecond
  // later is not.
  expect([near(DAY + 7 * HOUR), near(DAY + 7 * HOUR + 1)]).toEqual([true, false]);
  expect([near(DAY, DAY + 2 * HOUR), near(DAY, DAY + 2 * HOUR - 1)]).toEqual([true, false]);
  expect(isNear({ start: null, end: null }, shown)).toBe(false);
});

/**
 * Each span lasts one hour, so `span(48.4)` begins 47.4 h after `span(0)` ends. A degree of
 * latitude is about 111.19 km at the radius that `kmBetween` uses, so `km` shifts the place due
 * north.
 */
const span = (hours: number, km = 0): SessionSpan => ({
  t0: DAY + hours * HOUR,
  t1: DAY + (hours + 1) * HOUR,
  lat: 55 + km / 111.19,
  lon: 24,
});

test.each([
  ['overlapping', span(0.5), []],
  ['two hours', span(3), []],
  ['hours', span(48.4, 4.9), ['47 h apart']],
  ['days and far', span(51, 150.6), ['2 days apart', '151 km apart']],
  ['nothing known', spanOf({}), []],
])('what speaks against a merge: %s', (_, other, expected) => {
  const said = mergeWarn(span(0), other);
  expect(said).toEqual(expected.map((words) => expect.stringContaining(words)));
  expect(mergeWarn(other, span(0))).toEqual(said);
});

test('where and when, from whatever the service knows', () => {
  const geo = { min_lat: 54, max_lat: 56, min_lon: 24, max_lon: 25 };
  expect(spanOf({ first_fix_ms: 5, started_at_ms: 1, last_fix_ms: 9, geo, center: [0, 0] })).toEqual({
    t0: 5,
    t1: 9,
    lat: 55,
    lon: 24.5,
  });
  // Without a last fix or a stop the end falls back to the start, and `center` gives longitude
  // before latitude.
  expect(spanOf({ started_at_ms: 1, geo: null, center: [24, 55] })).toEqual({
    t0: 1,
    t1: 1,
    lat: 55,
    lon: 24,
  });
});
