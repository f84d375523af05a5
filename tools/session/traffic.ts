import { angDiff, clamp } from '#base/geo';
import type { Hull, Order } from './helm';
import { bearing } from './way';

/** A craft as the others have to reckon with it. */
export interface Neighbour {
  hull: Hull;
  length: number;
  /** +1 with the wind from starboard; 0 for craft that keep clear of nobody and move for nobody. */
  tack: 1 | -1 | 0;
}

const LOOKOUT_M = 7;

/** Lets a boat that has to keep clear turn off and slow down in time. */
export function keepClear(me: Neighbour, others: Neighbour[], order: Order): Order {
  let { heading, power } = order;
  for (const other of others) {
    // A mark is rounded close by: `separate` alone keeps hulls off it.
    if (other === me || other.length < 2) continue;
    const reach = LOOKOUT_M + other.length;
    const away = Math.hypot(other.hull.x - me.hull.x, other.hull.z - me.hull.z);
    if (away > reach) continue;
    const side = angDiff(me.hull.heading, bearing(me.hull, other.hull));
    if (Math.abs(side) > 70 || (me.tack === 1 && other.tack === -1)) continue;
    const closeness = 1 - away / reach;
    heading -= (side < 0 ? -1 : 1) * 34 * closeness;
    if (Math.abs(side) < 35) power *= 1 - 0.6 * closeness;
  }
  return { heading, power };
}

/** Nobody sails through anybody: hulls that come too near slide apart at walking pace. */
export function separate(fleet: Neighbour[], dt: number): void {
  for (let i = 0; i < fleet.length; i++) {
    const a = fleet[i]!;
    for (let j = i + 1; j < fleet.length; j++) {
      const b = fleet[j]!;
      const room = (a.length + b.length) / 2 + 0.7;
      const dx = b.hull.x - a.hull.x;
      const dz = b.hull.z - a.hull.z;
      if (Math.abs(dx) > room || Math.abs(dz) > room) continue;
      const away = Math.hypot(dx, dz) || 0.01;
      if (away >= room) continue;
      const slide = clamp((room - away) * 0.9, 0, 0.9) * dt;
      const moves = (a.tack === 0 ? 0 : 1) + (b.tack === 0 ? 0 : 1);
      if (!moves) continue;
      const step = (slide * 2) / moves / away;
      if (a.tack !== 0) {
        a.hull.x -= dx * step;
        a.hull.z -= dz * step;
      }
      if (b.tack !== 0) {
        b.hull.x += dx * step;
        b.hull.z += dz * step;
      }
    }
  }
}
