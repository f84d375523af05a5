import type { FleetBoat } from '#world/fleet/boats';
import type { Tails, TrackHit } from '../tails';
import { nearestOnTrack } from '../tails/nearest';
import type { MapGround, MapHit } from './types';

/** A boat can be tapped this far from its arrow's middle, px. */
const BOAT_PX = 24;
/** Points of a boat's tail to look at. */
const TAIL_POINTS = 400;

/** The boat at a point; of several, the one whose arrow is nearest. */
export function hitAt(hits: readonly MapHit[], x: number, y: number): MapHit | null {
  let best: MapHit | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const hit of hits) {
    const distance = Math.hypot(x - hit.x, y - hit.y);
    if (distance < least && (distance <= BOAT_PX || isInLabel(hit, x, y))) {
      best = hit;
      least = distance;
    }
  }
  return best;
}

/** The drawn tail that passes nearest to a point. */
export function trackAt(
  boats: Iterable<FleetBoat>,
  tails: Pick<Tails, 'eachPoint'>,
  { cx, cz, mpp, w, h }: MapGround,
  x: number,
  y: number,
  t: number,
  maxPx: number,
): TrackHit | null {
  let best: TrackHit | null = null;
  for (const { visible, info } of boats) {
    if (!visible) continue;
    const points: number[] = [];
    tails.eachPoint(info.id, t, TAIL_POINTS, (px, pz, _age, _index, _isNow, _isHead, moment) => {
      points.push((px - cx) / mpp + w / 2, (pz - cz) / mpp + h / 2, moment);
    });
    const hit = nearestOnTrack(points, x, y, maxPx);
    if (hit && (!best || hit.d < best.d)) best = { id: info.id, ...hit };
  }
  return best;
}

function isInLabel({ r }: MapHit, x: number, y: number): boolean {
  return r !== null && x >= r[0] && x <= r[2] && y >= r[1] && y <= r[3];
}
