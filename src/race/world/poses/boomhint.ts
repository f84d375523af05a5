import { clamp } from '#base/numbers';
import type { BoatState } from '#race/sim/types';

/** Degrees, degrees a second and seconds. */
const HINT = { crossesWithin: 30, leastRate: 6, lookAheadS: 0.45, rateS: 0.08, sureFrom: 22, longestS: 0.25 };

/** Where a boat's boom is about to be, so that the drawn sailor ducks before it comes over. */
export interface BoomHint {
  /** +1 to starboard, −1 to port. */
  side: 1 | -1;
  /** False while the boom flaps head to wind and may still go to either side. */
  sure: boolean;
  /** The apparent wind angle of the last frame, and how fast it changes, smoothed. */
  awa: number;
  rate: number;
}

export function makeBoomHint({ awa, boomSide }: Pick<BoatState, 'awa' | 'boomSide'>): BoomHint {
  return { side: boomSide, sure: false, awa, rate: 0 };
}

export function updateBoomHint(
  hint: BoomHint,
  { awa, boomSide }: Pick<BoatState, 'awa' | 'boomSide'>,
  dt: number,
): BoomHint {
  if (dt > 0 && dt < HINT.longestS) {
    hint.rate += ((awa - hint.awa) / dt - hint.rate) * clamp(dt / HINT.rateS, 0, 1);
  }
  hint.awa = awa;
  const soon = awa + hint.rate * HINT.lookAheadS;
  const crosses =
    Math.abs(awa) < HINT.crossesWithin && Math.abs(hint.rate) > HINT.leastRate && soon * awa < 0;
  hint.side = crosses ? (soon < 0 ? 1 : -1) : boomSide;
  hint.sure = crosses || Math.abs(awa) >= HINT.sureFrom;
  return hint;
}
