/*
 * Checks the local site over HTTP and in a browser: cache headers, packed modules, byte ranges,
 * links back to the replay, paths that climb out, starts that fail and pages that open without
 * errors. All tests share one running site, whose address and store directory they read from
 * `site`, so its address is used inside the test bodies and the tables hold bare paths. Most tests
 * only ask it for pages; the one about failed starts launches further processes that compete for
 * its port and its store.
 */
import { spawnSync } from 'node:child_process';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

test.each([
  ['', 'text/html'],
  ['3dnew/', 'text/html'],
  ['race/', 'text/html'],
  ['robotbuoy/', 'text/html'],
  ['i18n.js', 'text/javascript'],
  ['tf.js', 'text/javascript'],
  ['3dnew/venues/index.json', 'application/json'],
  ['race/venues-playable.json', 'application/json'],
  ['models/optimist.glb', 'model/gltf-binary'],
])('/%s answers and is asked for again at every visit', async (address, type) => {
  const answer = await fetch(site.url + address);
  expect(answer.status).toBe(200);
  expect(answer.headers.get('content-type')).toContain(type);
  // `no-cache` lets a browser keep its copy, but it has to ask before using it again.
  expect(answer.headers.get('cache-control')).toBe('no-cache');

  // The ETag goes back as it came, so an unchanged file costs an empty 304 instead of a second
  // download.
  const again = await fetch(site.url + address, {
    headers: { 'If-None-Match': answer.headers.get('etag')! },
  });
  expect(again.status).toBe(304);
});

test('a module is kept for good under the name of its content, and travels packed', async () => {
  const page = `${site.url}robotbuoy/`;
  const document = await (await fetch(page)).text();
  // The name changes with the module's content, so it is read from the page and resolved against
  // the page's address.
  const module = /<script type="module"[^>]*src="([^"]+)"/.exec(document)![1]!;
  const answer = await fetch(new URL(module, page), {
    headers: { 'Accept-Encoding': 'gzip, br' },
  });
  expect(answer.headers.get('cache-control')).toContain('immutable');
  expect(answer.headers.get('content-encoding')).toBe('br');
  // `fetch` has unpacked the body by now, so text here means that the packed bytes can be decoded.
  expect(await answer.text()).not.toBe('');
});

test('a part of a file is that part', async () => {
  const address = `${site.url}models/optimist.glb`;
  const whole = Buffer.from(await (await fetch(address)).arrayBuffer());
  const part = async (range: string) => {
    const answer = await fetch(address, { headers: { Range: range } });
    return [answer.status, Buffer.from(await answer.arrayBuffer()).toString('hex')];
  };
  // Both ends of a range count, so `2-5` is four bytes, while `subarray(2, 6)` leaves its end out.
  expect(await part('bytes=2-5')).toEqual([206, whole.subarray(2, 6).toString('hex')]);
  expect(await part('bytes=-4')).toEqual([206, whole.subarray(-4).toString('hex')]);
  // The last byte sits at length - 1, so a range from length onwards holds nothing.
  expect((await part(`bytes=${whole.length}-`))[0]).toBe(416);
});

test.each([
  ['debrief?session=trakai-race', 'session=trakai-race'],
  ['v1/?session=trakai-race&at=1783784900000&boat=x&view=3d', 'session=trakai-race&at=1783784900000&boat=x'],
])('a link to a page of the real service leads back to where it was: %s', async (address, moment) => {
  const { page, problems } = await newPage(browser);
  await page.goto(site.url + address);
  await page.getByText('not part of this local site').waitFor();
  const back = page.getByRole('link', { name: 'Back to the replay' });
  // Session, time and boat survive the way back; `view=3d` is dropped.
  expect(await back.getAttribute('href')).toBe(`/3dnew/?${moment}`);
  expect(problems).toEqual([]);
});

test.each([
  '/../package.json',
  '/..%2fpackage.json',
  '/3dnew/%2e%2e/%2e%2e/package.json',
  '//etc/passwd',
  '//evil.example/..%2f3dnew/',
  '//3dnew/',
  '/%',
])('nothing outside the site is served: %s', async (path) => {
  // fetch() would tidy the path before sending it.
  const status = await new Promise((resolve, reject) => {
    // `resume()` drains the body nobody reads, which would otherwise hold the connection.
    request(site.url, { path }, (answer) => resolve(answer.resume().statusCode))
      .on('error', reject)
      .end();
  });
  expect(status).toBe(404);
});

test('a start that cannot be gets one sentence with the way out', async () => {
  const port = Number(new URL(site.url).port);
  const start = (storeDir: string, onPort: number) => {
    // A start that wrongly succeeds is killed after a minute and has a null status, so it fails
    // the check below instead of hanging.
    const { status, stdout, stderr } = spawnSync(process.execPath, ['--import', 'tsx', 'service/main.ts'], {
      env: { ...process.env, PORT: String(onPort), HOST: '127.0.0.1', STORE_DIR: storeDir },
      encoding: 'utf8',
      timeout: 60_000,
    });
    expect([status, stdout]).toEqual([1, '']);
    return stderr;
  };
  expect(start(site.storeDir, port)).toBe(`Ventrello is open already at ${site.url}\n`);
  // Port 0 lets the system choose a free port, so here the shared store is the only clash.
  expect(start(site.storeDir, 0)).toBe(`Ventrello is open already at ${site.url}\n`);

  const another = await mkdtemp(join(tmpdir(), 'ventrello-'));
  // Now the store is free and only the port clashes.
  expect(start(another, port)).toBe(
    `Port ${port} is taken. Start on another one: PORT=${port + 1} npm start\n`,
  );
  const file = join(another, 'state.json');
  await writeFile(file, '{"secret":"ab');
  expect(start(another, 0)).toMatch(/^The store's file .*state\.json is damaged .*\n$/);
  // A damaged store must be left exactly as it was found.
  expect(await readFile(file, 'utf8')).toBe('{"secret":"ab');
  await rm(another, { recursive: true });
});

test.each(['', 'race/', 'robotbuoy/'])('/%s opens without errors', async (address) => {
  const { page, problems } = await newPage(browser);
  // `networkidle` also waits for what the page loads late, so errors from there are counted.
  await page.goto(site.url + address, { waitUntil: 'networkidle' });
  expect(problems).toEqual([]);
  await page.context().close();
});
