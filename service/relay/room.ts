import { randomInt } from 'node:crypto';
import type { FromRelay, RoomInfo, RoomWishes, ToRelay } from '#race/wire/messages';
import { Committee } from './committee';
import type { Player } from './player';
import { Refused } from './refused';

const MOST_PLAYERS = 10;
/** Boats that a phone still draws well. */
const MOST_BOATS = 12;
const SIGNAL_MS = 1000;

export interface RoomTimes {
  /** For the screens to build the race in, before its start sequence, ms. */
  leadMs: number;
  /** From a quick match's first player to its start, ms. */
  gatherMs: number;
  /** A lost player's boat is kept so long, ms. */
  keptMs: number;
  /** A lobby's code stays good so long after the last player's line was lost, ms. */
  heldMs: number;
}

/** Players who sail one race together, from the lobby to the results. */
export class Room {
  readonly players: Player[] = [];
  private state: RoomInfo['state'] = 'lobby';
  private readonly seed = randomInt(2 ** 32);
  private host = 0;
  private ai: number;
  private fleet: number | undefined;
  private gun: number | undefined;
  private heldUntil = 0;
  private committee: Committee | null = null;
  /** The newest state of every boat since the last batch. */
  private readonly news = new Map<number, number[]>();

  constructor(
    readonly code: string,
    readonly wishes: RoomWishes,
    private readonly times: RoomTimes,
    /** When a quick match starts by itself, ms; null in a room that its maker starts. */
    private readonly startAt: number | null,
  ) {
    this.ai = wishes.ai;
  }

  /** A quick match that a newcomer of these wishes can still join. */
  suits({ venue, cls }: Pick<RoomWishes, 'venue' | 'cls'>): boolean {
    const { wishes, state, startAt, players } = this;
    const isOpen = startAt !== null && state === 'lobby' && players.length < MOST_PLAYERS;
    return isOpen && wishes.venue === venue && wishes.cls === cls;
  }

  enter(player: Player): void {
    if (this.state === 'racing') throw new Refused('started');
    if (this.players.length >= MOST_PLAYERS) throw new Refused('full');
    if (!this.players.length) this.host = player.id;
    this.players.push(player);
    player.room = this;
    this.committee?.enter(player.id, player.sail);
    this.announce();
  }

  leave(player: Player, now: number): void {
    this.players.splice(this.players.indexOf(player), 1);
    player.room = null;
    this.news.delete(player.id);
    this.committee?.leave(player.id, now);
    if (player.id === this.host) {
      // The host's screen sailed the race's computer sailors, so they leave too; a lobby gets another host, who can
      // start.
      if (this.committee) this.ai = 0;
      else this.host = this.players[0]?.id ?? 0;
    }
    this.announce();
  }

  /** A player's line is lost for good. Phones cut it when their player goes to send the room's code to friends. */
  lose(player: Player, now: number): void {
    this.leave(player, now);
    if (this.startAt === null && this.state === 'lobby') this.heldUntil = now + this.times.heldMs;
  }

  isOver(now: number): boolean {
    return !this.players.length && now >= this.heldUntil;
  }

  hear(player: Player, message: ToRelay, now: number): void {
    const { committee } = this;
    const { id } = player;
    const isHost = id === this.host;
    switch (message.t) {
      case 'start':
        if (!isHost || this.startAt !== null) throw new Refused('not_host');
        if (!committee) this.start(now);
        break;
      case 'sig':
        if (now - player.signalledAt < SIGNAL_MS) throw new Refused('rate');
        player.signalledAt = now;
        this.tell({ t: 'sig', id, i: message.i });
        break;
      case 'course':
        committee?.takeCourse(id, message, now);
        break;
      case 's':
        if (committee?.see(id, message.d, now)) this.news.set(id, [id, ...message.d]);
        break;
      case 'a':
        if (!isHost) break;
        for (const [slot, ...rest] of message.d) {
          const state = [message.rt, ...rest];
          if (committee?.see(-slot!, state, now)) this.news.set(-slot!, [-slot!, ...state]);
        }
        break;
      case 'fin':
        if (!message.slot) committee?.claim(id, message.rt, message.pen, now);
        else if (isHost) committee?.claim(-message.slot, message.rt, message.pen, now);
    }
  }

  /** A lost player's line is taken up again. */
  welcomeBack(player: Player): void {
    player.send(this.infoFor(player));
    this.committee?.brief(player.id);
  }

  /** Whether a player whose line is lost may still come back to its boat. */
  keeps({ lostAt }: Player, now: number): boolean {
    return lostAt === null || (this.committee !== null && now - lostAt < this.times.keptMs);
  }

  tick(now: number): void {
    for (const player of [...this.players]) if (!this.keeps(player, now)) this.leave(player, now);
    if (this.startAt !== null && now >= this.startAt && this.state === 'lobby') this.start(now);
    if (this.state === 'countdown' && now >= this.gun!) {
      this.state = 'racing';
      this.announce();
    }
    this.committee?.tick(now);
    if (!this.news.size) return;
    const batch = JSON.stringify({ t: 'S', d: [...this.news.values()] });
    this.news.clear();
    for (const player of this.players) player.sendPassing(batch);
  }

  private start(now: number): void {
    const { players, wishes, host, startAt } = this;
    this.state = 'countdown';
    this.ai = Math.min(this.ai, Math.max(0, MOST_BOATS - players.length));
    this.fleet = players.length + this.ai;
    this.gun = Math.round(now + this.times.leadMs + 1000 * wishes.seq);
    const { cls, seq } = wishes;
    const courseHost = startAt === null ? host : null;
    this.committee = new Committee(
      { cls, seq, gun: this.gun, ai: this.ai, host, courseHost },
      {
        tell: (message, only) => this.tell(message, only),
        expel: (id, when) => this.expel(id, when),
      },
    );
    for (const { id, sail } of players) this.committee.enter(id, sail);
    this.announce();
  }

  private expel(id: number, now: number): void {
    const player = this.players.find((one) => one.id === id);
    if (!player) return;
    this.leave(player, now);
    player.send({ t: 'err', e: 'course' });
  }

  private tell(message: FromRelay, only?: number): void {
    const text = JSON.stringify(message);
    for (const player of this.players) if (only === undefined || player.id === only) player.sendText(text);
  }

  private announce(): void {
    for (const player of this.players) player.send(this.infoFor(player));
  }

  private infoFor({ id }: Player): FromRelay {
    const { code, state, players, host, ai, fleet, seed, gun, wishes, startAt } = this;
    const { level, fmt, cls, venue, seq, env } = wishes;
    const boats = players.map(({ id, sail, col }) => ({ id, sail, col }));
    const race = { level, fmt, cls, venue, seq, env, seed, gun, fleet, ai };
    const quick = startAt !== null && { pub: true, startAt };
    return { t: 'room', code, state, boats, you: id, host, ...race, ...quick };
  }
}
