import { boatsInView } from '../clips/inview';
import type { Clip } from '../types';

/** The boats that a clip tells of, the one that filmed it first. */
export function boatsOf(clip: Clip): string[] {
  return [...new Set([...(clip.boat ? [clip.boat] : []), ...boatsInView(clip)])];
}

/** The next one, around the list's ends. */
export function boatBeside(boats: readonly string[], boat: string, direction: 1 | -1): string | null {
  const place = boats.indexOf(boat);
  if (place < 0) return boats.at(direction > 0 ? 0 : -1) ?? null;
  return boats[(place + direction + boats.length) % boats.length]!;
}
