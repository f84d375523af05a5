/*
 * Plays a recorded race on the TV page and holds the page against the recording. It is opened
 * twice, five minutes after the gun and one second after the slowest boat's finish. In between the
 * 3D context is taken away, and the flat map has to appear in its place. Expected order and times
 * come from the recording, the names from the page's own board.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { hms } from '#broadcast/hud/words';
import { readRecording } from '../service/recording';
import { madeData } from '../service/server';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

const SECOND = 1000;

/** Polled by the clock: in software, frames may be seconds apart. */
const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });

test('a race runs as television in 3D, on the map once 3D is lost, and ends with its official results', async () => {
  const { race } = await readRecording(madeData.dataDir);
  const { started_at_ms } = await (await fetch(`${site.url}v1/sessions/trakai-race/bounds`)).json();
  const { page, problems } = await newPage(browser, { viewport: { width: 640, height: 360 } });
  // Times in the recording count from the session's start, so that start is added to get the time
  // the address wants.
  const watch = (ms: number) =>
    page.goto(`${site.url}tv.html?session=trakai-race&view=3d&t=${started_at_ms + Math.round(ms)}`);

  await watch(race.gun_ms + 300 * SECOND);
  await becomes(page, () => window.CAST && document.querySelector('.bc-tag.tag'));
  expect(await page.locator('#bc-state').textContent()).toContain('Racing');
  expect(await page.locator('#bc-rows .bc-row').count()).toBeGreaterThan(0);
  expect(await page.locator('#map').isVisible()).toBe(false);

  // Sets off the same event as a graphics card that gives up.
  await page.evaluate(() => window.CAST!.view.renderer.forceContextLoss());
  await becomes(page, () => {
    const map = document.querySelector<HTMLElement>('#map')!;
    const tags = document.querySelector<HTMLElement>('#bc-tags')!;
    const canvas = map.querySelector<HTMLCanvasElement>('canvas:last-child')!;
    const pixels = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data;
    // An untouched canvas is all zeros, so one other byte shows that the map has really been
    // drawn.
    return !window.CAST && !map.hidden && tags.hidden && pixels.some(Boolean);
  });

  // Sorted by time sailed; `finish!` holds only as long as each boat in this recording has
  // finished.
  const official = Object.entries(race.boats)
    .map(([id, { finish }]) => ({ id, ...finish! }))
    .sort((a, b) => a.elapsed_ms - b.elapsed_ms);
  // Another time in the address loads the page afresh, so the lost context does not carry over.
  await watch(official.at(-1)!.at_ms + SECOND);
  await page.locator('#bc-res').waitFor();
  const names = new Map(
    await page.evaluate(() =>
      window.TVS!.board()!.boats!.map(({ boat_id, name }) => [boat_id, name] as const),
    ),
  );
  const shown = await page
    .locator('#bc-res .bc-row')
    .evaluateAll((rows) =>
      rows.map((row) => ['.bc-rk', '.bc-nm', '.bc-v'].map((cell) => row.querySelector(cell)!.textContent)),
    );
  expect(shown).toEqual(
    official.map(({ id, elapsed_ms }, i) => [`${i + 1}`, names.get(id), hms(elapsed_ms)]),
  );
  expect(problems).toEqual([]);
});
