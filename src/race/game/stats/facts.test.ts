/*
 * Checks the rules that make a visitor's facts coarse: the signals against tracking, the referrer,
 * and the classes for devices, frame rates and ids.
 */
import { expect, test } from 'vitest';
import { deviceClass, dontTrack, fpsBucket, median, refDomain, slug } from './facts';

test.each([
  [{ globalPrivacyControl: true }, {}, true],
  [{ doNotTrack: '1' }, {}, true],
  [{}, { doNotTrack: '1' }, true],
  [{ msDoNotTrack: '1' }, {}, true],
  [{ globalPrivacyControl: 'no', doNotTrack: '0' }, { doNotTrack: null }, false],
])('browsers that say %j and %j are left alone: %s', (nav, win, expected) => {
  expect(dontTrack(nav, win)).toBe(expected);
});

// The URL parser lowers the case of the host. The page's own host, numeric addresses and names
// without a dot give an empty text, and so does an empty referrer, on which the parser throws.
test.each([
  ['https://Club.Example.org/members/7?name=x', 'club.example.org'],
  ['https://game.example/other', ''],
  ['http://192.168.0.7/', ''],
  ['http://[::1]/', ''],
  ['http://intranet/', ''],
  ['', ''],
])('of the referrer "%s" only "%s" is told', (ref, domain) => {
  expect(refDomain(ref, 'game.example')).toBe(domain);
});

test('devices, frame rates and ids fall into few classes', () => {
  expect([deviceClass(false, 400), deviceClass(true, 599), deviceClass(true, 600)]).toEqual([
    'desktop',
    'phone',
    'tablet',
  ]);
  // A bound belongs to the class above it: 20 is no longer `lt20`.
  expect([19.9, 20, 30, 45, 55].map(fpsBucket)).toEqual(['lt20', '20-30', '30-45', '45-55', '55up']);
  // Sorted, these are 30, 40, 50, 60; index 4 >> 1 = 2 holds 50.
  expect(median([60, 30, 50, 40])).toBe(50);
  expect(median([])).toBeUndefined();
  expect(['lake_2', '-lake', 'My name', 'x'.repeat(41), null].map(slug)).toEqual([
    'lake_2',
    undefined,
    undefined,
    undefined,
    undefined,
  ]);
});
