import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();
afterEach(async () => {
  await fetch(`${site.url}v1/_faults`, { method: 'DELETE' });
});

/** The first frame of the sample session's clip of the start. */
const START = Date.UTC(2026, 6, 11, 15, 27, 54);
/** As far as picture and replay may be apart, seconds. */
const IN_STEP = 0.15;

const order = (fault: object) =>
  fetch(`${site.url}v1/_faults`, { method: 'POST', body: JSON.stringify({ match: 'start.mp4', ...fault }) });

const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });

/** A replay a second into the clip, without the picture: drawn in software, it would leave the video no time. */
async function openReplay() {
  const { page, problems } = await newPage(browser, { viewport: { width: 700, height: 600 } });
  await page.goto(`${site.url}3dnew/?session=trakai-race&t=${START + 1000}`);
  await becomes(page, () => document.querySelector('#vchip:not([hidden])'));
  await page.evaluate((t) => {
    __replayhub.view.render = () => {};
    __replayhub.timeline.seekTo(t);
  }, START + 1000);
  return { page, problems, chip: page.locator('#vchip') };
}

const plays = (page: Page) =>
  becomes(page, () => {
    const { paused, currentTime } = document.querySelector('video')!;
    return !paused && currentTime > 1.5;
  });

/** The greatest gap between the picture shown and the replay over a second and a half, in seconds. */
const widestGap = (page: Page) =>
  page.evaluate(async (start) => {
    const video = document.querySelector('video')!;
    const ends = performance.now() + 1500;
    let widest = 0;
    while (performance.now() < ends) {
      await new Promise(requestAnimationFrame);
      widest = Math.max(widest, Math.abs((__replayhub.clock.t - start) / 1000 - video.currentTime));
    }
    return widest;
  }, START);

const stands = (page: Page) =>
  page.evaluate((start) => {
    const { currentTime, paused } = document.querySelector('video')!;
    const { t, playing } = __replayhub.clock;
    return { clip: Math.round(currentTime), replay: Math.round((t - start) / 1000), paused, playing };
  }, START);

test('a clip and the replay keep step, whichever of them the viewer handles', async () => {
  const { page, problems, chip } = await openReplay();
  await chip.click();
  await plays(page);
  expect(await widestGap(page)).toBeLessThan(IN_STEP);

  await page.evaluate(() => document.querySelector('video')!.pause());
  await becomes(page, () => !__replayhub.clock.playing);
  await page.evaluate(() => {
    document.querySelector('video')!.currentTime = 7;
  });
  await becomes(page, () => !document.querySelector('video')!.seeking);
  await expect.poll(() => stands(page)).toEqual({ clip: 7, replay: 7, paused: true, playing: false });
  await page.evaluate((t) => __replayhub.timeline.seekTo(t), START + 3000);
  await expect.poll(() => stands(page)).toEqual({ clip: 3, replay: 3, paused: true, playing: false });
  await page.locator('#play').click();
  await becomes(page, () => !document.querySelector('video')!.paused);

  await page.keyboard.press('Escape');
  expect(await page.locator('#vpanel').isVisible()).toBe(false);
  expect(problems).toEqual([]);
});

test('the replay waits for a clip that loads, and lets go of one that cannot be played', async () => {
  const { page, chip } = await openReplay();
  await order({ kind: 'stall', ms: 2000, times: 1 });
  await chip.click();
  await becomes(page, () => __replayhub.clock.wait);
  await plays(page);
  expect(await page.evaluate(() => __replayhub.clock.wait)).toBe(false);
  await page.keyboard.press('Escape');
  await page.context().close();

  // An address that has run out: the list has a new one.
  const second = await openReplay();
  await order({ kind: 'status', status: 403, times: 1 });
  await second.chip.click();
  await plays(second.page);
  await second.page.context().close();

  const third = await openReplay();
  await order({ kind: 'html', times: 100 });
  await third.chip.click();
  await third.page.getByText("This video can't be played").waitFor();
  const { t } = await third.page.evaluate(() => __replayhub.clock);
  await third.page.waitForFunction((before) => __replayhub.clock.t > before + 500, t, { polling: 50 });
});
