import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { type FromRelay, type MessageOf, readMessage, TO_RELAY } from '#race/wire/messages';
import { addressOf } from './address';
import type { Pass } from './pass';
import { Player } from './player';
import { Refused } from './refused';
import type { RoomTimes } from './room';
import { Rooms } from './rooms';

/** States and batches a second. */
const HZ = 10;
const LARGEST_MESSAGE = 4096;
/** Of players at once: all, those without an account, and from one address. */
const MOST = { players: 400, guests: 300, address: 40 };
/** Of sockets at once: all, and from one address. When a club's network fails, its players' dead sockets still count for a
 *  while beside their new ones. */
const MOST_SOCKETS = { all: 1000, address: 100 };
/** Until a socket has said who it is. */
const GREETING_MS = 10_000;
const BEAT_MS = 5000;
/** Beats that a line may leave unanswered. */
const MOST_MISSED = 3;
const FULL_RETRY_S = 60;

const TIMES: RoomTimes = { leadMs: 10_000, gatherMs: 20_000, keptMs: 10_000, heldMs: 600_000 };

type Hello = MessageOf<typeof TO_RELAY, 'hello'>;

/** Passes on what the players of live rooms say to each other. */
export class Relay {
  private readonly server = new WebSocketServer({ noServer: true, maxPayload: LARGEST_MESSAGE });
  /** By their resume keys. */
  private readonly players = new Map<string, Player>();
  /** Every socket's address, also while it is silent. */
  private readonly sockets = new Map<Duplex, string>();
  private readonly rooms: Rooms;
  private readonly timers: NodeJS.Timeout[];
  private lastId = 0;

  constructor(
    private readonly pass: Pass,
    times: Partial<RoomTimes> = {},
    private readonly clock = steadyClock,
  ) {
    this.rooms = new Rooms({ ...TIMES, ...times });
    this.timers = [setInterval(() => this.tick(), 1000 / HZ), setInterval(() => this.beat(), BEAT_MS)];
    for (const timer of this.timers) timer.unref();
  }

  /** Takes over a request for a socket. */
  open(req: IncomingMessage, socket: Duplex, head: Buffer): void {
    const { sockets } = this;
    const address = addressOf(req);
    const neighbours = [...sockets.values()].filter((other) => other === address).length;
    if (sockets.size >= MOST_SOCKETS.all || neighbours >= MOST_SOCKETS.address) {
      socket.destroy();
      return;
    }
    sockets.set(socket, address);
    socket.once('close', () => sockets.delete(socket));
    this.server.handleUpgrade(req, socket, head, (line) => this.greet(line, address));
  }

  close(): void {
    this.timers.forEach(clearInterval);
    for (const line of this.server.clients) line.terminate();
  }

  private greet(line: WebSocket, address: string): void {
    // A line that fails also closes, and that is dealt with below; unheard, the error would end the process.
    line.on('error', () => {});
    const isFull = this.players.size >= MOST.players;
    say(line, { t: 'hi', full: isFull, anon: !isFull && this.guests >= MOST.guests });
    const patience = setTimeout(() => line.terminate(), GREETING_MS);
    line.once('close', () => clearTimeout(patience));
    line.once('message', (data) => {
      clearTimeout(patience);
      const message = readMessage(TO_RELAY, String(data));
      try {
        if (message?.t !== 'hello') throw new Refused('bad_msg');
        this.admit(line, message, address);
      } catch (error) {
        refuse(line, error);
        line.close();
      }
    });
  }

  private admit(line: WebSocket, hello: Hello, address: string): void {
    const known = this.players.get(hello.rk ?? '');
    const player = known ?? this.newcomer(line, hello, address);
    if (!player) return;
    // The old line may not have noticed yet that it is dead.
    if (known) known.socket.terminate();
    player.socket = line;
    player.lostAt = null;
    player.send({ t: 'welcome', id: player.id, rk: player.rk, hz: HZ, ...(known && { resumed: true }) });
    this.listen(player, line);
    if (known) known.room?.welcomeBack(known);
  }

  private newcomer(line: WebSocket, { sail, col, rk, pow, acct }: Hello, address: string): Player | null {
    const { pass, players } = this;
    // A key from before the relay was started again shows that its player was let in once.
    if (!pass.isResumeKey(rk ?? '') && !pass.isPaid(pow ?? '', address)) throw new Refused('pow');
    const isGuest = !pass.isPlayer(acct ?? '');
    const isFull = players.size >= MOST.players;
    if (isFull || (isGuest && this.guests >= MOST.guests)) {
      say(line, { t: 'full', retry: FULL_RETRY_S, why: isFull ? 'all' : 'anon' });
      line.close();
      return null;
    }
    if (this.count((one) => one.address === address) >= MOST.address) throw new Refused('limit_ip');
    const player = new Player(++this.lastId, pass.resumeKey(), sail, col, address, isGuest, line);
    players.set(player.rk, player);
    return player;
  }

  private listen(player: Player, line: WebSocket): void {
    line.on('message', (data) => {
      if (player.socket !== line) return;
      try {
        this.hear(player, String(data));
      } catch (error) {
        refuse(line, error);
      }
    });
    line.on('pong', () => {
      player.missed = 0;
    });
    line.once('close', () => {
      if (player.socket !== line) return;
      player.lostAt = this.clock();
      if (!player.room?.keeps(player, player.lostAt)) this.forget(player);
    });
  }

  private hear(player: Player, said: string): void {
    const now = this.clock();
    if (!player.mayTalk(now)) return;
    const message = readMessage(TO_RELAY, said);
    if (!message) throw new Refused('bad_msg');
    if (message.t === 'ping') player.send({ t: 'pong', c: message.c, s: now });
    else this.rooms.hear(player, message, now);
  }

  private tick(): void {
    const now = this.clock();
    this.rooms.tick(now);
    for (const player of this.players.values())
      if (player.lostAt !== null && !player.room) this.forget(player);
  }

  private beat(): void {
    for (const player of this.players.values()) {
      if (player.lostAt !== null) continue;
      if (player.missed++ >= MOST_MISSED) player.socket.terminate();
      else player.socket.ping();
    }
  }

  private forget(player: Player): void {
    player.room?.lose(player, this.clock());
    this.players.delete(player.rk);
  }

  private get guests(): number {
    return this.count(({ isGuest }) => isGuest);
  }

  private count(fits: (player: Player) => boolean): number {
    let count = 0;
    for (const player of this.players.values()) if (fits(player)) count++;
    return count;
  }
}

/** Epoch ms that never jump. */
function steadyClock(): number {
  return performance.timeOrigin + performance.now();
}

function refuse(line: WebSocket, error: unknown): void {
  if (error instanceof Refused) say(line, { t: 'err', e: error.code });
  else console.error(error);
}

function say(line: WebSocket, message: FromRelay): void {
  line.send(JSON.stringify(message));
}
