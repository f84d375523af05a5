/*
 * Plays whole meetings of several sailors in real time: a race over bad lines, lines lost for
 * good, the ways into a room, and a page that sends rubbish. All tests share one service, while
 * `board` and `badLine` note what they open, so that `afterEach` can close it before the next
 * test. `startTogether` takes sailors from the lobby into a race, and then the tests compare what
 * the screens show with what the relay said.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { relayUrl } from '#race/game/relayline/url';
import { BadLine } from '../../tests/badline';
import { beAPage, Sailor, WISHES } from '../../tests/sailors';
import { TestService } from '../../tests/service';

vi.setConfig({ testTimeout: 120_000 });

const LONG = { timeout: 90_000 };

let service: TestService;
beforeAll(async () => {
  service = await TestService.start({ roomTimes: { leadMs: 2000, gatherMs: 3000 } });
  beAPage(service.base, 10);
});
afterAll(async () => {
  await service.stop();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const sailors: Sailor[] = [];
const lines: BadLine[] = [];
afterEach(() => {
  // `splice(0)` empties the lists as it hands them over, so nothing is closed again after a later
  // test.
  for (const one of [...sailors.splice(0), ...lines.splice(0)]) one.close();
});

async function badLine(): Promise<BadLine> {
  const line = await BadLine.to(relayUrl());
  lines.push(line);
  return line;
}

async function board(sail: string, address = relayUrl()): Promise<Sailor> {
  const sailor = new Sailor(address, sail);
  // Noted before it opens, so that a sailor whose line fails is closed as well.
  sailors.push(sailor);
  await sailor.live.open();
  return sailor;
}

/** The first makes a room that the others join, and starts the race. */
async function startTogether(host: Sailor, guests: Sailor[], ai = 0): Promise<void> {
  host.live.create({ ...WISHES, ai });
  const { code } = await host.next('room');
  for (const guest of guests) {
    guest.live.join(code);
    await guest.next('room');
  }
  host.live.start();
  await vi.waitUntil(() => [host, ...guests].every(({ race }) => race), LONG);
}

/**
 * On a screen, `h` finds the boats of the other players and `ai` the computer sailors; its own
 * boat is in neither.
 */
const boatsOf = ({ race }: Sailor, kind: string) => race!.race.boats.filter(({ id }) => id.startsWith(kind));

test('a race goes on through delays, stalls, a lost line and the loss of its host, and ends with official times', async () => {
  const [slow, torn] = [await badLine(), await badLine()];
  slow.delay = [80, 250];
  const host = await board('1');
  const guests = [await board('2', slow.address), await board('2', torn.address)];
  await startTogether(host, guests, 2);
  const stalls = setInterval(() => slow.stall(2000), 9000);
  const [first, second] = guests as [Sailor, Sailor];
  // Asks the guests only, because the host leaves on the way.
  const reaches = (t: number) => vi.waitUntil(() => guests.every(({ race }) => race!.race.t > t), LONG);

  await reaches(10);
  // Both guests chose sail 2, so the later one is shown as 2·2.
  expect(boatsOf(first, 'h').map(({ sail }) => sail)).toEqual(['1', '2·2']);
  for (const [i, { st }] of boatsOf(host, 'ai').entries()) {
    const drawn = boatsOf(first, 'ai')[i]!.st;
    expect(Math.hypot(drawn.x - st.x, drawn.z - st.z)).toBeLessThan(6);
  }
  // The host leaves while this line is down, so the second guest has to learn of it after coming
  // back.
  torn.cut(7000);
  host.live.leave();
  await reaches(20);
  expect(second.log).toEqual(['reconnecting', 'resumed']);
  // The host's screen sailed the computer sailors, so they go with it.
  expect(guests.map((guest) => boatsOf(guest, 'ai').map(({ gone }) => gone))).toEqual([
    [true, true],
    [true, true],
  ]);

  await vi.waitUntil(() => guests.every(({ race }) => race!.results), LONG);
  clearInterval(stalls);
  for (const { race, log } of guests) {
    // Precision -3 lets the relay's time differ from the screen's by less than 500 ms.
    expect(race!.official).toMatchObject({ sv: 1, rt: expect.closeTo(1000 * race!.race.me.p.finished!, -3) });
    expect(log).not.toContain('close');
  }
  expect(first.race!.results).toEqual(second.race!.results);
  for (const { race } of guests) {
    // The host keeps a row although it left; computer sailors that left without an outcome get
    // none.
    expect(race!.results!.map((row) => race!.sailOf(row)).sort()).toEqual(['1', '2', '2·2']);
  }
  // Without a time the host sorts last. The guests may come in either order, so their sails are
  // not asked for here.
  expect(first.race!.results).toMatchObject([{ flag: false }, { flag: false }, { sail: '1', rt: null }]);
});

test('whoever is away too long, or loses the relay, sails on alone', async () => {
  const [torn, away] = [await badLine(), await badLine()];
  // A relay that starts again counts its players from one.
  (await board('9')).close();
  const [host, lost] = [await board('1', torn.address), await board('2', away.address)];
  await startTogether(host, [lost]);
  // Sail 9 used up a number before, so the host has a later one than a fresh relay would give it
  // first.
  const known = host.race!.myId;
  // Longer than the 7 s of the test above, after which the sailor could still resume.
  away.cut(12_000);
  await vi.waitUntil(() => boatsOf(host, 'h')[0]!.gone, LONG);
  await vi.waitUntil(() => lost.log.includes('close'), LONG);

  await service.restart();
  // The host's line reaches a relay again, but one that has forgotten its race, so it ends in
  // `close` and not in `resumed`.
  torn.leadTo(service.base);
  await vi.waitUntil(() => host.log.includes('close'), LONG);
  expect([host.log, lost.log]).toEqual(Array(2).fill(['reconnecting', 'close']));
  // Results that came before still name the player.
  expect(host.live.id).not.toBe(known);
  expect(host.race).toMatchObject({ isLost: true, myId: known });
  // A clock that moves on shows that the race still runs on the screen without the relay.
  const clock = lost.race!.race.t;
  await vi.waitUntil(() => lost.race!.race.t > clock + 5, LONG);
  expect(boatsOf(lost, 'h')[0]!.gone).toBe(true);
  vi.stubGlobal('location', new URL(service.base));
  expect((await board('1')).live.isOpen).toBe(true);
});

test('rooms let in whom they should', async () => {
  const [one, other] = [await board('1'), await board('2')];
  // The answer has to cross the network, so listening after the wish still catches it.
  const says = async (sailor: Sailor, wish: () => void) => {
    wish();
    return (await sailor.next('err')).e;
  };
  expect(await says(one, () => one.live.join('ACDEF'))).toBe('no_room');
  one.live.create(WISHES);
  const { code, env } = await one.next('room');
  expect(env).toBe(WISHES.env);
  other.live.join(code);
  expect(await other.next('room')).toMatchObject({
    code,
    state: 'lobby',
    boats: [{ sail: '1' }, { sail: '2' }],
  });
  expect(await says(other, () => other.live.start())).toBe('not_host');
  // Its maker gone, the next one starts it.
  one.live.leave();
  expect(await other.next('room')).toMatchObject({ host: other.live.id });
  other.live.start();
  // Past the gun, so that the next sailor meets a race under way.
  await vi.waitUntil(() => (other.race?.race.t ?? -1) > 0, LONG);
  // Fresh lines: in this one process, a race in the making can keep an idle line waiting for longer than it lives.
  const third = await board('3');
  expect(await says(third, () => third.live.join(code))).toBe('started');
  other.close();

  const fourth = await board('4');
  third.live.quick(WISHES);
  await third.next('room');
  // The third already has its room, so this wish must lead into the same one. Nobody calls
  // `start`: the public room sets off by itself.
  fourth.live.quick(WISHES);
  expect(await fourth.next('room')).toMatchObject({ pub: true, boats: [{}, {}] });
  await vi.waitUntil(() => third.race && fourth.race, LONG);
});

test('a hostile page harms nobody and wins nothing', async () => {
  const errors = vi.spyOn(console, 'error');
  const honest = await board('1');
  const thief = await board('2');
  await startTogether(honest, [thief]);
  // Keeps hold of the race for its course, since `thief.race` is emptied below.
  const { race } = thief.race!;
  // Writes to the bare socket, past the page's own code, which would not send such messages.
  const line = (thief.live as unknown as { line: { socket: WebSocket } }).line.socket;
  const say = (message: object) => line.send(JSON.stringify(message));
  thief.race = null;

  for (const rubbish of [
    '',
    '{',
    'null',
    '[]',
    '{"t":"__proto__"}',
    '{"t":"s"}',
    '{"t":"s","d":[1e99]}',
    '{"t":"a","rt":0,"d":{}}',
  ]) {
    line.send(rubbish);
  }
  line.send(new Uint8Array(900));
  const state = (t: number, x: number, z: number, leg: number) =>
    say({ t: 's', d: [t, x, z, 0, 0, 0, 3000, leg, 0].map(Math.round) });
  await vi.waitUntil(() => honest.race!.race.t > 1, LONG);
  const { marks, origin } = race.course;
  // Line, mark and gate within 2 ms of race time, a leap that no boat can make. Places go out in
  // tenths of a metre.
  for (const [i, { x, z }] of [origin, marks['W']!, marks['G1']!].entries())
    state(100 + i, 10 * x, 10 * z, i + 1);
  say({ t: 'fin', rt: 1000, pen: 0 });
  // Claims a finish for a computer sailor, though this race has none and the thief is not the
  // host.
  say({ t: 'fin', rt: 1000, pen: 0, slot: 1 });
  // A flood of states 20 km out, which must not move the boat on the honest screen.
  for (let i = 0; i < 3000; i++) state(200 + i, 200_000, 200_000, 20);
  // Which of its faults it hears of depends on where the start put its boat.
  await thief.next('nf');
  const { x, z } = boatsOf(honest, 'h')[0]!.st;
  expect(Math.hypot(x - origin.x, z - origin.z)).toBeLessThan(100);

  // So long a message costs the thief its line; its page then tries to reconnect.
  say({ t: 'create', venue: 'x'.repeat(5000) });
  await thief.next('reconnecting');
  // The honest player must still be served after all this.
  honest.live.signal(7);
  await honest.next('sig');
  // Neither false claim may show as a finish on the honest screen.
  expect(honest.race!.race.boats.map(({ p }) => p.finished)).toEqual([null, null]);
  expect(errors).not.toHaveBeenCalled();
});
