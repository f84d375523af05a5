/*
 * Drives the replay's flat map in a browser and checks what touch, double clicks and failing
 * panels do to it. Tests that need a still map begin with `openMap`, which stops the clock and
 * waits until the view has settled, so that two calls of `look` differ by what was done between
 * them. Input goes in through the browser's own touch, mouse and keyboard, while the results are
 * read from the page's global `__replayhub`.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { atRest } from './atrest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

// Has to run while the file loads, because it registers the hooks. `site` and `browser` are filled
// in by `beforeAll`, so they can be read inside a test but not out here.
openSite();

/** Polled by the clock: in software, frames may be seconds apart. */
const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });

/** The map, standing still. */
async function openMap(options = {}) {
  // The options come last: a test can add `hasTouch` or put another viewport in place of this one.
  const { page, problems } = await newPage(browser, { viewport: { width: 600, height: 700 }, ...options });
  await page.goto(`${site.url}?session=trakai-race&view=2d&t=1783784400000`);
  // The `in` check goes first, as the bare name would throw until the page's script has made it.
  // More than one hit means that there is a boat besides the viewer's for `otherBoat` to find.
  await becomes(page, () => '__replayhub' in window && __replayhub.map2d.hits.length > 1);
  // With the clock running, a boat would sail away from the point that `otherBoat` answers before
  // the pointer gets there.
  await page.keyboard.press('Space');
  await becomes(page, () => !__replayhub.clock.playing);
  // The panels that come after the first picture move the map into the room that they leave.
  await atRest(page);
  await becomes(page, () => __replayhub.stats.idle);
  return { page, problems };
}

const look = (page: Page) =>
  page.evaluate(() => {
    // What comes back from the page is a copy, so an earlier look keeps its numbers while the map
    // moves on.
    const { cx, cz, mpp, follow } = __replayhub.map2d;
    return { cx, cz, mpp, follow, my: __replayhub.my.id };
  });

/** Another boat than the viewer's, in open water on the screen. */
const otherBoat = (page: Page) =>
  page.evaluate(() => {
    const { map2d, my } = __replayhub;
    // A hit may lie under a panel, where the canvas would not get the pointer, or under the
    // viewer's own boat, which would be picked in its place.
    const isFree = ({ x, y }: { x: number; y: number }) =>
      document.elementFromPoint(x, y)?.id === 'gl' && map2d.boatAt(x, y) !== my.id;
    const { x, y } = map2d.hits.find((hit) => hit.id !== my.id && isFree(hit))!;
    // The id is what the map finds at this point, not the id of the hit: where boats overlap, the
    // two can differ. If no boat is free, taking `x` and `y` from undefined throws and the test
    // stops here.
    return { id: map2d.boatAt(x, y), x, y };
  });

test('a pinch keeps what is under the fingers, and a drag picks no boat', async () => {
  const { page, problems } = await openMap({ hasTouch: true });
  // Playwright's own touchscreen can only tap, so drags and pinches are sent over the DevTools
  // protocol.
  const session = await page.context().newCDPSession(page);
  // Each call names the fingers that are on the screen from then on; `touchEnd` therefore comes
  // without points.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: [number, number][]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: points.map(([x, y]) => ({ x, y })) });

  const boat = await otherBoat(page);
  const before = await look(page);
  await touch('touchStart', [boat.x, boat.y]);
  // The drag starts on the boat itself, where it could be taken for a tap. Pulled 36 px to the
  // right, the map has a centre further left, hence the smaller `cx` below.
  for (const way of [6, 12, 24, 36]) await touch('touchMove', [boat.x + way, boat.y]);
  await touch('touchEnd');
  const dragged = await look(page);
  expect(dragged).toMatchObject({ my: before.my, follow: false });
  expect(dragged.cx).toBeLessThan(before.cx);

  // The point between the fingers is 50 px right of the map's middle.
  const under = ({ cx, cz, mpp }: typeof before) => [cx + 50 * mpp, cz];
  await touch('touchStart', [330, 350], [370, 350]);
  // The fingers go from 40 px apart to 120 px, so a pixel covers a third of the metres. Their
  // middle stays at 350 in a map 600 wide, so nothing but the zoom may move the centre.
  for (const half of [30, 40, 60]) await touch('touchMove', [350 - half, 350], [350 + half, 350]);
  await touch('touchEnd');
  const pinched = await look(page);
  expect(pinched.mpp).toBeCloseTo(dragged.mpp / 3, 3);
  expect(under(pinched)[0]).toBeCloseTo(under(dragged)[0]!, 1);
  expect(under(pinched)[1]).toBeCloseTo(under(dragged)[1]!, 1);
  expect(problems).toEqual([]);
});

test('a double click on a boat is about that boat; on open water it zooms', async () => {
  const { page } = await openMap();
  const boat = await otherBoat(page);
  const before = await look(page);
  await page.evaluate(() => {
    const opened: string[] = [];
    // The list stays on the window because a later `evaluate` has to read it; a local variable
    // would be gone by then.
    Object.assign(window, { opened });
    __replayhub.components.add('listener', { boatOpened: (id) => void opened.push(id) });
  });
  await page.mouse.dblclick(boat.x, boat.y);
  const after = await look(page);
  // The zoom must be exactly what it was: the double click belongs either to the boat or to the
  // water, not to both.
  expect(after).toMatchObject({ my: boat.id, mpp: before.mpp });
  // A list with one id also proves that two clicks open the boat once, not twice.
  expect(await page.evaluate(() => (window as unknown as { opened: string[] }).opened)).toEqual([boat.id]);
  // The boat's card lies over the water, and the next tap would only close it.
  await page.keyboard.press('Escape');

  // Tries points 20 px apart until one has neither a boat nor a track near it, since either could
  // take the double click for itself.
  const water = await page.evaluate(() => {
    const { map2d } = __replayhub;
    for (let y = 120; y < 300; y += 20) {
      for (let x = 20; x < 580; x += 20)
        if (!map2d.boatAt(x, y) && !map2d.pickTrack(x, y, __replayhub.clock.t, 40)) return { x, y };
    }
    throw new Error('The map is full of boats.');
  });
  await page.mouse.dblclick(water.x, water.y);
  // One step of zoom divides by 1.6: 8 would become 5. `before` still serves, as the double click
  // on the boat left the zoom alone.
  expect((await look(page)).mpp).toBeCloseTo(before.mpp / 1.6, 5);
});

test('a panel that cannot be made is reported, and the replay plays without it', async () => {
  const { page, problems } = await newPage(browser, { viewport: { width: 600, height: 700 } });
  await page.route(`${site.url}?*`, async (route) => {
    const response = await route.fetch();
    // Only the id goes, the element stays: whoever looks it up by that id finds nothing, while the
    // rest of the page is as it was served.
    await route.fulfill({ response, body: (await response.text()).replace('id="nopos"', '') });
  });
  await page.goto(`${site.url}?session=trakai-race&view=2d`);
  await becomes(
    page,
    () =>
      '__replayhub' in window &&
      __replayhub.stats.frames > 2 &&
      __replayhub.clock.playing &&
      !!__replayhub.settings,
  );
  // The whole list is compared, so a second message of any kind fails the test as well.
  expect(problems).toEqual([expect.stringContaining('goes on without no-position line')]);
});

test('one broken panel is reported once, and the others go on', async () => {
  const { page, problems } = await openMap();
  await page.evaluate(() => {
    const fail = () => {
      throw new Error('broken');
    };
    __replayhub.components.add('broken', { draw: fail, show: fail, relang: fail }, 0);
    // `openMap` left the clock stopped. It has to run again, both for the frames counted next and
    // for the check that the replay still plays after the change to 3D.
    __replayhub.timeline.toggle();
  });
  const frames = await page.evaluate(() => __replayhub.stats.frames);
  await page.waitForFunction((from) => __replayhub.stats.frames > from + 3, frames, { polling: 50 });
  await page.locator('[data-mode="3d"]').click();
  await becomes(page, () => __replayhub.mode === '3d' && __replayhub.clock.playing);
  // More than three frames and a change of mode have passed by now; a message for each failing
  // frame would make the list longer than this.
  expect(problems).toHaveLength(2);
});
