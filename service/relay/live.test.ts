/*
 * Sends four sailors through one race on a running relay, two of them over lines that are slowed,
 * stalled or cut, and prints what their screens make of it. The test passes once each sailor has
 * an official time or a refusal, and then the results.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { BadLine } from '../../tests/badline';
import { beAPage, Sailor, WISHES } from '../../tests/sailors';
import { TestService } from '../../tests/service';

vi.setConfig({ testTimeout: 120_000 });

let service: TestService;
let relay: string;
beforeAll(async () => {
  service = await TestService.start({ roomTimes: { leadMs: 2000 } });
  // Only the first `http` is replaced, so `https` would rightly become `wss`.
  relay = `${service.base.replace('http', 'ws')}/race/ws`;
  beAPage(service.base, 6);
});
afterAll(async () => {
  await service.stop();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('a race over bad lines', async () => {
  const slow = await BadLine.to(relay);
  const torn = await BadLine.to(relay);
  slow.delay = [80, 250];
  const host = new Sailor(relay, '1');
  const guests = [new Sailor(slow.address, '2'), new Sailor(torn.address, '3'), new Sailor(relay, '3')];
  const all = [host, ...guests];
  await Promise.all(all.map(({ live }) => live.open()));
  host.live.create({ ...WISHES, ai: 2 });
  const { code } = await host.next('room');
  for (const guest of guests) {
    guest.live.join(code);
    // Waiting here keeps the order in which the guests join the same in each run.
    await guest.next('room');
  }
  host.live.start();
  const stalls = setInterval(() => slow.stall(2000), 9000);
  // -99 holds the place of a race that has not begun, so the wait goes on instead of throwing.
  await vi.waitUntil(() => (host.race?.race.t ?? -99) > 50, { timeout: 60_000 });
  console.log(all.map((s) => s.race!.race.boats.map((b) => [b.id, b.sail, Math.round(b.st.x), Math.round(b.st.z), b.p.leg].join(' '))));
  torn.cut(7000);
  const look = setInterval(() => console.log(all.map((s) => [s.log.join(), s.race!.race.t.toFixed(1), s.race!.race.me.p.leg, s.race!.race.me.p.finished, JSON.stringify(s.race!.official)].join(' '))), 60000);
  setTimeout(() => clearInterval(look), 400_000);
  await vi.waitUntil(() => all.every(({ race }) => race?.official || race?.notCounted), { timeout: 90_000 });
  // A wait of its own, since results need an outcome for the computer sailors too, or the time
  // limit.
  await vi.waitUntil(() => all.every(({ race }) => race?.results), { timeout: 60_000 });
  clearInterval(stalls);
  console.log(all.map((s) => [s.log, s.race!.race.me.p.finished, s.race!.official]));
  console.log(guests[0]!.race!.results);
  all.forEach((s) => s.leave());
});
