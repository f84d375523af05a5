import { DT } from '#race/sim/constants';
import type { Race } from '#race/sim/race';
import { unpack } from '#race/wire/boatstate';
import type { ResultRow, RoomInfo } from '#race/wire/messages';
import type { Live, LiveEvents } from '../relayline/live';
import { Steps } from '../steps';
import { remoteBoat, shownSail } from './plan';

/** Remote boats are drawn so far in the past, in batches of states, and at least so many seconds. */
const DELAY = { batches: 1.5, least: 0.15 };
/** A hidden page catches up over several frames. */
const MOST_STEPS = 1200;

/** A race on the relay's clock, with boats in it that other screens sail. */
export class LiveRace {
  /** The relay's word on the player's finish. */
  official: LiveEvents['fin'] | null = null;
  /** Why the player's finish does not count. */
  notCounted: LiveEvents['nf']['why'] | null = null;
  results: ResultRow[] | null = null;
  /** The relay is gone for good: what it has not told by then stays unknown. */
  isLost = false;
  /** Seconds until the start sequence begins, while that is known and to come. */
  waitS: number | null = null;
  private readonly isHost: boolean;
  /** The player's number as the lobby showed it. */
  private readonly ownSail: string;
  private readonly waiting = new Steps();
  private readonly finishes = new Map<string, Parameters<Live['finish']>>();

  constructor(
    private readonly live: Live,
    readonly race: Race,
    private room: RoomInfo,
  ) {
    this.isHost = room.you === room.host;
    const own = room.boats.find(({ id }) => id === room.you);
    this.ownSail = own ? shownSail(room, own) : '';
    race.netDelay = Math.max(DELAY.least, DELAY.batches / live.hz);
    race.hold = true;
    this.tellCourse();
  }

  /** This player's id in the room. The line's own changes when the relay lets the page in as a stranger. */
  get myId(): number {
    return this.room.you;
  }

  get code(): string {
    return this.room.code;
  }

  /** The number that tells a boat apart from the others, also once it has left. */
  sailOf({ id, sail }: ResultRow): string {
    if (id === this.myId) return this.ownSail;
    return this.race.boats.find((boat) => boat.id === raceId(id))?.sail ?? sail ?? '';
  }

  /** One frame's worth: to where the relay's clock is. */
  sail(dt: number): void {
    const { race, live, room } = this;
    const now = live.serverNow();
    const target = now === null ? null : (now - (room.gun ?? now)) / 1000;
    race.hold = target === null || target < -race.seq;
    this.waitS = target !== null && race.hold ? -race.seq - target : null;
    if (race.hold) this.waiting.run(race, dt);
    else for (let steps = 0; steps < MOST_STEPS && race.t + DT <= target!; steps++) race.step();
    live.sendState(race);
    if (this.isHost) live.sendAi(race);
    this.tellFinishes();
  }

  /** The line is back: what could not be said meanwhile is said now. */
  catchUp(): void {
    this.tellCourse();
    for (const finish of this.finishes.values()) this.live.finish(...finish);
  }

  /** True when somebody came whom the picture does not show yet. */
  see(states: LiveEvents['states']): boolean {
    const { race, room } = this;
    let isNew = false;
    for (const state of states) {
      const [id, sample] = unpack(state);
      const boatId = this.boatOf(id);
      if (!boatId) continue;
      const newcomer = id > 0 && room.boats.find((boat) => boat.id === id);
      if (newcomer && race.addRemote(remoteBoat(room, newcomer))) isNew = true;
      race.pushRemote(boatId, sample);
    }
    return isNew;
  }

  /** The room has changed. */
  update(room: RoomInfo): void {
    this.room = room;
    const here = room.boats.map(({ id }) => `h${id}`);
    // The host's screen sails the computer sailors: when it leaves, they are gone, and the room has none any more.
    const hasSailors = room.ai > 0 || this.isHost;
    this.loseBoats((id) => (id.startsWith('h') ? !here.includes(id) : !hasSailors));
  }

  finish(fin: LiveEvents['fin']): void {
    if (fin.id === this.myId) this.official = fin;
    const boat = this.boatOf(fin.id);
    if (boat) this.race.remoteFinish(boat, fin.rt / 1000, fin.pen);
  }

  leave(id: number): void {
    this.race.remoteGone(`h${id}`);
  }

  /** The player sails on alone, by the clock as it was. */
  lose(): void {
    this.isLost = true;
    this.loseBoats(() => true);
  }

  /** The race's boat that the relay knows by an id, if another screen sails it. */
  private boatOf(id: number): string | null {
    return id === this.myId || (id < 0 && this.isHost) ? null : raceId(id);
  }

  private loseBoats(isLost: (id: string) => boolean): void {
    for (const { id, kind } of this.race.boats) if (kind === 'remote' && isLost(id)) this.race.remoteGone(id);
  }

  /** Of the boats that this screen sails. */
  private tellFinishes(): void {
    const { race, live, finishes } = this;
    for (const boat of race.boats) {
      if (boat.p.finished === null || finishes.has(boat.id) || !race.local(boat)) continue;
      finishes.set(boat.id, [boat.p.finished, boat.unserved, boat.slot]);
      live.finish(boat.p.finished, boat.unserved, boat.slot);
    }
  }

  private tellCourse(): void {
    const { code, gun, env } = this.room;
    this.live.sendCourse(this.race.course, `${code}:${gun}`, env);
  }
}

/** A boat's id in the race by its id on the relay; the player's own is another. */
function raceId(id: number): string {
  return id < 0 ? `ai${-id - 1}` : `h${id}`;
}
