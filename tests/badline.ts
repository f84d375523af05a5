import { type AddressInfo, connect, createServer, type Server, type Socket } from 'node:net';

/** A way to a server that is as bad as a test wants it. What goes in comes out late, but in its order. */
export class BadLine {
  /** Least and most that a piece takes on its way, ms. */
  delay: readonly [least: number, most: number] = [0, 0];
  private stalledUntil = 0;
  private isCut = false;
  private readonly server: Server;
  private readonly sockets = new Set<Socket>();

  private constructor(private target: URL) {
    this.server = createServer((near) => {
      if (this.isCut) {
        near.destroy();
        return;
      }
      const far = connect(Number(this.target.port), this.target.hostname);
      this.carry(near, far);
      this.carry(far, near);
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
    this.isCut = true;
    for (const socket of this.sockets) socket.destroy();
    setTimeout(() => {
      this.isCut = false;
    }, ms);
  }

  close(): void {
    this.cut(0);
    this.server.close();
  }

  private carry(from: Socket, to: Socket): void {
    let free = 0;
    this.sockets.add(from);
    const late = (send: () => void) => {
      const [least, most] = this.delay;
      const now = performance.now();
      free = Math.max(free, this.stalledUntil, now + least + Math.random() * (most - least));
      setTimeout(send, free - now);
    };
    from.on('data', (piece) => late(() => to.write(piece)));
    from.on('error', () => {});
    from.on('close', () => {
      this.sockets.delete(from);
      late(() => to.destroy());
    });
  }
}
