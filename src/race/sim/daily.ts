import { subSeed } from '#base/rng';

/** The day by which everybody sails the same race: the calendar day in UTC, as "2025-07-01". */
export function dayKey(date = new Date()): string {
  return date.toISOString().slice(0, 10);
}

/** A day's seed for one purpose: a venue, or a recorded session. */
export function dailySeed(day: string, text: string): number {
  return subSeed(subSeed(0, day), text);
}
