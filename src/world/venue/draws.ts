/** The venue's own seeded numbers, so that a place always grows the same trees and paints the same walls. */
export interface Draws {
  /** The next whole number, 1 to 2147483646. */
  whole(): number;
  /** The next number between 0 and 1. */
  share(): number;
}

const MULTIPLIER = 16807;
const MODULUS = 2147483647;

/** Minimal-standard generator; its products stay below 2^53, so doubles compute them exactly. */
export function makeDraws(seed: number): Draws {
  let state = seed;
  const whole = () => {
    state = (state * MULTIPLIER) % MODULUS;
    return state;
  };
  return { whole, share: () => whole() / MODULUS };
}
