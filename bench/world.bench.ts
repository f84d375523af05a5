/*
 * Runs two measurements one after the other in a single browser and returns their results as rows
 * for a report. For the frame costs it makes the data, serves the pages from a Vite server and
 * loads the crowded bench page twice, on a desktop screen and then on a phone with the light
 * scene. There the page's own `measureFleet` does the counting, while a DevTools session samples
 * allocations and reads the heap. For the loading time it starts the built site and polls until
 * boats and venue are drawn.
 */
import type { Browser, BrowserContextOptions, CDPSession, Page } from 'playwright-core';
import { createServer } from 'vite';
import type { publishHub } from '#replay/hub';
import type { FleetFigures } from '../pages/dev/fleet';
import { newPage, openBrowser, startSite } from '../tests/browser';
import type { Figure } from '../tools/bench';
import { makeData } from '../tools/site/data';

/**
 * Declared for the types alone: the global exists in the replay's page, so only code that runs
 * there may read it.
 */
declare const __replayhub: ReturnType<typeof publishHub>;

/**
 * Frames in each measured run, and the divisor that turns its totals into figures per frame.
 */
const FRAMES = 200;
/**
 * 60 boats, with the camera 10 m behind the first and 20 degrees aside. There is no `t` key, so
 * the boats keep sailing while they are measured.
 */
const CROWD = 'fleet=60&chase=10,20&venue=trakai';
const PHONE = { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true };

/** What 60 boats on a lake with its town and castle cost a desktop and a phone, and how soon they are there. */
export default async function worldBench(): Promise<Figure[]> {
  const browser = await openBrowser();
  try {
    // The awaits run in order, so the Vite server is closed before the built site starts and
    // neither measurement loads the other.
    return [...(await frameCosts(browser)), await firstPicture(browser)];
  } finally {
    await browser.close();
  }
}

async function frameCosts(browser: Browser): Promise<Figure[]> {
  await Promise.all(makeData());
  // Port 0 takes any free port, so the address can be read from `resolvedUrls` only after
  // `listen`.
  const vite = await createServer({ server: { port: 0, host: '127.0.0.1', hmr: false }, logLevel: 'error' });
  try {
    await vite.listen();
    const url = `${vite.resolvedUrls!.local[0]}dev/?${CROWD}`;
    return [
      ...(await figuresOf(browser, url, '60 boats in trakai')),
      ...(await figuresOf(browser, `${url}&lite=1`, '60 boats in trakai, light scene', PHONE)),
    ];
  } finally {
    await vite.close();
  }
}

async function figuresOf(
  browser: Browser,
  url: string,
  what: string,
  screen?: BrowserContextOptions,
): Promise<Figure[]> {
  const { page } = await newPage(browser, screen);
  await page.goto(url);
  // The bench page sets this flag after its second frame, when its subjects have loaded.
  await page.waitForFunction(() => window.__ready === true, undefined, { polling: 50, timeout: 60_000 });
  const cdp = await page.context().newCDPSession(page);
  // The result is dropped: work that is done only once falls into this run and not into the
  // sampled one.
  await measure(page, FRAMES);

  // Without the two flags the profile would hold only objects still alive at the end and miss the
  // garbage of each frame.
  await cdp.send('HeapProfiler.startSampling', {
    samplingInterval: 4096,
    includeObjectsCollectedByMajorGC: true,
    includeObjectsCollectedByMinorGC: true,
  });
  await measure(page, FRAMES);
  const { profile } = await cdp.send('HeapProfiler.stopSampling');
  // The sizes add up to an estimate of all bytes allocated in the run: 4,096,000 over 200 frames
  // would be shown as 20.0 KiB a frame.
  const allocated = profile.samples.reduce((sum, { size }) => sum + size, 0);

  // Timed after sampling has stopped, so that the profiler's own work is not in the script time.
  const figures = await measure(page, FRAMES);
  // Both heap readings follow a forced collection, so their difference is what the frames between
  // them kept: 102,400 bytes over 200 frames make 512. It can be negative if the heap shrank.
  const before = await heapBytes(cdp);
  await measure(page, FRAMES);
  const grown = (await heapBytes(cdp)) - before;
  await page.context().close();
  return [
    { what: `${what}: script of a frame`, value: `${figures.script.toFixed(2)} ms`, aim: 'under 2 ms' },
    { what: `${what}: draw calls`, value: String(figures.calls), aim: 'under 250' },
    { what: `${what}: triangles`, value: figures.triangles.toLocaleString('en') },
    { what: `${what}: allocated a frame`, value: `${(allocated / FRAMES / 1024).toFixed(1)} KiB` },
    { what: `${what}: kept a frame`, value: `${Math.round(grown / FRAMES)} bytes`, aim: 'about 0' },
  ];
}

function measure(page: Page, frames: number): Promise<FleetFigures> {
  // The callback is sent to the page as source text and can't see this scope, so the count travels
  // as an argument.
  return page.evaluate((count) => window.measureFleet!(count), frames);
}

async function heapBytes(cdp: CDPSession): Promise<number> {
  await cdp.send('HeapProfiler.collectGarbage');
  return (await cdp.send('Runtime.getHeapUsage')).usedSize;
}

/** The built replay, whose venue comes after its boats. */
async function firstPicture(browser: Browser): Promise<Figure> {
  const site = await startSite();
  try {
    const { page } = await newPage(browser);
    await page.goto(site.url);
    const drawn = await page.waitForFunction(
      (): number | Promise<number> => {
        // A falsy result makes Playwright poll again, so 0 stands for "not yet".
        if (!('__replayhub' in window)) return 0;
        const { fleet, view, stats } = __replayhub;
        if (!fleet.boats.size || !view.scene.getObjectByName('venue')?.children.length) return 0;
        // The frame after this one has everything in it.
        return new Promise<number>((resolve) => {
          // With 40 frames counted now, the promise resolves at 42, so a whole frame has begun and
          // ended since the check.
          const frame = stats.frames + 1;
          const timer = setInterval(() => {
            if (stats.frames <= frame) return;
            clearInterval(timer);
            resolve(performance.now());
          }, 5);
        });
      },
      undefined,
      { polling: 20, timeout: 120_000 },
    );
    // `performance.now()` counts milliseconds from the start of the navigation, so no start time
    // is taken: 4321 gives 4.3 s.
    const seconds = Number(await drawn.jsonValue()) / 1000;
    return {
      what: 'replay: from navigation to the first picture with its boats and venue',
      value: `${seconds.toFixed(1)} s`,
    };
  } finally {
    await site.close();
  }
}
