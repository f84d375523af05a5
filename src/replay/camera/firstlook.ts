import type { ReplayPage } from '../page';

/** Whoever watches from the coach's boat came to see the others: turns the first look toward the nearest of them. */
export function lookAtFleet({ cameras, tracks, roster, my, clock }: ReplayPage): void {
  const from = tracks.sample(my.id, clock.t);
  const heading = from?.hdg ?? from?.cog;
  if (!from || heading == null) return;
  let east = 0;
  let south = 0;
  for (const { id, role } of roster) {
    const boat = role === 'sailor' && id !== my.id && tracks.sample(id, clock.t);
    if (!boat) continue;
    const dx = boat.x - from.x;
    const dz = boat.z - from.z;
    const weight = 1 / Math.max(1, Math.hypot(dx, dz)) ** 3;
    east += dx * weight;
    south += dz * weight;
  }
  if (east || south) cameras.chase.yaw = (heading * Math.PI) / 180 - Math.atan2(east, -south);
}
