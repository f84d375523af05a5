/*
 * Opens the replay page in a browser and uses it as a viewer would: playing, scrubbing, following
 * a live session, sharing and tapping on a phone. Most checks read the page's state through the
 * global __replayhub, which exists only once the page has started, so openReplay waits for drawn
 * frames before it hands the page over. Functions given to evaluate run in the page and get
 * outside values only as arguments. Loading faults are switched on at the site's server and
 * cleared after each test, as they would otherwise reach the next one.
 */
import type { BrowserContextOptions, Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { atRest } from './atrest';
import { newPage, PHONE } from './browser';
import { browser, openSite, site } from './opensite';

openSite();
afterEach(async () => {
  await fetch(`${site.url}v1/_faults`, { method: 'DELETE' });
});

const SMALL = { width: 500, height: 560 };

/** Polled by the clock: in software, frames may be seconds apart. */
const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });

/**
 * The check for the name comes first because reading __replayhub before the page has set it would
 * throw.
 */
const isDrawn = (page: Page) => becomes(page, () => '__replayhub' in window && __replayhub.stats.frames > 1);

async function openReplay(address: string, options: BrowserContextOptions = { viewport: SMALL }) {
  const { page, problems } = await newPage(browser, options);
  await page.goto(site.url + address);
  await isDrawn(page);
  return { page, problems };
}

/**
 * The values are read in one call, so they belong to the same moment, and come back as a plain
 * object that toEqual can compare across a reload.
 */
const look = (page: Page) =>
  page.evaluate(() => ({
    session: __replayhub.url.session,
    t: __replayhub.clock.t,
    playing: __replayhub.clock.playing,
    boat: __replayhub.my.id,
    seat: __replayhub.cameras.seat,
    zoom: __replayhub.timeline.zoom,
  }));

test('the front door plays a session, and a reload lands where the viewer was', async () => {
  const { page, problems } = await openReplay('');
  const first = await look(page);
  expect(await page.evaluate(() => __replayhub.mode)).toBe('2d');
  // The clock has to pass the earlier reading, which shows that it really moves and is not merely
  // marked as playing.
  await page.waitForFunction((t) => __replayhub.clock.playing && __replayhub.clock.t > t, first.t, {
    polling: 50,
  });

  const slider = (await page.locator('#scrub').boundingBox())!;
  const y = slider.y + slider.height / 2;
  const thumb = await page.evaluate(
    () => (document.getElementById('scrub') as HTMLInputElement).valueAsNumber,
  );
  // The mouse must go down on the thumb itself. Its centre travels from 6 px inside one end to 6
  // px inside the other, over values from 0 to 1000: in a slider 412 px wide, value 500 lies at 6
  // + 400 × 0.5 = 206 px, the middle.
  await page.mouse.move(slider.x + 6 + ((slider.width - 12) * thumb) / 1000, y);
  await page.mouse.down();
  await page.mouse.move(slider.x + slider.width / 4, y, { steps: 5 });
  await page.mouse.up();
  await page.keyboard.press('5');
  await page.keyboard.press('Space');
  await page.getByRole('button', { name: '5 min', exact: true }).click();
  await becomes(page, () =>
    [...document.querySelectorAll('.lbl:not(.me)')].some((label) => label.clientWidth),
  );
  // A click on a name over the water: the label lets it through to the picture, which knows whose it is.
  const label = await page.evaluate(() => {
    const labels = [...document.querySelectorAll<HTMLElement>('.lbl:not(.me)')];
    const boxes = labels
      .filter((one) => Number(one.style.opacity) > 0.5)
      .map((one) => one.getBoundingClientRect());
    // The point must hit the picture and not a button or panel that covers the label. If no label
    // offers such a point, find gives undefined and the next line throws.
    const box = boxes.find((one) => document.elementFromPoint(one.x + 20, one.y + 10)?.id === 'gl')!;
    return { x: box.x + 20, y: box.y + 10 };
  });
  await page.mouse.click(label.x, label.y);

  const left = await look(page);
  const { start, end } = await page.evaluate(() => __replayhub.meta);
  // The thumb was dropped a quarter of the way along. One digit of precision allows a difference
  // below 0.05, which covers the gap between pixels and the slider's inner track.
  expect((left.t - start) / (end - start)).toBeCloseTo(0.25, 1);
  expect(left).toMatchObject({ playing: false, seat: 'orbit', zoom: '5m' });
  expect(left.boat).not.toBe(first.boat);

  // The page writes the viewer's choices into the address after a delay of its own, so a reload
  // before the boat and the zoom are there could lose them.
  await page.waitForURL((url) => url.hash.includes(left.boat) && url.hash.includes('zoom=5m'));
  await page.reload();
  await isDrawn(page);
  const back = await look(page);
  // Boat, seat and zoom must survive the reload. The pause does not: playing is true again, so the
  // time is only compared loosely, to within ten seconds.
  expect(back).toEqual({ ...left, t: expect.any(Number), playing: true });
  expect(Math.abs(back.t - left.t)).toBeLessThan(10_000);
  expect(problems).toEqual([]);
});

test('a session on the water is followed until the viewer looks back', async () => {
  const { page } = await openReplay('?session=trakai-live');
  const live = page.locator('#live');
  const behind = () => page.evaluate(() => __replayhub.live.edge - __replayhub.clock.t);
  await becomes(page, () => __replayhub.live.mode === 'follow' && __replayhub.live.lag !== null);
  const edge = await page.evaluate(() => __replayhub.live.edge);
  expect(await behind()).toBeLessThan(20_000);
  // The edge has to move on while the page watches, which shows that new data arrives and not just
  // that the mode is called follow.
  await page.waitForFunction((before) => __replayhub.live.edge > before, edge, { polling: 50 });

  await page.locator('#back10').click();
  await page.locator('#back10').click();
  await becomes(page, () => __replayhub.live.mode === 'free');
  expect(await live.getAttribute('aria-pressed')).toBe('false');
  await live.click();
  await becomes(page, () => __replayhub.live.mode === 'follow');
  // Pausing also ends the following, just as going back does, so both conditions are awaited
  // together.
  await page.locator('#play').click();
  await becomes(page, () => __replayhub.live.mode === 'free' && !__replayhub.clock.playing);
});

test('paused and untouched the page idles, and hidden it reads nothing', async () => {
  const { page } = await openReplay('?session=trakai-live', { viewport: { width: 240, height: 200 } });
  await atRest(page);
  await page.keyboard.press('Space');
  await becomes(page, () => __replayhub.stats.idle);
  const frames = () => page.evaluate(() => __replayhub.stats.frames);
  const before = await frames();
  await page.waitForTimeout(1000);
  // An idle page may still draw now and then, but no more than 11 frames in this second.
  expect((await frames()) - before).toBeLessThanOrEqual(11);
  await page.mouse.move(50, 50);
  await becomes(page, () => !__replayhub.stats.idle);

  // As a browser does with a page that is out of sight.
  await page.evaluate(() => {
    // No visibilitychange event is sent, so the page has to read the property itself. Animation
    // callbacks are dropped as well, and from here on no frame is drawn through them.
    Object.defineProperty(document, 'visibilityState', { get: () => 'hidden' });
    window.requestAnimationFrame = () => 0;
  });
  // Requests that began before the page was hidden get a second to pass. The listener is attached
  // only afterwards, so it counts new ones alone.
  await page.waitForTimeout(1000);
  const asked: string[] = [];
  page.on('request', (request) => asked.push(request.url()));
  await page.waitForTimeout(7000);
  expect(asked).toEqual([]);
});

const offline = (page: Page) => page.route('**/v1/**', (route) => route.abort());
const withoutWebGl = (page: Page) =>
  page.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null;
  });

// Each row gives the message, the address and the trouble. A function prepares the page, an object
// is posted to the server as a fault, and null means that the address alone leads to the message.
test.each<[string, string, object | ((page: Page) => Promise<unknown>) | null]>([
  ['Session not found.', '?session=nobody', null],
  [
    'This replay is for club members. Sign in, or ask the coach for a share link.',
    '?session=trakai-members',
    null,
  ],
  ['This share link is no longer valid. Ask the coach for a new one.', '?share=share-sample-revoked', null],
  ['Open a replay with ?session=<session id>', '?app=1', null],
  ['Could not load the session.', '?session=trakai-race', { match: '/boats', kind: 'html' }],
  ['Could not load the tracks.', '?session=trakai-race', { match: '/window', kind: 'status' }],
  ['Could not load the session.', '', { match: '/sessions', kind: 'status' }],
  [
    'No connection — a replay needs the network to load its session. Try again when you are back online.',
    '',
    offline,
  ],
  [
    'This browser cannot draw in 3D (WebGL is missing or switched off), and the replay needs it.',
    '',
    withoutWebGl,
  ],
])('"%s"', async (line, address, trouble) => {
  const { page } = await newPage(browser);
  // Either kind of trouble has to be in place before goto, because the messages come from the
  // first load.
  if (typeof trouble === 'function') await trouble(page);
  else if (trouble) {
    await fetch(`${site.url}v1/_faults`, { method: 'POST', body: JSON.stringify(trouble) });
  }
  await page.goto(site.url + address);
  await page.getByText(line, { exact: true }).waitFor();
});

test('a share link shows its session, made-up names in the page’s language, and no way out', async () => {
  const { page } = await newPage(browser, { viewport: SMALL });
  const tokens = new Set<string | undefined>();
  page.on('request', (request) => {
    // A request without the header adds undefined to the set. The single entry expected below
    // therefore shows that each session request carried the share token, even though the viewer
    // has a sign-in token stored.
    if (request.url().includes('/v1/sessions/')) tokens.add(request.headers()['x-share-token']);
  });
  await page.addInitScript(() => localStorage.setItem('brisvane.utok', 'signed-in'));
  await page.goto(`${site.url}?share=share-sample-masked&view=3d`);
  await isDrawn(page);
  expect([...tokens]).toEqual(['share-sample-masked']);
  expect(await page.locator('#foot a:visible').count()).toBe(0);
  await page.getByText('Shared by Sample Coach, BRISVANE').waitFor();

  const name = page.locator('#t-name');
  const english = await name.textContent();
  await page.evaluate(() => setI18nLang!('lt'));
  const lithuanian = await name.textContent();
  expect(lithuanian).not.toBe(english);
  // The panel and the label over the water must change language together, so the label is compared
  // with the panel's new text.
  expect(await page.locator('.lbl.me b').textContent()).toBe(lithuanian);
});

test('on a phone every control has room for a finger, and nothing lies on anything else', async () => {
  const { page } = await openReplay('?session=trakai-live&view=3d', PHONE);
  await page.touchscreen.tap(...(await middleOf(page, '[data-seat="bow"]')));
  expect((await look(page)).seat).toBe('bow');

  // Buttons of zero width are not displayed and are skipped. A button of 39 × 50 px is reported,
  // one of 40 × 44 px is not. The box goes through toJSON because spreading a DOMRect copies none
  // of its values.
  const small = await page.evaluate(() =>
    [...document.querySelectorAll('button')]
      .map((button) => ({ text: button.textContent, ...button.getBoundingClientRect().toJSON() }))
      .filter(({ width, height }) => width && (width < 40 || height < 44)),
  );
  expect(small).toEqual([]);
  // The first seconds' words pass by themselves.
  await page.locator('#help').waitFor({ state: 'hidden' });
  for (const [width, height] of HELD) {
    await page.setViewportSize({ width, height });
    for (const mode of ['2d', '3d']) {
      await page.touchscreen.tap(...(await middleOf(page, `[data-mode="${mode}"]`)));
      // Width and mode stand on both sides so that a failure tells in which layout the overlap
      // occurred.
      expect([width, mode, await page.evaluate(overlaps)]).toEqual([width, mode, []]);
    }
  }
});

/** Phones upright and on their sides; browsers take a part of the height. */
const HELD = [
  [390, 844],
  [360, 560],
  [667, 331],
  [740, 390],
  [844, 390],
] as const;

function overlaps(): string[] {
  const shown = [...document.querySelectorAll('#top > *, #help, #nav, #bottom > *, #timeline button, #track')]
    .filter((one) => one.clientHeight)
    .map((one) => ({ one, box: one.getBoundingClientRect() }));
  // Each element is compared only with later ones, so a pair is named once. Elements inside one
  // another are left out, and boxes must share more than 1 px both ways: with a right edge at 100,
  // a neighbour starting at 99 passes and one starting at 98 is reported.
  return shown.flatMap(({ one, box }, i) =>
    shown
      .slice(i + 1)
      .filter(({ one: other }) => !one.contains(other) && !other.contains(one))
      .filter(
        ({ box: { left, right, top, bottom } }) =>
          left < box.right - 1 && right > box.left + 1 && top < box.bottom - 1 && bottom > box.top + 1,
      )
      .map(({ one: other }) => `${one.id || one.textContent} and ${other.id || other.textContent}`),
  );
}

async function middleOf(page: Page, selector: string): Promise<[number, number]> {
  // boundingBox gives null for an element that is not visible, and taking it apart then throws,
  // which fails the test at the tap.
  const { x, y, width, height } = (await page.locator(selector).boundingBox())!;
  return [x + width / 2, y + height / 2];
}

test('a boat that is nowhere right now is one tap from where it is seen next', async () => {
  const { page } = await openReplay('?session=trakai-race&boat=pol-2041&t=1783784900000');
  // At the time in the address the boat has no position, so the page offers the next one. After
  // the click the notice must go and the boat must be visible.
  await page.locator('#nopos').getByText('next').click();
  await page.locator('#nopos').waitFor({ state: 'hidden' });
  expect(await page.evaluate(() => __replayhub.fleet.get('pol-2041')!.visible)).toBe(true);
});
