/*
 * Uploads one film of more than 12 MB from a real browser to a test service, over a line that the
 * test can cut, and checks that the stored bytes equal the film. The script built from
 * upload.page.ts goes into an otherwise empty page, where openVideos brings up the list. Each cut
 * is ordered before the step that sets the bytes flowing, then awaited, and the page's message is
 * awaited after it. The hooks set up the service, browser, line and script that the test shares.
 */
import { randomBytes } from 'node:crypto';
import { readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BadLine } from './badline';
import { openBrowser } from './browser';
import { pageScript } from './pagescript';
import { TestService } from './service';

declare const openVideos: (session: string, token: string) => void;

const MB = 1_000_000;
const file = join(tmpdir(), `VID_20260711_152800-${process.pid}.mp4`);
let service: TestService;
let browser: Browser;
let line: BadLine;
let code: string;

beforeAll(async () => {
  [service, browser, { code }] = await Promise.all([
    TestService.start({ faults: true }),
    openBrowser(),
    pageScript('upload.page.ts'),
  ]);
  // The line leads to the service's address, so it can't be opened together with the three above.
  line = await BadLine.to(service.base);
});
afterAll(async () => {
  // The question marks let the clean-up run through when beforeAll failed before all of these were
  // set.
  line?.close();
  await browser?.close();
  await service?.stop();
  await rm(file, { force: true });
});

/** A real clip, with some MB behind it that players pass over. */
async function makeFilm(): Promise<Buffer> {
  const filling = randomBytes(12 * MB);
  // An MP4 box begins with its length, big-endian and with these 8 header bytes counted in, and
  // then its type. A wrong length would send players into the random bytes.
  filling.writeUInt32BE(filling.length, 0);
  filling.write('free', 4);
  const film = Buffer.concat([await readFile('tools/clips/taken/start.mp4'), filling]);
  await writeFile(file, film);
  return film;
}

test('a video arrives byte for byte over a bad line, a busy server and a reload, and nothing of it twice', async () => {
  const film = await makeFilm();
  const token = await service.signIn('coach');
  const page = await browser.newPage({ timezoneId: 'UTC' });
  await page.route(`${line.address}`, (route) =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html><title>Videos</title>' }),
  );
  const asked: string[] = [];
  // Once a listener is there, Playwright leaves a dialog open until it is answered, so without
  // accept the reload would hang.
  page.on('dialog', (dialog) => {
    asked.push(dialog.type());
    void dialog.accept();
  });
  const openList = async () => {
    await page.addScriptTag({ content: code });
    await page.evaluate((token) => openVideos('trakai-race', token), token);
    // Waited for before the click, or the chooser could open unnoticed.
    const picking = page.waitForEvent('filechooser');
    await page.getByRole('button', { name: 'Add videos' }).click();
    await (await picking).setFiles(file);
    await page.getByRole('button', { name: 'Upload', exact: true }).click();
  };
  const says = (text: string) => page.getByText(text).waitFor();

  /** As when the browser has a network again: nothing is waited for any longer. */
  const goOn = () => page.evaluate(() => window.dispatchEvent(new Event('online')));

  await page.goto(`${line.address}`);
  let back = line.cutAfter(2 * MB);
  await openList();
  await back;
  await says('connection lost — retrying');
  back = line.cutAfter(10 * MB);
  await goOn();
  await back;
  await says('connection lost — retrying');

  await page.reload();
  back = line.cutAfter(11 * MB);
  // Each of the two faults holds for one call: the 507 shows as a busy server, the HTML page as a
  // lost connection, and the messages awaited below follow that order.
  const busy = { match: '/complete', kind: 'status', status: 507, times: 1 };
  await service.ask('POST', '/_faults', { body: busy });
  // A harbour's network answers with its log-in page.
  await service.ask('POST', '/_faults', { body: { match: '/complete', kind: 'html', times: 1 } });
  await openList();
  await back;
  await says('connection lost — retrying');
  await goOn();
  await says('the server is busy — retrying');
  await goOn();
  await says('connection lost — retrying');
  await goOn();
  await says('uploaded — processing');

  expect(asked).toEqual(['beforeunload']);
  // Fewer than 100,000 bytes beyond the film leave room for headers and small requests, but not
  // for a large piece sent again.
  expect(line.sent - film.length).toBeLessThan(MB / 10);
  const folder = join(service.storeDir, 'videos');
  const [stored] = await readdir(folder);
  expect(film.equals(await readFile(join(folder, stored!)))).toBe(true);

  service.now += 60_000;
  const { videos } = await service.read('/sessions/trakai-race/videos', { as: token });
  const clip = videos.find(({ name }: { name: string }) => file.endsWith(name));
  // The start is the time in the file's name, read in the page's zone, UTC. Months count from 0,
  // so 6 is July.
  const placed = { status: 'ready', boat: 'coach-1', t0_ms: Date.UTC(2026, 6, 11, 15, 28), dur_s: 10 };
  expect(clip).toMatchObject({ ...placed, has_audio: true });
});
