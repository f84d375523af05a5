/*
 * Sorts what players say: wishes to get into or out of a room are dealt with here, the rest goes
 * to the room that the player is in. Creating, joining and quick matches each yield a room first,
 * then one shared step moves the player into it. A regular tick lets the rooms advance and drops
 * those that are over.
 */
import { randomInt } from 'node:crypto';
import type { RoomWishes, ToRelay } from '#race/wire/messages';
import { CODE_ALPHABET, CODE_LENGTH } from '#race/wire/rooms';
import { Allowance } from './allowance';
import type { Player } from './player';
import { Refused } from './refused';
import { Room, type RoomTimes } from './room';

const MOST_ROOMS = 100;
/** Wrong codes from one network address: typing goes wrong now and then, trying them out must take years. */
const GUESSES = { most: 10, second: 1 };
/** What a quick match sails. */
const QUICK = { fmt: 'quick', seq: 30, ai: 3, level: 'medium' } as const;

/** All rooms of the relay, by their codes. */
export class Rooms {
  private readonly open = new Map<string, Room>();
  private readonly guesses = new Map<string, Allowance>();

  constructor(private readonly times: RoomTimes) {}

  hear(player: Player, message: ToRelay, now: number): void {
    switch (message.t) {
      case 'create':
        this.enter(player, this.make(message, null), now);
        break;
      case 'join':
        this.enter(player, this.find(message.code, player.address, now), now);
        break;
      case 'quick':
        this.enter(player, this.quickMatch(message, now), now);
        break;
      case 'leave':
        this.leave(player, now);
        break;
      default:
        player.room?.hear(player, message, now);
    }
  }

  leave(player: Player, now: number): void {
    const { room } = player;
    room?.leave(player, now);
    if (room) this.closeEmpty(room, now);
  }

  tick(now: number): void {
    for (const room of this.open.values()) {
      try {
        room.tick(now);
        this.closeEmpty(room, now);
      } catch (error) {
        // One room's trouble must not end the others.
        console.error(error);
        this.open.delete(room.code);
        for (const player of room.players) player.socket.terminate();
      }
    }
  }

  private enter(player: Player, room: Room, now: number): void {
    // Without this, a player who asks for the same room again would be listed in it twice.
    if (player.room === room) return;
    const { room: before } = player;
    // First the new one, which may refuse.
    room.enter(player);
    before?.leave(player, now);
    // Leaving the old room has just set this to null, after the new one had set it.
    player.room = room;
    if (before) this.closeEmpty(before, now);
  }

  private find(code: string, address: string, now: number): Room {
    for (const [from, guesses] of this.guesses) if (guesses.isWhole(now)) this.guesses.delete(from);
    const guesses = this.guesses.get(address) ?? new Allowance(GUESSES.most, GUESSES.second);
    // Comes before the code is looked up, so even a right code is refused once the guesses are
    // used up; only a wrong one costs a guess.
    if (guesses.isUsedUp(now)) throw new Refused('limit_codes');
    const room = this.open.get(code);
    if (room) return room;
    guesses.take(now);
    this.guesses.set(address, guesses);
    throw new Refused('no_room');
  }

  private quickMatch(wishes: Pick<RoomWishes, 'venue' | 'cls'>, now: number): Room {
    // This can be the match that the player is in already; entering it again changes nothing.
    for (const room of this.open.values()) if (room.suits(wishes)) return room;
    const { venue, cls } = wishes;
    return this.make({ venue, cls, ...QUICK }, Math.round(now + this.times.gatherMs));
  }

  private make(wishes: RoomWishes, startAt: number | null): Room {
    // With 100 rooms open, an empty one must give way, or the wish is refused here while the
    // player still has the old room.
    if (this.open.size >= MOST_ROOMS) this.closeHeld();
    let code: string;
    do
      code = Array.from({ length: CODE_LENGTH }, () => CODE_ALPHABET[randomInt(CODE_ALPHABET.length)]).join(
        '',
      );
    while (this.open.has(code));
    const room = new Room(code, wishes, this.times, startAt);
    this.open.set(code, room);
    return room;
  }

  /**
   * Having no players is not enough: after a line is lost in a lobby that its maker starts, the
   * code stays good for heldMs, 600,000 ms by the relay's own times, and a later tick removes the
   * room.
   */
  private closeEmpty(room: Room, now: number): void {
    if (room.isOver(now)) this.open.delete(room.code);
  }

  /** Makes place for a new room by closing one that all players have left, though they might have come back to it. */
  private closeHeld(): void {
    // A Map keeps the order of insertion, so the oldest of the empty rooms goes.
    const held = [...this.open.values()].find(({ players }) => !players.length);
    if (!held) throw new Refused('limit_rooms');
    this.open.delete(held.code);
  }
}
