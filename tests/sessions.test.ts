/*
 * Walks through the replay page's list of sessions as a coach, a sailor and a stranger, and
 * through the front page with nothing to open. `openAs` signs in at the service directly and hands
 * the token to the page, and `openList` brings up the list; the short helpers below them press,
 * confirm and wait for messages. Where a test needs an answer that the service would not give, it
 * steps in between with `page.route`.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

const PASSWORDS = { coach: 'fair-winds', sailor: 'first-leg' };

async function openAs(who: keyof typeof PASSWORDS | null, address: string): Promise<Page> {
  const { page } = await newPage(browser, { viewport: { width: 700, height: 600 } });
  if (who) {
    const body = JSON.stringify({ email: `${who}@ventrello.example`, password: PASSWORDS[who] });
    const { token } = await (await fetch(`${site.url}v1/auth/login`, { method: 'POST', body })).json();
    // An init script runs before the page's own scripts, so the first load is signed in already.
    // It runs again at later loads, which puts the token back even if the page has removed it.
    await page.addInitScript((token) => localStorage.setItem('brisvane.utok', token), token);
  }
  await page.goto(site.url + address);
  return page;
}

async function openList(page: Page): Promise<void> {
  // Waits until the button is in the document, whether or not it can be seen yet.
  await page.locator('#sess-btn').waitFor({ state: 'attached', timeout: 60_000 });
  await page.locator('#title').click();
  await page.getByRole('button', { name: 'Sessions' }).click();
}

const names = (page: Page) => page.locator('#sesssheet .entry b').allTextContents();
/**
 * Without `exact` a name matches as a part of longer ones, and "Merge" would also find "Merge into
 * this one".
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Found by its class, because the words on this button may differ from box to box.
 */
const confirm = (page: Page) => page.locator('#cfm .ok').click();
const said = (page: Page, words: string) => page.locator('#toast').getByText(words).waitFor();
/**
 * Looks every 50 ms instead of at each drawn frame, which is Playwright's default. The id is
 * passed in because the function runs in the page.
 */
const hasBoat = (page: Page, id: string) =>
  page.waitForFunction((id) => __replayhub.tracks.hasData(id), id, { polling: 50 });

test('a coach finds sessions, merges one and takes it back, stops one, and deletes the one on show', async () => {
  const page = await openAs('coach', '?session=trakai-race&home=1&view=2d');
  await openList(page);
  await page.getByText('Merge into this session').waitFor();

  const search = page.getByRole('searchbox', { name: 'Find a session' });
  await search.fill('midsummer');
  await page.getByText('Matching “midsummer” in name, venue or code').waitFor();
  // `names` reads the list as it is at that moment, so the search must have narrowed it first.
  await page.waitForFunction(() => document.querySelectorAll('#sesssheet .entry').length === 1);
  expect(await names(page)).toEqual(['Midsummer cup']);
  const link = page.getByRole('link', { name: 'Midsummer cup' });
  // The link keeps `home=1` from the page's address and changes the session, but leaves out
  // `view=2d`.
  expect(await link.getAttribute('href')).toBe('/?home=1&session=trakai-guests');
  // Words that can be read as a day look for sessions of that day, and the page writes the day
  // back in one fixed form.
  await search.fill('Jul 10 2026');
  await page.getByText('Sessions on 2026-07-10').waitFor();
  // Ends the search, so that the sessions needed below are listed again.
  await press(page, 'back to the newest');

  // The service merges, and the page never learns so from the answer.
  await page.route('**/merge?into=*', async (route) => {
    // The request is carried out in full before the page's side of it is made to fail. Aborting
    // alone would leave nothing merged.
    await route.fetch();
    await route.abort();
  });
  const family = page.getByRole('listitem').filter({ hasText: 'Family boats' }).first();
  await family.getByRole('button', { name: 'Merge into this one' }).press('Enter');
  await page.getByText('Family boats’s boats (1) and their tracks move into Lake Galvė').waitFor();
  await press(page, 'Merge');
  await said(page, 'Family boats merged into Lake Galvė evening race');
  // The merged boat's track has to arrive in the replay that is open, without loading the page
  // anew.
  await hasBoat(page, 'ltu-140');
  await page.getByText('Merged into this session').waitFor();
  await press(page, 'Undo');
  await said(page, 'Undone: Family boats is back in the list');

  await press(page, 'More for Latecomers');
  await press(page, '■ Stop session');
  // The count stands in the question, so it is awaited before the confirmation closes the box.
  await page.getByText('Boats: 2.').waitFor();
  await confirm(page);
  await said(page, 'Latecomers stopped');

  await press(page, 'More for Lake Galvė evening race');
  await press(page, '🗑 Delete');
  // What was undone has left its tracks.
  await page.getByText('Boats: 15 · Photos:').waitFor();
  await confirm(page);
  // Deleting the session on show must lead away from its address. The message is looked for only
  // after that, so it has to be there once the address has changed.
  await page.waitForURL((url) => !url.search.includes('trakai-race'), { timeout: 60_000 });
  await said(page, 'Lake Galvė evening race deleted. An admin can restore it within 60 days.');
});

test('a sailor’s own sessions: names stay text, and the service says what may be done', async () => {
  const page = await openAs('sailor', '?session=trakai-live&view=2d');
  // Written into the page as HTML, this would become an image element. `getByText` finds it below
  // only if it stayed plain text.
  const name = '<img src=x onerror=alert(1)>';
  // One proper entry between a null and a bare number: the list must still show the proper one.
  // The script takes effect at the next load, hence the reload.
  await page.addInitScript(() => localStorage.setItem('ve3d.recent', '[null,{"id":"trakai-guests"},7]'));
  await page.reload();
  // The service's real answer is fetched and one row renamed, so the rights and the other rows
  // stay as the service gave them.
  await page.route('**/v1/my/sessions?*', async (route) => {
    const { sessions } = await (await route.fetch()).json();
    for (const row of sessions) if (row.id === 'trakai-members') row.name = name;
    await route.fulfill({ json: { sessions } });
  });
  await openList(page);
  await page.getByText(name).waitFor();
  expect(await names(page)).toContain('Evening race, on the water now');
  // Counting doesn't wait, so this comes after the list is known to be filled.
  expect(await page.getByText('Merge into this session').count()).toBe(0);
  await page.getByText('Opened on this device').waitFor();

  await press(page, `More for ${name}`);
  // The same menu offers different things: no changes for this session, but hiding for Family
  // boats.
  await page.getByText('You may not change this session').waitFor();
  await press(page, 'More for Family boats');
  await press(page, 'Hide from the list');
  await said(page, 'Hidden from the list.');
  await press(page, 'Show hidden (1)');
  // The hidden row is back in view, and its menu now offers the opposite.
  await press(page, 'More for Family boats');
  await page.getByRole('button', { name: 'Show in the list again' }).waitFor();
});

test('a stranger at a members’ session sees the open ones, and the replay once signed in', async () => {
  const page = await openAs(null, '?session=trakai-members&t=1782312600000&view=2d');
  const open = page.locator('#publist a');
  await open.first().waitFor();
  // The link keeps the view but drops `t`, which was given for the other session.
  expect(await open.last().getAttribute('href')).toBe('/?session=trakai-guests&view=2d');
  await page.getByPlaceholder('email').fill('sailor@ventrello.example');
  await page.getByPlaceholder('password').fill(PASSWORDS.sailor);
  await page.keyboard.press('Enter');
  // Its long wait for the button also covers the time that the sign-in and the replay need.
  await openList(page);
  await page.getByText('Signed in as Sample Sailor — the sessions shared with you').waitFor();
  await press(page, 'Sign out');
  // The two checks below read at once and expect things to be gone, so the signed-out list must be
  // there first.
  await page.getByText('signed out the server lists only').waitFor();
  expect(await names(page)).not.toContain('Family boats');
  expect(await page.locator('#sesssheet .more').count()).toBe(0);
});

test('where the front door finds nothing to open, the viewer picks', async () => {
  const { page } = await newPage(browser, { viewport: { width: 390, height: 700 } });
  // Only this one query gets an empty list; the page's other requests reach the service.
  await page.route('**/v1/sessions?limit=20', (route) => route.fulfill({ json: { sessions: [] } }));
  await page.goto(site.url);
  await page.getByRole('link', { name: 'Midsummer cup' }).click();
  // It is enough that the browser has moved to the new address; the replay need not finish
  // loading.
  await page.waitForURL(/session=trakai-guests/, { waitUntil: 'commit' });
});
