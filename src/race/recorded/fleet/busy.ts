import { MOVING_MPS } from '#session/manoeuvres';
import type { TrackSample } from '#session/types';

type Samples = ReadonlyMap<string, readonly TrackSample[]>;

/** How many boats were moving in the minute that starts at `t`. */
export interface MinuteBar {
  t: number;
  n: number;
}

const MINUTE_MS = 60_000;

/** The minute that begins the stretch with most boats moving; the first sample where none ever does. */
export function busiestMoment(samples: Samples, minutes = 20): number | null {
  const counts = movingCounts(samples);
  let best = 0;
  let busiest: number | null = null;
  for (const minute of [...counts.keys()].sort((a, b) => a - b)) {
    let sum = 0;
    for (let k = 0; k < minutes; k++) sum += counts.get(minute + k) ?? 0;
    if (sum > best) [best, busiest] = [sum, minute];
  }
  if (busiest !== null) return busiest * MINUTE_MS;
  const firsts = [...samples.values()].flatMap((series) => series[0]?.t ?? []);
  return firsts.length ? Math.min(...firsts) : null;
}

/** A bar for every minute of a span. */
export function movingPerMinute(samples: Samples, from: number, to: number): MinuteBar[] {
  const counts = movingCounts(samples);
  const bars: MinuteBar[] = [];
  for (let minute = minuteOf(from); minute * MINUTE_MS <= to; minute++) {
    bars.push({ t: minute * MINUTE_MS, n: counts.get(minute) ?? 0 });
  }
  return bars;
}

function movingCounts(samples: Samples): Map<number, number> {
  const counts = new Map<number, number>();
  for (const series of samples.values()) {
    const moving = series.filter(({ sog }) => sog !== null && sog >= MOVING_MPS);
    for (const minute of new Set(moving.map(({ t }) => minuteOf(t)))) {
      counts.set(minute, (counts.get(minute) ?? 0) + 1);
    }
  }
  return counts;
}

function minuteOf(t: number): number {
  return Math.floor(t / MINUTE_MS);
}
