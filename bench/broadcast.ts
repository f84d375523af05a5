/*
 * Fills a television page with copied boats, takes its drawing away and times the script that is
 * left. The copying has to be set up before the page loads, because a route changes only requests
 * made after it. The boats that are visible are counted just before the timing and name the row.
 */
import { newPage } from '../tests/browser';
import { crowd } from './crowd';
import { frameTime, type Ground, SCREEN } from './frames';
import { type Figure, ms } from './table';

const BOATS = 40;
const ADDRESS = 'tv.html?session=trakai-race&t=1783783980000';

/** What television does in a frame, its overlay included; the renderer is gone by then. */
export async function broadcast({ site, browser }: Ground): Promise<Figure[]> {
  const { page } = await newPage(browser, SCREEN);
  await crowd(page, BOATS);
  await page.goto(site.url + ADDRESS);
  // Undefined and 0 both keep it waiting, so timing starts with at least one boat.
  await page.waitForFunction(() => window.CAST?.frameInfo().boats.length, undefined, {
    polling: 50,
    timeout: 60_000,
  });
  const shown = await page.evaluate(() => {
    const { view, fleet } = window.CAST!;
    view.renderer.render = () => {};
    return [...fleet.boats.values()].filter((b) => b.visible).length;
  });
  const frame = await frameTime(page);
  await page.context().close();
  return [
    { what: `broadcast, ${shown} boats: a frame beside its draw call`, value: ms(frame), aim: 'under 4 ms' },
  ];
}
