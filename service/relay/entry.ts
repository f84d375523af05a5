import { PENALTY_S } from '#race/sim/constants';
import type { FromRelay, ResultRow } from '#race/wire/messages';
import type { Umpire } from './umpire';
import type { Wake } from './wake';

/** A boat in a race. */
export interface Entry {
  /** A player's, or a computer sailor's slot below zero. */
  readonly id: number;
  readonly sail: string;
  readonly wake: Wake;
  umpire: Umpire | null;
  /** What its screen says of its finish, and when that came, race seconds. */
  claim: { rt: number; pen: number; at: number } | null;
  /** When the relay saw it finish, race seconds. */
  seenAt: number | null;
  outcome: Outcome | null;
  hasLeft: boolean;
}

/** The word on a boat's finish, or why it does not count. */
export type Outcome = Extract<FromRelay, { t: 'fin' | 'nf' }>;

/** Best first; those without a counted finish last. */
export function resultsOf(entries: readonly Entry[]): ResultRow[] {
  return entries
    .filter(({ id, hasLeft, outcome }) => id > 0 || !hasLeft || outcome)
    .map(({ id, sail, wake, outcome }): ResultRow => {
      const { rt, pen } = outcome?.t === 'fin' ? outcome : { rt: null, pen: 0 };
      return { id, sail, ai: id < 0, rt, pen, flag: wake.isFlagged };
    })
    .sort((one, other) => scoreOf(one) - scoreOf(other) || 0);
}

function scoreOf({ rt, pen }: ResultRow): number {
  return typeof rt === 'number' ? rt + 1000 * PENALTY_S * pen : Number.POSITIVE_INFINITY;
}
