/*
 * Brings three kinds of race to the point where the boat is sailing, freezes them, and goes
 * through the window sizes with different panels open. What `unrest` answers is kept under a key
 * that names the open panels and the size. The test passes when nothing was kept, so one failure
 * can show several sizes and panels at once.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';
import { SIZES, unrest } from './still';

openSite({ sharesPages: true });

const STORED = {
  'ventrellorace.prefs.v1': JSON.stringify({ seen: true, learned: true, ai: 9, layers: [], sail: '7' }),
  'ventrellorace.phoneHints.v1': '1',
  'ventrellorace.draghint.v1': '1',
};

/** Each opened and closed by the same press. */
const PANELS = ['#rxPhoneBtn', '#rxBar .hail', '#pos'];
const RECORDED = ['#sessTl > button', '#pos .boats'];

const RACES = {
  'steering only': { address: '?go=1&seed=3', panels: PANELS },
  'as a sailor': { address: '?go=1&seed=3&assist=sailor', panels: PANELS },
  'in a recorded session': { address: '?session=trakai-race', panels: RECORDED },
};

test.concurrent.each(Object.entries(RACES))(
  '%s, every panel stands still',
  async (_, { address, panels }) => {
    const page = await openRace(address);
    // Each pair comes once: three panels give 1-2, 1-3 and 2-3. With nothing open and the single
    // panels, that makes 7 states for each size, or 4 where there are two panels.
    const pairs = panels.flatMap((one, i) => panels.slice(i + 1).map((other) => [one, other]));
    const found: Record<string, string[]> = {};
    for (const [width, height] of SIZES) {
      await page.setViewportSize({ width, height });
      for (const open of [[], ...panels.map((one) => [one]), ...pairs]) {
        const lines = await unrest(page, { buttons: open, beside: '.ph-vol' });
        if (lines.length) found[`${open.join(' and ') || 'nothing'} at ${width} × ${height}`] = lines;
      }
    }
    expect(found).toEqual({});
  },
  300_000,
);

async function openRace(address: string): Promise<Page> {
  const { page } = await newPage(browser, { reducedMotion: 'reduce', hasTouch: true });
  await page.addInitScript((stored) => {
    for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value);
  }, STORED);
  await page.goto(`${site.url}race/${address}`);
  if (address.includes('session')) await page.click('text="Sail!"', { timeout: 100_000 });
  const isSailing = () => '__race' in window && __race.running && __race.race!.me.st.v > 0;
  await page.waitForFunction(isSailing, undefined, { polling: 50, timeout: 100_000 });
  await page.evaluate(() => {
    // Has to come after the wait for speed, which a paused race might never reach.
    __race.paused = true;
    __race.world!.view.renderer.render = () => {};
  });
  return page;
}
