/*
 * Checks how typed text is understood, as a day or as a possible boat, and which query string a
 * list request gets from it.
 */
import { expect, test } from 'vitest';
import { type ListQuery, listQuery, looksLikeBoat, parseDayToken } from './query';

/**
 * Months count from 0, so this is 4 July. So late in the evening the UTC date is already the 5th
 * in zones behind UTC, and a day taken from UTC would be wrong there.
 */
const now = new Date(2026, 6, 4, 23, 30);

test.each([
  ['2026-7-4', '2026-07-04'],
  [' TODAY ', '2026-07-04'],
  ['yesterday', '2026-07-03'],
  ['Jul 4', '2026-07-04'],
  ['4 July, 2025', '2025-07-04'],
  ['may 5', '2026-05-05'],
  ['4th July', null],
  ['July', null],
  ['leg 4', null],
  ['2026-07', null],
  ['', null],
])('the day in "%s"', (text, day) => expect(parseDayToken(text, now)).toBe(day));

test('yesterday is the day before, also after a day of 25 hours', () => {
  const zone = process.env.TZ;
  process.env.TZ = 'Europe/Vilnius';
  try {
    // At 23:30 this day is 24.5 hours old, so going back 24 hours would still land on the 25th.
    expect(parseDayToken('yesterday', new Date(2026, 9, 25, 23, 30))).toBe('2026-10-24');
  } finally {
    // Assigning undefined would store the word “undefined” as the zone, so the variable is deleted
    // instead.
    if (zone === undefined) delete process.env.TZ;
    else process.env.TZ = zone;
  }
});

// A day, given as such or typed as text, becomes a range up to the next day, across a year's end
// or into 29 February; search text and offset are then left out.
test.each<[ListQuery, string]>([
  [{}, '?limit=120'],
  [
    { text: ' a&b ', offset: 120, club: 'Ö', owner: 'u' },
    '?limit=120&q=a%26b&offset=120&club=%C3%96&owner=u',
  ],
  [{ day: '2026-12-31', text: 'regatta', offset: 240 }, '?limit=200&from=2026-12-31&to=2027-01-01'],
  [{ text: '2028-02-28' }, '?limit=200&from=2028-02-28&to=2028-02-29'],
])('%o asks %s', (query, expected) => expect(listQuery(query)).toBe(expected));

test('a day that no calendar has is not asked for', () => {
  expect(() => listQuery({ text: '2026-13-40' })).toThrow();
});

test.each([
  ['boat-17', true],
  ['ab', false],
  ['two words', false],
  ['2026-07-04', false],
])('"%s" may be a boat: %s', (text, expected) => expect(looksLikeBoat(text)).toBe(expected));
