/*
 * Measures the dev page's fleet through a hook that the page puts on its window, once for each
 * level of detail. A run of frames warms the page up, a second is sampled for allocations, a third
 * gives the script time and draw counts, and a fourth shows whether the heap grows. The runs are
 * kept apart so that the profiler's own cost stays out of the script time. Both levels use one
 * page, one after the other, on a server and browser that are closed even after a failure.
 */
import type { CDPSession, Page } from 'playwright-core';
import { createServer } from 'vite';
import type { FleetFigures } from '../pages/dev/fleet';
import { newPage, openBrowser } from '../tests/browser';
import type { Figure } from '../tools/bench';
import { makeData } from '../tools/site/data';

const FRAMES = 200;

/** Frames of 60 boats seen from behind one of them, with the finest detail a desktop gives and with models only. */
export default async function fleetBench(): Promise<Figure[]> {
  await makeData();
  // Port 0 lets the system pick a free one; the address is therefore read from the server once it
  // listens.
  const vite = await createServer({ server: { port: 0, host: '127.0.0.1', hmr: false }, logLevel: 'error' });
  const browser = await openBrowser();
  try {
    await vite.listen();
    const { page } = await newPage(browser);
    const url = `${vite.resolvedUrls!.local[0]}dev/?fleet=60&chase=10,20`;
    return [
      ...(await figuresOf(page, url, '60 boats, finest detail')),
      ...(await figuresOf(page, `${url}&boatlod=low`, '60 boats, models only')),
    ];
  } finally {
    await Promise.all([browser.close(), vite.close()]);
  }
}

async function figuresOf(page: Page, url: string, what: string): Promise<Figure[]> {
  await page.goto(url);
  await page.waitForFunction(() => window.__ready === true, undefined, { polling: 50, timeout: 60_000 });
  const cdp = await page.context().newCDPSession(page);
  // Its figures are dropped: it only lets the browser optimise the code first.
  await measure(page, FRAMES);

  // Objects that were already collected count too; without these two flags only what survives
  // would show up, not what a frame allocates.
  await cdp.send('HeapProfiler.startSampling', {
    samplingInterval: 4096,
    includeObjectsCollectedByMajorGC: true,
    includeObjectsCollectedByMinorGC: true,
  });
  await measure(page, FRAMES);
  const { profile } = await cdp.send('HeapProfiler.stopSampling');
  // Spread over the frames below: 2,048,000 bytes in 200 frames are 10.0 KiB a frame.
  const allocated = profile.samples.reduce((sum, { size }) => sum + size, 0);

  const figures = await measure(page, FRAMES);
  // Both readings follow a forced collection, so their difference is what stays reachable, not
  // garbage that is still waiting.
  const before = await heapBytes(cdp);
  await measure(page, FRAMES);
  const grown = (await heapBytes(cdp)) - before;
  return [
    { what: `${what}: script of a frame`, value: `${figures.script.toFixed(2)} ms`, aim: 'under 2 ms' },
    { what: `${what}: draw calls`, value: String(figures.calls), aim: 'under 250' },
    { what: `${what}: triangles`, value: figures.triangles.toLocaleString('en') },
    { what: `${what}: allocated a frame`, value: `${(allocated / FRAMES / 1024).toFixed(1)} KiB` },
    { what: `${what}: kept a frame`, value: `${Math.round(grown / FRAMES)} bytes`, aim: 'about 0' },
  ];
}

function measure(page: Page, frames: number): Promise<FleetFigures> {
  // The function runs in the page and can't see this scope, so the count travels as an argument.
  return page.evaluate((count) => window.measureFleet!(count), frames);
}

async function heapBytes(cdp: CDPSession): Promise<number> {
  await cdp.send('HeapProfiler.collectGarbage');
  return (await cdp.send('Runtime.getHeapUsage')).usedSize;
}
