/*
 * Tries the relay's limits per address: how many sockets may stay open in silence, and how many
 * room codes may be guessed. Both tests talk to one relay on a local server and share whatever it
 * has counted, so each uses addresses of its own. The relay reads its time from `now`, which
 * stands still until a test moves it.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import type { FromRelay, ToRelay } from '#race/wire/messages';
import type { Pass } from './pass';
import { Relay } from './relay';

let now = 1_790_000_000_000;
const everybody = { isPaid: () => true, isResumeKey: () => false, isPlayer: () => false };
let keys = 0;
const pass = { ...everybody, resumeKey: () => `k${++keys}` } as unknown as Pass;
const relay = new Relay(pass, {}, () => now);
const server = createServer();
// The test's sockets name their own address, so that one machine can stand for many.
server.on('upgrade', (req, socket, head) => {
  const from = { remoteAddress: req.headers['x-from'] };
  // The new object inherits all of `req` and covers only `socket`, where `addressOf` looks for the
  // address. The true socket still goes along for the connection itself.
  relay.open(Object.create(req, { socket: { value: from } }), socket, head);
});

beforeAll(async () => {
  await once(server.listen(0, '127.0.0.1'), 'listening');
});
afterAll(() => {
  relay.close();
  server.close();
});

/** Null when nobody answers. */
async function call(from: string): Promise<WebSocket | null> {
  const { port } = server.address() as AddressInfo;
  const line = new WebSocket(`ws://127.0.0.1:${port}`, { headers: { 'x-from': from } });
  // `once` also rejects when the line emits `error`. The `catch` below turns that into null too,
  // whichever promise settles first.
  const greeted = once(line, 'message').then(() => line);
  return Promise.race([greeted, once(line, 'error').then(() => null)]).catch(() => null);
}

async function board(from: string) {
  const line = (await call(from))!;
  // Takes the next message for the answer, so a second question must wait for the first one's
  // reply.
  const say = async (message: ToRelay): Promise<FromRelay> => {
    line.send(JSON.stringify(message));
    return JSON.parse(String((await once(line, 'message'))[0]));
  };
  // Waits for the greeting's reply, which would otherwise pass for the answer to the next
  // question.
  await say({ t: 'hello', v: 1, sail: '7', col: 0 });
  return say;
}

test('silent sockets of one address leave room for others', async () => {
  const silent = await Promise.all(Array.from({ length: 150 }, () => call('10.0.0.1')));
  expect(silent.filter((line) => line)).toHaveLength(100);
  const other = await call('10.0.0.2');
  expect(other).not.toBeNull();
  // Whoever hangs up makes room.
  silent[0]!.close();
  // The relay hears of the closing a little later, so calls are repeated until one is greeted.
  await expect.poll(() => call('10.0.0.1')).not.toBeNull();
});

test('room codes can’t be tried out', async () => {
  const wishes = { venue: 'trakai', cls: 'optimist', fmt: 'quick', seq: 30, ai: 0, level: 'easy' } as const;
  const host = await board('10.0.1.1');
  const made = await host({ t: 'create', ...wishes });
  const code = made.t === 'room' ? made.code : '';
  const guesser = await board('10.0.1.2');
  const answers = [];
  // Eleven wrong codes, one after another: ten are looked up, the eleventh meets the limit.
  for (const last of 'ACDEFHJKMNP') answers.push(await guesser({ t: 'join', code: `AAAA${last}` }));
  expect(answers).toEqual([...Array(10).fill({ t: 'err', e: 'no_room' }), { t: 'err', e: 'limit_codes' }]);
  // Now even the right code is refused, also to another player on the same network.
  const next = await board('10.0.1.2');
  expect(await next({ t: 'join', code })).toEqual({ t: 'err', e: 'limit_codes' });
  // One second on the relay's clock gives back enough for another try.
  now += 1000;
  expect(await next({ t: 'join', code })).toMatchObject({ t: 'room', code });
});
