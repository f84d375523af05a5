import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';
import { SIZES, unrest } from './still';

openSite({ sharesPages: true });

const MOMENT = Date.UTC(2026, 6, 11, 15, 40);
/** Three seconds into the sample session's clip of the start. */
const FILMED = Date.UTC(2026, 6, 11, 15, 27, 57);

/** Who may edit sees the most buttons. */
let token: string;
beforeAll(async () => {
  const body = JSON.stringify({ email: 'coach@ventrello.example', password: 'fair-winds' });
  const answer = await fetch(`${site.url}v1/auth/login`, { method: 'POST', body });
  token = (await answer.json()).token;
});

/** Each opened and closed by the same button. */
const PANELS = { 'no panel': [], 'boats’ list': ['#title'], settings: ['#gear'], 'videos’ list': ['#vchip'] };

const press = (page: Page, selector: string) =>
  page.evaluate((one) => document.querySelector<HTMLElement>(one)!.click(), selector);

async function openClip(page: Page): Promise<void> {
  await page.evaluate((to) => __replayhub.timeline.seekTo(to), FILMED);
  await page.locator('#vpanel').waitFor();
  await press(page, '#vpanel .float');
}

/** Each page shows one thing or the other, at the press of a button. */
const PAGES = {
  'without a clip': {
    begin: async () => {},
    views: { 'on the water': '[data-mode="3d"]', 'on the map': '[data-mode="2d"]' },
  },
  'with a clip': {
    begin: openClip,
    views: { 'beside the clip': '#vpanel .split', 'under the clip': '#vpanel .float' },
  },
};

test.concurrent.each(Object.entries(PAGES))(
  '%s, every panel stands still',
  async (_, { begin, views }) => {
    const page = await openReplay();
    await begin(page);
    const found: Record<string, string[]> = {};
    for (const [width, height] of SIZES) {
      await page.setViewportSize({ width, height });
      for (const [view, choice] of Object.entries(views)) {
        await press(page, choice);
        for (const [panel, buttons] of Object.entries(PANELS)) {
          const lines = await unrest(page, { buttons });
          if (lines.length) found[`${panel} ${view} at ${width} × ${height}`] = lines;
        }
      }
    }
    expect(found).toEqual({});
  },
  300_000,
);

async function openReplay(): Promise<Page> {
  const { page } = await newPage(browser, { reducedMotion: 'reduce', hasTouch: true });
  await page.addInitScript((token) => localStorage.setItem('brisvane.utok', token), token);
  await page.goto(`${site.url}?session=trakai-race&view=3d&seat=chase&buildings=0&t=${MOMENT}`);
  const wait = { polling: 50, timeout: 100_000 };
  await page.waitForFunction(() => '__replayhub' in window, undefined, wait);
  await page.evaluate(() => {
    __replayhub.timeline.userPause();
    // In software, the picture itself would take most of the time; only where things stand matters here.
    __replayhub.view.render = () => __replayhub.view.scene.updateMatrixWorld();
  });
  await page.waitForFunction(() => __replayhub.sound && __replayhub.editing?.rights, undefined, wait);
  await page.locator('#vchip').waitFor();
  // The photos come one by one.
  await page.locator('#strip button:nth-child(5)').waitFor({ state: 'attached' });
  return page;
}
