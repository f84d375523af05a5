import { wrap360 } from '#base/geo';
import { speedFactor } from '#base/units';
import type { BoatState } from '#race/sim/types';
import { compass8 } from '../phone/format';

interface WindFigures {
  /** Knots without the gust, and with it; null without one. */
  base: number;
  gust: number | null;
  /** Whole degrees, and the name of the point of the compass that it blows from. */
  from: number;
  point: string;
  twa: number;
  awa: number;
}

const KNOTS = speedFactor('kn');
/** A gust is told apart from here on. */
const FELT_GUST = 0.08;

/** The wind at the player's boat. `tws` includes the gust (by its share `gust`) and the loss in dirty air: `base` is
 *  without either. */
export function windFigures({ tws, twd, twa, awa, shadow = 0 }: BoatState, gust: number): WindFigures {
  const isGusting = gust > FELT_GUST;
  const steady = tws / (1 + Math.max(0, gust)) / (1 - shadow || 1);
  return {
    base: knots(isGusting ? steady : tws),
    gust: isGusting ? knots(tws) : null,
    from: wrap360(Math.round(twd)),
    point: compass8(twd),
    twa: Math.round(Math.abs(twa)),
    awa: Math.round(Math.abs(awa)),
  };
}

function knots(mps: number): number {
  return Math.round(mps * KNOTS);
}
