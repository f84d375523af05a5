import { WebSocket } from 'ws';
import type { FromRelay } from '#race/wire/messages';
import { Allowance } from './allowance';
import type { Room } from './room';

/** Messages a second, and as many at once as a line can have held back through a long stall. */
const FLOW = { second: 40, most: 500 };
/** Bytes that wait for a slow line: states are left out from the first, the line is cut at the second. */
const JAM = { slow: 32_000, stuck: 1_000_000 };

/** A page's player, who outlives a lost line for a while. */
export class Player {
  room: Room | null = null;
  /** When the line was lost, ms; null while it holds. */
  lostAt: number | null = null;
  /** Beats in a row that the line left unanswered. */
  missed = 0;
  /** When the player last signalled, ms. */
  signalledAt = 0;
  private readonly talk = new Allowance(FLOW.most, FLOW.second);

  constructor(
    readonly id: number,
    readonly rk: string,
    readonly sail: string,
    readonly col: number,
    readonly address: string,
    /** Comes without an account. */
    readonly isGuest: boolean,
    public socket: WebSocket,
  ) {}

  send(message: FromRelay): void {
    this.sendText(JSON.stringify(message));
  }

  sendText(text: string): void {
    if (this.socket.readyState !== WebSocket.OPEN) return;
    if (this.socket.bufferedAmount > JAM.stuck) this.socket.terminate();
    else this.socket.send(text);
  }

  /** Sends something that the next message replaces: it is left out while the line is slow. */
  sendPassing(text: string): void {
    if (this.socket.bufferedAmount < JAM.slow) this.sendText(text);
  }

  /** Counts a message; false for one too many. */
  mayTalk(now: number): boolean {
    return this.talk.take(now);
  }
}
