import { isJudged } from '#race/sim/judge';
import type { Race } from '#race/sim/race';
import type { RuleBoat, SolidMark } from '#race/sim/types';

/** Everything that the player's boat could run into. */
export interface Traffic {
  me: RuleBoat;
  others: readonly RuleBoat[];
  marks: readonly SolidMark[];
  /** The id of the boat entitled to mark-room in a pair, if either is. */
  roomOf(one: string, other: string): string | null;
  /** Wind speed, m/s. */
  tws: number;
}

/** What a race has around the player's boat now; null before its first step. */
export function trafficOf(race: Race): Traffic | null {
  const { boats, views, me, wind, pairRoom } = race;
  const mine = views[boats.indexOf(me)];
  if (!mine) return null;
  return {
    me: mine,
    others: views.filter((_, i) => boats[i] && boats[i] !== me && isJudged(boats[i])),
    // A hull is stopped by marks that the rules no longer count for it, too.
    marks: race.markList(),
    roomOf: (one, other) => pairRoom.get(`${one}|${other}`) ?? null,
    tws: me.st.tws || wind.tws0,
  };
}
