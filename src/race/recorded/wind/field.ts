import { angDiff, wrap360 } from '#base/geo';
import type { WindField } from '#race/sim/types';
import { makeWind } from '#race/sim/wind';
import { type RecordedWindPoint, windAtMs } from './series';

/** The day's own wind, with a seed's gusts and lulls on it. */
export interface RecordedWind extends WindField {
  readonly recorded: true;
  series: RecordedWindPoint[];
  /** The moment of the recording that race time 0 stands for; a seek moves it. */
  t0Ms: number;
}

/** Lightest air that is still sailed in, and the lightest wind that gusts are made for, m/s. */
const LEAST = { air: 0.3, base: 0.8 };

const scratchNow = { twd: 0, tws: 0 };

/** `series` has at least one reading, and is read anew at every call. */
export function makeRecordedWind(
  series: RecordedWindPoint[],
  { seed = 1, t0Ms = 0, gustK = 0.8 }: { seed?: number; t0Ms?: number; gustK?: number } = {},
): RecordedWind {
  const { twd, tws } = windAtMs(series, t0Ms)!;
  // The recording has the true shifts.
  const gusts = makeWind(seed, { twd, tws: Math.max(LEAST.base, tws), shiftK: 0, gustK });
  const wind: RecordedWind = {
    ...gusts,
    recorded: true,
    series,
    t0Ms,
    at(x, z, t, result) {
      const felt = gusts.at(x, z, t, result);
      const now = windAtMs(series, wind.t0Ms + t * 1000, scratchNow)!;
      felt.twd = wrap360(now.twd + angDiff(gusts.twd0, felt.twd));
      felt.tws = Math.max(LEAST.air, (now.tws * felt.tws) / gusts.tws0);
      return felt;
    },
  };
  return wind;
}

/** Race time 0 stands for another moment from now on; `ms` is the one that the race is at. */
export function seekWind(wind: RecordedWind, t0Ms: number, ms: number): void {
  const { twd, tws } = windAtMs(wind.series, ms)!;
  wind.t0Ms = t0Ms;
  wind.twd0 = twd;
  wind.tws0 = Math.max(LEAST.base, tws);
}
