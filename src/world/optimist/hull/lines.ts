/** The hull's lines. A station is named by t, from −1 at the stern to +1 at the bow. */

import { clamp } from '#base/numbers';

/** Half the hull's length. */
export const HL = 1.155;
/** The cockpit floor's height. */
export const SOLE_Y = 0.06;

const CHINE = { in: 0.13, up: 0.06 };
const FLAT_UP = 0.012;
/** The inner skin against the outer one. */
const INNER = { sheerIn: 0.028, chineIn: 0.15, up: 0.07 };
const SOLE_GAP = 0.005;

/** Seven points (x, y) from the port sheer around the keel (the fourth) to the starboard sheer. */
export type Section = readonly (readonly [x: number, y: number])[];

/** Half-beam at the sheer, and the heights of bottom and sheer. */
export function station(t: number): { bs: number; yb: number; ys: number } {
  const ahead = Math.max(0, t);
  const aft = Math.max(0, -t);
  return {
    bs: 0.565 * (1 - 0.3 * ahead ** 2 - 0.12 * aft ** 2),
    yb: -0.17 + 0.3 * ahead ** 2.2 + 0.07 * aft ** 2,
    ys: 0.27 + 0.1 * ahead ** 2 + 0.015 * aft,
  };
}

export function profile(t: number, inner: boolean): Section {
  const { bs, yb, ys } = station(t);
  const sheer = inner ? bs - INNER.sheerIn : bs;
  const chine = bs - (inner ? INNER.chineIn : CHINE.in);
  const bottom = inner ? yb + INNER.up : yb;
  return [
    [sheer, ys],
    [chine, bottom + CHINE.up],
    [chine / 2, bottom + FLAT_UP],
    [0, bottom],
    [-chine / 2, bottom + FLAT_UP],
    [-chine, bottom + CHINE.up],
    [-sheer, ys],
  ];
}

/** The cockpit floor's half-width; 0 where the bottom stands higher. */
export function soleHalf(t: number): number {
  return station(t).yb + INNER.up >= SOLE_Y ? 0 : Math.max(0, innerHalf(t, SOLE_Y) - SOLE_GAP);
}

/** Half the room between the topsides' inner skins at a height. */
export function innerHalf(t: number, y: number): number {
  const { bs, yb, ys } = station(t);
  const chineY = yb + INNER.up + CHINE.up;
  const chine = bs - INNER.chineIn;
  const share = clamp((y - chineY) / (ys - chineY), 0, 1);
  return chine + (bs - INNER.sheerIn - chine) * share;
}
