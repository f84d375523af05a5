/*
 * Serves the dev page, waits for its measuring hook and runs all water layers through it in a
 * single call. Script time and draw calls come back together and become two rows. Server and
 * browser are closed whether or not the measuring worked.
 */
import { createServer } from 'vite';
import { newPage, openBrowser } from '../tests/browser';
import type { Figure } from '../tools/bench';
import { makeData } from '../tools/site/data';

/**
 * A frame's share is small enough to be printed with three decimals, so it is averaged over many.
 */
const FRAMES = 3000;

/** All layers on the water, over a course with 60 boats. */
export default async function layersBench(): Promise<Figure[]> {
  await Promise.all(makeData());
  const vite = await createServer({ server: { port: 0, host: '127.0.0.1', hmr: false }, logLevel: 'error' });
  const browser = await openBrowser();
  try {
    await vite.listen();
    const { page } = await newPage(browser);
    await page.goto(`${vite.resolvedUrls!.local[0]}dev/?fleet=60&layers=all&boatlod=low`);
    // The hook itself is the sign that the page is ready.
    await page.waitForFunction(() => window.measureLayers, undefined, { polling: 50, timeout: 60_000 });
    const { script, calls } = await page.evaluate((count) => window.measureLayers!(count), FRAMES);
    return [
      { what: 'all water layers: script of a frame', value: `${script.toFixed(3)} ms`, aim: 'under 1 ms' },
      { what: 'all water layers: draw calls', value: String(calls), aim: '3' },
    ];
  } finally {
    await Promise.all([browser.close(), vite.close()]);
  }
}
