/*
 * Drives the account sheet of a replay page through a browser: signing in by password, by code and
 * with Google. The three tests open the sheet through `openSheet` and then read what a user would
 * meet: messages, links and where the focus stands. Password and code go to the site's own
 * service, whose answers are watched or held back, while the Google test puts its own scripts and
 * answers in place of the real ones. Listeners and routes are set before the step whose traffic
 * they must catch.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

const token = (page: Page) => page.evaluate(() => localStorage.getItem('brisvane.utok'));

/**
 * Opens the sheet with focus and Enter instead of a click, so the Tabs that follow start where a
 * keyboard user would stand, and Escape has an opener to return the focus to.
 */
async function openSheet(page: Page): Promise<void> {
  await page.goto(`${site.url}?session=trakai-race`);
  await page.locator('#acct').waitFor({ timeout: 60_000 });
  await page.locator('#acct').focus();
  await page.keyboard.press('Enter');
}

test('by keyboard: refused, told to wait, signed in, signed out', async () => {
  const { page } = await newPage(browser, { viewport: { width: 700, height: 500 } });
  const statuses: number[] = [];
  page.on('response', (answer) => {
    if (answer.url().endsWith('/auth/login')) statuses.push(answer.status());
  });
  // Stored before the page's own scripts run, at each load. Signing out must remove it, which the
  // last part of this test checks.
  await page.addInitScript(() => localStorage.setItem('ve3d.vmode', 'split'));
  await openSheet(page);
  const message = page.locator('.signin [role="status"]');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await page.keyboard.type('coach@ventrello.example');
  await page.keyboard.press('Tab');
  await page.keyboard.type('guess');
  for (let guess = 1; guess <= 5; guess++) {
    // The wait is set up before Enter, or a quick answer could be missed. It is needed beside the
    // message because the text of the previous guess may still be showing. A 428 does not match,
    // so the wait goes on to the 401 that judges the guess.
    const answered = page.waitForResponse((answer) => answer.status() === 401);
    await page.keyboard.press('Enter');
    await answered;
    await message.getByText('wrong email or password').waitFor();
  }
  // A sixth try gets 429. Six presses make nine answers: one each for the first two, two each for
  // the next three, and the last one.
  await page.keyboard.press('Enter');
  await message.getByText('Too many tries — wait').waitFor();
  // From the third on, a guess is judged only after the service's challenge.
  expect(statuses).toEqual([401, 401, 428, 401, 428, 401, 428, 401, 429]);
  expect(await token(page)).toBeNull();

  // Tabbing back into a text field selects what it holds, so typing replaces the old address.
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.type('admin@ventrello.example');
  await page.keyboard.press('Tab');
  await page.keyboard.type('all-hands');
  await page.keyboard.press('Enter');
  await page.getByText('Signed in as Sample Admin').waitFor();
  expect(await page.locator('#acct').getAttribute('aria-label')).toBe('Signed in as Sample Admin — account');
  expect(await token(page)).toBeTruthy();
  const videos = page.getByRole('link', { name: 'Club videos' });
  expect(await videos.getAttribute('href')).toBe('../videos/?club=BRISVANE&from=trakai-race');
  // Without `exact`, a name matches by any part and in either case, so other buttons containing
  // these letters could match too.
  await page.getByRole('button', { name: 'On', exact: true }).press('Enter');
  await page.getByRole('button', { name: 'On', exact: true, pressed: true }).waitFor();

  await page.getByRole('button', { name: 'Sign out' }).press('Enter');
  // The sheet stays open after signing out, and a single Tab from there must reach the email
  // field.
  await page.keyboard.press('Tab');
  expect(await page.evaluate(() => (document.activeElement as HTMLInputElement).name)).toBe('email');
  expect(await token(page)).toBeNull();
  expect(await page.evaluate(() => localStorage.getItem('ve3d.vmode'))).toBeNull();
  await page.keyboard.press('Escape');
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('acct');
  expect(await page.locator('#acctsheet').isHidden()).toBe(true);
});

test('a code whose answer got lost may be used up', async () => {
  const { page } = await newPage(browser, { viewport: { width: 700, height: 500 } });
  await openSheet(page);
  await page.locator('[name=code]').fill('firstleg');
  // The service takes the code, and the page never hears of it.
  await page.route('**/v1/auth/claim', async (route) => {
    // The request really goes to the service, so the code is used up there; aborting afterwards
    // makes the page see a failed connection.
    await route.fetch();
    await route.abort();
  });
  const message = page.locator('.signin [role="status"]');
  await page.keyboard.press('Enter');
  await message.getByText('If the code no longer works, ask your coach for a new one.').waitFor();
  // The second try gets its answer through. The service now refuses the code for certain, so the
  // vaguer advice must have gone from the message.
  await page.unroute('**/v1/auth/claim');
  await page.keyboard.press('Enter');
  await message.getByText('invalid or used code').waitFor();
  expect(await message.textContent()).not.toContain('ask your coach');
});

/** What the providers' scripts do, as far as the page can tell: a button each that says yes. */
const GOOGLE = `
  let options;
  window.google = { accounts: { id: {
    initialize: (given) => { options = given; },
    renderButton: (place) => {
      const button = document.createElement('button');
      button.textContent = 'Sign in with Google';
      button.onclick = () => options.callback({ credential: 'from ' + options.client_id });
      place.append(button);
    },
  } } };`;
/**
 * The token carries the site key it was given, so the test can follow `key` from the 428 answer to
 * `person at key` in the next request. `remove` does nothing, so the page itself has to take its
 * container away.
 */
const TURNSTILE = `
  window.turnstile = {
    render: (place, options) => {
      const button = document.createElement('button');
      button.textContent = 'I am a person';
      button.onclick = () => options.callback('person at ' + options.sitekey);
      place.append(button);
    },
    remove() {},
  };`;

test('with Google, through a check of the person', async () => {
  const { page } = await newPage(browser, { viewport: { width: 700, height: 500 } });
  const sent: object[] = [];
  await page.route('https://accounts.google.com/**', (route) => route.fulfill({ body: GOOGLE }));
  await page.route('https://challenges.cloudflare.com/**', (route) => route.fulfill({ body: TURNSTILE }));
  await page.route('**/v1/auth/config', (route) => route.fulfill({ json: { google_client_id: 'us' } }));
  await page.route('**/v1/auth/google', (route) => {
    // Noted before answering, so the length already counts this request: 1 asks for the check, 2
    // gets the final answer.
    sent.push(route.request().postDataJSON());
    return sent.length === 1
      ? route.fulfill({
          status: 428,
          json: { code: 'challenge_required', challenge: 'of another form', turnstile: 'key' },
        })
      : route.fulfill({ json: { status: 'no_account', email: '<b>@x' } });
  });
  await openSheet(page);
  await page.getByRole('button', { name: 'Sign in with Google' }).click();
  await page.getByText('Checking…').waitFor();
  await page.getByRole('button', { name: 'I am a person' }).click();
  // The address looks like markup and must come out character for character; read as HTML, the tag
  // would vanish from the text.
  await page.getByText('No Ventrello account for <b>@x yet').waitFor();
  // The page keeps the credential over the check and sends it again with the token, without a
  // second click on the Google button.
  expect(sent).toEqual([{ credential: 'from us' }, { credential: 'from us', cf_turnstile: 'person at key' }]);
  expect(await page.locator('#ve-turnstile').count()).toBe(0);
  const link = page.getByRole('link', { name: 'create one on the coach page' });
  expect(await link.getAttribute('href')).toBe('/v1/?session=trakai-race');
});
