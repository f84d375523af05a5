/*
 * Opens a race that starts by itself, times its frames with the renderer at work, then swaps the
 * renderer out to weigh what the rest leaves behind. The order matters: the draw counts have to be
 * read before the swap, and the page is of no use for drawing after it.
 */
import { newPage } from '../tests/browser';
import { frameGarbage, frameTime, type Ground, SCREEN } from './frames';
import { count, type Figure, kilobytes, ms } from './table';

/** A frame of a race with ten boats on the screen, its simulation included. */
export async function game({ site, browser }: Ground): Promise<Figure[]> {
  const { page } = await newPage(browser, SCREEN);
  await page.goto(`${site.url}race/?go=1&learn=0&ai=9&seed=1`);
  await page.waitForFunction(() => '__race' in window && __race.running, undefined, {
    polling: 50,
    timeout: 60_000,
  });
  const frame = await frameTime(page);
  // The renderer's counts are those of its latest render call.
  const { boats, calls, triangles } = await page.evaluate(() => ({
    boats: __race.race!.boats.length,
    ...__race.world!.view.renderer.info.render,
  }));
  await page.evaluate(() => {
    // World matrices are still updated, as a real render would do, so code that reads them keeps
    // getting current positions.
    __race.world!.view.renderer.render = (scene) => scene.updateMatrixWorld();
  });
  const garbage = await frameGarbage(page);
  await page.context().close();
  return [
    { what: `race, ${boats} boats: a frame`, value: ms(frame), aim: 'under 6 ms' },
    { what: 'race: made anew in a frame beside its draw call', value: kilobytes(garbage), aim: 'under 5 KB' },
    { what: 'race: draw calls', value: count(calls), aim: 'under 250' },
    { what: 'race: triangles', value: count(triangles) },
  ];
}
