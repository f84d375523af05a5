/*
 * Checks which photos a reader gets for a boat and a moment, and that the picture behind a
 * returned address can be loaded. A temporary folder holds the list and one small file in place of
 * a JPEG. It has to be filled before the service starts with it, and it is removed after the
 * service has stopped.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestService } from '../../tests/service';

const MINUTE = 60_000;
let service: TestService;
let photosDir: string;
beforeAll(async () => {
  photosDir = await mkdtemp(join(tmpdir(), 'photos-'));
  // Out of order on purpose, so that the sorted answer proves something. Around minute 3 with a
  // span of 120 s, minutes 1 and 5 lie exactly on the edges and count, while 20 falls outside.
  const list = [5, 1, 20].map((minute) => ({
    boat: 'ltu-755',
    t_ms: minute * MINUTE,
    file: `seagull-${minute}.jpg`,
  }));
  await writeFile(join(photosDir, 'photos.json'), JSON.stringify(list));
  // Only the earliest picture is fetched below, so the other two need no file.
  await writeFile(join(photosDir, 'seagull-1.jpg'), 'a picture');
  service = await TestService.start({ photosDir });
});
afterAll(async () => {
  await service.stop();
  await rm(photosDir, { recursive: true });
});

test('a boat’s photos about a moment, in order, and the pictures themselves', async () => {
  const session = '/sessions/trakai-race';
  const { started_at_ms: start } = await service.read(`${session}/bounds`);
  const about = (boat: string, more = '') =>
    `${session}/captures?boat=${boat}&at_ms=${start + 3 * MINUTE}&span_s=120${more}`;
  const { captures } = await service.read(about('ltu-755'));
  expect(captures).toEqual([
    { t_ms: start + MINUTE, url: '/v1/photos/seagull-1.jpg' },
    { t_ms: start + 5 * MINUTE, url: '/v1/photos/seagull-5.jpg' },
  ]);
  expect((await service.read(about('ltu-755', '&limit=1'))).captures).toHaveLength(1);
  expect((await service.read(about('ltu-812'))).captures).toEqual([]);
  const { boats } = await service.read(`${session}/boats`);
  // The roster counts a boat's photos over the whole session, so the one from minute 20 is
  // included.
  expect(boats.map((boat: { vision_n: number }) => boat.vision_n).slice(0, 2)).toEqual([3, 0]);

  const picture = await fetch(service.base + captures[0].url);
  expect([picture.headers.get('content-type'), await picture.text()]).toEqual(['image/jpeg', 'a picture']);
  expect(picture.headers.get('access-control-allow-origin')).toBe('*');
  // `%2F` hides the slashes from the splitting of the path, so the file name itself tries to climb
  // out of the folder.
  expect((await service.ask('GET', '/photos/..%2F..%2Fstate.json')).status).toBe(404);
});

test('who may not know the sailors sees no photos of them', async () => {
  // The refusal comes before the boat is looked up, so the answer does not depend on whether the
  // id exists.
  const path = '/sessions/trakai-members/captures?boat=boat-1&at_ms=0';
  const answer = await service.ask('GET', path, { headers: { 'X-Share-Token': 'share-sample-masked' } });
  expect(answer.status).toBe(403);
});
