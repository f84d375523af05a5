/*
 * Tests the race's touch controls on their own, without a server and without 3D. One bundle of
 * `rail.page.ts` and one text of markup and styles are made for all tests; each test then gets a
 * new page with them, on which `start` begins a race and `frame` tells what the controls pass to
 * it. Problems on the page are checked after each test, so the tests do not do it themselves.
 */
import { readdirSync, readFileSync } from 'node:fs';
import type { Browser, CDPSession, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { newPage, openBrowser } from './browser';
import { pageScript } from './pagescript';

const PHONE = { width: 390, height: 844 };
const STYLES = 'pages/race/styles/';
/** A finger's width, px. */
const FINGER = 44;

let browser: Browser;
let script: string;
let markup: string;
beforeAll(async () => {
  browser = await openBrowser();
  const bundle = await pageScript('rail.page.ts');
  script = bundle.code;
  const styles = readdirSync(STYLES)
    .filter((name) => name !== 'fonts.css')
    .map((name) => readFileSync(STYLES + name, 'utf8'));
  // Without its scripts and links the page does not start the game or ask for files; the styles
  // are put in as text below. The `s` flag lets a match run over several lines.
  const page = readFileSync('pages/race/index.html', 'utf8').replace(/<script.*?<\/script>|<link.*?>/gs, '');
  markup = page.replace(
    '</head>',
    `<style>${[...styles, ...bundle.styles].join('\n')} #status { display: none }</style></head>`,
  );
});
afterAll(() => browser?.close());

let page: Page;
let problems: string[];
let cdp: CDPSession;
beforeEach(async () => {
  ({ page, problems } = await newPage(browser, { viewport: PHONE, isMobile: true, hasTouch: true }));
  // Any request is answered with the markup, so the address needs no server behind it.
  await page.route('**/*', (route) => route.fulfill({ contentType: 'text/html', body: markup }));
  cdp = await page.context().newCDPSession(page);
  await page.goto('http://rail.test/');
  // The order matters: loading a page drops the scripts of the one before, and `openRail` looks up
  // elements that must be there already.
  await page.addScriptTag({ content: script });
  await page.evaluate(() => {
    window.rail = window.openRail();
  });
});
afterEach(async () => {
  expect(problems).toEqual([]);
  await page.context().close();
});

const start = (cls: 'optimist' | 'ilca' | 'platu') => page.evaluate((id) => window.rail.start(id), cls);
const frame = (state = {}) => page.evaluate((it) => window.rail.frame(it), state);
/**
 * Empties the list as it reads it, so each call answers what was said since the last one.
 */
const heard = () => page.evaluate(() => window.rail.heard.splice(0));
const touch = (type: 'touchStart' | 'touchEnd', ...touchPoints: { id: number; x: number; y: number }[]) =>
  cdp.send('Input.dispatchTouchEvent', { type, touchPoints });

async function middleOf(selector: string) {
  const { x, y, width, height } = (await page.locator(selector).boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}

test('a boat full of water is bailed for as long as a finger is on the button', async () => {
  await start('optimist');
  expect(await page.locator('#rxAct button:visible').count()).toBe(0);
  await frame({ water: 0.6 });
  // Measured once while the button shows; the later touches use the same point.
  const bail = { id: 1, ...(await middleOf('#rxAct .bail')) };
  await touch('touchStart', bail);
  expect(await heard()).toContainEqual(expect.stringContaining('Scoop!'));
  expect(await frame()).toMatchObject({ bail: true });
  await touch('touchEnd');
  expect(await frame()).toMatchObject({ bail: false });

  // A call comes in.
  await touch('touchStart', bail);
  // The window loses the focus with the finger still down, and the bailing must end without a
  // `touchEnd`.
  await page.evaluate(() => window.dispatchEvent(new Event('blur')));
  expect(await frame()).toMatchObject({ bail: false });
  // Lifts the finger all the same, or the next `touchStart` would not be a new touch.
  await touch('touchEnd');

  // The boat is dry: the button goes from under the finger.
  await touch('touchStart', bail);
  await frame({ water: 0 });
  // The water is back and the finger was never lifted, yet the old touch must not go on bailing:
  // that takes a new one.
  expect(await frame({ water: 0.6 })).toMatchObject({ bail: false });
  await touch('touchEnd');
});

test('Space is the boat’s after "?" was clicked and closed, and presses it for who came by keyboard', async () => {
  await start('ilca');
  const isOpen = () => page.locator('#rxGloss').count();
  await page.click('#rxHelp');
  expect(await isOpen()).toBe(1);
  // Its own keys must not make the click forgotten.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Escape');
  expect(await page.evaluate(() => document.activeElement!.id)).toBe('rxHelp');
  // The focus is on the button, which Space would normally press. As it got there by a click, the
  // key is left to the boat and the help stays closed.
  await page.keyboard.press('Space');
  expect(await isOpen()).toBe(0);
  // Goes away and comes back by Tab, so the button now has its focus from the keyboard.
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Tab');
  // Opens, closes and opens again, which leaves one. If Space were still the boat's, there would
  // be none.
  for (const key of ['Space', 'Escape', 'Space']) await page.keyboard.press(key);
  expect(await isOpen()).toBe(1);
});

test('chips trim, call out, and give the keys back', async () => {
  await start('ilca');
  await page.tap('.board');
  await page.tap('.hail');
  await page.tap('#rxHails .room');
  expect(await heard()).toContain('me: Room!');
  expect(await page.locator('#rxHails').isVisible()).toBe(false);
  await page.locator('.depower input').fill('50');
  expect(await frame()).toMatchObject({ board: true, depower: 0.5 });
  // The slider had the focus last, and the key must reach the boat nevertheless. It adds a
  // quarter, from 50 to 75.
  await page.keyboard.press('KeyX');
  // The slider takes its new value from the race when a frame is drawn, not at the key press.
  await frame();
  expect(await page.locator('.depower input').inputValue()).toBe('75');
});

test.each([PHONE, { width: 844, height: 390 }, { width: 1280, height: 800 }])(
  'every control has room for a finger beside the boat at $width x $height',
  async (size) => {
    await page.setViewportSize(size);
    for (const cls of ['optimist', 'ilca', 'platu'] as const) {
      await start(cls);
      // The order counts: the second round opens the hails on top of what the first one has
      // measured.
      for (const step of ['closed', 'hailing']) {
        if (step === 'hailing') await page.tap('#rxBar .hail');
        const boxes = await page.evaluate(() =>
          [...document.querySelectorAll<HTMLElement>('#rxBar .rx-chip, #hud, #steerPad')]
            .filter((element) => element.offsetWidth)
            .map((element) => {
              const { left, top, right, bottom } = element.getBoundingClientRect();
              return { name: element.className || element.id, left, top, right, bottom };
            }),
        );
        // Guards against a selector that matches nothing, with which the checks below would all
        // pass.
        expect(boxes.length).toBeGreaterThan(4);
        // Where the chase camera shows the player's boat.
        const boat = { left: 0.5 * size.width - 50, right: 0.5 * size.width + 50, top: 0.48 * size.height };
        // On a screen of 390 x 844 the boat's columns are 145 to 245 and its top is 405. A control
        // there is bad if it reaches below 405 and begins above 549; one that begins at 560 is
        // fine. `i < j` looks at each pair once and keeps a box from overlapping itself.
        const bad = boxes.filter(
          (one, i) =>
            one.right - one.left < FINGER ||
            one.bottom - one.top < FINGER - 0.01 ||
            (one.right > boat.left && one.bottom > boat.top && one.top < 0.65 * size.height) ||
            boxes.some(
              (other, j) =>
                i < j &&
                one.left < other.right &&
                other.left < one.right &&
                one.top < other.bottom &&
                other.top < one.bottom,
            ),
        );
        // The class and the step are compared along with the list only so that a failure shows
        // where it happened.
        expect([cls, step, bad]).toEqual([cls, step, []]);
      }
    }
  },
);
