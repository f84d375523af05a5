/*
 * Edits a session through the page and compares what the page then shows with what the service
 * keeps. `shown` reads the page and `kept` asks the service, both in the same shape, so that the
 * two can be compared whole. `ask` goes to the service directly from the test, past any route set
 * on the page. One token and one page serve all tests here, and `count` runs on through the table,
 * so the order of the tests matters and a later one meets what an earlier one saved.
 */
import type { Page, Route } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

declare const said: string[];

const SESSION = 'v1/sessions/trakai-race';
const NAMED = 'ltu-755';
const TYPED = 'ltu-812';

openSite({ sharesPages: true });
let token: string;
let page: Page;
beforeAll(async () => {
  const body = JSON.stringify({ email: 'coach@ventrello.example', password: 'fair-winds' });
  // Has to come before `openAsEditor`, which hands this token to the page.
  token = (await ask('POST', 'v1/auth/login', body)).token;
  page = await openAsEditor();
});

const ask = async (method: string, path: string, body?: string) => {
  const headers = { Authorization: `Bearer ${token}` };
  const answer = await fetch(site.url + path, { method, headers, body });
  expect(answer.ok, path).toBe(true);
  return answer.json();
};

async function openAsEditor(): Promise<Page> {
  const { page } = await newPage(browser, { viewport: { width: 420, height: 400 } });
  // An init script runs at every load, so the page still has its token after the reload that
  // hiding a boat brings.
  await page.addInitScript((token) => localStorage.setItem('brisvane.utok', token), token);
  await page.goto(`${site.url}?session=trakai-race&view=3d&t=1783784900000`);
  await canEdit(page);
  return page;
}

/**
 * Waits for the right to edit, then starts recording the toasts. The list and its observer live in
 * the window and are gone after a reload, so this has to be called again then.
 */
async function canEdit(page: Page): Promise<void> {
  const condition = () => '__replayhub' in window && __replayhub.editing?.rights === true;
  await page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });
  await page.evaluate(() => {
    const said: string[] = [];
    const toast = document.getElementById('toast')!;
    // Collects the texts as they come, since a later toast may have replaced an earlier one by the
    // time a test looks.
    new MutationObserver(() => said.push(toast.textContent)).observe(toast, { childList: true });
    Object.assign(window, { said });
    __replayhub.timeline.userPause();
  });
}

/** One edit of every kind at the same time, each to something new; answers which of them the page calls saved. */
const editAll = (page: Page, count: number) =>
  page.evaluate(
    async ([named, typed, count]) => {
      // Emptied in place: the observer holds on to this very array, and a new one would stay
      // empty.
      said.length = 0;
      const { editing, timeline, fleet, meta } = __replayhub;
      const before = meta.cut.own;
      // Moves the cut 10 s earlier with every count: 2,390,000 ms after the start for 1, 2,380,000
      // for 2. A repeated time would leave `meta.cut.own` as it was and look like a failed save.
      timeline.seekTo(meta.start + 2_400_000 - count * 10_000);
      // Not awaited here, because the cut waits for the confirmation that the next line clicks.
      const cut = editing!.cuts.endHere();
      document.querySelector<HTMLElement>('#cfm .ok')!.click();
      const type = fleet.get(typed)!.info.boatType === 'ilca' ? 'optimist' : 'ilca';
      const [name, kind, wind] = await Promise.all([
        editing!.rename(named, `Gull ${count}`),
        editing!.saveType(typed, type),
        editing!.wind.save({ from_ms: null, twd: count }),
        cut,
      ]);
      // The cut is judged by whether the page's own value changed; what its promise resolves to is
      // not used.
      return [name, kind, wind.ok, meta.cut.own !== before];
    },
    [NAMED, TYPED, count] as const,
  );

const shown = (page: Page) =>
  page.evaluate(
    ([named, typed]) => {
      const { fleet, meta, weather } = __replayhub;
      const { role, boatType } = fleet.get(typed)!.info;
      return {
        name: fleet.get(named)!.info.name,
        type: [role, boatType],
        cut: meta.cut.own,
        wind: weather.manual,
      };
    },
    [NAMED, TYPED] as const,
  );

/**
 * Puts the service's field names into the shape of `shown`: `display_name` becomes `name`, and
 * `sail_end_ms` becomes `cut`.
 */
async function kept() {
  const [{ boats }, bounds, wind] = await Promise.all(
    ['boats', 'bounds', 'wind-manual'].map((path) => ask('GET', `${SESSION}/${path}`)),
  );
  const row = (id: string) => boats.find((row: { boat_id: string }) => row.boat_id === id);
  return {
    name: row(NAMED).display_name,
    type: [row(TYPED).role, row(TYPED).boat_type],
    cut: bounds.sail_end_ms,
    wind: wind.entries,
  };
}

/**
 * Answers in the service's place, so the write never gets there and nothing can have been stored.
 */
const refused = (status: number) => (route: Route) => route.fulfill({ status, json: { detail: 'No.' } });
/** The service does it, and the page never learns so from the answer. */
const done = (end: (route: Route) => Promise<void>) => async (route: Route) => {
  // Sends the write on for real and drops the answer; `end` then decides what the page gets
  // instead.
  await route.fetch();
  await end(route);
};
/**
 * A good status with JSON that stops in the middle of a string, so that reading the body fails.
 */
const cutOff = (route: Route) => route.fulfill({ status: 200, body: '{"boat_id": "lt' });

let count = 0;

// The columns are the name, what happens to the page's writes, whether the edits must count as
// saved, and how one of the toasts must begin. The last three rows expect `true` although the page
// gets no usable answer, because the service did store the edits.
test.each<[string, (route: Route) => Promise<void>, boolean, string]>([
  ['all is well', (route) => route.continue(), true, 'All boats: sailing ends at'],
  ['401: signed out elsewhere', refused(401), false, 'Not saved — you may not edit this session'],
  ['403', refused(403), false, 'Not saved — you may not edit this session'],
  ['409', refused(409), false, 'Not saved (409)'],
  ['429', refused(429), false, 'Not saved (429)'],
  ['500', refused(500), false, 'Not saved (500)'],
  ['no network', (route) => route.abort(), false, 'No connection — nothing was changed.'],
  ['a café’s sign-in page', (route) => route.fulfill({ body: '<html>' }), false, 'No connection'],
  ['the service never answers', async () => {}, false, 'No connection — nothing was changed.'],
  ['the answer is cut off', done(cutOff), true, 'All boats: sailing ends at'],
  ['the answer is lost', done((route) => route.abort()), true, 'All boats: sailing ends at'],
  ['a gateway gives up on it', done(refused(504)), true, 'All boats: sailing ends at'],
])('%s: the page shows what the service keeps, and says so', async (_what, trouble, isSaved, words) => {
  const before = await kept();
  // Reads still go through, so the page can find out what was kept even when the answer to its
  // write is useless.
  await page.route(`**/${SESSION}/**`, (route) =>
    route.request().method() === 'GET' ? route.continue() : trouble(route),
  );
  expect(await editAll(page, ++count)).toEqual([isSaved, isSaved, isSaved, isSaved]);
  // Handlers may still be busy with a request, and what they throw from now on must not fail the
  // test.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  const after = await kept();
  expect(await shown(page)).toEqual(after);
  if (!isSaved) expect(after).toEqual(before);
  const texts = await page.evaluate(() => said);
  expect(texts.some((text) => text.startsWith(words))).toBe(true);
});

/** Has the next write to a boat wait on its way. */
const slowly = (page: Page, boat: string, ms: number) =>
  page.route(
    `**/boats/${boat}`,
    async (route) => {
      // With `times: 1` only one request is held back; the next passes at once and could overtake
      // it.
      await new Promise((resolve) => setTimeout(resolve, ms));
      await route.continue();
    },
    { times: 1 },
  );

test('of two quick edits the last one counts, and of two editors too', async () => {
  // The first name is held up for 500 ms. Were both sent side by side, "Second" would arrive first
  // and "First" would overwrite it.
  await slowly(page, NAMED, 500);
  const renamed = await page.evaluate(
    (id) => Promise.all(['First', 'Second'].map((name) => __replayhub.editing!.rename(id, name))),
    NAMED,
  );
  expect([renamed, (await shown(page)).name, (await kept()).name]).toEqual([
    [true, true],
    'Second',
    'Second',
  ]);

  // The page still takes the boat for a sailor's, and has only its class to change.
  await ask('PATCH', `${SESSION}/boats/${TYPED}`, JSON.stringify({ role: 'coach', boat_type: 'motorboat' }));
  // The service now has a coach in a motorboat. Saving the class must also bring back the role
  // that the page shows, or page and service would disagree.
  await page.evaluate((id) => __replayhub.editing!.saveType(id, 'keelboat'), TYPED);
  expect([(await shown(page)).type, (await kept()).type]).toEqual([
    ['sailor', 'keelboat'],
    ['sailor', 'keelboat'],
  ]);
});

const confirm = (page: Page) => page.locator('#cfm .ok').click();

test('a cut moves the ends of the timeline, and its reset brings back what it hid', async () => {
  const bounds = () => page.evaluate(() => [__replayhub.timeline.start, __replayhub.timeline.end]);
  // Left pending on purpose: it settles after the click in `confirm`, so awaiting it here would
  // block the test.
  const reset = page.evaluate(() => __replayhub.editing!.cuts.resetEnd());
  await confirm(page);
  await reset;
  const [start, end] = (await bounds()) as [number, number];

  const cut = page.evaluate((t) => {
    __replayhub.timeline.seekTo(t);
    return __replayhub.editing!.cuts.startHere();
  }, start + 600_400);
  await confirm(page);
  await cut;
  // The cut was asked for at 600,400 ms after the start and is expected at 600,000: the odd 400 ms
  // are dropped.
  expect(await bounds()).toEqual([start + 600_000, end]);
  expect(await page.evaluate(() => __replayhub.editing!.cuts.notches())).toEqual([start + 600_000]);

  // At the start there is nothing to end.
  await page.evaluate(() => {
    __replayhub.timeline.seekTo(0);
    return __replayhub.editing!.cuts.endHere();
  });
  expect(await page.evaluate(() => said.at(-1))).toContain('at or before the start of sailing');

  // A single 404 must be enough for the page to say that this cut is not available and for
  // `canStart` to turn false.
  await page.route('**/sail-start', refused(404), { times: 1 });
  const back = page.evaluate(() => __replayhub.editing!.cuts.resetStart());
  await confirm(page);
  await back;
  expect(await page.evaluate(() => [said.at(-1), __replayhub.editing!.cuts.canStart()])).toEqual([
    'Start sailing here is not available yet',
    false,
  ]);
});

test('a boat’s sheet leaves the picture free again once its new name is saved', async () => {
  await page.evaluate((id) => __replayhub.boatSheet!.openCard(id), NAMED);
  const sheet = page.locator('#boatsheet');
  const height = async () => (await sheet.boundingBox())!.height;
  const before = await height();
  await sheet.getByRole('button', { name: 'Rename this boat' }).click();
  expect(await height()).toBeGreaterThan(before);
  // Typed without choosing a field first, so this also needs the rename button to put the focus
  // into the name.
  await page.keyboard.type('Tern');
  await page.keyboard.press('Enter');
  await expect.poll(async () => (await shown(page)).name).toBe('Tern');
  expect(await height()).toBe(before);
  await page.keyboard.press('Escape');
});

test('hiding a boat reloads the page, but not before everything else is saved', async () => {
  await slowly(page, NAMED, 3000);
  // Listens before anything is started, so that the load cannot be missed.
  const reloaded = page.waitForEvent('load');
  await page.evaluate(
    ([named, hidden]) => {
      // Neither promise is awaited: hiding still needs the confirmation below, and the reload
      // would break off an `evaluate` that was waiting.
      void __replayhub.editing!.rename(named, 'Patience');
      void __replayhub.editing!.hideBoat(hidden);
    },
    [NAMED, TYPED] as const,
  );
  await confirm(page);
  await reloaded;
  await canEdit(page);
  expect(await page.evaluate((id) => __replayhub.fleet.get(id)!.info.name, NAMED)).toBe('Patience');

  const isThere = () =>
    page.evaluate((id) => [!!__replayhub.fleet.get(id), __replayhub.tracks.hasData(id)], TYPED);
  expect(await isThere()).toEqual([false, false]);
  // No load is awaited this time: the boat and its track have to be back in the same page once
  // `showBoat` is done.
  await page.evaluate((id) => __replayhub.editing!.showBoat(id), TYPED);
  expect(await isThere()).toEqual([true, true]);
});
