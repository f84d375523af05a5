/*
 * Times the 2D map on a dev server that also answers the session requests the map makes. The data
 * is made first, then a plugin puts the session service into the same server, so page and data
 * share one address. The page's hook runs twice, and only the second run becomes a figure.
 */
import { createServer, type Plugin } from 'vite';
import { createService, madeData } from '../service/server';
import { newPage, openBrowser } from '../tests/browser';
import type { Figure } from '../tools/bench';
import { makeData } from '../tools/site/data';

const FRAMES = 600;
const LATE_S = 2400;

/** Frames of the 2D map with 60 boats and their whole tracks. */
export default async function mapBench(): Promise<Figure[]> {
  await Promise.all(makeData());
  const vite = await createServer({
    server: { port: 0, host: '127.0.0.1', hmr: false },
    logLevel: 'error',
    plugins: [sessions()],
  });
  const browser = await openBrowser();
  try {
    await vite.listen();
    const { page } = await newPage(browser);
    const address = `dev/?map=trakai-race&boats=60&at=${LATE_S}&tail=all`;
    await page.goto(vite.resolvedUrls!.local[0] + address);
    await page.waitForFunction(() => window.measureMap, undefined, { polling: 50, timeout: 60_000 });
    // A warm-up, its result unused: the first frames also pay for code that isn't optimised yet.
    await page.evaluate((count) => window.measureMap!(count), FRAMES);
    const ms = await page.evaluate((count) => window.measureMap!(count), FRAMES);
    return [
      {
        what: '2D map, 60 boats with whole tails: script of a frame beside the draw call',
        value: `${ms.toFixed(2)} ms`,
        aim: 'under 3 ms',
      },
    ];
  } finally {
    await Promise.all([browser.close(), vite.close()]);
  }
}

function sessions(): Plugin {
  const service = createService({ ...madeData, storeDir: '.cache/store' });
  return {
    name: 'sessions',
    configureServer({ middlewares }) {
      middlewares.use(async (req, res, next) => {
        // The service tells whether it has answered. If it hasn't, the request goes on to the rest
        // of the server; without `next()` it would hang.
        if (!(await service(req, res))) next();
      });
    },
  };
}
