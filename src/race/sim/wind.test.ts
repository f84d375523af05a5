/*
 * Checks the wind made from a seed through its visible behaviour: which draws set the base
 * direction and speed, and how shifts, gusts and patches vary over place and time. Setting gustK
 * or shiftK to 0 switches one influence off, so that the other can be measured alone.
 */
import { expect, test } from 'vitest';
import { angDiff } from '#base/geo';
import { mulberry32, subSeed } from '#base/rng';
import { dirOf } from './angles';
import { makeWind, TILE, windAt } from './wind';

/**
 * Spreads 400 samples over 20 columns 83 m apart, with z and time growing from one to the next.
 */
const SPOTS = Array.from({ length: 400 }, (_, i) => ({ x: (i % 20) * 83 - 800, z: i * 4.1 - 800, t: i * 7 }));

test('a given direction or speed takes no draw from the seed', () => {
  const first = mulberry32(subSeed(7, 'wind'))();
  expect(makeWind(7).twd0).toBe(Math.floor(360 * first));
  // With the direction given, the seed's first draw goes to the speed, which then lies between 3.6
  // and 6.4.
  expect(makeWind(7, { twd: 200 })).toMatchObject({ twd0: 200, tws0: 3.6 + 2.8 * first });
  expect(makeWind(7, { tws: 5 })).toMatchObject({ twd0: makeWind(7).twd0, tws0: 5 });
});

test('a seed has one wind, whoever asks and into whatever record', () => {
  const first = windAt(1, 120, -340, 55);
  // Other seeds are asked in between, so that the last comparison would catch an answer that
  // depends on earlier calls.
  for (let seed = 2; seed <= 9; seed++) windAt(seed, 0, 0, 0);
  const { at } = makeWind(1);
  const result = { twd: 0, tws: 0, gust: 0 };
  // The record passed in is filled and returned itself, not a copy.
  expect(at(120, -340, 55, result)).toBe(result);
  expect(result).toEqual(first);
  expect(windAt(1, 120, -340, 55)).toEqual(first);
});

test('the factors 0 leave a steady direction and a gentle pulse', () => {
  const { at, patchesNear } = makeWind(3, { twd: 359, tws: 6, gustK: 0, shiftK: 0 });
  for (const { x, z, t } of SPOTS) {
    const wind = at(x, z, t);
    expect(wind.twd).toBe(359);
    // The pulse stays within about 7 percent, so 6 m/s varies between roughly 5.58 and 6.42.
    expect(Math.abs(wind.tws / 6 - 1)).toBeLessThanOrEqual(0.0701);
    expect(wind.gust).toBeCloseTo(0, 12);
  }
  expect(patchesNear(0, 0, 0, 5000)).toEqual([]);
});

test('gusts veer, lulls never stop the wind, and directions stay on the compass', () => {
  const steady = makeWind(5, { twd: 2, tws: 4, gustK: 8, shiftK: 0 });
  const shifty = makeWind(5, { twd: 2, tws: 4, gustK: 8 });
  const felt = SPOTS.map(({ x, z, t }) => steady.at(x, z, t));
  // Makes sure that strong gusts and lulls are among the samples; otherwise the bounds below could
  // pass untested.
  expect(felt.some(({ gust }) => gust > 0.5) && felt.some(({ gust }) => gust < -1)).toBe(true);
  for (const { twd, tws, gust } of felt) {
    expect(tws).toBeGreaterThanOrEqual(0.3);
    // A gust of 0.5 has to turn the wind by at least 6°; for a lull the bound is 0.
    expect(angDiff(2, twd)).toBeGreaterThanOrEqual(Math.max(0, 12 * gust) - 1e-9);
  }
  const directions = SPOTS.map(({ x, z, t }) => shifty.at(x, z, t).twd);
  expect(Math.min(...directions)).toBeGreaterThanOrEqual(0);
  expect(Math.max(...directions)).toBeLessThan(360);
  // Starting from 2°, a direction above 340° has backed through north, so the range check above
  // has met the wrap.
  expect(directions.some((twd) => twd > 340)).toBe(true);
});

test('a shift reaches the windward mark before the line, and gusts repeat on the tile', () => {
  const { at, shifts } = makeWind(11, { twd: 70, gustK: 0 });
  const [ux, uz] = dirOf(70);
  // Shifts travel downwind at shifts.c: what is felt 300 m upwind now arrives at the origin 300 /
  // c seconds later.
  expect(at(300 * ux, 300 * uz, 40).twd).toBeCloseTo(at(0, 0, 40 + 300 / shifts.c).twd, 9);

  const gusty = makeWind(11, { twd: 70 });
  for (const { x, z, t } of SPOTS.slice(0, 60)) {
    const { gust } = gusty.at(x, z, t);
    expect(gusty.at(x + TILE * ux, z + TILE * uz, t).gust).toBeCloseTo(gust, 9);
    // The tile lies along the wind, so the second step goes at right angles to it.
    expect(gusty.at(x - TILE * uz, z + TILE * ux, t).gust).toBeCloseTo(gust, 9);
  }
});

test('the patches shown are where the wind is felt, strongest first', () => {
  const { at, patchesNear } = makeWind(21, { twd: 130 });
  const patches = patchesNear(400, -250, 90, 900);
  expect(patches.length).toBe(16);
  expect(patchesNear(400, -250, 90, 900, 3)).toEqual(patches.slice(0, 3));
  const used = patchesNear(0, 0, 0, 5000, 99);
  // A longer array from another query is reused and must hold nothing left over from it.
  expect(patchesNear(400, -250, 90, 900, 16, used)).toEqual(patches);
  // Order goes by size without sign, so a deep lull can come before a weak gust.
  const strengths = patches.map(({ s }) => Math.abs(s));
  expect(strengths).toEqual([...strengths].sort((a, b) => b - a));
  expect(strengths.at(-1)).toBeGreaterThanOrEqual(0.03);
  // Alone in its reach, a patch is felt in full at its centre.
  const all = patchesNear(400, -250, 90, 5000, 99);
  // Neighbours that overlap would add to the gust at the centre, so only patches clear of all
  // others are compared.
  const alone = all.filter((one) =>
    all.every((other) => other === one || Math.hypot(one.x - other.x, one.z - other.z) > 2 * other.r),
  );
  const inTile = alone.filter(({ x, z }) => Math.hypot(x - 400, z + 250) < TILE / 2 - 280);
  // With no patch left, the loop below would check nothing.
  expect(inTile.length).toBeGreaterThan(0);
  for (const { x, z, s } of inTile) expect(at(x, z, 90).gust).toBeCloseTo(s, 9);
});
