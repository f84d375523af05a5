import { inPlay, isJudged } from '#race/sim/judge';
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
  const { boats, views, me, course, wind, pairRoom } = race;
  const mine = views[boats.indexOf(me)];
  if (!mine) return null;
  const leg = course.legs[Math.min(me.p.leg, course.legs.length - 1)];
  return {
    me: mine,
    others: views.filter((_, i) => boats[i] && boats[i] !== me && isJudged(boats[i])),
    marks: race.markList().filter((mark) => leg && inPlay(mark, leg, me, course.generic)),
    roomOf: (one, other) => pairRoom.get(`${one}|${other}`) ?? null,
    tws: me.st.tws || wind.tws0,
  };
}
