/*
 * Measures the built replay in two ways, each in a page of its own. One takes the time from
 * navigation until the replay has counted two frames. The other fills the session with copied
 * boats, takes over the page's frame loop and drives it by hand with the renderer silenced. Both
 * wait on the frame count that the replay publishes on its window, and site and browser are shared
 * and closed at the end.
 */
import type { Browser, Page } from 'playwright-core';
import type { publishHub } from '#replay/hub';
import { newPage, openBrowser, type Site, startSite } from '../tests/browser';
import type { Figure } from '../tools/bench';

/**
 * Only the type is imported, so none of the replay's code is loaded in Node; the value exists in
 * the page alone.
 */
declare const __replayhub: ReturnType<typeof publishHub>;

const BOATS = 60;
const FRAMES = 1200;
const FRAME_MS = 1000 / 60;

/** How soon the replay moves, and what a frame of a full fleet costs before the GPU has its turn. */
export default async function replayBench(): Promise<Figure[]> {
  const [site, browser] = await Promise.all([startSite(), openBrowser()]);
  try {
    return [...(await firstMove(site, browser)), ...(await frameTime(site, browser))];
  } finally {
    await Promise.all([site.close(), browser.close()]);
  }
}

async function firstMove(site: Site, browser: Browser): Promise<Figure[]> {
  const { page } = await newPage(browser);
  await page.goto(site.url);
  await frames(page, 2);
  // A page's clock starts with its navigation, so its present reading is the time that has passed
  // since.
  const ms = await page.evaluate(() => performance.now());
  await page.context().close();
  return [{ what: 'replay: from navigation to a moving fleet', value: `${(ms / 1000).toFixed(1)} s` }];
}

async function frameTime(site: Site, browser: Browser): Promise<Figure[]> {
  const { page } = await newPage(browser, { viewport: { width: 160, height: 120 } });
  // Has to come before `goto`, or the first answers would arrive unchanged.
  await crowd(page);
  await page.goto(`${site.url}?session=trakai-race&boat=ltu-755&t=1783785300000&tail=all&seat=orbit`);
  await frames(page, 2);
  const times = await page.evaluate(measure, [FRAMES, FRAME_MS] as [number, number]);
  const drawn = await page.evaluate(
    () => [...__replayhub.fleet.boats.values()].filter((b) => b.visible).length,
  );
  await page.context().close();
  times.sort((a, b) => a - b);
  // The times have to be sorted by now. Of 900, a share of 0.5 reads index 450; a share of 1 would
  // fall past the end.
  const at = (share: number) => `${times[Math.floor(times.length * share)]!.toFixed(1)} ms`;
  return [
    {
      what: `replay: script of a playing frame, ${drawn} boats with full tails, beside the draw call`,
      value: `${at(0.5)} (slowest twentieth ${at(0.95)})`,
      aim: 'under 4 ms',
    },
  ];
}

/**
 * Looks for the hub before using it, as naming a global that doesn't exist yet would throw.
 */
const frames = (page: Page, count: number) =>
  page.waitForFunction((wanted) => '__replayhub' in window && __replayhub.stats.frames >= wanted, count, {
    polling: 20,
    timeout: 120_000,
  });

/** In the page: runs its frames as a fast GPU would ask for them, with the renderer's part left out. */
async function measure([count, frameMs]: [number, number]): Promise<number[]> {
  const { view } = __replayhub;
  view.renderer.render = () => {};
  let frame: FrameRequestCallback | undefined;
  // Keeps the callback instead of scheduling it, so the loop below decides when a frame runs. The
  // page asks again within each frame, which refills `frame`.
  window.requestAnimationFrame = (callback) => {
    frame = callback;
    return 0;
  };
  // Waits for a request already with the browser to run once and ask again through the
  // replacement.
  while (!frame) await new Promise((resolve) => setTimeout(resolve, 10));
  const start = performance.now();
  const times: number[] = [];
  for (let i = 0; i < count; i++) {
    // Reads that came back meanwhile have their turn, too.
    await new Promise((resolve) => setTimeout(resolve));
    const began = performance.now();
    // The page is told that exactly 1/60 s has passed, however long the frame really took, so
    // playback advances alike on slow and fast machines.
    frame(start + i * frameMs);
    times.push(performance.now() - began);
    // The silenced renderer would have done this. It comes after the clock is read, so it isn't
    // counted.
    view.scene.updateMatrixWorld();
  }
  // Drops the first quarter as warm-up: 300 of 1200 frames, which leaves 900.
  return times.slice(count / 4);
}

/** The sample session's boats again and again, side by side, until there are enough. */
async function crowd(page: Page): Promise<void> {
  type Row = { boat_id: string };
  type Point = [number, number, number, ...unknown[]];
  // The plain id stays for copy 0, which keeps the boat named in the address above.
  const copies = (id: string) => Array.from({ length: 4 }, (_, copy) => (copy ? `${id}-${copy}` : id));

  await page.route('**/trakai-race/boats', async (route) => {
    const response = await route.fetch();
    const answer = (await response.json()) as { boats: Row[] };
    const boats = answer.boats.flatMap((row) => copies(row.boat_id).map((boat_id) => ({ ...row, boat_id })));
    // Four copies of each boat reach 60 from fifteen originals.
    await route.fulfill({ response, json: { ...answer, boats: boats.slice(0, BOATS) } });
  });
  await page.route('**/trakai-race/window?*', async (route) => {
    const response = await route.fetch();
    const answer = (await response.json()) as { boats: Record<string, Point[]> };
    const boats = Object.entries(answer.boats).flatMap(([id, points]) =>
      copies(id).map((name, copy) => [
        name,
        points.map(([t, lon, lat, ...rest]) => [t, lon + copy * 1e-4, lat + copy * 1e-4, ...rest]),
      ]),
    );
    await route.fulfill({ response, json: { ...answer, boats: Object.fromEntries(boats) } });
  });
}
