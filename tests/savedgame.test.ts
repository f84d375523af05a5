/*
 * Drives the race page as several devices of one player, to check how their best times come
 * together in one account. The single test is one long story: the tablet fills the account, the
 * phone adds to it, the tablet comes back, and the data is deleted, so a step needs what the
 * earlier ones left. Races are put in and read out through the page's own `__race.ghosts`, and
 * `answerWithPage` spoils one chosen request on the way.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

/** Another device, on which races of so many seconds were sailed, by course. */
async function openDevice(races: Record<string, number>): Promise<Page> {
  const { page } = await newPage(browser);
  await page.goto(`${site.url}race/`);
  await page.click('text="More choices"');
  // The races are stored before anyone signs in, so a later sign-in meets a device that already
  // has times of its own.
  await sail(page, races);
  return page;
}

/**
 * The callback runs in the page and can't see this module, so the races go in as its argument. The
 * finish time also serves as the track's only x: `{ home: 95 }` becomes a one-point track with
 * finish 95.
 */
const sail = (page: Page, races: Record<string, number>) =>
  page.evaluate((times) => {
    for (const [course, finish] of Object.entries(times)) {
      const meta = { venue: 'trakai', cls: 'optimist', seed: 1, laps: 0, rate: 5, t0: 0 };
      __race.ghosts.save(course, { ...meta, finish, x: [finish], z: [0], h: [0], heel: [0], boom: [0] });
    }
  }, races);

/** The next request to that address is answered with a page, as by a harbour's network that wants a log-in. */
const answerWithPage = (match: string) =>
  fetch(`${site.url}v1/_faults`, { method: 'POST', body: JSON.stringify({ match, kind: 'html', times: 1 }) });

/**
 * A course that is listed without a best race comes out as null, so it differs from a course that
 * is missing.
 */
const times = (page: Page) =>
  page.evaluate(() =>
    Object.fromEntries(
      Object.entries(__race.ghosts.all()).map(([course, { best, bestTime }]) => [
        course,
        best ? bestTime : null,
      ]),
    ),
  );

/**
 * Times may arrive after the page says that it is signed in, so this asks again for up to ten
 * seconds. The match is exact: a course too many fails as well.
 */
const haveTimes = async (page: Page, expected: Record<string, number>) => {
  await expect.poll(() => times(page), { timeout: 10_000 }).toEqual(expected);
};

test('two devices of one player end up with the best of both, whoever signs in and out', async () => {
  const tablet = await openDevice({ home: 95, lake: 80 });
  await tablet.click('button:text-is("+")');
  await tablet.click('text="Sign in"');
  await tablet.getByLabel('e-mail').fill('sailor@ventrello.example');
  await tablet.getByLabel('password').fill('guess');
  await tablet.keyboard.press('Enter');
  await tablet.waitForSelector('text="Wrong e-mail or password."');
  await tablet.getByLabel('password').fill('first-leg');
  // The wait starts before the key is pressed, or a quick answer could be missed. The phone signs
  // in only after this save is answered, since it expects the tablet's lake time.
  const saved = tablet.waitForResponse((answer) => answer.request().method() === 'PUT');
  await tablet.keyboard.press('Enter');
  await tablet.waitForSelector('text="✓ Signed in"');
  await saved;

  const phone = await openDevice({ home: 90, bay: 70 });
  await phone.click('text="Sign in"');
  await phone.getByLabel('or a code from your coach:').fill(' firstleg ');
  await answerWithPage('/auth/claim');
  await phone.keyboard.press('Enter');
  await phone.getByText('If the code no longer works, ask your coach for a new one.').waitFor();
  // The fault was good for one request, so the same code, still in its field, goes through now.
  await phone.keyboard.press('Enter');
  // The lower time wins: home is 95 in the account and 90 here, which gives 90. Lake comes from
  // the tablet and bay from the phone.
  await haveTimes(phone, { lake: 80, home: 90, bay: 70 });
  expect(await phone.textContent('.count')).toBe('6');

  // Sailed, and signed out at once.
  await sail(phone, { lake: 60 });
  const signedOut = phone.waitForResponse((answer) => answer.url().endsWith('/auth/logout'));
  await phone.click('text="Sign out"');
  await signedOut;
  // Signing out leaves the times on the device, those from the account too.
  await haveTimes(phone, { lake: 60, home: 90, bay: 70 });

  // What the relay says now must not be taken for an empty account.
  await answerWithPage('/race/api/save');
  await tablet.reload();
  await tablet.waitForSelector('text="✓ Signed in"');
  await tablet.click('button:text-is("+")');
  // The tablet's own lake time was 80, so 60 shows that the phone's last race reached the account
  // in spite of the quick sign-out.
  await haveTimes(tablet, { bay: 70, home: 90, lake: 60 });

  await answerWithPage('/race/api/delete');
  await tablet.click('text="Delete my game data"');
  await tablet.click('text="Tap again to delete"');
  await tablet.waitForSelector('text="That did not work — try again later."');
  // After a failure the deletion starts from its first button again and needs both taps.
  await tablet.click('text="Delete my game data"');
  await tablet.click('text="Tap again to delete"');
  await tablet.waitForSelector('text="Your game data is deleted."');
  // The deletion empties the account, while the device keeps its own times.
  await haveTimes(tablet, { bay: 70, home: 90, lake: 60 });
  await phone.close();
  const fresh = await openDevice({});
  await fresh.click('text="Sign in"');
  await fresh.getByLabel('e-mail').fill('sailor@ventrello.example');
  await fresh.getByLabel('password').fill('first-leg');
  await fresh.keyboard.press('Enter');
  await fresh.waitForSelector('text="✓ Signed in"');
  // This device brought no races, so a course listed here could only have come from the account.
  await haveTimes(fresh, {});
});
