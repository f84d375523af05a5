/*
 * Plays the sailing game in a browser while the tests answer the relay's calls themselves, and
 * checks what the page sends: place suggestions, survey answers and counted events. Routes and
 * init scripts are set before goto, because the page may call the relay as soon as it loads.
 * comeBack and finish run inside the page, where one replaces the account and the other ends the
 * race. The event lists are read after a pagehide event, so that what the page still holds back
 * can arrive first.
 */
import type { Page, Request } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Account } from '#race/game/account';
import type { Game } from '#race/game/game';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

const SMALL = { viewport: { width: 500, height: 400 } };
const POW = 'a1.0123456789abcdef.0.1990000000.signature';
const API = '**/race/api/';

const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });

/** Somebody who has sailed here before, and signs in with one tap. */
function comeBack(): void {
  localStorage.setItem('ventrellorace.prefs.v1', '{"seen":true,"learned":true,"ai":0}');
  const hooks: (() => void)[] = [];
  const account = {
    signed: false,
    token: 'mine',
    onChange: (hook: () => void) => hooks.push(hook),
    // The flag is set before the hooks run, so a hook that reads signed already sees true.
    open() {
      account.signed = true;
      for (const hook of hooks) hook();
    },
    setSurvey() {},
    menuEntry() {},
  };
  let game: Game;
  // An init script runs before the page's own scripts, so the setter is in place when the game
  // assigns itself to __race. It swaps in the account above at that very moment, before the game
  // can go on with its own.
  Object.defineProperty(window, '__race', {
    get: () => game,
    set(made: Game) {
      game = made;
      game.account = account as unknown as Account;
    },
  });
}

/** Ends the race as if the player had just crossed the line. */
function finish(): void {
  const race = __race.race!;
  // A time of 200.04 seconds is shown as 3:20.0 and reported in tenths as 2000, and the tests look
  // for both.
  const numbers = { time: 200.04, place: 1, n: 1, added: 0, tips: [], splits: [0, 200], vmgBest: 2 };
  const faults = { tacks: 0, tackLoss: 0, luff: 0, tight: 0, penDone: 0, unserved: 0 };
  race.result = { ...numbers, ...faults } as unknown as typeof race.result;
  race.emit('finished', race.me);
}

async function sail(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Sail!' }).click();
  await becomes(page, () => __race.running && __race.race!.me.st.v > 0);
}

test('with a relay, players suggest a place and are asked two questions; both say no more than they should', async () => {
  const { page, problems } = await newPage(browser, SMALL);
  const places: Request[] = [];
  const events: Record<string, unknown>[] = [];
  await page.route(`${API}hello.json`, (route) =>
    route.fulfill({ json: { on: true, pow: POW, anon_full: false, cc: 'LT' } }),
  );
  // The first suggestion is refused with 403, the next is accepted. Send is clicked once but two
  // requests are expected, so the page has to repeat the refused one by itself, with the same
  // body.
  await page.route(`${API}suggest`, (route) => {
    places.push(route.request());
    return route.fulfill({ status: places.length === 1 ? 403 : 200, json: {} });
  });
  await page.route(`${API}ev`, (route) => {
    // Whatever is not picked out by name lands in more, which must be empty, so one extra field in
    // a batch fails here.
    const { v, vid, ev, pow, ...more } = JSON.parse(route.request().postData()!);
    expect([v, vid, pow, more]).toEqual([1, expect.stringMatching(/^[\da-f]{16}$/), `${POW}.0`, {}]);
    events.push(...ev);
    return route.fulfill({ json: null });
  });
  await page.addInitScript(comeBack);
  await page.goto(`${site.url}race/`);

  await page.getByRole('button', { name: 'Sign in to suggest a place' }).click();
  const name = page.getByLabel('Suggest a place');
  const send = page.getByRole('button', { name: 'Send' });
  await name.fill('www.lake');
  await name.press('Enter');
  await page.getByText('Just the place').waitFor();
  // The leading space and the double space must be tidied away: the body expected below has the
  // name with single spaces.
  await name.fill(' Lake  Galvė');
  expect(await send.isDisabled()).toBe(true);
  await page.getByRole('button', { name: 'Lake', exact: true }).click();
  const sailsThere = page.getByRole('group', { name: 'I sail there' }).getByRole('button', { name: 'Yes' });
  await sailsThere.click();
  // The second click takes the answer back. The expected body has no field for this question,
  // while the No that follows is sent as club: false.
  await sailsThere.click();
  await page.getByRole('group', { name: 'My club' }).getByRole('button', { name: 'No' }).click();
  await send.click();
  await page.getByText('Thank you! We read every suggestion.').waitFor();
  expect(places.map((request) => request.postDataJSON())).toEqual(
    Array(2).fill({ name: 'Lake Galvė', type: 'lake', cc: 'LT', club: false, pow: `${POW}.0` }),
  );
  expect(await places[0]!.headerValue('Authorization')).toBe('Bearer mine');

  await sail(page);
  await page.evaluate(() => __race.survey!.restore({ races: 2 }));
  await page.evaluate(finish);
  const survey = page.getByRole('dialog');
  // Enter chooses an answer, and does not sail the race again.
  await survey.getByRole('button', { name: 'I race' }).press('Enter');
  await survey.getByRole('button', { name: 'Get better at racing' }).click();
  await survey.getByRole('button', { name: 'Just play' }).click();
  // The second question takes two choices and then Next, which gives a single event with ans [0,
  // 3]. The first was answered by one choice alone, as [3].
  await survey.getByRole('button', { name: 'Next' }).click();
  await survey.getByText('Ask your club or coach').waitFor();
  await page.evaluate(() => __race.toMenu());
  await survey.waitFor({ state: 'detached' });

  await page.evaluate(() => dispatchEvent(new Event('pagehide')));
  await expect.poll(() => events.map(({ k }) => k)).toContain('visit_len');
  const of = (kind: string) => events.filter(({ k }) => k === kind);
  // Matching against a list of one also checks that the event came exactly once. first is false
  // because comeBack stores seen as true.
  expect(of('visit')).toMatchObject([{ lang: 'en', dev: 'desktop', room: false, first: false }]);
  expect(of('race_start')).toMatchObject([{ mode: 'daily', venue: 'trakai', cls: 'optimist', ai: 0, n: 1 }]);
  expect(of('race_end')).toMatchObject([{ how: 'finished', place: 1, n: 1, time: 2000 }]);
  expect(of('survey').map(({ k, t, ...said }) => said)).toEqual([
    { a: 'shown', q: 1 },
    { a: 'answered', q: 1, ans: [3] },
    { a: 'answered', q: 2, ans: [0, 3] },
  ]);
  expect(problems.filter((problem) => !problem.includes('403'))).toEqual([]);
});

test('a visitor whose browser has no 3D is counted, and can suggest a place', async () => {
  const { page } = await newPage(browser, SMALL);
  await page.route(`${API}hello.json`, (route) => route.fulfill({ json: { on: true, anon_full: false } }));
  // The wait starts before goto, since the request could otherwise pass unnoticed while the page
  // loads.
  const counted = page.waitForRequest(`${API}ev`);
  await page.addInitScript(() => {
    localStorage.setItem('ventrellorace.prefs.v1', '{"seen":true}');
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  await page.goto(`${site.url}race/`);
  await page.getByRole('button', { name: 'Sign in to suggest a place' }).waitFor();
  expect((await counted).postDataJSON().ev[0]).toMatchObject({ k: 'visit', first: false });
});

test.each(['closed', 'silent'])('with a %s relay the game is whole, and sends nothing', async (relay) => {
  const { page, problems } = await newPage(browser, SMALL);
  const sent: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/race/api/')) sent.push(request.url().replace(/.*\//, ''));
  });
  // A closed relay answers that it is off. A silent one never answers, as the promise stays
  // pending, and the game must not wait for it.
  await page.route(`${API}hello.json`, (route) =>
    relay === 'closed' ? route.fulfill({ json: { on: false } }) : new Promise(() => {}),
  );
  await page.addInitScript(comeBack);
  await page.goto(`${site.url}race/`);
  await sail(page);
  await page.evaluate(() => __race.survey!.restore({ races: 9 }));
  await page.evaluate(finish);
  await page.getByText('3:20.0').first().waitFor();
  // The count below does not wait for anything, so a survey that opens late needs this time to
  // show itself.
  await page.waitForTimeout(2500);
  await page.evaluate(() => dispatchEvent(new Event('pagehide')));
  expect(await page.locator('#survey, .sg').count()).toBe(0);
  expect(sent).toEqual(['hello.json']);
  expect(problems).toEqual([]);
});

test('who asks not to be tracked is counted, and no more', async () => {
  const { page } = await newPage(browser, SMALL);
  const sent: (string | null)[] = [];
  await page.route(`${API}ev`, (route) => {
    sent.push(route.request().postData());
    return route.fulfill({ json: null });
  });
  await page.addInitScript(() => {
    Object.defineProperty(navigator, 'globalPrivacyControl', { value: true });
  });
  await page.goto(`${site.url}race/?go=1&learn=0&ai=0`);
  await becomes(page, () => __race.running);
  await page.evaluate(() => dispatchEvent(new Event('pagehide')));
  // The pattern spans the whole body, so nothing may stand beside these three fields, and the list
  // of one allows no second request.
  await expect.poll(() => sent).toEqual([expect.stringMatching(/^{"v":1,"dnt":1,"pow":"[\w.-]+"}$/)]);
});
