/*
 * Reads a boat's speed from its class's table and searches that table for the angles that gain
 * most to windward and to leeward. A lookup brackets angle and wind between neighbouring points
 * and blends the four speeds around them; the search repeats it over a fixed fan of angles. Wind
 * and speed are in m/s outside, knots inside the table.
 */
import { clamp } from '#base/numbers';
import { RADIANS } from '../angles';
import { cos } from '../exactmath';
import type { BoatClass, VmgAngles } from '../types';

/** m/s per knot. */
export const KN = 0.514444;

const VMG_SEARCH = { from: 25, to: 180, step: 0.5 };
/**
 * These angles come back, with zero speed, when no tried angle gains anything.
 */
const VMG_START = { up: 45, down: 150 };

/** The class's speed (m/s) at a true wind angle of either sign; beyond the table its edges hold. */
export function polarSpeed(cls: BoatClass, twa: number, tws: number): number {
  const { polar } = cls;
  const angle = clamp(Math.abs(twa), 0, 180);
  const wind = tws / KN;
  const row = upperIndex(polar.twa, angle);
  const column = upperIndex(polar.tws, wind);
  const rowShare = shareBetween(polar.twa, row, angle);
  const columnShare = shareBetween(polar.tws, column, wind);
  const below = polar.kn[row - 1]!;
  const above = polar.kn[row]!;
  const light = below[column - 1]! + rowShare * (above[column - 1]! - below[column - 1]!);
  const strong = below[column]! + rowShare * (above[column]! - below[column]!);
  return (light + columnShare * (strong - light)) * KN;
}

/**
 * The result stays within 1…last, so the point below it exists: for points 6, 8, 10, a value of 4
 * gives 1 and 12 gives 2, which shareBetween then clamps to 0 and 1.
 */
function upperIndex(points: readonly number[], value: number): number {
  const last = points.length - 1;
  let index = 1;
  while (index < last && value > points[index]!) index++;
  return index;
}

function shareBetween(points: readonly number[], upper: number, value: number): number {
  return clamp((value - points[upper - 1]!) / (points[upper]! - points[upper - 1]!), 0, 1);
}

/** The true wind angles tried for the best ones, each with its cosine. */
const VMG_ANGLES = Array.from({ length: (VMG_SEARCH.to - VMG_SEARCH.from) / VMG_SEARCH.step + 1 }, (_, i) => {
  const twa = VMG_SEARCH.from + i * VMG_SEARCH.step;
  return { twa, toWindward: cos(twa * RADIANS) };
});

export function bestVmg(cls: BoatClass, tws: number): VmgAngles {
  const up = { twa: VMG_START.up, v: 0, vmg: 0 };
  const down = { twa: VMG_START.down, v: 0, vmg: 0 };
  for (const { twa, toWindward } of VMG_ANGLES) {
    const v = polarSpeed(cls, twa, tws);
    const windward = v * toWindward;
    const best = windward > 0 ? up : down;
    const vmg = Math.abs(windward);
    // On a tie the smaller angle stays.
    if (vmg <= best.vmg) continue;
    best.twa = twa;
    best.v = v;
    best.vmg = vmg;
  }
  return { up, down };
}
