/*
 * Plays through the game's screens as a person would, by taps, clicks and keys, mostly finding
 * things by their visible text. `isSailing` waits for a race to run, and `sailHome` then steps it
 * to the finish inside the page. What one visit leaves behind is checked in another: a challenge
 * link in a friend's fresh context, the menu's choices after a second load in the same one.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage, PHONE } from './browser';
import { browser, openSite, site } from './opensite';

const LOADING = { timeout: 100_000 };

openSite();

const isSailing = (page: Page) => page.waitForFunction(() => __race.running, undefined, LOADING);

/** Lets a computer sailor take the player's boat round the course in no time. */
const sailHome = (page: Page) =>
  page.evaluate(() => {
    const race = __race.race!;
    race.options.autopilot = 'hard';
    race.reset();
    // The limit on `race.t` ends the loop even if the boat never finishes.
    while (race.me.p.finished === null && race.t < 900) race.step();
  });

test('one tap leads to the start, and the finish to a challenge that a friend can open', async () => {
  const { page, problems } = await newPage(browser, PHONE);
  // Needed for reading the copied link back from the clipboard below.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.goto(`${site.url}race/`);
  await page.tap('text="Sail!"');
  await isSailing(page);
  // The race's clock is below zero before the start, so the player arrives in time for it.
  expect(await page.evaluate(() => __race.race!.t)).toBeLessThan(0);

  await page.tap('text="Skip"');
  await sailHome(page);
  await page.tap('text="Share my ghost"', LOADING);
  await page.waitForSelector('text="Link copied — send it to a friend"');
  const link = await page.evaluate(() => navigator.clipboard.readText());
  const seed = await page.evaluate(() => __race.race!.seed);
  expect(problems).toEqual([]);
  await page.context().close();

  // A new context shares no storage with the first, so the link alone has to bring the challenge
  // across.
  const friend = await newPage(browser, PHONE);
  await friend.page.goto(link);
  await friend.page.waitForSelector("text=A friend's ghost is waiting");
  await friend.page.tap('text="Sail!"');
  await isSailing(friend.page);
  expect(await friend.page.evaluate(() => __race.race!.seed)).toBe(seed);
  // The ghost's label only has to exist; it may be hidden or out of view at this moment.
  await friend.page.waitForSelector('.lbl.ghost >> text=Friend', { state: 'attached' });
  expect(friend.problems).toEqual([]);
  await friend.page.context().close();
});

test('a broken challenge is told, and the game opens all the same', async () => {
  const { page, problems } = await newPage(browser);
  await page.goto(`${site.url}race/#g=nonsense`);
  await page.waitForSelector('text=This challenge does not work');
  await page.click('text="More choices"');
  // Looked for again because opening the other choices must not make the message vanish.
  await page.waitForSelector('text=This challenge does not work');
  expect(problems).toEqual([]);
  await page.context().close();
});

test('the menu can be used with the keyboard alone, and keeps what was chosen', async () => {
  const { page } = await newPage(browser);
  await page.goto(`${site.url}race/?mode=custom&wind=u,10,n,n`);
  await page.click('text="More choices"');
  const dial = page.getByRole('slider', { name: 'Wind direction' });
  await dial.focus();
  for (let turns = 0; turns < 3; turns++) await page.keyboard.press('ArrowRight');
  expect(await page.textContent('#mySum')).toBe('My race: 10 kn from 15° N · Some gusts · Some shifts');
  await page.getByLabel('Sail number', { exact: true }).fill('12a34567');
  // This address has no query, so the wind and the sail number can only come from what the page
  // stored. Of "12a34567" the letter is dropped and the first four digits stay: "1234".
  await page.goto(`${site.url}race/`);
  expect(await page.getByLabel('Sail number', { exact: true }).inputValue()).toBe('1234');
  expect(await page.textContent('#mySum')).toContain('from 15° N');
  await page.context().close();
});
