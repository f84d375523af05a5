/** Eased from 0 at `low` to 1 at `high`, flat outside. */
export function smooth(low: number, high: number, x: number): number {
  const share = Math.max(0, Math.min(1, (x - low) / (high - low)));
  return share * share * (3 - 2 * share);
}
