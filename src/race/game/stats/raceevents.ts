/*
 * Builds the fields of the events for a race's start and end from the race itself and from what
 * the caller measured. The numbers of an end are capped, and ids pass through `slug`, which makes
 * undefined of anything that isn't a short id; the outbox then leaves such a field out.
 */
import type { Race } from '#race/sim/race';
import { slug } from './facts';

/** How a race is sailed, in the statistics' words. */
export interface RaceStart {
  mode: string;
  venue: string;
  assist: string;
  level: string | undefined;
}

export interface RaceEnd {
  how: 'finished' | 'abandoned';
  /**
   * An abandoned race is "pre" while `t` is below `gunT`; at the gun itself it is already "race".
   */
  where: 'finished' | 'pre' | 'race';
  leg: number;
  /** Whole seconds on the player's clock. */
  dur: number;
  fouls: number;
  caps: number;
  mode: string;
  cls: string | undefined;
  venue: string | undefined;
  /**
   * Key presses, pointer and touch starts since the race began, at most a million.
   */
  inp: number;
}

const LONGEST_RACE_S = 7200;

export function raceStartFields({ boats, course, cls, seq }: Race, { venue, ...how }: RaceStart) {
  return {
    ...how,
    venue: slug(venue),
    cls: slug(cls.id),
    ai: boats.filter(({ kind, id }) => kind === 'ai' || id.startsWith('ai')).length,
    fmt: course.fmt === 'quick' ? 'quick' : 'full',
    laps: course.lapCode ?? course.laps,
    n: Math.min(30, boats.length),
    seq,
  };
}

export function raceEndFields(
  { me, t, gunT, cls }: Race,
  how: RaceEnd['how'],
  { mode, venue }: RaceStart,
  seconds: number,
  inputs: number,
): RaceEnd {
  return {
    how,
    where: how === 'finished' ? how : t < gunT ? 'pre' : 'race',
    leg: Math.min(20, me.p.leg),
    dur: Math.min(LONGEST_RACE_S, Math.floor(seconds)),
    fouls: Math.min(99, me.fouls),
    caps: Math.min(99, me.stats.capsizes),
    mode,
    cls: slug(cls.id),
    venue: slug(venue),
    inp: Math.min(1e6, inputs),
  };
}
