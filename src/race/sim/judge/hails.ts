/*
 * Answers a hail from the player with `hailReply` events, one from each computer boat in earshot
 * that is still racing, or a single one from nobody. Replies rest on `rightOfWay` plus the
 * `pairRoom` and `lastFoulOn` entries that the judge keeps. Agreeing to yield also sets the boat's
 * `hailUntil`.
 */
import type { Race } from '../race';
import type { RaceBoat, RightOfWay } from '../types';
import { isNear, rightOfWay } from './rules';

export type PlayerHail = 'starboard' | 'room' | 'protest';

const HAIL = {
  /** Hull lengths within which a boat hears. */
  reach: 7,
  /** Seconds that a boat gives a hailing one a wider berth. */
  berth: 5,
  /** Seconds for which a foul can be protested. */
  protest: 25,
};

/** The computer sailors nearby answer the player. */
export function hail(race: Race, kind: PlayerHail): void {
  const { boats, me, cls } = race;
  const reach = HAIL.reach * cls.length;
  let heard = false;
  for (const boat of boats) {
    if (boat.kind !== 'ai' || boat.p.finished !== null || !isNear(boat.st, me.st, reach)) continue;
    heard = true;
    race.emit('hailReply', boat, { reply: answer(race, boat, kind), hail: kind });
  }
  if (!heard) race.emit('hailReply', null, { reply: 'reply_nobody', hail: kind });
}

function answer(race: Race, boat: RaceBoat, kind: PlayerHail): string {
  const { me, pairRoom } = race;
  // The judge stores room under both orders of the two ids, so either order finds it; no entry
  // means no room.
  const room = pairRoom.get(`${boat.id}|${me.id}`) ?? null;
  const row = rightOfWay(race.rb(boat), race.rb(me), { room });
  if (kind === 'protest') return answerProtest(race, boat, row);
  // Giving way under any rule grants room, but `starboard` moves only a boat on port: a windward
  // boat that must yield still answers `reply_hold`.
  const yields = row.giveWay === boat.id && (kind === 'room' || row.rule === 'port');
  if (yields && boat.ai) boat.ai.hailUntil = race.t + HAIL.berth;
  if (kind === 'room') return yields ? 'reply_room' : 'reply_noRoom';
  return yields ? 'reply_behind' : 'reply_hold';
}

function answerProtest({ lastFoulOn, t, me }: Race, boat: RaceBoat, row: RightOfWay): string {
  const fouled = lastFoulOn.get(boat.id);
  if (fouled !== undefined && t - fouled < HAIL.protest) return boat.pen ? 'reply_turning' : 'reply_done';
  return row.giveWay === me.id ? 'reply_youFouled' : 'reply_noFoul';
}
