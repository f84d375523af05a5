/*
 * Runs `Live` against a fake socket and a stubbed hello, with each test playing the relay by hand.
 * The lines that `Live` opens collect in `Socket.all`; a test picks up the newest with `caller`,
 * reads what was sent from `heard` and answers with `say`. `told` gathers four events that
 * listeners may get, so that a test can also prove silence.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Live } from './live';

/** A relay's end of a line. */
class Socket {
  static readonly OPEN = 1;
  static all: Socket[] = [];
  readyState = Socket.OPEN;
  readonly heard: Record<string, unknown>[] = [];
  onopen?: () => void;
  onclose?: (event: { code: number }) => void;
  onmessage?: (event: { data: string }) => void;

  constructor() {
    Socket.all.push(this);
  }

  send(text: string): void {
    this.heard.push(JSON.parse(text));
  }

  say(message: object): void {
    this.onmessage?.({ data: JSON.stringify(message) });
  }

  /**
   * `Line` closes its socket again while it handles the close, so only the first call may reach
   * `onclose`.
   */
  close(code = 1006): void {
    if (this.readyState !== Socket.OPEN) return;
    this.readyState = 3;
    this.onclose?.({ code });
  }
}

let pow: string | undefined;
let live: Live;
const told: string[] = [];

/** The page's newest line, once it has said hello. */
async function caller(count: number): Promise<Socket> {
  // A lost line is tried again only after 900 ms, hence the long timeout.
  await vi.waitUntil(() => Socket.all.length === count, { timeout: 3000 });
  const socket = Socket.all.at(-1)!;
  socket.onopen!();
  return socket;
}

beforeEach(() => {
  Socket.all = [];
  told.length = 0;
  vi.stubGlobal('WebSocket', Socket);
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ on: true, pow })));
  live = new Live('ws://relay', { sail: 'LTU 70', col: 15 });
  for (const name of ['err', 'resumed', 'reconnecting', 'close'] as const) {
    live.on(name, () => told.push(name));
  }
});
afterEach(() => {
  live.close();
  vi.unstubAllGlobals();
});

test('a relay that wants no proof gets none, and a player who left while the line was down stays away', async () => {
  const opened = live.open();
  const first = await caller(1);
  // Only the digits of the sail are kept, and colour 15 is clamped to the last index, 11.
  expect(first.heard[0]).toEqual({ t: 'hello', v: 1, sail: '70', col: 11 });
  first.say({ t: 'welcome', id: 4, rk: 'key' });
  await opened;
  const race = { level: 'easy', seed: 5, fmt: 'quick', cls: 'ilca', venue: 'trakai', seq: 30, ai: 0 };
  first.say({ t: 'room', code: 'ACDE3', state: 'racing', boats: [], you: 4, host: 4, ...race });

  first.close();
  // The socket is shut, so this `leave` is not sent; `Live` remembers it and sends it once the
  // line is resumed, instead of firing `resumed`.
  live.leave();
  const second = await caller(2);
  expect(second.heard[0]).toMatchObject({ rk: 'key' });
  second.say({ t: 'welcome', id: 4, rk: 'key', resumed: true });
  await vi.waitUntil(() => second.heard.some(({ t }) => t === 'leave'));
  expect(told).toEqual(['reconnecting']);
});

test('a refused proof is worked out anew without a word to the player', async () => {
  pow = `r1.ab.0.${Math.floor(Date.now() / 1000) + 1800}.opaque+/=`;
  const { powToken } = await import('./token');
  // Replaces the token and the hello kept from the test before, which had no challenge; `open`
  // then finds this one ready.
  await powToken(true);
  const opened = live.open();
  const first = await caller(1);
  expect(first.heard[0]).toMatchObject({ pow: `${pow}.0` });
  first.say({ t: 'err', e: 'pow' });
  first.close();
  (await caller(2)).say({ t: 'welcome', id: 4 });
  await opened;
  expect(told).toEqual([]);
});
