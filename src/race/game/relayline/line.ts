import { FROM_RELAY, type FromRelay, type MessageOf, readMessage, type ToRelay } from '#race/wire/messages';

export type Welcome = MessageOf<typeof FROM_RELAY, 'welcome'>;
type Refusal = 'full' | 'anonfull' | 'pow' | 'relay unreachable';

interface Ears {
  /** Everything that the relay says, besides what only the line itself needs. */
  heard(message: FromRelay): void;
  /** It broke after its welcome. */
  broke(event: { code: number }): void;
}

/** A few quick questions after the welcome settle the clock. */
const FIRST_PINGS_MS = [0, 150, 300, 450, 600];
const PING_MS = 1000;
/** The relay answers every ping: after so many in a row without a word the line is dead, which a browser notices only
 *  minutes later. Pings are counted, not seconds: a busy page hears late what was said long ago. */
const MOST_UNANSWERED = 5;
const LOST = 1006;

/** One socket to the relay, from its hello to its end. */
export class Line {
  private readonly socket: WebSocket;
  private readonly timers: ReturnType<typeof setTimeout>[] = [];
  private beat: ReturnType<typeof setInterval> | undefined;
  private unanswered = 0;
  private state: 'opening' | 'welcomed' | 'over' = 'opening';

  /** Fails when the address is none. */
  constructor(
    url: string,
    private readonly ears: Ears,
  ) {
    this.socket = new WebSocket(url);
  }

  get isOpen(): boolean {
    return this.state === 'welcomed' && this.socket.readyState === WebSocket.OPEN;
  }

  /** Rejects with an error that has a `Refusal` for its message. */
  greet(hello: ToRelay, patienceMs: number): Promise<Welcome> {
    const { socket, ears } = this;
    return new Promise((resolve, reject) => {
      let refusal: Refusal = 'relay unreachable';
      const end = (event: { code: number }) => {
        const { state } = this;
        this.close();
        if (state === 'welcomed') ears.broke(event);
        else reject(new Error(refusal));
      };
      this.timers.push(setTimeout(() => end({ code: LOST }), patienceMs));
      socket.onopen = () => this.send(hello);
      socket.onclose = end;
      socket.onmessage = ({ data }) => {
        if (this.state === 'over') return;
        this.unanswered = 0;
        const message = readMessage(FROM_RELAY, String(data));
        if (!message || message.t === 'hi') return;
        if (message.t === 'full') refusal = message.why === 'anon' ? 'anonfull' : 'full';
        if (message.t === 'err' && message.e === 'pow' && this.state === 'opening') {
          // Nothing to tell the player: whoever opened the line tries once more.
          refusal = 'pow';
          return;
        }
        if (message.t === 'welcome') {
          if (this.state !== 'opening') return;
          this.state = 'welcomed';
          this.keepAlive(() => end({ code: LOST }));
          resolve(message);
        }
        ears.heard(message);
      };
    });
  }

  /** What cannot be sent now is of no use later. */
  send(message: ToRelay): void {
    if (this.socket.readyState === WebSocket.OPEN) this.socket.send(JSON.stringify(message));
  }

  close(): void {
    this.state = 'over';
    this.timers.forEach(clearTimeout);
    clearInterval(this.beat);
    this.socket.close(1000);
  }

  private keepAlive(onSilence: () => void): void {
    const ping = () => this.send({ t: 'ping', c: Math.round(1000 * performance.now()) / 1000 });
    this.timers.forEach(clearTimeout);
    this.timers.push(...FIRST_PINGS_MS.map((ms) => setTimeout(ping, ms)));
    this.beat = setInterval(() => {
      if (this.unanswered++ >= MOST_UNANSWERED) onSilence();
      else ping();
    }, PING_MS);
  }
}
