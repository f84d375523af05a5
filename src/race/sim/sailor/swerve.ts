import type { RuleBoat } from '../types';
import { approachOf, gapAfter } from './approach';
import { apart, distanceTo } from './heading';

/** Hulls closer than this touch, m. */
export const TOUCH = 0.4;

/** Degrees between two headings tried, how many each way, and how far inside close-hauled is still sailed. */
const SWERVE = { step: 8, steps: 8, pinch: 2, leastV: 0.6 };

/**
 * Other boats that a swerve must not hit: seconds and hull lengths looked at, and the share of the gap that a
 * hit leaves as room.
 */
const BYSTANDER = { seconds: 4, hulls: 3, share: 0.1 };

/** The boat to avoid, with everybody else around. */
export interface Traffic {
  me: RuleBoat;
  other: RuleBoat;
  others: readonly RuleBoat[];
  /** Seconds looked ahead. */
  look: number;
  /** Closest approach that is safe, m. */
  safe: number;
}

/** The least swerve that passes safely, or whatever passes farthest off, the wanted heading included. */
export function clearHeading(
  traffic: Traffic,
  wanted: number,
  firstWay: 1 | -1,
  twd: number,
  up: number,
): number {
  const { safe } = traffic;
  let best = wanted;
  let mostRoom = roomOn(wanted, traffic, 0);
  for (let way = 0; way < 2; way++) {
    const turn = way === 0 ? firstWay : -firstWay;
    for (let i = 1; i <= SWERVE.steps; i++) {
      const heading = wanted + turn * i * SWERVE.step;
      if (apart(heading, twd) < up - SWERVE.pinch) continue;
      const room = roomOn(heading, traffic, Math.min(safe, mostRoom));
      if (room > safe) return heading;
      if (room <= mostRoom) continue;
      mostRoom = room;
      best = heading;
    }
  }
  return best;
}

/**
 * Metres by which a heading passes the boat to avoid; next to none when it runs into any boat at all. Looks no
 * further once there is no more than `least`.
 */
function roomOn(heading: number, { me, other, others, look }: Traffic, least: number): number {
  const v = Math.max(SWERVE.leastV, me.v);
  let room = approachOf(me, heading, v, other, look).cpa;
  if (room <= least) return room;
  const soon = Math.min(look, BYSTANDER.seconds);
  for (const boat of others) {
    const reach = BYSTANDER.hulls * me.length + soon * (v + boat.v);
    if (distanceTo(me, boat.x, boat.z) > reach) continue;
    const { tmin, cpa } = approachOf(me, heading, v, boat, soon);
    if (cpa > me.length + me.beam + TOUCH) continue;
    const gap = gapAfter(tmin, me, heading, v, boat);
    if (gap < me.beam + TOUCH) room = Math.min(room, BYSTANDER.share * gap);
  }
  return room;
}
