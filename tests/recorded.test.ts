/*
 * Follows a player from the recorded replay into a race against its boats, and then through free
 * sailing at any moment of the recording. It is one long test, as each part goes on from the state
 * that the last one left. `sailOn` steps the race much faster than the clock, `jump` uses the time
 * slider as a hand would, and `whereabouts` tells where that has led.
 */
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Game } from '#race/game/game';
import type { RecordedVoyage } from '#race/game/sessionrun/voyage';
import { newPage, openBrowser, type Site, startSite } from './browser';

/**
 * Only tells the type checker about the page's global; `voyage` is there when the race comes from
 * a recording.
 */
declare const __race: Game & { voyage: RecordedVoyage };

const LOADING = { timeout: 100_000 };
const MINUTE = 60_000;

let site: Site;
let browser: Browser;
beforeAll(async () => {
  [site, browser] = await Promise.all([startSite(), openBrowser()]);
});
afterAll(() => Promise.all([site?.close(), browser?.close()]));

const isSailing = (page: Page, mode: string) =>
  page.waitForFunction((wanted) => __race.running && __race.race!.mode === wanted, mode, LOADING);

/** Has the boats sail up to a race time, or until a computer sailor has taken the player home. */
const sailOn = (page: Page, until: number) =>
  page.evaluate(async (end) => {
    const race = __race.race!;
    while (race.t < end && race.me.p.finished === null) {
      // The steps go in batches of up to 6000, with a frame between them, so the page stays alive.
      // The time is checked before each step, the finish only between batches.
      for (let steps = 0; steps < 6000 && race.t < end; steps++) race.step();
      // What belongs to each frame is done, too.
      await new Promise(requestAnimationFrame);
    }
  }, until);

/** The recording's moment, and the metres to the nearest of its boats. */
const whereabouts = (page: Page) =>
  page.evaluate(() => {
    const { me, boats } = __race.race!;
    const fleet = boats.filter(({ rec, scenery, recOff }) => rec && !scenery && !recOff);
    const away = fleet.map(({ st }) => Math.hypot(st.x - me.st.x, st.z - me.st.z));
    // With no boat left in the fleet this is Infinity, which fails the check for nearness instead
    // of passing it.
    return { ms: __race.voyage.ms, nearest: Math.min(...away) };
  });

async function jump(page: Page, share: number): Promise<number> {
  const slider = (await page.locator('#sessTl input').boundingBox())!;
  await page.mouse.click(slider.x + slider.width * share, slider.y + slider.height / 2);
  await page.waitForSelector('text=you are beside the fleet', LOADING);
  const { start, end } = await page.evaluate(() => __race.voyage.session.data.meta);
  // Answers the moment that the click stood for: a share of 0.8 in a recording of 100 minutes is
  // minute 80. The slider need not hit it exactly, so the test allows a minute.
  return start + (end - start) * share;
}

test('from the replay into its race and home among its boats; then free, to any moment and back', async () => {
  const { page, problems } = await newPage(browser, { viewport: { width: 800, height: 500 } });
  await page.goto(`${site.url}3dnew/?session=trakai-race`);
  const link = page.locator('#sailit[href*="session=trakai-race&at="]');
  await page.goto(new URL((await link.getAttribute('href', LOADING))!, page.url()).href);
  // Requests that the replay had not finished when it was left are no fault.
  problems.length = 0;
  await page.click('text="Sail!"', LOADING);
  await isSailing(page, 'race');
  await page.evaluate(() => {
    // A computer sailor takes the helm, and the reset lets it sail from the beginning.
    __race.race!.options.autopilot = 'hard';
    __race.race!.reset();
  });
  await sailOn(page, 2400);
  await page.waitForSelector('.compared', LOADING);
  const rows = await page.locator('.compared tr').allInnerTexts();
  expect(rows).toHaveLength(15);
  // Rows count from 0 and places from 1: "You" in row 4 is "5 of 15". Were the row missing, the
  // place would be 0 and the next check would fail.
  const place = 1 + rows.findIndex((row) => row.includes('You'));
  expect(await page.textContent('.res-place')).toBe(`${place} of 15`);

  await page.click('text="Sail it again"');
  await page.waitForFunction(() => __race.running && __race.race!.t < 0, undefined, LOADING);
  await page.click('#sessTl .strip');
  const slider = (await page.locator('#sessTl input').boundingBox())!;
  await page.mouse.click(slider.x + slider.width / 2, slider.y + slider.height / 2);
  await page.click('text=/^Free sail from/');
  await isSailing(page, 'free');

  await page.click('#sessTl .strip');
  // From the middle of the recording, one jump goes forward and the next one back.
  for (const share of [0.8, 0.3]) {
    const wanted = await jump(page, share);
    const { ms, nearest } = await whereabouts(page);
    expect(Math.abs(ms - wanted)).toBeLessThan(MINUTE);
    expect(nearest).toBeLessThan(60);
    // The next jump waits for the same words, and would be content with the old ones if they were
    // still there.
    await page.waitForSelector('text=you are beside the fleet', { state: 'hidden' });
  }

  // Dragged away and back to where it was, the slider goes on with the recording.
  const thumb = await page.evaluate(() => {
    const { start, end } = __race.voyage.session.data.meta;
    return (__race.voyage.ms - start) / (end - start);
  });
  const strip = (await page.locator('#sessTl input').boundingBox())!;
  // The thumb's middle runs from 6 px inside one end to 6 px inside the other. On a slider 312 px
  // wide, half the time is at 6 + 300 / 2 = 156.
  const [x, y] = [strip.x + 6 + (strip.width - 12) * thumb, strip.y + strip.height / 2];
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 60, y);
  // Proves that the drag was noticed before it is taken back; otherwise the end of it would prove
  // nothing.
  await page.waitForSelector('text=/^Jump to/');
  await page.mouse.move(x, y);
  await page.mouse.up();
  await page.waitForSelector('text=/^Drag or tap a time/');

  await page.click('#pos .boats');
  await page.click('#sessPanel .row:nth-of-type(3)');
  await page.waitForSelector('#sessPanel >> text=/^±/', LOADING);
  await page.keyboard.press('Escape');
  expect(await page.isHidden('#sessPanel')).toBe(true);
  // Escape closes the panel and nothing more, though elsewhere in a race it pauses.
  expect(await page.evaluate(() => __race.paused)).toBe(false);
  // Sails to the end of the run, where the comparison with the fleet is due.
  await sailOn(page, await page.evaluate(() => __race.voyage.run.endT));
  await page.waitForSelector('text="You and the fleet"', LOADING);
  expect(await page.locator('.compared tr').count()).toBe(16);
  expect(problems).toEqual([]);
}, 240_000);
