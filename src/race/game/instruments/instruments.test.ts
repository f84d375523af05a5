/*
 * Checks two promises to the player: that the trim pointer's place on the bar agrees with the
 * verdict in words, and that `gustComing` names the right side in time.
 */
import { expect, test } from 'vitest';
import type { Race } from '#race/sim/race';
import type { BoatState } from '#race/sim/types';
import { makeWind } from '#race/sim/wind';
import { gustComing } from './gusts';
import { trimPlace, trimVerdict } from './trim';

test('the trim pointer stands in the colour of its verdict', () => {
  // The bar's colours end at these shares of its width.
  const colourAt = (percent: number) =>
    percent < 22 || percent > 78 ? 'bad' : percent < 38 || percent > 62 ? 'warn' : 'good';
  // Half steps land on the limits 5 and −11 themselves, where both sides still have to agree.
  for (let trimErr = -60; trimErr <= 60; trimErr += 0.5) {
    const trim = trimErr > 5 ? 'luff' : trimErr < -11 ? 'tight' : 'good';
    // `trimErr` stands in both arrays so that a failure names the value.
    expect([trimErr, colourAt(trimPlace(trimErr))]).toEqual([
      trimErr,
      trimVerdict({ irons: false, trim, trimErr }),
    ]);
  }
});

test('a gust is announced from the side it comes from, and before it is there', () => {
  // Wind from the north drives the gust southward to the boat, which heads for the bow's direction.
  const gustAt = (metresUp: number) => {
    const wind = makeWind(1, { twd: 0, tws: 6 });
    wind.at = (_x, _z, _t, result) => Object.assign(result!, { gust: 0 });
    wind.patchesNear = () => [{ x: 0, z: -metresUp, r: 60, s: 0.3 }];
    return { wind, t: 0 } as unknown as Race;
  };
  const heading = (hdg: number) => ({ x: 0, z: 0, hdg }) as BoatState;
  // The gust bears 0°, which is 45° to the left of this heading.
  expect(gustComing(gustAt(100), heading(45))).toBe(-1);
  expect(gustComing(gustAt(100), heading(315))).toBe(1);
  // Its edge is 180 m off; at 0.75 × 6 that takes 40 s, more than the 20 allowed.
  expect(gustComing(gustAt(240), heading(45))).toBe(0);
  expect(gustComing(gustAt(-100), heading(45))).toBe(0);
});
