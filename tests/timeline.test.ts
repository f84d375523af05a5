/*
 * Opens a replay in a small window and checks the timeline: the histogram under the playhead, the
 * race buttons and the photo strip. Clock, zoom and frame count are read from the page's own
 * `__replayhub`, so a click can be compared with where the clock went. The steps build on each
 * other: paints are counted while the replay plays, and positions are compared after Space.
 */
import { expect, test } from 'vitest';
import { atRest } from './atrest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

test('what surrounds the playhead: bars that stand still, the boat’s activity and its photos', async () => {
  const { page, problems } = await newPage(browser, { viewport: { width: 500, height: 400 } });
  await page.goto(`${site.url}3dnew/?session=trakai-race&boat=ltu-755`);
  const becomes = (condition: () => unknown) =>
    page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });
  const sinceStart = () =>
    page.evaluate(() => Math.round((__replayhub.clock.t - __replayhub.meta.start) / 1000));
  const paints = () => page.evaluate(() => (globalThis as unknown as { paints: number }).paints);

  await page.getByRole('button', { name: 'Race', exact: false }).and(page.locator('#segs button')).waitFor();
  await becomes(() => document.querySelectorAll('#strip img').length === 2);
  // Every boat's bars have come.
  await atRest(page);
  await page.evaluate(() => {
    const g = document.querySelector<HTMLCanvasElement>('#histo')!.getContext('2d')!;
    const clear = g.clearRect;
    Object.assign(globalThis, { paints: 0 });
    // Counts paints by their clearing of the canvas. The wrapper sits on this one context, so
    // other canvases are not counted.
    g.clearRect = (...box) => {
      (globalThis as unknown as { paints: number }).paints++;
      clear.apply(g, box);
    };
    __replayhub.timeline.setZoom('5m');
  });
  // The new zoom has to cause a paint first; otherwise an unchanged count would prove nothing.
  await becomes(() => (globalThis as unknown as { paints: number }).paints > 0);
  const painted = await paints();
  const from = await page.evaluate(() => __replayhub.stats.frames);
  // More than five frames must pass, or the count could stay the same merely because nothing ran.
  await page.waitForFunction((frames) => __replayhub.stats.frames > frames + 5, from, { polling: 50 });
  expect(await paints(), 'playing paints nothing anew').toBe(painted);

  await page.keyboard.press('Space');
  await page.evaluate(() => __replayhub.timeline.setZoom('all'));
  await page
    .locator('#segs button')
    .nth(1)
    .click({ position: { x: 2, y: 3 } });
  expect(await sinceStart(), 'the start of the race').toBe(480);
  // The start was filmed: its clip takes the photos' room in so small a window.
  await page.locator('#vpanel').waitFor();
  await page.keyboard.press('Escape');
  await page.locator('#strip button').first().click();
  // The photo itself lies at 355 seconds.
  expect(await sinceStart(), 'three seconds before the photo').toBe(352);
  await becomes(() => __replayhub.photos?.pickTargets().length === 2);
  expect(problems).toEqual([]);
});
