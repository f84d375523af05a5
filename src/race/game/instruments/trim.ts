import { interp } from '#race/sim/angles';
import { TRIM_BANDS } from '#race/sim/physics';
import type { BoatState } from '#race/sim/types';

export type Verdict = 'good' | 'warn' | 'bad';
type TrimState = Pick<BoatState, 'irons' | 'trim' | 'trimErr'>;

const [TIGHT, VERY_TIGHT] = TRIM_BANDS.tight;
const [LOOSE, VERY_LOOSE] = TRIM_BANDS.luff;
/** The bar's colours change where the sail's trim does; too loose is on its left, %. */
const ERRORS = [-45, VERY_TIGHT, TIGHT, 0, LOOSE, VERY_LOOSE, 18];
const PLACES = [95, 78, 62, 50, 38, 22, 5];

export function trimVerdict({ irons, trim, trimErr }: TrimState): Verdict {
  if (irons) return 'bad';
  if (trim === 'good') return 'good';
  return trimErr > VERY_LOOSE || trimErr < VERY_TIGHT ? 'bad' : 'warn';
}

/** Where the bar's pointer stands, % of its width. */
export function trimPlace(error: number): number {
  return interp(ERRORS, PLACES, error);
}

/** The key of the word for it. */
export function trimWord({ irons, trim }: TrimState): string {
  if (irons) return 'irons';
  return { good: 'trimGood', luff: 'trimLuff', tight: 'trimTight' }[trim];
}
