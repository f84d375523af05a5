import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/** Long enough that a browser's own second try fails, too. */
const DOWN_MS = 300;

/** A line to a server that can be cut, and that counts what went to the server. */
export class CutLine {
  /** Bytes from the browser to the server. */
  sent = 0;
  base = '';
  private readonly ends = new Set<Socket>();
  private cutAt = Number.POSITIVE_INFINITY;
  private isDown = false;
  private isBack = () => {};
  private readonly server = createServer((near) => this.join(near));

  private constructor(private readonly port: number) {}

  static async to(address: string): Promise<CutLine> {
    const line = new CutLine(Number(new URL(address).port));
    await new Promise<void>((ready) => line.server.listen(0, '127.0.0.1', ready));
    line.base = `http://127.0.0.1:${(line.server.address() as AddressInfo).port}`;
    return line;
  }

  /** Breaks every connection once so many bytes have gone through, and takes no new one for a while. Resolves when it does. */
  cutAfter(bytes: number): Promise<void> {
    this.cutAt = bytes;
    return new Promise((resolve) => {
      this.isBack = resolve;
    });
  }

  close(): void {
    for (const end of this.ends) end.destroy();
    this.server.close();
  }

  private join(near: Socket): void {
    if (this.isDown) {
      near.destroy();
      return;
    }
    const far = connect(this.port, '127.0.0.1');
    this.ends.add(near);
    for (const end of [near, far]) end.on('error', () => {});
    near.on('close', () => {
      this.ends.delete(near);
      far.end();
    });
    far.on('close', () => near.destroy());
    far.pipe(near);
    near.on('data', (bytes) => {
      this.sent += bytes.length;
      if (!far.write(bytes)) {
        near.pause();
        far.once('drain', () => near.resume());
      }
      if (this.sent < this.cutAt) return;
      this.cutAt = Number.POSITIVE_INFINITY;
      this.isDown = true;
      for (const end of this.ends) end.destroy();
      setTimeout(() => {
        this.isDown = false;
        this.isBack();
      }, DOWN_MS);
    });
  }
}
