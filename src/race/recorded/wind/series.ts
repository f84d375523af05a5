import { wrap360 } from '#base/geo';
import { smooth } from '#base/numbers';
import { RADIANS } from '#race/sim/angles';

export interface RecordedWindPoint {
  /** Epoch ms. */
  t: number;
  twd: number;
  /** m/s */
  tws: number;
}

type Wind = Omit<RecordedWindPoint, 't'>;

/** The wind at a moment, eased from reading to reading; the first and last hold beyond the ends. */
export function windAtMs(
  series: readonly RecordedWindPoint[],
  ms: number,
  result: Wind = { twd: 0, tws: 0 },
): Wind | null {
  if (!series.length) return null;
  let next = 0;
  while (next < series.length && series[next]!.t <= ms) next++;
  const a = series[Math.max(0, next - 1)]!;
  const b = series[Math.min(next, series.length - 1)]!;
  const f = a === b ? 0 : smooth(a.t, b.t, ms);
  const east = (1 - f) * Math.sin(a.twd * RADIANS) + f * Math.sin(b.twd * RADIANS);
  const north = (1 - f) * Math.cos(a.twd * RADIANS) + f * Math.cos(b.twd * RADIANS);
  result.twd = wrap360(Math.atan2(east, north) / RADIANS);
  result.tws = a.tws + (b.tws - a.tws) * f;
  return result;
}

/** Adds readings of other moments, in place: the race's wind holds the list. */
export function addReadings(series: RecordedWindPoint[], added: readonly RecordedWindPoint[]): void {
  const known = new Set(series.map(({ t }) => t));
  series.push(...added.filter(({ t }) => !known.has(t)));
  series.sort((a, b) => a.t - b.t);
}
