/*
 * Plays the race game in a browser, from addresses, the keyboard and touch, and checks that it
 * survives what players and phones do to it. `openRace` goes straight into a race by its address,
 * and `passes` tells whether the race clock runs. The state is read from the page's global
 * `__race`, and since it changes from frame to frame, `becomes` waits for it instead of reading it
 * once.
 */
import { gzipSync } from 'node:zlib';
import type { BrowserContextOptions, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage, PHONE } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

const SMALL: BrowserContextOptions = { viewport: { width: 500, height: 400 } };

/** Polled by the clock: in software, frames may be seconds apart. */
const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });

async function openRace(keys: string, options = SMALL) {
  const { page, problems } = await newPage(browser, options);
  await page.goto(`${site.url}race/?${keys}`);
  // Goes through `window`, where a global not made yet is undefined; the bare name would throw
  // before the script has run.
  await becomes(page, () => window.__race?.running && __race.race!.me.st.v > 0);
  return { page, problems };
}

/** How far the race clock goes in three frames, seconds. */
async function passes(page: Page): Promise<number> {
  // Both numbers are read in one call, so that they belong to the same moment.
  const look = () => page.evaluate(() => ({ t: __race.race!.t, frames: __race.stats.frames }));
  const before = await look();
  // Waits for frames, not for time. A result of 0 thus means that the clock stood still while the
  // page went on drawing.
  await page.waitForFunction((frames) => __race.stats.frames > frames + 2, before.frames, { polling: 50 });
  return (await look()).t - before.t;
}

test('an address starts a race; keys steer it, and Escape stops it until it goes on', async () => {
  const { page, problems } = await openRace('go=1&ai=2');
  await page.keyboard.down('ArrowRight');
  await becomes(page, () => __race.race!.input.rudder > 0.9);
  await page.keyboard.up('ArrowRight');
  // Nothing steers back: once the key is up, the rudder has to return to the middle by itself.
  await becomes(page, () => __race.race!.input.rudder < 0.01);

  const view = page.locator('#camBtn');
  // The focus stays on this button, so there is a known place for it to return to when the pause
  // sheet closes.
  await view.focus();
  await page.keyboard.press('Enter');
  await becomes(page, () => __race.prefs.cam === 'helm');
  await page.keyboard.press('Escape');
  const goOn = page.getByRole('button', { name: 'Back to the race' });
  await goOn.waitFor();
  // Only the sheet can be reached now.
  await page.keyboard.press('Tab');
  expect(await page.evaluate(() => document.activeElement!.closest('.sheet')?.id)).toBe('pause');
  // Focus set by script must fail too: what lies behind the sheet is out of reach altogether, not
  // merely left out by Tab.
  await view.focus();
  expect(await page.evaluate(() => document.activeElement!.id)).not.toBe('camBtn');
  expect(await passes(page)).toBe(0);
  // The race leaves its keys to the sheet.
  await goOn.focus();
  await page.keyboard.press('Enter');
  await becomes(page, () => !__race.paused);
  expect(await page.evaluate(() => document.activeElement!.id)).toBe('camBtn');
  expect(await passes(page)).toBeGreaterThan(0);

  await page.keyboard.press('Escape');
  // Keeps the present race to compare with. `running` alone would not do, as it may still be true
  // for the old race right after the click.
  await page.evaluate(() => Object.assign(window, { former: __race.race }));
  await page.getByRole('button', { name: 'Start again' }).click();
  await becomes(page, () => __race.running && __race.race !== (window as { former?: unknown }).former);
  // The clock is below zero before the start, so this is a race at its beginning and not the old
  // one going on.
  expect(await page.evaluate(() => __race.race!.t)).toBeLessThan(-25);
  expect(problems).toEqual([]);
});

test('a penalty turn still owed at the finish is listed as the time that it costs', async () => {
  const { page } = await openRace('go=1&ai=0&learn=0');
  const owed = page.locator('#penList .owed');
  // The events are emitted by hand, which spares the test from sailing a foul and a whole race.
  // The turn must be listed as owed before the finish is emitted, or there would be nothing to
  // convert.
  await page.evaluate(() => __race.race!.emit('foul', __race.race!.me, { rule: 'port' }));
  await owed.waitFor();
  await page.evaluate(() => __race.race!.emit('finished', __race.race!.me));
  await page.locator('#penList .unserved >> text=+30 s at the finish').waitFor();
  // The entry changes from owed to unserved; it must not stand in the list twice.
  expect(await owed.count()).toBe(0);
});

test('fingers steer on a phone; turned, or with its picture taken away, it keeps the race', async () => {
  const { page, problems } = await openRace('go=1&ai=0', PHONE);
  const cdp = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    cdp.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: 200, y: 560 });
  // The finger goes 140 px to the left without being lifted, which must bring the rudder almost to
  // its end on that side.
  await touch('touchMove', { x: 60, y: 560 });
  await becomes(page, () => __race.race!.input.rudder < -0.9);
  await touch('touchEnd');

  await page.setViewportSize({ width: 844, height: 390 });
  // The canvas follows the new size only after a while, and the clock is worth checking once it
  // has.
  await becomes(page, () => document.getElementById('gl')!.clientWidth === 844);
  expect(await passes(page)).toBeGreaterThan(0);

  // Takes the WebGL context away as a system short of memory may do. It stays lost until
  // `forceContextRestore`, so the test decides how long the picture is gone.
  const lose = () => page.evaluate(() => __race.world!.view.renderer.forceContextLoss());
  const giveBack = () => page.evaluate(() => __race.world!.view.renderer.forceContextRestore());
  await lose();
  const why = page.getByText('taken the 3D picture away');
  await why.waitFor();
  const t = await page.evaluate(() => __race.race!.t);
  // Paused while the picture is gone, the race must still be paused when it returns, and go on
  // only after the tap on the sheet.
  await page.keyboard.press('Escape');
  expect(await page.evaluate(() => __race.paused)).toBe(true);
  await giveBack();
  await why.waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Back to the race' }).tap();
  await becomes(page, () => !__race.paused);
  expect(await passes(page)).toBeGreaterThan(0);
  // It is the same race, and the time without a picture was not sailed in one leap: ten seconds
  // leave room for the frames since then, not for more.
  expect(await page.evaluate(() => __race.race!.t)).toBeLessThan(t + 10);

  // Also where the player is on the pause sheet already.
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Back to the race' }).waitFor();
  await lose();
  await why.waitFor();
  await giveBack();
  await why.waitFor({ state: 'detached' });

  await page.evaluate(() => __race.toMenu());
  // This time the picture goes before there is a race. "Sail!" then has to wait, with `running`
  // still false, and the race begins without a second tap as soon as the picture is back.
  await lose();
  await page.getByRole('button', { name: 'Sail!' }).tap();
  await why.waitFor();
  expect(await page.evaluate(() => __race.running)).toBe(false);
  await giveBack();
  await becomes(page, () => __race.running);
  expect(problems).toEqual([]);
});

test('the card and the sail’s close-up stand where an earlier visit left them', async () => {
  // Places are kept as shares of the window: 0.4 of 1000 px and 0.5 of 640 px give the 400 and 320
  // expected below.
  const place = { fx: 0.4, fy: 0.5 };
  const localStorage = ['hudpos', 'lenspos'].map((name) => ({
    name: `ventrellorace.${name}.v1`,
    value: JSON.stringify(place),
  }));
  // The storage is filled before the page opens, under the site's own origin; under another one
  // the game would not see it.
  const { page } = await openRace('go=1&ai=0&learn=0', {
    viewport: { width: 1000, height: 640 },
    storageState: { cookies: [], origins: [{ origin: new URL(site.url).origin, localStorage }] },
  });
  for (const piece of ['#hud', '#lens'])
    expect(await page.locator(piece).boundingBox()).toMatchObject({ x: 400, y: 320 });
});

test('the first screen comes with little script, and "Sail!" begins with the lesson', async () => {
  const document = await (await fetch(`${site.url}race/`)).text();
  // Looks at `src` and `href`, so scripts that are only preloaded count too. What the scripts load
  // later on is not in the sum.
  const scripts = [...document.matchAll(/(?:src|href)="([^"]+\.js)"/g)].map(([, address]) => address!);
  // Without this, a pattern that finds nothing would pass the size check with an empty text.
  expect(scripts.length).toBeGreaterThan(0);
  const bodies = await Promise.all(
    scripts.map(async (address) => (await fetch(new URL(address, `${site.url}race/`))).text()),
  );
  expect(gzipSync(bodies.join('')).length).toBeLessThan(350_000);

  const { page, problems } = await newPage(browser, SMALL);
  await page.goto(`${site.url}race/`);
  await page.getByRole('button', { name: 'Sail!' }).click();
  await becomes(page, () => __race.running && __race.race!.hold);
  await page.keyboard.press('Escape');
  // During the lesson Escape ends the lesson and must not pause the race as well.
  await becomes(page, () => !__race.race!.hold && !__race.paused);
  expect(problems).toEqual([]);
});

test('addresses made by hand and broken storage still lead to a race', async () => {
  const { page, problems } = await newPage(browser, SMALL);
  // Runs before the page's own scripts, so the game meets the damaged storage when it first reads
  // it.
  await page.addInitScript(() => {
    // This is sound JSON with unfit values, such as a number for `cls`; the ghosts below are not
    // even JSON. The two fail at different points of reading.
    localStorage.setItem(
      'ventrellorace.prefs.v1',
      '{"seen":true,"cls":7,"layers":{},"cam":"mast","venue":""}',
    );
    localStorage.setItem('ventrellorace.ghosts.v2', '[[');
  });
  await page.goto(
    `${site.url}race/?go=1&venue=atlantis&boat=raft&seed=99999999999&wind=storm&lang=xx#g=oops`,
  );
  await page.getByText('That place is not in the game').waitFor({ timeout: 60_000 });
  // An unknown place is replaced by a known one, and the race runs all the same.
  expect(await page.evaluate(() => [__race.running, __race.race!.options.venue])).toEqual([true, 'trakai']);
  expect(problems).toEqual([]);
});

test('without 3D the player is told, and has the menu', async () => {
  const { page } = await newPage(browser, SMALL);
  await page.addInitScript(() => {
    // Answers null for every canvas and every kind of context, as a browser does that cannot give
    // one.
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  // `go=1` asks for a race at once, so the menu can only come from the failure.
  await page.goto(`${site.url}race/?go=1`);
  await page.getByText('This browser cannot draw in 3D').waitFor();
  await page.locator('#menu').waitFor();
});
