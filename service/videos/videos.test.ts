/*
 * Runs the video service as a whole over generated clips and checks its answers over HTTP, then
 * tests the span arithmetic on its own. One service, one folder of clips and one `coach` sign-in
 * serve all the tests. `service.now` is the clock that the tests set by hand; it only moves
 * forward, and later tests go on from where earlier ones left it. The tests also change the same
 * `start` clip, so their order matters: each must leave it listed for the next.
 */
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestService } from '../../tests/service';
import { make } from '../../tools/clips';
import { readMedia } from './media';
import { gaps, type Span, withSpan } from './spans';

const HOUR = 3_600_000;
const session = '/sessions/trakai-race';
let service: TestService;
let clipsDir: string;
let coach: string;
beforeAll(async () => {
  // The clips must be made before the service starts, since it is started on their folder.
  clipsDir = await mkdtemp(join(tmpdir(), 'clips-'));
  await make(clipsDir);
  service = await TestService.start({ clipsDir });
  coach = await service.signIn('coach');
});
afterAll(async () => {
  // The service stops first, so that the folder is not removed while it still runs.
  await service.stop();
  await rm(clipsDir, { recursive: true });
});

/**
 * Reads the list afresh at each call, so it shows the effect of the last write; undefined when
 * this viewer's list lacks the clip.
 */
const start = async (as = '') =>
  (await service.read(`${session}/videos`, { as })).videos.find(({ id }: { id: string }) => id === 'start');

test('a clip says whom it shows and when, and its file comes in parts until the address ends', async () => {
  const clip = await start();
  expect(clip).toMatchObject({ boat: 'coach-1', status: 'ready', dur_s: 10, has_audio: true });
  expect(clip.in_view.map(({ boat }: { boat: string }) => boat)).toContain('ltu-812');
  // The whistle is told in the time of the race, not of the film: 6 s into the clip is `t0_ms` +
  // 6000.
  expect(clip.whistles[0].t_ms).toBe(clip.t0_ms + 6000);
  const { samples } = await service.read(`${session}/videos/start/pose`);
  expect([samples.length, samples[0].length]).toEqual([30, 7]);

  const film = await readFile(join(clipsDir, 'start.mp4'));
  const part = await fetch(service.base + clip.url, { headers: { Range: 'bytes=1000-1999' } });
  expect([part.status, part.headers.get('content-range')]).toEqual([206, `bytes 1000-1999/${film.length}`]);
  // A range names its last byte while `subarray` stops before its end, so 1000-1999 and (1000,
  // 2000) are the same 1000 bytes.
  expect(film.subarray(1000, 2000).equals(Buffer.from(await part.arrayBuffer()))).toBe(true);
  // The address holds for its own clip only: with another clip's name put in, it is refused.
  expect((await fetch(service.base + clip.url.replace('start', 'aboard'))).status).toBe(403);
  // The end itself is already too late: at exactly `url_exp_ms` the old address gives 403, while a
  // newly read one works.
  service.now = clip.url_exp_ms;
  expect((await fetch(service.base + clip.url)).status).toBe(403);
  expect((await fetch(service.base + (await start()).url)).status).toBe(200);
});

test('who may not watch learns how many there are and why', async () => {
  const guests = (as = '') => service.read('/sessions/trakai-guests/videos', { as });
  // The count of locked clips is told although the list stays empty; the reason differs between
  // signed out and signed in without membership.
  expect(await guests()).toMatchObject({ videos: [], locked: 3, reason: 'sign_in', can_add: false });
  expect(await guests(coach)).toMatchObject({ videos: [], locked: 3, reason: 'not_member' });
  expect((await guests(await service.signIn('admin'))).videos).toHaveLength(3);
});

test('an editor moves a clip, takes that back, hides it, silences it, deletes it and restores it', async () => {
  const write = async (method: string, path: string, body?: object) => {
    const answer = await service.ask(method, `${session}/videos/start${path}`, { as: coach, body });
    // Each write moves the clock on by 10 s, so whatever follows happens later than the write, not
    // in the same instant.
    service.now += 10_000;
    return answer;
  };
  const { t0_ms } = await start(coach);
  await write('PATCH', '', { shift_s: -5 });
  // A shift of -5 s moves the start by -5000 ms.
  expect(await start(coach)).toMatchObject({ t0_ms: t0_ms - 5000, can_undo: true, status: 'ready' });
  await write('PATCH', '', { undo: true });
  // Taking back leaves nothing more to take back: `can_undo` is false again.
  expect(await start(coach)).toMatchObject({ t0_ms, can_undo: false });
  expect((await write('PATCH', '', { t0_ms: t0_ms + 9 * HOUR })).status).toBe(422);

  await write('POST', '/hide');
  // The editor still gets a hidden clip, marked as such; for others it is missing from the list.
  expect([(await start(coach)).hidden, await start()]).toEqual([true, undefined]);
  await write('POST', '/unhide');

  await write('POST', '/audio/remove');
  const silent = await start();
  // The whistles go together with the sound.
  expect(silent).toMatchObject({ has_audio: false, whistles: [], status: 'ready' });
  const file = join(service.storeDir, 'videos/start-silent.mp4');
  expect(await readMedia(file)).toMatchObject({ dur_s: 10, w: 640, h: 360, silence: [] });

  expect((await write('DELETE', '')).body).toEqual({ soft: true, undo_s: 20 });
  expect(await start(coach)).toBeUndefined();
  // The deletion can be undone for 20 s, and the clock stands 10 s after it, so this comes in
  // time.
  await write('POST', '/restore');
  expect(await start()).toBeDefined();
  expect((await service.ask('DELETE', `${session}/videos/start`)).status).toBe(401);
});

test('an upload clears away unfinished ones of any session after days, and never a clip', async () => {
  const film = await readFile(join(clipsDir, 'start.mp4'));
  // Declares an upload without sending any bytes; the id it answers is later also the id of the
  // clip.
  const declare = async (to: string, name: string, bytes: number) => {
    const body = { name, bytes, boat_id: 'coach-1', last_modified_ms: null, tz_offset_min: 0 };
    return (await service.ask('POST', `/sessions/${to}/videos/uploads`, { as: coach, body })).body.upload_id;
  };
  const whole = await declare('trakai-race', 'whole.mp4', film.length);
  const upload = `${session}/videos/uploads/${whole}`;
  // The whole film goes in one piece from offset 0, matching the size declared for it.
  const sent = await fetch(`${service.base}/v1${upload}?offset=0`, {
    method: 'PUT',
    headers: { Authorization: `Bearer ${coach}` },
    body: film,
  });
  expect(sent.status).toBe(200);
  await service.ask('POST', `${upload}/complete`, { as: coach });
  const half = await declare('trakai-race', 'half.mp4', 1000);

  // Four days pass before the next declaration, which goes to another session and still clears the
  // unfinished upload of this one.
  service.now += 4 * 24 * HOUR;
  await declare('trakai-members', 'other.mp4', 1000);
  const files = await readdir(join(service.storeDir, 'videos'));
  expect([files.includes(`${whole}.mp4`), files.includes(`${half}.mp4`)]).toEqual([true, false]);
  const { videos } = await service.read(`${session}/videos`, { as: coach });
  const clip = videos.find(({ id }: { id: string }) => id === whole);
  expect((await fetch(service.base + clip.url)).status).toBe(200);
});

test('parts of a file join, in whatever order they come', () => {
  const parts: Span[] = [
    [8, 10],
    [0, 3],
    [2, 5],
    [9, 9],
  ];
  // [2, 5] overlaps [0, 3] and makes [0, 5]; the empty [9, 9] adds nothing to [8, 10].
  const have = parts.reduce(withSpan, [] as Span[]);
  expect(have).toEqual([
    [0, 5],
    [8, 10],
  ]);
  // Ends are exclusive: of 12 bytes, those from 5 up to 8 and from 10 up to 12 are still to come.
  expect(gaps(have, 12)).toEqual([
    [5, 8],
    [10, 12],
  ]);
});
