import { angDiff } from '#base/geo';
import { bearing, dirOf } from '#race/sim/angles';
import type { Race } from '#race/sim/race';
import type { BoatState, Pair, WindSample } from '#race/sim/types';

/** In a gust already, nobody wants to hear of the next one. */
const IN_GUST = 0.12;
const WORTH_TELLING = 0.14;
const LOOK = { radius: 260, most: 16 };
/** Speed of the gusts against the wind's. */
const DRIFT = 0.75;
/** A gust is coming when its middle is upwind by this share of its radius or more, and its edge passes this near, m. */
const BESIDE = 0.6;
const NEAR_MISS = 20;
const SOON_S = 20;

const scratchWind: WindSample = { twd: 0, tws: 0, gust: 0 };
const scratchUp: Pair = [0, 0];

/** The side that a gust will soon come from: −1 left, +1 right, 0 for none. */
export function gustComing({ wind, t }: Race, { x, z, hdg }: BoatState): -1 | 0 | 1 {
  if (wind.at(x, z, t, scratchWind).gust > IN_GUST) return 0;
  const up = dirOf(wind.twd0, scratchUp);
  const drift = DRIFT * wind.tws0;
  for (const patch of wind.patchesNear(x, z, t, LOOK.radius, LOOK.most)) {
    if (patch.s < WORTH_TELLING) continue;
    const [east, south] = [patch.x - x, patch.z - z];
    const upwind = east * up[0] + south * up[1];
    const across = south * up[0] - east * up[1];
    const arrival = (upwind - patch.r) / drift;
    if (upwind < BESIDE * patch.r || Math.abs(across) > patch.r + NEAR_MISS) continue;
    if (arrival < 0 || arrival > SOON_S) continue;
    return angDiff(hdg, bearing(east, south)) < 0 ? -1 : 1;
  }
  return 0;
}
