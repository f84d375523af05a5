/*
 * Serves the dev page with a fleet whose tracks are drawn in full and asks the page's hook for
 * everything in one call. That answer holds the script time of a frame, the draw calls, the number
 * of vertices and the time after a jump. Server and browser are closed in any case.
 */
import { createServer } from 'vite';
import { newPage, openBrowser } from '../tests/browser';
import type { Figure } from '../tools/bench';
import { makeData } from '../tools/site/data';

const FRAMES = 600;

/** Frames of 60 boats, each with its whole track of three hours. */
export default async function tailsBench(): Promise<Figure[]> {
  await Promise.all(makeData());
  const vite = await createServer({ server: { port: 0, host: '127.0.0.1', hmr: false }, logLevel: 'error' });
  const browser = await openBrowser();
  try {
    await vite.listen();
    const { page } = await newPage(browser);
    // The boats are set to low detail.
    await page.goto(`${vite.resolvedUrls!.local[0]}dev/?fleet=60&tails=all&boatlod=low`);
    // Polls until the page has defined the hook, since calling it any earlier would fail.
    await page.waitForFunction(() => window.measureTails, undefined, { polling: 50, timeout: 60_000 });
    const figures = await page.evaluate((count) => window.measureTails!(count), FRAMES);
    return [
      {
        what: '60 whole tails: script of a frame',
        value: `${figures.script.toFixed(3)} ms`,
        aim: 'under 1 ms',
      },
      { what: '60 whole tails: draw calls', value: String(figures.calls), aim: '1' },
      { what: '60 whole tails: vertices', value: figures.vertices.toLocaleString('en') },
      {
        what: '60 tails of 2 minutes after a jump',
        value: `${figures.jump.toFixed(1)} ms`,
        aim: 'under 16 ms',
      },
    ];
  } finally {
    await Promise.all([browser.close(), vite.close()]);
  }
}
