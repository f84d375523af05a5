import { wrap360 } from '#base/geo';
import { clamp, smooth } from '#base/numbers';
import { dirOf } from '../angles';
import { exp, pow } from '../exactmath';
import type { BoatState, Pair } from '../types';

/** The largest share of the wind that one boat's dirty air takes. */
const SHADOW_MAX = 0.32;
/** Length of the dirty air, in hull lengths. */
export const SHADOW_LEN = 7;

/** Apparent wind (m/s) below which a boat casts no shadow, and from which it casts a full one. */
const SHADOW_WIND = { none: 0.8, full: 3 };

const scratchAxis: Pair = [0, 0];

/** Compass direction in which a boat's dirty air leaves it: on along its apparent wind. */
export function shadowAxis(o: Pick<BoatState, 'hdg' | 'awa'>): number {
  return wrap360(o.hdg + (o.awa || 0) + 180);
}

/** The share of the wind that boat `o`, of hull length `hull`, takes at a point. */
export function shadowOf(
  o: Pick<BoatState, 'x' | 'z' | 'hdg' | 'awa' | 'aws' | 'capsized'>,
  hull: number,
  x: number,
  z: number,
): number {
  if (o.capsized > 0 || !(o.aws > SHADOW_WIND.none)) return 0;
  const reach = SHADOW_LEN * hull;
  const dx = x - o.x;
  const dz = z - o.z;
  if (dx * dx + dz * dz > 2 * reach * reach) return 0;
  const [ux, uz] = dirOf(shadowAxis(o), scratchAxis);
  const along = dx * ux + dz * uz;
  if (along <= 0 || along > reach) return 0;
  const aside = (dx * uz - dz * ux) / (0.6 * hull + 0.25 * along);
  const strength = SHADOW_MAX * clamp(o.aws / SHADOW_WIND.full, 0, 1);
  return strength * smooth(0, 0.6 * hull, along) * pow(1 - along / reach, 1.3) * exp(-aside * aside);
}
