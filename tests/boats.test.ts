/*
 * Tries the boat sheet of a replay in two ways: by touch on a phone's screen, and by keyboard in a
 * low window. Both tests start from `openReplay`, which renames one boat on its way to the page
 * and waits until the sheet exists. The checks follow the focus, the scroll position and the
 * chosen boat through the page's own state.
 */
import type { BrowserContextOptions, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

/**
 * Has letters with marks, a tag and an ampersand: the search must find it by plain letters, and
 * the page must show it unchanged as text.
 */
const NAME = 'Žuvėdra <i>1</i> & co';

async function openReplay(options: BrowserContextOptions): Promise<Page> {
  const { page } = await newPage(browser, options);
  await page.route('**/trakai-race/boats', async (route) => {
    const answer = await (await route.fetch()).json();
    // The rest of the service's answer stays as it is. The boat has to be in it, or the handler
    // throws here.
    answer.boats.find((row: { boat_id: string }) => row.boat_id === 'ltu-919').display_name = NAME;
    await route.fulfill({ json: answer });
  });
  await page.goto(`${site.url}?session=trakai-race&view=2d&t=1783784900000`);
  // The name is looked up in `window` first, because reading it bare before it exists would throw.
  const isThere = () => '__replayhub' in window && !!__replayhub.boatSheet;
  await page.waitForFunction(isThere, undefined, { polling: 50, timeout: 60_000 });
  return page;
}

/**
 * Gives the label where there is one, otherwise the id, so expected values below are labels for
 * labelled elements.
 */
const focused = (page: Page) =>
  page.evaluate(() => document.activeElement?.ariaLabel || document.activeElement?.id);

test('on a phone a boat is found by its name as typed there, and a tap rides it', async () => {
  const page = await openReplay({
    viewport: { width: 390, height: 700 },
    screen: { width: 390, height: 700 },
    isMobile: true,
    hasTouch: true,
  });
  await page.locator('#title').tap();
  // Lower case, without the marks and with spaces around it, and still it must find the one boat.
  await page.getByRole('searchbox', { name: 'Find a boat' }).fill(' zuvedra ');
  const found = page.locator('#boatsheet .pick:visible');
  expect(await found.allTextContents()).toEqual([NAME]);
  await found.tap();
  expect(await page.locator('#boatsheet').isVisible()).toBe(false);
  expect(await page.locator('#t-name').textContent()).toBe(NAME);
  expect(await page.evaluate(() => __replayhub.my.id)).toBe('ltu-919');
});

test('the keyboard reaches a card and comes back to the same place', async () => {
  const page = await openReplay({ viewport: { width: 900, height: 420 } });
  const wasPlaying = await page.evaluate(() => __replayhub.clock.playing);
  await page.locator('#title').focus();
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Me + 3 nearest' }).press('Space');
  // Me and the 3 nearest make 4 of 15 boats, which leaves the 11 hidden ones named in the title's
  // label further down.
  await page.waitForFunction(() => document.getElementById('t-count')!.textContent === '⛵4/15');

  const opener = page.getByRole('button', { name: 'Pike: details' });
  // Focusing scrolls the button into view. In a window this low that moves the list, so the
  // position to be kept is not simply the top.
  await opener.focus();
  const scroll = () => page.evaluate(() => document.querySelector('#boatsheet .sheet-body')!.scrollTop);
  const before = await scroll();
  expect(before).toBeGreaterThan(0);
  // The list is written again and again meanwhile.
  await page.waitForTimeout(1500);
  expect([await focused(page), await scroll()]).toEqual(['Pike: details', before]);
  await page.keyboard.press('Space');
  expect(await focused(page)).toBe('Back to the boat list');
  await page.keyboard.press('Enter');
  // Going back from the card must restore both the focused button and the scroll position, not
  // just reopen the list.
  expect([await focused(page), await scroll()]).toEqual(['Pike: details', before]);
  expect(await page.evaluate(() => __replayhub.clock.playing)).toBe(wasPlaying);
  await page.keyboard.press('Escape');
  expect(await focused(page)).toBe('Boats: 15, 11 hidden. Tap for the list');

  // A card opened from the picture gives the focus back to the picture.
  await page.locator('#gl').focus();
  // Tells the components directly that a boat was opened, with the focus still on the picture, so
  // no button of the list is there to return to.
  await page.evaluate(() => __replayhub.components.tell('boatOpened', 'ltu-702'));
  await page.getByRole('button', { name: 'Ride this boat' }).waitFor();
  await page.keyboard.press('Escape');
  expect(await page.evaluate(() => document.activeElement!.id)).toBe('gl');
});
