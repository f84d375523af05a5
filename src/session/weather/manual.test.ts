/*
 * Checks the functions behind hand-set wind and current with plain values: what a list of entries
 * gives at a moment, how typed text becomes a request or an error, and how a current is taken off
 * a boat's motion.
 */
import { describe, expect, test } from 'vitest';
import { ASK_AFTER_MS, buildBody, manualAt, needsScopeChoice, speedToMps, throughWater } from './manual';

test('wind and current are each the last ones set', () => {
  const entries = [
    { from_ms: null, twd: 180 },
    { from_ms: 100, twd: 200, mps: 4 },
    { from_ms: 130, cur_dir: 90 },
    { from_ms: 160, twd: 220 },
  ];
  expect(manualAt(entries, 50)).toEqual({ wind: { twd: 180, mps: null, from_ms: null }, current: null });
  // The entry at 130 carries no wind, so the one from 100 stays; a current without a speed gets 0.
  expect(manualAt(entries, 145)).toEqual({
    wind: { twd: 200, mps: 4, from_ms: 100 },
    current: { dir: 90, mps: 0, from_ms: 130 },
  });
  expect(manualAt(entries, 160).wind?.twd).toBe(220);
  expect(manualAt(null, 160)).toEqual({ wind: null, current: null });
});

test('the range is asked for only when the session is older than the limit', () => {
  // Exactly 15 minutes after the start is still within the limit.
  expect(needsScopeChoice(1000 + ASK_AFTER_MS, 1000)).toBe(false);
  expect(needsScopeChoice(1001 + ASK_AFTER_MS, 1000)).toBe(true);
  expect(needsScopeChoice(1001 + ASK_AFTER_MS, null)).toBe(false);
});

test.each([
  ['4,5', 'kn', 2.315],
  ['10', 'kmh', 2.778],
  ['-1', 'ms', null],
  ['', 'ms', null],
  ['abc', 'ms', null],
])('the typed speed "%s" in %s is %s m/s', (text, kind, mps) => {
  const read = speedToMps(text, kind);
  if (mps === null) expect(read).toBeNull();
  else expect(read).toBeCloseTo(mps, 3);
});

describe('request body', () => {
  test('carries what was entered, in m/s and full turns', () => {
    // 4.5 kn is 2.315 m/s, rounded to hundredths. A typed 0 is sent, unlike an empty field.
    expect(buildBody({ windDir: '-90', windSpeed: '4,5', curDir: '370', curSpeed: '0' }, 'kn', 12.6)).toEqual(
      {
        body: { from_ms: 13, twd: 270, mps: 2.32, cur_dir: 10, cur_mps: 0 },
      },
    );
  });

  // Directions are checked first: a speed without any direction counts as empty.
  test.each([
    [{ windSpeed: '5' }, 'empty'],
    [{ windDir: 'abc', curDir: '90' }, 'dir'],
    [{ windDir: '90', windSpeed: 'fast' }, 'speed'],
    [{ curDir: '90', curSpeed: '-2' }, 'speed'],
  ])('%o is refused: %s', (form, error) => {
    expect(buildBody(form, 'kn', null)).toEqual({ error });
  });
});

test('the current is taken off speed and course', () => {
  // Standing still over the ground while the water runs east at 2 m/s means moving west through
  // it, at 270 degrees.
  const drifting = throughWater(0, 0, { dir: 90, mps: 2, from_ms: null });
  expect(drifting.sog).toBeCloseTo(2);
  expect(drifting.cog).toBeCloseTo(270);
  expect(drifting.through).toBe(true);
  expect(throughWater(2, 45, { dir: 90, mps: 0, from_ms: null })).toEqual({
    sog: 2,
    cog: 45,
    through: false,
  });
});
