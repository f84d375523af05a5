/*
 * Checks the text of a wind from both ends. The table parses each text and writes it back, so one
 * comparison covers the grammar, the limits and the single canonical form, while winds built by
 * hand go straight to the writer.
 */
import { describe, expect, test } from 'vitest';
import { beaufort, formatWind, parseWind, strengthOf, toWindOpts, windKey } from './choice';

describe('the text of a wind', () => {
  test.each([
    ['u,10,n,n', 'u,10,n,n'],
    [' 007,05,c,x ', '7,5,c,x'],
    ['360,0,g,s', '0,2,g,s'],
    ['400,45,n,n', '40,30,n,n'],
    ['U,10,n,n', null],
    ['1000,10,n,n', null],
    ['10,100,n,n', null],
    ['10, 10,n,n', null],
    ['10,10,n', null],
    ['-5,10,n,n', null],
    [10, null],
    [null, null],
  ])('%j reads as %j', (text, canonical) => {
    expect(formatWind(parseWind(text))).toBe(canonical);
  });

  test('is written from any numbers', () => {
    const rest = { gust: 'normal', shift: 'shifty' } as const;
    expect(formatWind({ dir: -90, kn: 12.4, ...rest })).toBe('270,12,n,x');
    // 359.7 rounds to 360, which the last modulo turns into 0, and 1 knot is raised to the least
    // of 2.
    expect(formatWind({ dir: 359.7, kn: 1, ...rest })).toBe('0,2,n,x');
    expect([windKey(null), windKey('u,10,n,n')]).toEqual(['', '|wu,10,n,n']);
  });

  test('makes the options of a wind', () => {
    expect(toWindOpts(null)).toEqual({});
    // With 'u' the `twd` is present but undefined, which toEqual treats as absent.
    expect(toWindOpts(parseWind('u,10,g,s'))).toEqual({ tws: 5.14444, gustK: 1.6, shiftK: 0.3 });
    expect(toWindOpts(parseWind('0,10,c,x'))).toEqual({ twd: 0, tws: 5.14444, gustK: 0.35, shiftK: 1.7 });
  });
});

test('strengths have names and forces', () => {
  expect([7, 7.5, 13, 19, 19.5].map(strengthOf)).toEqual(['light', 'medium', 'medium', 'fresh', 'strong']);
  expect([0.9, 1, 10, 11, 70].map(beaufort)).toEqual([0, 1, 3, 4, 12]);
});
