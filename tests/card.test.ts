/*
 * Runs the page at `robotbuoy/` in a real browser and judges it from outside: by its title, its
 * canvas texts and one pixel. The title is the signal, so the tests wait for "ready" or "error"
 * before they look further. Scripts added before `goto` run ahead of the page's own, which is how
 * a test takes its size away, listens to its texts or denies it a canvas context. Each test opens
 * contexts of its own and closes them.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

const titleBecomes = (page: Page, title: string) =>
  page.waitForFunction((wanted) => document.title === wanted, title, { polling: 50 });

test('says "ready" only once it has a size, and "error" when something fails later', async () => {
  const { page, problems } = await newPage(browser, { viewport: { width: 300, height: 400 } });
  await page.addInitScript(() => {
    addEventListener('DOMContentLoaded', () => {
      document.body.style.height = '0';
    });
  });
  await page.goto(`${site.url}robotbuoy/?n=7&hold=HERE`);
  // Gives the page time to say "ready" too early; without this pause the title could be checked
  // before the page had any chance to get it wrong.
  await page.waitForTimeout(1500);
  expect(await page.title()).toBe('Robotic mark');

  await page.evaluate(() => {
    document.body.style.height = '';
  });
  await titleBecomes(page, 'ready');
  expect(await page.evaluate(() => (document.getElementById('c') as HTMLCanvasElement).height)).toBe(400);
  expect(problems).toEqual([]);

  await page.evaluate(() => {
    // Thrown from a timer, the error is the page's own uncaught one; thrown directly, it would
    // only reject `evaluate`. It comes after the check of `problems`, which would list it.
    setTimeout(() => {
      throw new Error('later');
    });
  });
  await titleBecomes(page, 'error');
  await page.context().close();
});

test('the number of its address stands on the marker', async () => {
  const printed = async (query: string) => {
    const { page } = await newPage(browser, { viewport: { width: 200, height: 300 } });
    await page.addInitScript(() => {
      const texts: string[] = [];
      Object.assign(window, { texts });
      const write = CanvasRenderingContext2D.prototype.fillText;
      CanvasRenderingContext2D.prototype.fillText = function (text, ...rest) {
        texts.push(text);
        write.call(this, text, ...rest);
      };
    });
    await page.goto(`${site.url}robotbuoy/${query}`);
    await titleBecomes(page, 'ready');
    const texts = await page.evaluate(() => (window as unknown as { texts: string[] }).texts);
    await page.context().close();
    return texts;
  };
  expect(await printed('?n=7&hold=HERE')).toEqual(expect.arrayContaining(['7', 'HERE']));
  expect(await printed('?n=abc&hold=')).toEqual(expect.arrayContaining(['1', 'HOLD ±0.3 m']));
});

test('keeps its colours when the device takes the picture away and gives it back', async () => {
  const { page } = await newPage(browser, { viewport: { width: 200, height: 300 }, draws: true });
  await page.goto(`${site.url}robotbuoy/`);
  await titleBecomes(page, 'ready');
  const corner = () =>
    page.evaluate(
      () =>
        new Promise<number[]>((resolve) => {
          // A WebGL buffer may be cleared once its frame has been shown, so the pixel is read
          // inside a frame callback, before that happens.
          requestAnimationFrame(() => {
            const gl = (document.getElementById('c') as HTMLCanvasElement).getContext('webgl2')!;
            const pixel = new Uint8Array(4);
            // WebGL counts rows from the bottom, so in a buffer 300 high this is y = 298, close to
            // the top left corner.
            gl.readPixels(2, gl.drawingBufferHeight - 2, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
            resolve([...pixel]);
          });
        }),
    );
  const before = await corner();
  expect(before).toEqual([0xd8, 0xf1, 0xf8, 255]);
  await page.evaluate(async () => {
    const canvas = document.getElementById('c') as HTMLCanvasElement;
    const device = canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!;
    const heard = (what: string) =>
      new Promise((done) => canvas.addEventListener(what, done, { once: true }));
    const lost = heard('webglcontextlost');
    device.loseContext();
    await lost;
    const back = heard('webglcontextrestored');
    // The code after `await lost` may go on while the event is still being dispatched, and a
    // context can be restored only after that; the timer puts the call into a later task.
    setTimeout(() => device.restoreContext());
    await back;
  });
  expect(await corner()).toEqual(before);
  expect(await page.title()).toBe('ready');
  await page.context().close();
});

test('says "error" where nothing can be drawn in 3D', async () => {
  const { page } = await newPage(browser);
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  await page.goto(`${site.url}robotbuoy/`);
  await titleBecomes(page, 'error');
  await page.context().close();
});
