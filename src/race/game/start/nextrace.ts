import { dailySeed, dayKey } from '#race/sim/daily';
import type { Game } from '../game';
import type { GamePrefs } from '../prefs';

/** The seed of the next solo race: the address's, a friend's, or everybody's of this day. */
export function seedFor({ address, friend, prefs }: Game): number {
  if (address.seed !== null) return address.seed;
  if (friend) return friend.seed;
  return dailySeed(dayKey(), prefs.mode === 'custom' ? `${prefs.venue}:mine` : prefs.venue);
}

/** 0 for a quick race, else its laps. */
export function lapCode({ mode, len, laps }: GamePrefs): 0 | 1 | 2 {
  const isRace = mode === 'daily' || mode === 'custom';
  return isRace && len === 'full' ? laps : 0;
}

/** The player's own wind, where a race can have one; null is the seed's. */
export function windFor({ mode, wind }: GamePrefs): string | null {
  return mode === 'daily' ? null : wind;
}

export function todFor({ mode, tod }: GamePrefs): GamePrefs['tod'] {
  return mode === 'daily' ? null : tod;
}
