import type { Browser, Page } from 'playwright-core';
import type { Site } from '../tests/browser';

/** What the benches in pages share. */
export interface Ground {
  site: Site;
  browser: Browser;
}

/** As large as on a laptop, but of few pixels: all of them are drawn in software. */
export const SCREEN = { viewport: { width: 1000, height: 640 }, deviceScaleFactor: 0.1, draws: true };

const FRAMES = 120;
const WARM_UP = 30;

/** Browsers optimise what runs often; until then they leave small objects behind that are not in the code. */
const LONG_WARM_UP = 5000;
/** One byte in so many is looked at. */
const SAMPLED_BYTES = 512;
/** What a number with a fraction takes when a browser hands it from one function to the next. */
const NUMBER_BYTES = 12;

/** The script time of a page's usual frame, ms. What it tells the graphics card is left out: here that is software. */
export async function frameTime(page: Page): Promise<number> {
  return page.evaluate(runFrames, [WARM_UP, FRAMES] as [number, number]);
}

/** What a page's frame leaves for the browser to clear away, bytes. What the renderer makes while it draws is left out, and
 *  so are single numbers, of which browsers make more or fewer as they like. */
export async function frameGarbage(page: Page): Promise<number> {
  await page.evaluate(runFrames, [LONG_WARM_UP, 0] as [number, number]);
  const session = await page.context().newCDPSession(page);
  await session.send('HeapProfiler.startSampling', {
    samplingInterval: SAMPLED_BYTES,
    includeObjectsCollectedByMajorGC: true,
    includeObjectsCollectedByMinorGC: true,
  });
  await page.evaluate(runFrames, [0, 5 * FRAMES] as [number, number]);
  const { profile } = await session.send('HeapProfiler.stopSampling');
  // Each sample stands for as many objects of its size as are missed for one that is met.
  const number = NUMBER_BYTES * Math.round(1 / (1 - Math.exp(-NUMBER_BYTES / SAMPLED_BYTES)));
  const bytes = profile.samples.reduce((sum, { size }) => sum + (size === number ? 0 : size), 0);
  return bytes / (5 * FRAMES);
}

/** In the page: runs its frames as a fast graphics card would ask for them. It can hold no named functions: the compiler
 *  wraps those in a helper that the page doesn't have. */
async function runFrames([warmUp, frames]: [number, number]): Promise<number> {
  const canvas = document.querySelector<HTMLCanvasElement>('#gl, #picture canvas')!;
  const gl = canvas.getContext('webgl2')!;
  const answers = /^(get|is|create|check|fence|client)|Shader|Program/;
  for (const owner of [gl, gl.getExtension('WEBGL_multi_draw')] as object[] as Record<string, unknown>[]) {
    for (const name in owner) {
      if (typeof owner[name] === 'function' && !answers.test(name)) owner[name] = () => {};
    }
  }

  // Every picture that the browser puts together in software would hold the next frame up.
  const { style } = document.documentElement;
  style.visibility = 'hidden';

  const askLater = window.requestAnimationFrame;
  // A page may have several loops.
  const asked: FrameRequestCallback[] = [];
  window.requestAnimationFrame = (callback) => asked.push(callback);
  while (!asked.length) await new Promise((resolve) => setTimeout(resolve));
  let now = performance.now();
  const times: number[] = [];
  for (let i = -warmUp; i < frames; i++) {
    // Lets the page take in what it has read. Not in every frame: the browser then also paints the page, slowly.
    if (i % 50 === 0) await new Promise((resolve) => setTimeout(resolve));
    now += 1000 / 60;
    const began = performance.now();
    for (const frame of asked.splice(0)) frame(now);
    if (i >= 0) times.push(performance.now() - began);
  }
  style.visibility = '';
  window.requestAnimationFrame = askLater;
  for (const frame of asked) requestAnimationFrame(frame);
  return times.sort((a, b) => a - b)[times.length >> 1]!;
}
