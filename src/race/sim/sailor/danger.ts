import { rightOfWay } from '../judge';
import type { AiState, RightOfWay, RuleBoat } from '../types';
import { approachOf, gapAfter } from './approach';
import { distanceTo } from './heading';
import { TOUCH } from './swerve';

/** The id of the boat entitled to mark-room in a pair of boats, if either is. */
export type RoomOf = (idA: string, idB: string) => string | null;

export interface Danger {
  other: RuleBoat | null;
  /** Seconds to the closest approach. */
  tmin: number;
  /** This boat is the one to keep clear. */
  giveWay: boolean;
  rule: RightOfWay['rule'];
}

/**
 * A reach is `hulls` times both boats' lengths: boats within `seen` reaches are looked at, one already avoided
 * counts within `kept`.
 */
const REACH = { hulls: 2.5, seen: 2.4, kept: 1.6 };

/** How much wider a berth the player's hail gets. */
const HAILED = 1.6;

/** A boat that keeps clear goes on doing so for this long while the two still close on each other, s. */
const KEEP = { after: 1.5, closing: 0.1 };

/** Predicted gaps between hulls on the start line, m, and how soon a stand-on boat minds, s. */
const ON_LINE = { keep: 1, mine: 0.5, theirs: 0.25, soon: 1.2 };
/** Closest approaches in open water: lengths of both boats, hull lengths, and how soon, s. */
const OPEN = { mine: 0.75, theirs: 0.5, soon: 1.5 };

const scratchDanger: Danger = { other: null, tmin: 0, giveWay: false, rule: 'astern' };
const scratchRow: RightOfWay = { giveWay: '', standOn: '', rule: 'astern' };
const scratchRoom: { room: string | null } = { room: null };

/** The boat that will be too close soonest, within `look` seconds; good until the next call. */
export function worstDanger(
  ai: AiState,
  me: RuleBoat,
  others: readonly RuleBoat[],
  t: number,
  roomOf: RoomOf,
  start: boolean,
  look: number,
): Danger {
  const worst = scratchDanger;
  worst.other = null;
  for (const other of others) {
    const d = distanceTo(me, other.x, other.z);
    const reach = REACH.hulls * (me.length + other.length);
    if (d > REACH.seen * reach) continue;
    const { tmin, cpa, closing } = approachOf(me, me.hdg, me.v, other, look);
    const berth = start ? me.length + ON_LINE.keep : berthOf(ai, me, other, t);
    if (cpa >= berth && other.id !== ai.avoidId) continue;
    scratchRoom.room = roomOf(me.id, other.id);
    const { giveWay, rule } = rightOfWay(me, other, scratchRoom, scratchRow);
    const mine = giveWay === me.id;
    const inMind = mine && other.id === ai.avoidId && t < ai.avoidUntil + KEEP.after;
    const keep = inMind && closing < (start ? -KEEP.closing * d : 0) && d < REACH.kept * reach;
    const near = start
      ? tooCloseOnLine(me, other, tmin, mine, keep)
      : keep || (mine ? cpa < berth : tmin < OPEN.soon && cpa < OPEN.theirs * me.length + me.beam + TOUCH);
    if (!near || (worst.other && tmin >= worst.tmin)) continue;
    worst.other = other;
    worst.tmin = tmin;
    worst.giveWay = mine;
    worst.rule = rule;
  }
  return worst;
}

/** Boats lie close abeam there: only hulls that are about to meet count. */
function tooCloseOnLine(me: RuleBoat, other: RuleBoat, tmin: number, mine: boolean, keep: boolean): boolean {
  const gap = gapAfter(tmin, me, me.hdg, me.v, other);
  if (mine) return gap < (keep ? ON_LINE.keep : ON_LINE.mine);
  return tmin < ON_LINE.soon && gap < ON_LINE.theirs;
}

/**
 * How near a boat may pass before it matters: wide enough to keep clear of it, and wider than a stand-on boat
 * cares about.
 */
function berthOf(ai: AiState, me: RuleBoat, other: RuleBoat, t: number): number {
  const hailed = t < (ai.hailUntil ?? Number.NEGATIVE_INFINITY) ? HAILED : 1;
  return (OPEN.mine * (me.length + other.length) * ai.S.avoid + me.beam) * hailed;
}
