/*
 * Runs the functions of world.page.ts on an empty page and checks that their counts come back to
 * where they were, then opens a whole replay with unreadable files and takes its graphics context
 * away for a while. Two pictures, one from before the loss and one from after it, are compared by
 * colours and brightness and not pixel by pixel, because the replay moves on between them.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';
import { pageScript } from './pagescript';

const SMALL = { viewport: { width: 300, height: 200 } };

openSite();

/** An empty page of the site that has the functions of world.page.ts. */
async function openBench() {
  const { page, problems } = await newPage(browser, SMALL);
  await page.route('**/3dnew/empty.html?*', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html><body></body>' }),
  );
  await page.goto(`${site.url}3dnew/empty.html?boatlod=high`);
  // Added after goto, since loading a page drops the scripts of the one before.
  await page.addScriptTag({ content: (await pageScript('world.page.ts')).code });
  return { page, problems };
}

test('venues and fleets are few draw calls and give the graphics card its memory back', async () => {
  const { page, problems } = await openBench();
  const venues = await page.evaluate(() => window.countVenues());
  expect(venues.map(({ id }) => id)).toContain('trakai');
  for (const { id, isBuilt, before, during, after, calls } of venues) {
    expect([id, isBuilt, after]).toEqual([id, true, before]);
    expect(during.geometries).toBeGreaterThan(before.geometries);
    expect(calls).toBeLessThan(20);
  }
  const fleets = await page.evaluate(() => window.countFleets());
  expect(fleets.after).toEqual(fleets.before);
  expect(fleets.during.textures).toBeGreaterThan(5);
  expect(problems).toEqual([]);
  await page.context().close();
});

test('a race takes the place of the one before and leaves nothing of it behind', async () => {
  const { page, problems } = await openBench();
  // Nine rows, three classes in three rounds. Rows 3 to 5 and 6 to 8 have to agree in class,
  // calls, labels and memory.
  const races = await page.evaluate(() => window.countRaces());
  expect(races.every(({ isShown }) => isShown)).toBe(true);
  expect(Math.max(...races.map(({ calls }) => calls))).toBeLessThan(200);
  // The first of each class leaves behind what all its boats share.
  expect(races.slice(6)).toEqual(races.slice(3, 6));
  expect(problems).toEqual([]);
  await page.context().close();
});

test('a replay goes on without its venue and a model, and after its graphics card was away', async () => {
  const { page, problems } = await newPage(browser, { ...SMALL, draws: true });
  const warnings: string[] = [];
  page.on('console', (message) => {
    if (message.type() === 'warning') warnings.push(message.text());
  });
  // The text breaks off inside the list, so it can't be parsed as JSON. Both routes have to be
  // there before the page asks for the files.
  await page.route('**/venues/trakai.json', (route) => route.fulfill({ body: '{"v": 4, "center": [' }));
  await page.route('**/models/ilca.glb?*', (route) => route.fulfill({ body: 'no model' }));
  await page.goto(`${site.url}?session=trakai-race`);
  await becomes(page, () => '__replayhub' in window && __replayhub.stats.frames > 1);
  // Even without its file the venue must put something into the scene.
  await becomes(page, () => !!__replayhub.view.scene.getObjectByName('venue')?.children.length);
  // Boats whose model could not be read must be in the fleet as well.
  const missing = await page.evaluate(() =>
    __replayhub.roster.filter(({ id }) => !__replayhub.fleet.get(id)).map(({ id }) => id),
  );
  expect(missing).toEqual([]);
  expect(warnings.some((text) => text.startsWith('venue pack'))).toBe(true);
  expect(warnings.some((text) => text.startsWith('model ilca'))).toBe(true);

  const before = await picture(page);
  await page.evaluate(async () => {
    const { renderer } = __replayhub.view;
    const canvas = renderer.domElement;
    const happens = (event: string) => new Promise((done) => canvas.addEventListener(event, done));
    // Each listener is set before the call that causes its event, as one gone by can't be waited
    // for. A context can be restored only once it is lost.
    const lost = happens('webglcontextlost');
    renderer.forceContextLoss();
    await lost;
    await new Promise((done) => setTimeout(done, 300));
    const restored = happens('webglcontextrestored');
    renderer.forceContextRestore();
    await restored;
  });
  // Read after the restore, so that any further frames come from the restored context.
  const { frames, t } = await page.evaluate(() => ({
    frames: __replayhub.stats.frames,
    t: __replayhub.clock.t,
  }));
  await page.waitForFunction((then) => __replayhub.stats.frames > then + 1, frames, { polling: 50 });
  expect(await page.evaluate(() => __replayhub.clock.t)).toBeGreaterThan(t);
  const after = await picture(page);
  // A blank picture would have a single colour. Afterwards half as many are enough, since the view
  // may have changed.
  expect(before.colours).toBeGreaterThan(50);
  expect(after.colours).toBeGreaterThan(before.colours / 2);
  expect(Math.abs(after.mean - before.mean)).toBeLessThan(20);
  expect(problems).toEqual([]);
  await page.context().close();
});

/** Polled by the clock: in software, frames may be seconds apart. */
const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });

/** How many colours the picture has, and how bright it is on average, 0 to 255. */
const picture = (page: Page) =>
  page.evaluate(() => {
    const { view } = __replayhub;
    const small = new OffscreenCanvas(60, 40).getContext('2d')!;
    // In one go: what is drawn is not kept for later.
    view.render(0);
    small.drawImage(view.renderer.domElement, 0, 0, 60, 40);
    const { data } = small.getImageData(0, 0, 60, 40);
    // Seen as 32-bit numbers, the four bytes of a pixel are one value, so the set counts whole
    // colours, 2,400 at most for 60 by 40 pixels.
    const colours = new Set(new Uint32Array(data.buffer)).size;
    // The mean takes in alpha too: an opaque black picture gives 255 / 4, about 64, and not 0.
    return { colours, mean: data.reduce((sum, value) => sum + value, 0) / data.length };
  });
