import { type AddressInfo, connect, createServer, type Server, type Socket } from 'node:net';

/** What becomes of a request: no connection, no answer, a late one, or another than the server's. */
export type Trouble = 'cut' | 'silent' | { slowMs: number } | { status: number; body?: string };

/** So long that the browser's own second try fails, too, ms. */
const SHORT_CUT_MS = 300;
const WRITE = /^(POST|PUT|PATCH|DELETE) /;
const REQUEST = /^[A-Z]+ (\S+) HTTP/;

/** A way to a server that is as bad as a test wants it. What goes in comes out late, but in its order. */
export class BadLine {
  /** Least and most that a piece takes on its way, ms. */
  delay: readonly [least: number, most: number] = [0, 0];
  /** Bytes from the browser to the server. */
  sent = 0;
  /** What happens to requests by a part of their address. */
  readonly troubles = new Map<string, Trouble>();
  isCut = false;
  private stalledUntil = 0;
  private cutsAnswer = false;
  /** Sockets by which a write has gone to the server. */
  private readonly writers = new WeakSet<Socket>();
  private cutAt = Number.POSITIVE_INFINITY;
  private isBack = () => {};
  private readonly server: Server;
  private readonly sockets = new Set<Socket>();

  private constructor(private target: URL) {
    this.server = createServer((near) => {
      if (this.isCut) {
        near.destroy();
        return;
      }
      const far = connect(Number(this.target.port), this.target.hostname);
      this.carry(near, far, true);
      this.carry(far, near, false);
    });
  }

  static async to(address: string): Promise<BadLine> {
    const line = new BadLine(new URL(address));
    await new Promise<void>((ready) => line.server.listen(0, '127.0.0.1', ready));
    return line;
  }

  /** The same address, by this way. */
  get address(): string {
    const { port } = this.server.address() as AddressInfo;
    return Object.assign(new URL(this.target), { hostname: '127.0.0.1', port }).href;
  }

  /** The server stands elsewhere now. */
  leadTo(address: string): void {
    this.target = new URL(address);
  }

  stall(ms: number): void {
    this.stalledUntil = performance.now() + ms;
  }

  /** Breaks everything, and lets nobody through for a while. */
  cut(ms: number): void {
    const until = performance.now() + ms;
    const mend = () => {
      // When the machine halts, this clock may halt with it while the timer runs on.
      const left = until - performance.now();
      if (left > 1) {
        setTimeout(mend, left);
        return;
      }
      this.mend();
      this.isBack();
    };
    this.break();
    setTimeout(mend, ms);
  }

  /** As `cut`, until it is mended. */
  break(): void {
    this.isCut = true;
    for (const socket of this.sockets) socket.destroy();
  }

  mend(): void {
    this.isCut = false;
  }

  /** The next write reaches the server, and everything breaks before its answer is back. */
  breakAtAnswer(): void {
    this.cutsAnswer = true;
  }

  /** A short cut once so many bytes have gone to the server. Resolves when it is over. */
  cutAfter(bytes: number): Promise<void> {
    this.cutAt = bytes;
    return new Promise((resolve) => {
      this.isBack = resolve;
    });
  }

  close(): void {
    this.cut(0);
    this.server.close();
  }

  private carry(from: Socket, to: Socket, isOut: boolean): void {
    let last = Promise.resolve();
    // A cut ends only the browser's side: the server still gets what was sent before.
    if (isOut) this.sockets.add(from);
    const late = (send: () => void, extraMs = 0) => {
      const [least, most] = this.delay;
      const now = performance.now();
      const at = Math.max(this.stalledUntil, now + extraMs + least + Math.random() * (most - least));
      last = last.then(() => until(at)).then(send);
    };
    from.on('data', (piece) => {
      if (this.cutsAnswer) this.watch(piece, isOut ? from : to, isOut);
      const trouble = isOut && this.troubleWith(piece);
      if (trouble === 'cut') from.destroy();
      else if (trouble === 'silent') return;
      else if (trouble && 'status' in trouble) late(() => from.end(answerOf(trouble)));
      else late(() => to.write(piece), trouble ? trouble.slowMs : 0);
      if (isOut) this.count(piece.length);
    });
    from.on('error', () => {});
    from.on('close', () => {
      this.sockets.delete(from);
      late(() => to.end());
    });
  }

  private watch(piece: Buffer, near: Socket, isOut: boolean): void {
    if (isOut && WRITE.test(piece.toString('latin1', 0, 10))) this.writers.add(near);
    if (isOut || !this.writers.has(near)) return;
    this.cutsAnswer = false;
    this.break();
  }

  private troubleWith(piece: Buffer): Trouble | undefined {
    const address = REQUEST.exec(piece.toString('latin1', 0, 500))?.[1];
    if (!address) return undefined;
    for (const [part, trouble] of this.troubles) if (address.includes(part)) return trouble;
    return undefined;
  }

  private count(bytes: number): void {
    this.sent += bytes;
    if (this.sent < this.cutAt) return;
    this.cutAt = Number.POSITIVE_INFINITY;
    this.cut(SHORT_CUT_MS);
  }
}

function answerOf({ status, body = '' }: { status: number; body?: string }): string {
  const type = body.startsWith('<') ? 'text/html' : 'application/json';
  return `HTTP/1.1 ${status} Ordered\r\nContent-Type: ${type}\r\nContent-Length: ${Buffer.byteLength(body)}\r\nConnection: close\r\n\r\n${body}`;
}

async function until(at: number): Promise<void> {
  const ms = at - performance.now();
  if (ms > 0) await new Promise((done) => setTimeout(done, ms));
}
