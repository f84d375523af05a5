import { angDiff } from '#base/geo';
import { bearing, dirOf } from '../angles';
import type { BoatState, Pair } from '../types';

/** Below this apparent wind (m/s) its direction means nothing. */
const CALM = 0.05;

const scratchHeading: Pair = [0, 0];
const scratchWind: Pair = [0, 0];

/** The wind felt on board: the true wind and the boat's own speed along its heading; leeway is left out. */
export function apparentWind(
  { hdg, v, twd, tws }: Pick<BoatState, 'hdg' | 'v' | 'twd' | 'tws'>,
  result: Pick<BoatState, 'twa' | 'awa' | 'aws'>,
): void {
  const [headX, headZ] = dirOf(hdg, scratchHeading);
  const [windX, windZ] = dirOf(twd, scratchWind);
  const x = windX * tws + headX * v;
  const z = windZ * tws + headZ * v;
  result.twa = angDiff(hdg, twd);
  result.aws = Math.sqrt(x * x + z * z);
  result.awa = result.aws > CALM ? angDiff(hdg, bearing(x, z)) : result.twa;
}
