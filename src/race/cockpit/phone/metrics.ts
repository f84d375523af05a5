import { clamp } from '#base/numbers';
import type { PhoneHudData } from './data';

/** Everything that the screen can show as a number, in the order of the picker. */
export const HUD_ALL = [
  'speed',
  'heading',
  'wind',
  'heel',
  'pitch',
  'max',
  'dist',
  'time',
  'dtl',
  'burn',
  'vmg',
] as const;
export type Metric = (typeof HUD_ALL)[number];

const KNOTS_PER_MPS = 1.943844;
/** A boat slower than this, in knots, drifts anywhere: its compass tells where it heads. */
const DRIFTING_KN = 0.7;
/** Seconds that count at most between two pictures: the phone may have been out of sight for long. */
const LONGEST_STEP_S = 2;

/** What the phone counts by itself from the start of a race. */
export class Trip {
  private maxKn = 0;
  private distM = 0;
  private timeS = 0;
  private lastMs: number | null = null;

  reset(): void {
    this.maxKn = this.distM = this.timeS = 0;
    this.lastMs = null;
  }

  /** To be told once for every timed picture. */
  add({ sogMps }: PhoneHudData, nowMs: number): void {
    const elapsed = this.lastMs === null ? 0 : (nowMs - this.lastMs) / 1000;
    const step = clamp(elapsed, 0, LONGEST_STEP_S);
    this.lastMs = nowMs;
    this.distM += Math.max(0, sogMps) * step;
    this.timeS += step;
    this.see(sogMps);
  }

  see(sogMps: number): void {
    this.maxKn = Math.max(this.maxKn, knots(sogMps));
  }

  /** Knots, degrees, metres or seconds; null for what is not known. */
  value(metric: Metric, data: PhoneHudData): number | null {
    switch (metric) {
      case 'speed':
        return knots(data.sogMps);
      case 'heading':
        return isDrifting(data) ? data.hdgDeg : (data.cogDeg ?? data.hdgDeg);
      case 'wind':
        return data.twsMps === null ? null : data.twsMps * KNOTS_PER_MPS;
      case 'heel':
        return data.heelDeg;
      case 'pitch':
        return data.pitchDeg ?? null;
      case 'max':
        return data.maxMps == null ? this.maxKn : data.maxMps * KNOTS_PER_MPS;
      case 'dist':
        return data.distM ?? this.distM;
      case 'time':
        return data.timeS ?? this.timeS;
      case 'dtl':
        return data.dtlM;
      case 'burn':
        return data.burnS;
      case 'vmg':
        return data.vmgMps === null ? null : data.vmgMps * KNOTS_PER_MPS;
    }
  }
}

/** Whether the heading comes from the compass rather than from the boat's track. */
export function isDrifting({ sogMps }: PhoneHudData): boolean {
  return knots(sogMps) <= DRIFTING_KN;
}

function knots(mps: number): number {
  return Math.max(0, mps) * KNOTS_PER_MPS;
}
