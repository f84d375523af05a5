/*
 * Walks one replay page per window size through a chain of layouts and gathers what cannot be seen
 * or pressed in each. The steps in STATES build on one another, so their order matters: a panel
 * opened in one state stays until a later step closes it. After each state's steps the test waits
 * until stands reports a still picture, then takes the boat's place from myBoat and passes it to
 * troubles. Findings are collected by state and compared at the end, so one failure does not hide
 * the others.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';
import { troubles, WINDOWS } from './sight';

openSite();

/**
 * Months count from zero in Date.UTC, so 6 is July.
 */
const MOMENT = Date.UTC(2026, 6, 11, 15, 40);
/** Three seconds into the sample session's clip of the start. */
const FILMED = Date.UTC(2026, 6, 11, 15, 27, 57);

/**
 * The click is made by script and works even when something covers the button. Covered buttons are
 * left for troubles to find, and do not stop the walk.
 */
const press = (selector: string) => (page: Page) =>
  page.evaluate((one) => document.querySelector<HTMLElement>(one)!.click(), selector);

const seek = (t: number) => (page: Page) => page.evaluate((to) => __replayhub.timeline.seekTo(to), t);

/** One after the other; what an earlier one opened stays open. */
const STATES: readonly [string, ...((page: Page) => Promise<unknown>)[]][] = [
  ['behind the boat'],
  ['with the boats’ list', press('#title')],
  ['with the settings', press('#gear')],
  ['on the map, with the settings', press('[data-mode="2d"]')],
  ['on the map', press('#gear')],
  ['with a clip beside the map', seek(FILMED), (page) => page.locator('#vpanel').waitFor()],
  ['with the settings, too', press('#gear')],
  ['with a floating clip', press('#gear'), press('#vpanel .float')],
  ['behind the boat with a floating clip', press('[data-mode="3d"]')],
  ['behind the boat beside a clip', press('#vpanel .split')],
  ['with the clip floating again', press('#vpanel .float')],
];

const SIZES = [{ width: 320, height: 568 }, ...WINDOWS];

test.each(SIZES)('in a window of $width × $height all can be seen and pressed', async (size) => {
  // The shorter side decides, so a phone on its side counts too: 844 × 390 is a phone, 1024 × 768
  // is not.
  const isPhone = Math.min(size.width, size.height) < 500;
  const options = { viewport: size, screen: size, isMobile: isPhone, hasTouch: isPhone };
  const { page, problems } = await newPage(browser, options);
  await page.goto(`${site.url}?session=trakai-race&view=3d&seat=chase&buildings=0&t=${MOMENT}`);
  const wait = { polling: 50, timeout: 60_000 };
  await page.waitForFunction(() => '__replayhub' in window && __replayhub.sound, undefined, wait);
  await page.evaluate(() => {
    __replayhub.timeline.userPause();
    // In software, the picture itself would take most of the time; only where things stand matters here.
    __replayhub.view.render = () => __replayhub.view.scene.updateMatrixWorld();
  });

  const found: Record<string, string[]> = {};
  for (const [state, ...steps] of STATES) {
    for (const step of steps) await step(page);
    // Clearing the place makes the first comparison in stands fail, so a place kept from the state
    // before cannot pass for stillness.
    await page.evaluate(() => Object.assign(window, { place: '' }));
    await page.waitForFunction(stands, undefined, { polling: 100, timeout: 60_000 });
    const boat = await page.evaluate(myBoat);
    const lines = await troubles(page, { picture: '#gl, #map2d, #labels', boat, over: '.sheet, #vmarks' });
    if (lines.length) found[state] = lines;
  }
  expect(found).toEqual({});
  expect(problems).toEqual([]);
});

/** Whether the picture is where it was some frames ago. */
function stands(): boolean {
  const { map2d, view, mode, stats } = __replayhub;
  const { x, y, z } = view.camera.position;
  const place = mode === '2d' ? [map2d.cx, map2d.cz, map2d.mpp] : [x, y, z, view.camera.view?.offsetY];
  const before = window as unknown as { place?: string; frames?: number };
  // Two polls may fall within the same frame and would then find the same place even during a
  // movement. With 10 frames at the last reading, nothing is compared before frame 13.
  if (stats.frames < (before.frames ?? 0) + 3) return false;
  const now = JSON.stringify([mode, ...place.map((part) => part?.toFixed(1))]);
  const isSame = before.place === now;
  Object.assign(window, { place: now, frames: stats.frames });
  return isSame;
}

/** Page px: on the map its arrow, else its hull and crew. */
function myBoat(): { x: number; y: number }[] {
  const { fleet, my, map2d, view, mode } = __replayhub;
  const { position } = fleet.get(my.id)!.root;
  const { left, top, width, height } = view.renderer.domElement.getBoundingClientRect();
  const camera = mode === '2d' ? map2d.camera : view.camera;
  // On the map one point at water level is enough. Otherwise two heights above the same position
  // are taken.
  return (mode === '2d' ? [0] : [0.3, 1.5]).map((up) => {
    const { x, y } = position.clone().setY(up).project(camera);
    // Projected values run from -1 to 1 with y pointing up, while page pixels run down. In a
    // picture 800 px wide, x = 0 lands 400 px from its left edge, and y = 1 lands on its top edge.
    return { x: left + ((x + 1) / 2) * width, y: top + ((1 - y) / 2) * height };
  });
}
