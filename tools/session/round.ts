/**
 * Rounds to a number of decimals: 1.26 with one digit gives 1.3.
 */
export function round(value: number, digits: number): number {
  const scale = 10 ** digits;
  return Math.round(value * scale) / scale;
}
