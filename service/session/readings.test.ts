/*
 * Reads finished, live and members-only sessions from one service and compares the answers with
 * each other more than with fixed values. The service's clock stands still unless a test moves
 * `service.now`, which makes the live session predictable to the second. Nothing sets the clock
 * back, so each test starts where the ones before it left off. Measure from `service.now` or from
 * a moment the service has returned, not from a fixed time.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestService } from '../../tests/service';

let service: TestService;
beforeAll(async () => {
  service = await TestService.start();
});
afterAll(() => service.stop());

const finished = '/sessions/trakai-race';
const live = '/sessions/trakai-live';

test('a finished session: the whole in steps, any part by the second, from the same fixes', async () => {
  const bounds = await service.read(`${finished}/bounds`);
  const whole = await service.read(`${finished}/window?from=${bounds.first_fix_ms}&to=${bounds.last_fix_ms}`);
  const from = bounds.first_fix_ms + 600_000;
  const part = await service.read(`${finished}/window?from=${from}&to=${from + 60_000}&step=1`);
  const roster = await service.read(`${finished}/boats`);

  expect(bounds.last_fix_ms - bounds.first_fix_ms).toBe(2_699_000);
  expect(roster.boats.filter((boat: { role: string }) => boat.role === 'sailor').length).toBe(16);
  expect(Object.keys(whole.boats).length).toBe(19);
  // Both ends of the range count, so 60 seconds at one point a second make 61 points.
  expect(part.boats['ltu-755'].length).toBe(61);

  // A bucket carries its last fix under its own start time.
  const bucket = whole.boats['ltu-755'].find(([t]: number[]) => t! >= from);
  // With steps of 3 s, the bucket that starts at t holds the fix of t + 2 s, so that is the second
  // to compare with. Only the times differ, and `slice(1)` leaves them out.
  const last = part.boats['ltu-755'].find(([t]: number[]) => t === bucket[0] + (whole.step_s - 1) * 1000);
  expect(whole.step_s).toBe(3);
  expect(bucket.slice(1)).toEqual(last.slice(1));

  // A phone loose in a pocket knows no heel: its points end early.
  expect(part.boats['pol-2041'][0].length).toBe(5);
  expect(part.mount_corrected).not.toContain('pol-2041');
});

test('the first whole read has the final tracks made; they are there some seconds later', async () => {
  const members = { headers: { 'X-Share-Token': 'share-sample-masked' } };
  // Has to be the first read of this session's tracks, as it is what starts the making of the
  // final ones. A test above this one that reads the same window would take the `building` answer
  // away.
  const first = await service.read('/sessions/trakai-members/window', members);
  // Moves the service's clock, so the test itself does not wait.
  service.now += 6000;
  const later = await service.read('/sessions/trakai-members/window', members);
  expect(first.lane_plan_why).toBe('building');
  expect(later.lane_plan).toBeTruthy();
});

test('wind, activity and accuracy agree with the tracks', async () => {
  const { start_at_ms: gun } = (await service.read(`${finished}/race`)).race;
  const { wind } = await service.read(`${finished}/wind-at?t=${gun + 600_000}&lat=54.6575&lon=24.9385`);
  const fleet = await service.read(`${finished}/windfield?at=${gun + 600_000}&seconds=300`);
  // One route answers for a place and a moment, the other for the whole fleet over a time, so they
  // need only come within 12 degrees.
  expect(Math.abs(wind.twd - fleet.global.wind)).toBeLessThan(12);
  // The weights are shares of one whole; two digits allow for rounding.
  expect(wind.weights.reduce((sum: number, one: { w: number }) => sum + one.w, 0)).toBeCloseTo(1, 2);
  // A day before the start there is nothing to tell the wind from, which is an answer with null
  // and not an error.
  expect((await service.read(`${finished}/wind-at?t=${gun - 86_400_000}`)).wind).toBeNull();

  const { timelines } = await service.read(`${finished}/activity`);
  const race = timelines['ltu-755'].find((piece: { kind: string }) => piece.kind === 'race');
  expect(race.t0_ms).toBe(gun);
  const bins = await service.read(`${finished}/activity?bins=150&boat=ltu-755`);
  // The distances of the bins add up to the boat's whole way, so a bin lost or counted twice on a
  // large scale would leave these limits.
  const metres = bins.rows.reduce((sum: number, row: { dist_m: number }) => sum + row.dist_m, 0);
  expect(metres).toBeGreaterThan(2500);
  expect(metres).toBeLessThan(5000);

  const { accuracy } = await service.read(`${finished}/accuracy-at?at=${gun}`);
  expect(accuracy['ltu-755']).toMatchObject({ algo: 'ppk-upload-v1', t_ms: gun });
  // The boat still has its entry, or this line would throw; only the figure is left out.
  expect(accuracy['pol-2041'].sigma_m).toBeUndefined();
});

test('who may read what', async () => {
  const members = '/sessions/trakai-members/boats';
  const refused = await service.ask('GET', members);
  expect(refused).toMatchObject({ status: 403, body: { reason: 'members_only' } });
  // A link that was taken back gets its own reason, so that a page can tell it from a missing
  // right.
  const revoked = await service.ask('GET', members, { headers: { 'X-Share-Token': 'share-sample-revoked' } });
  expect(revoked).toMatchObject({ status: 403, body: { reason: 'share_revoked' } });
  // A link opens its own session only.
  const elsewhere = await service.ask('GET', `${finished}/boats`, {
    headers: { 'X-Share-Token': 'share-sample-masked' },
  });
  expect(elsewhere.status).toBe(403);

  const sailor = await service.signIn('sailor');
  // A sailor may not edit but does see real names here, unlike the reader with the masked link
  // below.
  expect((await service.read(members, { as: sailor })).boats[0].display_name).toBe('Seagull');
  expect(
    (await service.read(members, { headers: { 'X-Replay-Token': 'replay-sample' } })).boats,
  ).toBeTruthy();
});

test('a masked reader learns neither names nor ids, in any answer', async () => {
  const masked = { headers: { 'X-Share-Token': 'share-sample-masked' } };
  // The finished race is open and shows the names and ids, which makes it the source of words to
  // search for. `filter(Boolean)` drops missing ones, whose length could not be read later.
  const names = (await service.read(`${finished}/boats`)).boats.flatMap((boat: Record<string, string>) =>
    [boat.boat_id, boat.display_name, boat.sail_number].filter(Boolean),
  );
  const start = (await service.read('/sessions/trakai-members/bounds', masked)).first_fix_ms;
  // The routes are split at white space, so the line break and the indent inside the string do no
  // harm.
  const routes =
    `boats window?from=${start}&to=${start + 9000}&step=1 activity course gates debrief accuracy-at?at=${start}
    board?at=${start} imu-jolts/trakai-members.json`.split(/\s+/);
  for (const route of routes) {
    const answer = JSON.stringify(await service.read(`/sessions/trakai-members/${route}`, masked));
    // Short words are left out because they could turn up by chance. The opening quote without a
    // closing one also finds a text that merely begins with a name.
    const told = names.filter((name: string) => name.length > 4 && answer.includes(`"${name}`));
    // The marks of the course keep their own names.
    expect(told.filter((name: string) => !['Windward', 'Leeward'].includes(name))).toEqual([]);
  }
  const { boats } = await service.read('/sessions/trakai-members/boats', masked);
  expect(new Set(boats.map((boat: { fun_i: number }) => boat.fun_i)).size).toBe(boats.length);
});

test('a live session grows, settles its newest seconds, takes in boats, and starts over', async () => {
  const newest = (answer: { boats: Record<string, number[][]> }) =>
    Math.max(...Object.values(answer.boats).map((points) => points.at(-1)![0]!));
  // Takes the clock at the time of the call, so the window moves along with it.
  const tail = () => service.read(`${live}/window?from=${service.now - 30_000}&step=1`);

  const first = await tail();
  // Counted before the clock jumps, as one more boat joins within the five minutes after that.
  const joined = (await service.read(`${live}/boats`)).boats.length;
  service.now += 3000;
  const second = await tail();
  expect(newest(second)).toBe(newest(first) + 3000);
  expect(second.to_ms).toBe(service.now);

  const point = first.boats['ltu-755'].at(-1);
  // The same second read again three seconds later: its place may still shift a little once newer
  // fixes are known.
  const again = second.boats['ltu-755'].find(([t]: number[]) => t === point[0]);
  // Roughly the metres in a degree of latitude. Longitude is not shortened for the latitude, so
  // the result is rather too large and the limit of 2 m is strict.
  const moved = Math.hypot(again[1] - point[1], again[2] - point[2]) * 111_000;
  expect(moved).toBeGreaterThan(0);
  expect(moved).toBeLessThan(2);

  service.now += 5 * 60_000;
  expect((await service.read(`${live}/boats`)).boats.length).toBe(joined + 1);

  const { started_at_ms } = await service.read(`${live}/bounds`);
  // Enough for the recording to reach its end and begin again, which shows as a later start while
  // the session stays active.
  service.now += 35 * 60_000;
  const next = await service.read(`${live}/bounds`);
  expect(next.started_at_ms).toBeGreaterThan(started_at_ms);
  expect(next).toMatchObject({ status: 'active', server_time_ms: service.now });
  expect(service.now - next.last_fix_ms).toBeLessThan(5000);
});

test('the debrief says what manoeuvres cost, once the session is over', async () => {
  const { boats } = await service.read(`${finished}/debrief`);
  const all = boats['ltu-755'].tacks.list;
  expect(all.length).toBeGreaterThan(30);
  const tacks = all.filter(({ kind }: { kind: string }) => kind === 'tack');
  const slowed = tacks.filter(({ metrics }: { metrics: { retention: number } }) => metrics.retention < 0.9);
  expect(slowed.length).toBeGreaterThan(tacks.length / 2);
  // While the session is live there is no debrief, and that counts as not found rather than as an
  // empty answer.
  expect((await service.ask('GET', `${live}/debrief`)).status).toBe(404);
});

test('live crossings come once, as phones send them', async () => {
  const first = await service.read(`${live}/jolts/live?since=0`);
  // Handing back `rev` asks for what came after it. The clock has not moved, so nothing is new,
  // and a page that keeps asking this way gets each crossing once.
  const again = await service.read(`${live}/jolts/live?since=${first.rev}`);
  expect(first.boats.length).toBeGreaterThan(5);
  expect(first.boats[0].jumps[0]).toMatchObject({ kind: 'jump', turn_deg: expect.any(Number) });
  // Live crossings leave out where the boom went, though the recording has it.
  expect(first.boats[0].jumps[0].boom_to).toBeUndefined();
  expect(again.boats).toEqual([]);
});

// `%E0%A4%A` breaks off in the middle of an escape and cannot be decoded, hence 400 and not 404.
// `constructor` is a name that plain objects inherit, so a careless lookup would find something
// under it.
test.each([
  ['/sessions/nobody/bounds', 404],
  ['/sessions/..%2F..%2Fsession/bounds', 404],
  ['/sessions/%E0%A4%A/bounds', 400],
  ['/sessions/trakai-race/window?from=yesterday', 422],
  ['/sessions/trakai-race/window?step=0', 422],
  ['/sessions/trakai-race/activity?bins=100000000', 422],
  ['/sessions/trakai-race/imu-jolts/session.json', 404],
  ['/sessions?from=2026-13-40', 422],
  ['/share/constructor', 404],
])('%s is refused with %i and a sentence', async (path, status) => {
  const answer = await service.ask('GET', path);
  expect(answer.status).toBe(status);
  expect(answer.body.detail).toBeTruthy();
});
