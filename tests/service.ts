/*
 * Runs the service inside the test's process, behind a Node HTTP server on the local machine, with
 * a temporary directory as its store. `start` makes the directory and opens the service, `restart`
 * closes and opens it on the same directory, and `stop` closes it and removes the directory.
 * Requests go through `ask`, on which `read` and `signIn` build.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createService, madeData, type ServiceOptions } from '../service/server';
import { sampleSession } from '../tools/site/data';

/** A service on a free port with the sample session, a store of its own and a clock to turn. For tests. */
export class TestService {
  /**
   * Set whenever the service opens. A restart may bring another port, so an address kept from
   * before may be out of date.
   */
  base = '';
  /**
   * Months count from 0 here, so 8 is September. The clock stands still until a test sets this
   * field.
   */
  now = Date.UTC(2026, 8, 1, 12);
  private server: Server | null = null;
  /**
   * Does nothing until `open` puts the service's own in its place.
   */
  private hangUp = () => {};

  private constructor(
    readonly storeDir: string,
    private readonly options: Partial<ServiceOptions>,
  ) {}

  static async start(options: Partial<ServiceOptions> = {}): Promise<TestService> {
    await sampleSession();
    const storeDir = await mkdtemp(join(tmpdir(), 'service-'));
    const service = new TestService(storeDir, options);
    await service.open();
    return service;
  }

  /** Starts the service again on what the last one left. */
  async restart(): Promise<void> {
    await this.close();
    await this.open();
  }

  async stop(): Promise<void> {
    await this.close();
    await rm(this.storeDir, { recursive: true });
  }

  // biome-ignore lint/suspicious/noExplicitAny: a test says what it expects of an answer by what it reads.
  async ask(method: string, path: string, more: Ask = {}): Promise<{ status: number; body: any }> {
    // `raw` wins over `body`. A body left out sends nothing, while null is sent as the JSON text
    // null. The caller's headers come last, so they can replace `Authorization`.
    const answer = await fetch(`${this.base}/v1${path}`, {
      method,
      headers: { ...(more.as ? { Authorization: `Bearer ${more.as}` } : {}), ...more.headers },
      body: more.raw ?? (more.body === undefined ? undefined : JSON.stringify(more.body)),
    });
    // Read as text first, because parsing an empty answer as JSON would throw; it becomes null
    // instead.
    const text = await answer.text();
    return { status: answer.status, body: text ? JSON.parse(text) : null };
  }

  // biome-ignore lint/suspicious/noExplicitAny: as above.
  async read(path: string, more: Ask = {}): Promise<any> {
    const { status, body } = await this.ask('GET', path, more);
    // Other successes, such as 204, throw too.
    if (status !== 200) throw new Error(`${path}: ${status} ${JSON.stringify(body)}`);
    return body;
  }

  async signIn(who: 'coach' | 'sailor' | 'admin'): Promise<string> {
    const password = { coach: 'fair-winds', sailor: 'first-leg', admin: 'all-hands' }[who];
    const { body } = await this.ask('POST', '/auth/login', {
      body: { email: `${who}@ventrello.example`, password },
    });
    return body.token;
  }

  private async open(): Promise<void> {
    const service = await createService({
      ...madeData,
      storeDir: this.storeDir,
      // Read through a function, so that a change of `now` counts at once, without a restart.
      // Options given to `start` are spread after this and can replace it.
      now: () => this.now,
      ...this.options,
    });
    const server = createServer((req, res) => void service(req, res));
    // Port 0 lets the system pick a free one, which is known only once the server listens.
    await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready));
    server.on('upgrade', service.upgrade);
    this.hangUp = service.hangUp;
    this.server = server;
    this.base = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  }

  private async close(): Promise<void> {
    // Sockets that were upgraded are no longer the HTTP server's to close, so the service hangs up
    // on them itself. The other connections are cut next, or `close` would wait for those still
    // busy.
    this.hangUp();
    this.server?.closeAllConnections();
    await new Promise((closed) => this.server?.close(closed));
  }
}

export interface Ask {
  /**
   * The token that `signIn` returns, not the name of an account.
   */
  as?: string;
  headers?: Record<string, string>;
  body?: unknown;
  /** A body sent as it is. */
  raw?: string;
}
