import { wrap360 } from '#base/geo';
import type { TrueWind } from './truth';

const MEAN: TrueWind = { from: 236, mps: 6 };

/** Slow swings of the whole wind: degrees, m/s, and the seconds they take. */
const SWINGS = [
  { degrees: 5, mps: 0.35, period: 2940, phase: 0.4 },
  { degrees: 3, mps: 0.3, period: 760, phase: 2.1 },
  { degrees: 1.5, mps: 0.15, period: 173, phase: 4.6 },
];

/** Gusts: bands of stronger and weaker wind that drift across the water with it. */
const GUSTS = [
  { share: 0.1, length: 240, bearing: 12, phase: 0 },
  { share: 0.07, length: 95, bearing: -31, phase: 1.9 },
  { share: 0.04, length: 41, bearing: 24, phase: 3.7 },
];

export const meanWindFrom = MEAN.from;

export function windAt(t: number): TrueWind {
  let { from, mps } = MEAN;
  for (const swing of SWINGS) {
    const angle = (2 * Math.PI * t) / swing.period + swing.phase;
    from += swing.degrees * Math.sin(angle);
    mps += swing.mps * Math.cos(angle * 0.83);
  }
  return { from: wrap360(from), mps };
}

/** How much stronger than the whole wind it blows at a point, as a factor about 1. */
export function gustAt(t: number, x: number, z: number): number {
  let factor = 1;
  for (const gust of GUSTS) {
    const toward = ((MEAN.from + 180 + gust.bearing) * Math.PI) / 180;
    const along = x * Math.sin(toward) - z * Math.cos(toward) - t * MEAN.mps * 0.8;
    factor += gust.share * Math.sin((2 * Math.PI * along) / gust.length + gust.phase);
  }
  return factor;
}
