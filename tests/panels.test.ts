/*
 * Checks that markup in the data shows up as plain text in the replay's sheets, and that closing a
 * sheet gives the focus back. Answers of the site are fetched, sent through `spoil` and handed to
 * the page; the test then opens sheet after sheet by keyboard and looks for the markup as visible
 * text.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

const SESSION = '?session=trakai-race&boat=ltu-903&view=3d&buildings=0';

/** Opens the replay and waits for the last of what comes after its first picture. */
async function openReplay(page: Page, address = SESSION): Promise<void> {
  await page.goto(site.url + address);
  const wait = { polling: 50, timeout: 60_000 };
  await page.waitForFunction(() => '__replayhub' in window && __replayhub.sound, undefined, wait);
}

const MARKUP = '<img src=x>';
/**
 * Matches anywhere in a key, so `boat_name` counts as well as `name`.
 */
const SAID_BY_PEOPLE = /name|sail_number|label|club|venue|model|algo/;

/** Puts markup into whatever a person or another service may have written. */
function spoil(value: unknown, key = ''): unknown {
  if (typeof value === 'string') return SAID_BY_PEOPLE.test(key) ? value + MARKUP : value;
  // The items take over the key of their list: under `names`, "Ada" becomes "Ada<img src=x>".
  if (Array.isArray(value)) return value.map((one) => spoil(one, key));
  // Null has to be caught here, as its `typeof` is "object" too and `Object.entries` would throw
  // on it.
  if (!value || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([name, one]) => [name, spoil(one, name)]));
}

test('markup in any name stays text in every panel, and Escape leads back to where each was opened', async () => {
  const { page } = await newPage(browser);
  await page.route(
    /\/v1\/.*(boats|status|bounds|wind-at|accuracy-at|course|sessions)(\?|$)/,
    async (route) => {
      const response = await route.fetch();
      await route.fulfill({ response, json: spoil(await response.json()) });
    },
  );
  await openReplay(page);
  const sheets: [string, string, boolean][] = [
    ['title', 'boatsheet', true],
    ['hud-boat', 'boatsheet', true],
    ['hud-wind', 'windsheet', true],
    ['acct', 'acctsheet', false],
    ['gear', 'setsheet', false],
  ];
  for (const [button, sheet, hasNames] of sheets) {
    await page.locator(`#${button}`).press('Enter');
    if (hasNames) await page.locator(`#${sheet} :visible`, { hasText: MARKUP }).first().waitFor();
    await page.keyboard.press('Escape');
    expect(await page.evaluate(() => document.activeElement?.id)).toBe(button);
  }
  await page.locator('#title').press('Enter');
  await page.locator('#sess-btn').press('Enter');
  await page.locator('#sesssheet').getByText(MARKUP).first().waitFor();
  // Had any panel parsed the markup as HTML, there would be such an element now.
  expect(await page.locator('img[src=x]').count()).toBe(0);
  // Waits for answers still being spoiled; otherwise the page could close under a running handler.
  await page.unrouteAll({ behavior: 'wait' });
});
