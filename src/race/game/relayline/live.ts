import { clamp } from '#base/numbers';
import type { Race } from '#race/sim/race';
import type { Course } from '#race/sim/types';
import { pack } from '#race/wire/boatstate';
import { courseMsg } from '#race/wire/course';
import {
  COLOUR_COUNT,
  type FROM_RELAY,
  type FromRelay,
  type MessageOf,
  MOST_TURNS,
  PROTOCOL,
  type RoomInfo,
  type RoomWishes,
  SIGNAL_COUNT,
} from '#race/wire/messages';
import { ENV_RE } from '#race/wire/rooms';
import { RelayClock } from './clock';
import { relayHello } from './hello';
import { Line, type Welcome } from './line';
import { type Handler, Listeners } from './listeners';
import { relayTicket } from './ticket';
import { powToken } from './token';

type Heard<Kind extends keyof typeof FROM_RELAY> = MessageOf<typeof FROM_RELAY, Kind>;

export interface LiveEvents {
  /** The relay has let the player in, for the first time or after a lost line. */
  welcome: Welcome;
  full: Heard<'full'>;
  room: RoomInfo;
  /** Boats' states, each behind its boat's id. */
  states: number[][];
  fin: Heard<'fin'>;
  nf: Heard<'nf'>;
  sig: Heard<'sig'>;
  left: Heard<'left'>;
  results: Heard<'results'>;
  err: Heard<'err'>;
  /** The line broke in a race, and is tried again. */
  reconnecting: null;
  resumed: Welcome;
  close: { code: number };
}

const OPENING_MS = 10_000;
/** The relay keeps a lost boat a little longer. */
const RESUME_MS = 9000;
const RETRY_MS = 900;
/** Told to listeners when a lost line could not be taken up again. */
const GAVE_UP = 4000;

const HZ = { least: 2, most: 20, usual: 10 };
/** Frames come a little early now and then. */
const EARLY_MS = 4;
const SAILORS_MS = 200;

/** The page's place on the relay: its rooms, and the race in them. */
export class Live {
  /** This page's player on the relay. */
  id = 0;
  room: RoomInfo | null = null;
  /** States a second that the relay wants. */
  hz = HZ.usual;
  /** The relay's key for taking a lost line up again. */
  rk: string | null = null;
  /** Why the relay let nobody in. */
  full: Heard<'full'> | null = null;
  /** It was closed for good, and no line is tried again. */
  closed = false;

  private readonly sail: string;
  private readonly col: number;
  private readonly clock = new RelayClock();
  private readonly listeners = new Listeners<LiveEvents>();
  private line: Line | null = null;
  private takesEnv = false;
  private sentState = Number.NEGATIVE_INFINITY;
  private sentSailors = Number.NEGATIVE_INFINITY;
  private coursesOf = '';
  /** The player has left the room: what the relay still says of it is ignored. */
  private hasLeft = false;

  constructor(
    private readonly url: string,
    player: { sail: string; col: number },
  ) {
    this.sail = player.sail.replace(/\D/g, '').slice(0, 4) || '7';
    this.col = clamp(Math.trunc(player.col), 0, COLOUR_COUNT - 1) || 0;
  }

  get isOpen(): boolean {
    return this.line?.isOpen ?? false;
  }

  get inRace(): boolean {
    return this.rk !== null && this.room !== null && this.room.state !== 'lobby';
  }

  on<Name extends keyof LiveEvents>(name: Name, handler: Handler<LiveEvents[Name]>): this {
    this.listeners.add(name, handler);
    return this;
  }

  /** Rejects with an error that has a `Refusal` for its message. */
  async open(): Promise<Welcome> {
    this.takesEnv = (await relayHello()).anon_full;
    try {
      return await this.connect({ pow: await powToken() }, OPENING_MS);
    } catch (error) {
      if ((error as Error).message !== 'pow') throw error;
      // A relay that was restarted refuses the proofs of work from before.
      return this.connect({ pow: await powToken(true) }, OPENING_MS);
    }
  }

  /** The relay's clock, epoch ms; null until it has told. */
  serverNow(): number | null {
    const { offset } = this.clock;
    return offset === null ? null : performance.now() + offset;
  }

  create({ env, ...wishes }: RoomWishes): void {
    this.hasLeft = false;
    const hasEnv = this.takesEnv && env && ENV_RE.test(env);
    this.line?.send({ t: 'create', ...wishes, ...(hasEnv && { env }) });
  }

  join(code: string): void {
    this.hasLeft = false;
    this.line?.send({ t: 'join', code });
  }

  quick({ venue, cls }: Pick<RoomWishes, 'venue' | 'cls'>): void {
    this.hasLeft = false;
    this.line?.send({ t: 'quick', venue, cls });
  }

  start(): void {
    this.line?.send({ t: 'start' });
  }

  leave(): void {
    this.line?.send({ t: 'leave' });
    this.hasLeft = true;
    this.room = null;
  }

  signal(i: number): void {
    if (Number.isInteger(i) && i >= 0 && i < SIGNAL_COUNT) this.line?.send({ t: 'sig', i });
  }

  /** Tells the relay what the boats sail round; once for each race. */
  sendCourse(course: Course, raceKey: string, env?: string | null): void {
    if (raceKey === this.coursesOf || !this.isOpen) return;
    this.coursesOf = raceKey;
    this.line?.send({ t: 'course', ...courseMsg(course), ...(this.takesEnv && env && { env }) });
  }

  /** Every frame; most are too early for the next state. */
  sendState({ me, t }: Race): void {
    const now = performance.now();
    if (now - this.sentState < 1000 / this.hz - EARLY_MS) return;
    this.sentState = now;
    this.line?.send({ t: 's', d: pack(me, t) });
  }

  /** Every frame of the page that sails the room's computer sailors. */
  sendAi({ boats, t }: Race): void {
    const now = performance.now();
    if (now - this.sentSailors < SAILORS_MS - EARLY_MS) return;
    const sailors = boats.filter(({ kind, slot }) => kind === 'ai' && slot);
    if (!sailors.length) return;
    this.sentSailors = now;
    const d = sailors.map((boat) => [boat.slot!, ...pack(boat, t).slice(1)]);
    this.line?.send({ t: 'a', rt: Math.round(1000 * t), d });
  }

  /** The player has finished, or the computer sailor of a slot. */
  finish(raceSeconds: number, turnsNotDone: number, slot?: number): void {
    const pen = clamp(Math.trunc(turnsNotDone), 0, MOST_TURNS);
    this.line?.send({ t: 'fin', rt: Math.round(1000 * raceSeconds), pen, ...(slot && { slot }) });
  }

  close(): void {
    this.closed = true;
    this.line?.close();
  }

  private connect({ rk, pow }: { rk?: string; pow?: string | null }, patienceMs: number): Promise<Welcome> {
    const { sail, col } = this;
    const acct = relayTicket();
    const line = new Line(this.url, {
      heard: (message) => this.hear(message),
      broke: (event) => this.broke(event),
    });
    this.line = line;
    const proof = { ...(rk && { rk }), ...(pow && { pow }), ...(acct && { acct }) };
    return line.greet({ t: 'hello', v: PROTOCOL, sail, col, ...proof }, patienceMs);
  }

  private hear(message: FromRelay): void {
    switch (message.t) {
      case 'welcome':
        this.id = message.id;
        this.rk = message.rk ?? null;
        this.hz = clamp(message.hz || HZ.usual, HZ.least, HZ.most);
        break;
      case 'pong':
        this.clock.take(message.c, message.s, performance.now());
        return;
      case 'room':
        if (this.hasLeft) return;
        this.room = message;
        break;
      case 'full':
        this.full = message;
        break;
      case 'S':
        this.listeners.fire('states', message.d);
        return;
      case 'hi':
        return;
    }
    this.listeners.fire(message.t, message as never);
  }

  private broke(event: { code: number }): void {
    if (this.closed) return;
    if (this.inRace) void this.resume(this.rk!);
    else this.listeners.fire('close', event);
  }

  private async resume(rk: string): Promise<void> {
    const until = performance.now() + RESUME_MS;
    this.listeners.fire('reconnecting', null);
    while (!this.closed && performance.now() < until) {
      await new Promise((done) => setTimeout(done, RETRY_MS));
      if (this.closed) return;
      const patienceMs = Math.max(RETRY_MS, until - performance.now());
      const welcome = await this.connect({ rk }, patienceMs).catch(() => null);
      if (welcome?.resumed) {
        // The player left while the line was down, and the relay does not know yet.
        if (this.hasLeft) this.leave();
        else this.listeners.fire('resumed', welcome);
        return;
      }
      // The race went on without this boat.
      if (welcome) break;
    }
    if (this.closed) return;
    this.close();
    this.listeners.fire('close', { code: GAVE_UP });
  }
}
