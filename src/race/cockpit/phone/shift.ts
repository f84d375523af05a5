import { angDiff, wrap360 } from '#base/geo';
import type { PhoneHudData } from './data';

/** Seconds over which the mean wind follows the present one. */
const MEMORY_S = 60;
/** Degrees off the wind up to which a boat sails as high as she can. */
const BEATING = 70;
/** Degrees from which a shift is told, and down to which it goes on being told. */
const TOLD = { from: 4, until: 3 };

/** Tells a beating sailor whether the wind of now lets the boat point higher than that of the last minute. */
export class WindShift {
  /** Positive for a lift, negative for a header, 0 for nothing worth telling. */
  degrees = 0;
  private mean: number | null = null;
  private lastS = 0;

  reset(): void {
    this.degrees = 0;
    this.mean = null;
  }

  /** `atS` is the race's clock, so that the mean stands still with it. */
  see({ twdDeg, twaDeg, atS = 0 }: PhoneHudData): void {
    if (twdDeg === null || twaDeg === null) {
      this.degrees = 0;
      return;
    }
    this.mean ??= twdDeg;
    const veer = angDiff(this.mean, twdDeg);
    const elapsed = Math.max(0, atS - this.lastS);
    this.lastS = atS;
    this.mean = wrap360(this.mean + veer * (1 - Math.exp(-elapsed / MEMORY_S)));
    const shift = twaDeg < 0 ? -veer : veer;
    const least = this.degrees ? TOLD.until : TOLD.from;
    this.degrees = Math.abs(twaDeg) < BEATING && Math.abs(shift) >= least ? shift : 0;
  }
}
