/*
 * Drives the session client's own loaders, tracks, weather and live feed against a running test
 * service that can be told to misbehave. All tests share that one service and its clock, so each
 * must leave it without faults. They cover a recorded session, a live one that is polled through
 * failures, a refused reader, and data with absurd values in it.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { makeProjector } from '#base/geo';
import { loadActivity } from '#session/activity';
import { Api } from '#session/api';
import { loadJolts } from '#session/jolts';
import { LiveFeed } from '#session/live';
import { loadSessionMeta } from '#session/meta';
import { loadRoster } from '#session/roster';
import { Tracks } from '#session/tracks';
import { fleetCentre } from '#session/tracks/samples';
import { Weather } from '#session/weather';
import { TestService } from '../../tests/service';

let service: TestService;
beforeAll(async () => {
  service = await TestService.start({ faults: true });
});
// A fault ordered without a count lasts until it is deleted, and would otherwise reach into the
// next test.
afterEach(async () => {
  vi.restoreAllMocks();
  await service.ask('DELETE', '/_faults');
});
afterAll(() => service.stop());

const order = (match: string, kind: string, more: object = {}) =>
  service.ask('POST', '/_faults', { body: { match, kind, ...more } });

/** Opens a session the way a page does. */
async function open(sid: string) {
  const api = new Api(service.base, sid);
  const [meta, roster] = await Promise.all([loadSessionMeta(api), loadRoster(api)]);
  // The overview is fetched before there are any tracks, because the projector they need is
  // centred on the fleet found in it. The same overview is then loaded into them, so it isn't
  // asked for twice.
  const overview = await Tracks.fetchOverview(api, meta);
  const centre = fleetCentre(overview, new Set(roster.map(({ id }) => id)))!;
  const tracks = new Tracks(api, makeProjector(...centre), meta, roster);
  await tracks.loadOverview(overview);
  return { api, meta, roster, tracks, centre };
}

/** Every boat's pose at moments all over the session, each of them fit to be drawn. */
function posesOf({ meta, roster, tracks }: Awaited<ReturnType<typeof open>>) {
  const poses = [];
  for (const { id } of roster) {
    // Goes 30 seconds beyond both ends. Steps of 7.3 s fall on changing fractions of a second, not
    // just on whole ones.
    for (let t = meta.start - 30_000; t <= meta.end + 30_000; t += 7300) {
      const pose = tracks.sample(id, t);
      // A boat without a pose at a moment is passed over, which is why the callers also check how
      // many poses came back.
      if (!pose) continue;
      const { x, z, heel, pitch, hdg, sog } = pose;
      // A null heading or speed is allowed and counts as 0, but NaN gets through ?? and fails.
      expect([x, z, heel, pitch, hdg ?? 0, sog ?? 0].every(Number.isFinite), `${id} at ${t}`).toBe(true);
      expect(Math.hypot(x, z), `${id} at ${t}`).toBeLessThan(700);
      poses.push(pose);
    }
  }
  return poses;
}

test('a recorded session answers any boat’s pose at any moment, finer where it is watched', async () => {
  const session = await open('trakai-race');
  const { api, meta, roster, tracks } = session;
  expect(meta).toMatchObject({ name: 'Lake Galvė evening race', idle: false });
  expect(roster.filter(({ role }) => role === 'sailor')).toHaveLength(14);
  expect(roster.excluded).toBeGreaterThanOrEqual(roster.hiddenBoats.length);
  expect(posesOf(session).length).toBeGreaterThan(5000);

  const t = meta.start + 1_234_500;
  const coarse = tracks.sample('ltu-755', t)!;
  // The handler is set before ensure() is called, so the update can't come too early to be
  // noticed.
  const arrived = new Promise((resolve) => {
    tracks.onUpdate = resolve;
  });
  // The spy still lets requests through. It is set after open(), so the list below holds only what
  // is read from here on.
  const read = vi.spyOn(globalThis, 'fetch');
  // Five frames ask for the same moment, and the list of requests below allows them a single
  // window between them.
  for (let frame = 0; frame < 5; frame++) tracks.ensure(t);
  expect(await arrived).toBe(meta.start + 1_200_000);
  const fine = tracks.sample('ltu-755', t)!;
  expect([coarse.fine, fine.fine]).toEqual([false, true]);
  expect(Math.hypot(fine.x - coarse.x, fine.z - coarse.z)).toBeLessThan(3);

  // What the page has read already is shared; so is what two ask for at once.
  await Promise.all([loadSessionMeta(api), loadRoster(api), loadActivity(api), loadActivity(api)]);
  // Cuts each address down to what follows the session's id, without its query. Meta and roster
  // are missing as open() has read them, and the two simultaneous activity loads make one request.
  expect(read.mock.calls.map(([url]) => String(url).split('trakai-race')[1]?.split('?')[0])).toEqual([
    '/window',
    '/activity',
  ]);
});

test('a live session grows through a service that stalls, fails and talks nonsense', async () => {
  const { meta, roster, tracks, api } = await open('trakai-live');
  let hidden = true;
  const feed = new LiveFeed({
    api,
    tracks,
    st: { ...meta, skew: 0 },
    now: () => service.now,
    hidden: () => hidden,
  });
  feed.start();
  hidden = false;
  // Moves the service's clock on by 10 s, lets the feed take one step, and tells by how many ms
  // the edge of the tracks grew.
  const poll = async () => {
    service.now += 10_000;
    const before = tracks.edge;
    await feed.step();
    return tracks.edge - before;
  };

  expect(await poll()).toBeGreaterThan(5000);
  await order('live/window', 'status', { status: 503, times: 1 });
  expect(await poll()).toBe(0);
  await order('live/window', 'malformed', { times: 1 });
  expect(await poll()).toBe(0);
  await order('live/window', 'stall', { ms: 50, times: 1 });
  // The two failed polls brought nothing, so this one has to catch up on all three: 3 × 10 s. The
  // stall of 50 ms only delays it.
  expect(await poll()).toBe(30_000);
  await order('live/window', 'absurd', { times: 1 });
  // How far the edge moves on an absurd answer is left open. What counts is that the feed is live
  // again after three ordinary polls.
  await poll();
  for (let i = 0; i < 3; i++) await poll();
  expect(feed.live).toBe(true);
  feed.stop();

  // Whoever opens the session only now sees the boats where they were followed to.
  const now = await open('trakai-live');
  const settled = tracks.edge - 25_000;
  for (const { id } of roster) {
    const followed = tracks.sample(id, settled);
    const opened = now.tracks.sample(id, settled);
    if (!followed || !opened) {
      // Reached when either client has no pose, and passes only if both have none. The id is there
      // to name the boat in a failure.
      expect([id, followed]).toEqual([id, opened]);
      continue;
    }
    // Each client has a projector around its own centre, so their metres can't be compared
    // directly. The followed position goes through latitude and longitude into the other's metres
    // first.
    const [x, z] = now.tracks.proj.toXZ(...tracks.proj.toLatLon(followed.x, followed.z));
    expect(Math.hypot(x - opened.x, z - opened.z), id).toBeLessThan(1);
  }
});

test('a refused reader learns why, and what is merely missing is null', async () => {
  // No count is given, so both loads below are refused, as are the later ones until the fault is
  // deleted.
  await order('trakai-race', 'status', { status: 401, reason: 'members_only' });
  const api = new Api(service.base, 'trakai-race');
  await expect(loadSessionMeta(api)).rejects.toMatchObject({ status: 401, reason: 'members_only' });
  await expect(loadRoster(api)).rejects.toMatchObject({ status: 401, reason: 'members_only' });

  const weather = new Weather(api, [54.66, 24.94]);
  const t = Date.UTC(2026, 6, 11, 15, 40);
  expect(weather.windAt(t)).toBeNull();
  await vi.waitFor(() => expect(weather.windState(t)).toBe('none'));
  expect(weather.windAt(t)).toBeNull();
  expect(await loadActivity(api)).toBeNull();
  expect(await loadJolts('trakai-race', undefined, { base: service.base })).toBeNull();

  // Nothing of the refusal sticks.
  await service.ask('DELETE', '/_faults');
  // This is the same Api that was refused above, so a remembered failure would show here.
  expect((await loadRoster(api)).length).toBeGreaterThan(10);
});

test('missing and absurd values are left out, not drawn', async () => {
  await order('trakai-race', 'absurd');
  const session = await open('trakai-race');
  // The bar is lower than the 5000 of the ordinary recorded session, since boats may lack a pose
  // where values were dropped.
  expect(posesOf(session).length).toBeGreaterThan(3000);

  const { api, meta, roster, tracks, centre } = session;
  const weather = new Weather(api, centre);
  // Called to get the wind loading, so its result is ignored. The value is read once the state has
  // left loading.
  weather.windAt(meta.start);
  await vi.waitFor(() => expect(weather.windState(meta.start)).not.toBe('loading'));
  const wind = weather.windAt(meta.start);
  expect([wind?.twd ?? 0, wind?.mps ?? 0].every(Number.isFinite)).toBe(true);
  tracks.setActivity(await loadActivity(api));
  for (const { id } of roster) {
    const stats = tracks.statsAt(id, meta.end);
    if (stats) expect(Object.values(stats).every(Number.isFinite), id).toBe(true);
  }
  const jolts = await loadJolts('trakai-race', undefined, { base: service.base });
  const heels = [...jolts!.values()].flat().flatMap(({ h }) => [...h]);
  // every() is true of an empty list, so without this count the next check could pass on no heels
  // at all.
  expect(heels.length).toBeGreaterThan(1000);
  expect(heels.every(Number.isFinite)).toBe(true);
});
