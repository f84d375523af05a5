import type { Page } from 'playwright-core';
import { newPage } from '../tests/browser';
import { crowd } from './crowd';
import { frameGarbage, frameTime, type Ground, SCREEN } from './frames';
import { count, type Figure, kilobytes, ms } from './table';

const BOATS = 60;
const ADDRESS =
  '?view=3d&session=trakai-race&boat=ltu-755&t=1783785300000&tail=all&seat=orbit&layers=grid,lay,zone,line,wind,gap';
const WAIT = { polling: 50, timeout: 60_000 };

/** Each opens a sheet, and closes the one before. */
const SHEETS = ['hud-boat', 'hud-wind', 'acct', 'gear'];

/** A frame of a full fleet with whole tracks, and what else can be on the screen. */
export async function replay({ site, browser }: Ground): Promise<Figure[]> {
  const { page } = await newPage(browser, SCREEN);
  await crowd(page, BOATS);
  await page.goto(site.url + ADDRESS);
  // The last of the panels that come after the first picture.
  await page.waitForFunction(() => '__replayhub' in window && __replayhub.sound, undefined, WAIT);
  await page.evaluate(() => __replayhub.boatSheet!.panel.open());
  const shown = await page.evaluate(
    () => [...__replayhub.fleet.boats.values()].filter((b) => b.visible).length,
  );
  const fleet = await frameTime(page);
  const { calls, triangles } = await page.evaluate(() => __replayhub.view.renderer.info.render);
  const layers = await page.evaluate(timeLayers);
  await page.locator('[data-mode="2d"]').click();
  const map = await frameTime(page);
  await page.locator('[data-mode="3d"]').click();
  const beside = await besideDrawing(page);
  const garbage = await frameGarbage(page);
  await page.context().close();
  return [
    { what: `replay, ${shown} boats and all panels: a frame`, value: ms(fleet), aim: 'under 4 ms' },
    {
      what: 'replay: a frame beside its draw call, the slowest sheet open',
      value: ms(beside),
      aim: 'under 2 ms',
    },
    {
      what: 'replay: made anew in a frame beside its draw call',
      value: kilobytes(garbage),
      aim: 'under 5 KB',
    },
    { what: 'replay: draw calls', value: count(calls), aim: 'under 250' },
    { what: 'replay: triangles', value: count(triangles) },
    { what: 'water layers, all of them: their part of a frame', value: ms(layers), aim: 'under 1 ms' },
    { what: `map, ${shown} boats with whole tracks: a frame`, value: ms(map), aim: 'under 4 ms' },
  ];
}

/** What the page itself does in a frame, whichever sheet is open, ms. The renderer is gone afterwards. */
async function besideDrawing(page: Page): Promise<number> {
  await page.evaluate(() => {
    __replayhub.view.renderer.render = (scene) => scene.updateMatrixWorld();
  });
  const times = [await frameTime(page)];
  for (const id of SHEETS) {
    await page.evaluate((button) => document.getElementById(button)!.click(), id);
    times.push(await frameTime(page));
  }
  return Math.max(...times);
}

/** In the page: what all water layers cost of a frame, ms. */
function timeLayers(): number {
  const { layers, view, clock, my, weather } = __replayhub;
  const wind = weather.windAt(clock.t);
  const frames = 1000;
  const began = performance.now();
  for (let i = 0; i < frames; i++) {
    layers.tick({
      t: clock.t + (1000 * i) / 60,
      dt: 1 / 60,
      playing: true,
      wind,
      myId: my.id,
      camera: view.camera,
    });
    layers.update3d(view.camera, innerWidth, innerHeight);
  }
  return (performance.now() - began) / frames;
}
