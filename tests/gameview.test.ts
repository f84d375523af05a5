/*
 * Leads the game through its screens, from the menu to the results, and looks at each one in a
 * series of window sizes. `openGame` hands back the page, a list and the function that adds to
 * that list, so a test moves the game on, looks, and moves it on again. The list is compared with
 * an empty one only at the end, so one run can report troubles from several screens. The order
 * within a test matters, because each state grows out of the one before.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Game } from '#race/game/game';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';
import { troubles, WINDOWS } from './sight';

declare const __race: Game;

openSite();

const PICTURE = '#gl, #touch, #labels, #labels *, #sessFade';
const PREFS = { seen: true, learned: true, ai: 3, layers: [], sail: '7' };

const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 100, timeout: 90_000 });
/** Waits until the boat sails. From then on nothing is painted, which takes long in software: only places are checked. */
async function isSailing(page: Page) {
  await becomes(page, () => __race.running && __race.race!.me.st.v > 0);
  await page.evaluate(() => {
    __race.world!.view.renderer.render = () => {};
  });
}

/** Where the picture shows the player's boat, px: amidships, and half up its sail. */
const boatOn = (page: Page) =>
  page.evaluate(async () => {
    const { frames } = __race.stats;
    // Lets three more frames go by, so that the camera is read after the game has drawn for the
    // new window size. The old count was copied out above, and the loop reads the live one.
    while (__race.stats.frames < frames + 3) await new Promise(requestAnimationFrame);
    const { race, world } = __race;
    const { camera } = world!.view;
    const { x, z, capsized } = race!.me.st;
    // Shares of the hull's length above the water: for a boat 4 m long, 0.4 m and 2.4 m. Once
    // capsized, only the low point is asked for, as the sail no longer stands.
    const heights = capsized ? [0.1] : [0.1, 0.6];
    return heights.map((hulls) => {
      const at = camera.position
        .clone()
        .set(x, hulls * race!.cls.length, z)
        .project(camera);
      // `project` gives -1 to 1 on both axes, with y pointing up, while pixels count downwards. In
      // a window of 800 x 600, a point at (0.5, 0.5) lands at x = 0.75 * 800 = 600 and y = 0.25 *
      // 600 = 150.
      return { x: (0.5 + at.x / 2) * innerWidth, y: (0.5 - at.y / 2) * innerHeight };
    });
  });

/** Opens the game, and answers how to look at it in every window. */
async function openGame(address: string) {
  // Without animations the picture is in place at once after each change.
  const { page } = await newPage(browser, { reducedMotion: 'reduce' });
  await page.addInitScript((prefs) => {
    localStorage.setItem('ventrellorace.prefs.v1', JSON.stringify(prefs));
  }, PREFS);
  await page.goto(`${site.url}race/${address}`);
  const found: string[] = [];
  /** `begin` brings up again what disappears by itself. */
  async function look(state: string, begin = async () => {}, over = '.go-bar') {
    for (const size of WINDOWS) {
      await page.setViewportSize(size);
      await begin();
      // The boat's place counts only while a race runs with no sheet open. Otherwise the list is
      // empty and `troubles` gets no point to check.
      const boat = (await page.evaluate(() => __race.running && !__race.sheets.open))
        ? await boatOn(page)
        : [];
      const where = `${state}, ${size.width} x ${size.height}`;
      for (const trouble of await troubles(page, { picture: PICTURE, boat, over }))
        found.push(`${where}: ${trouble}`);
    }
  }
  return { page, found, look };
}

test('a race can be seen and used in every window', { timeout: 300_000 }, async () => {
  const { page, found, look } = await openGame('?go=1&seed=3&learn=1');
  const act = (action: 'pause' | 'assist') => page.evaluate((name) => __race.act(name), action);
  await isSailing(page);
  // The lesson would go on while the windows are looked at.
  const wait = (isPaused: boolean) =>
    page.evaluate((paused) => {
      __race.paused = paused;
    }, isPaused);
  await wait(true);
  await look('first lesson');
  await wait(false);
  await page.getByRole('button', { name: 'Skip' }).click();
  await look('steering only');
  await act('assist');
  await look('sailor');
  await look('penalties', () =>
    page.evaluate(() => {
      const { components, race } = __race;
      components.tell('raceReset', race!);
      for (const event of [
        { kind: 'foul', rule: 'rule10' },
        { kind: 'yellowFlag', what: 'pump' },
      ] as const)
        components.offer('raceEvent', { ...event, mine: true, id: 'me' } as never, race!);
    }),
  );
  await page.evaluate(() => {
    __race.race!.me.st.heel = 95;
  });
  // Only the heel was set by hand. The game's own step has to turn it into a capsize, so the race
  // must not be paused here.
  await becomes(page, () => __race.race!.me.st.capsized > 0);
  await look('capsized', () =>
    page.evaluate(() =>
      __race.say(
        'Capsized! Tap “Climb on” (T) to swim to the centreboard, then hold to lean back.',
        'rule',
        6000,
      ),
    ),
  );
  await act('pause');
  await page.getByRole('button', { name: 'Back to the race' }).waitFor();
  await look('pause');
  // The same action that opened the pause ends it, so the race is running again before it is
  // sailed to its end.
  await act('pause');
  await page.evaluate(() => {
    const race = __race.race!;
    race.options.autopilot = 'hard';
    race.reset();
    // Steps the race without waiting for frames, which takes far less time than sailing it. The
    // limit of 900 on the race's clock ends the loop if the boat never finishes; the wait for the
    // button below would then fail instead of the page hanging.
    while (race.me.p.finished === null && race.t < 900) race.step();
  });
  await page.locator('#againBtn').waitFor();
  await look('results');
  expect(found).toEqual([]);
});

test('menu and lobby can be used in every window', async () => {
  const { page, found, look } = await openGame('');
  await page.locator('#goBtn').waitFor();
  await look('menu');
  await page.getByRole('button', { name: 'Race friends' }).click();
  await page.getByRole('button', { name: 'Make a room', exact: true }).click();
  await page.locator('#liveStart').waitFor();
  await look('lobby');
  expect(found).toEqual([]);
});

test('a recorded session can be sailed in every window', { timeout: 300_000 }, async () => {
  const { page, found, look } = await openGame('?session=trakai-race');
  await page.click('text="Sail!"');
  await isSailing(page);
  await look('recorded session');
  await page.locator('#sessTl > button').click();
  await look('timeline');
  await page.locator('#pos .boats').click();
  // On a low window the panel has the whole height.
  await look('boats', undefined, '#sessPanel');
  expect(found).toEqual([]);
});
