import { speedFactor } from '#base/units';

/** The broadcast's own, coarser than the pages' units. */
export const KNOTS_PER_MPS = 1.9438;
/** Slower boats lie still, m/s. */
const UNDER_WAY_MPS = 0.5;

/** m/s in knots, to one decimal. */
export function kn(mps: number): number;
export function kn(mps: number | null | undefined): number | null;
export function kn(mps: number | null | undefined): number | null {
  return mps == null ? null : toTenth(mps * KNOTS_PER_MPS);
}

/** A speed lost (m/s) as text in knots: "−0.4". */
export function lossText(
  loss: number,
  toKnots: (mps: number) => number = (mps) => mps * speedFactor('kn'),
): string {
  const knots = toTenth(toKnots(loss));
  return knots > 0 ? `−${knots.toFixed(1)}` : '0.0';
}

/** Of equally fast ones the first; null when all lie still. `sog` in m/s. */
export function fastest<T extends { sog?: number | null }>(list: Iterable<T>): T | null {
  let best: T | null = null;
  let bestSog = UNDER_WAY_MPS;
  for (const entry of list) {
    if (entry.sog == null || !(entry.sog > bestSog)) continue;
    best = entry;
    bestSog = entry.sog;
  }
  return best;
}

function toTenth(value: number): number {
  return Math.round(value * 10) / 10;
}
