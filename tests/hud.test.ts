/*
 * Sends raw touch, pen and key events to a small page that holds only the race controls, and
 * checks what the controls make of them. Each test gets a fresh page, where the bundled script is
 * added and `openHud` leaves its result on `window.hud`. The positions in the tests follow from
 * the fixed sizes in the markup and the phone's 390 x 780 window. After each test the page's
 * collected problems must be empty too.
 */
import type { Browser, CDPSession, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { newPage, openBrowser } from './browser';
import { pageScript } from './pagescript';

const PHONE = { width: 390, height: 780 };
const MARKUP = `<!doctype html><meta name="viewport" content="width=device-width">
<style>
  body { margin: 0; touch-action: none }
  body > * { position: fixed; box-sizing: border-box }
  #touch { inset: 0 }
  #steerPad { left: 10px; bottom: 10px; width: 160px; height: 70px }
  #sheetPad { right: 10px; bottom: 10px; width: 70px; height: 200px }
  #hikeBtn { right: 90px; bottom: 10px; width: 60px; height: 60px }
  #chip { right: 10px; top: 10px; width: 80px; height: 48px }
  #hud { left: 8px; top: 70px; width: 180px; height: 120px }
</style>
<div id="touch"></div><div id="steerPad"></div><div id="sheetPad"></div>
<button id="hikeBtn">Hike</button><button id="chip">Spinnaker</button>
<div id="hud"><button id="help">?</button></div>
<input id="slider" type="range">`;

let browser: Browser;
let script: string;
beforeAll(async () => {
  browser = await openBrowser();
  script = (await pageScript('hud.page.ts')).code;
});
// The question mark matters when the browser could not be opened: `browser` is still unset then.
afterAll(() => browser?.close());

let page: Page;
let problems: string[];
let cdp: CDPSession;
beforeEach(async () => {
  ({ page, problems } = await newPage(browser, { viewport: PHONE, isMobile: true, hasTouch: true }));
  // Answers every request with the markup, so the made-up host needs no server. The page still has
  // a real origin, which gives it the storage that the card's place is kept in. This has to be set
  // before the first `goto`.
  await page.route('**/*', (route) => route.fulfill({ contentType: 'text/html', body: MARKUP }));
  cdp = await page.context().newCDPSession(page);
  await openPage();
});
afterEach(async () => {
  expect(problems).toEqual([]);
  await page.context().close();
});

/**
 * Opening again within a test loads the page anew in the same browser context, so stored values
 * stay while everything in memory starts over.
 */
async function openPage() {
  await page.goto('http://hud.test/');
  await page.addScriptTag({ content: script });
  await page.evaluate(() => {
    window.hud = window.openHud();
  });
}

type Finger = [id: number, x: number, y: number];

const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...fingers: Finger[]) =>
  cdp.send('Input.dispatchTouchEvent', { type, touchPoints: fingers.map(([id, x, y]) => ({ id, x, y })) });
const land = (...fingers: Finger[]) => touch('touchStart', ...fingers);
const move = (...fingers: Finger[]) => touch('touchMove', ...fingers);
const lift = (...fingers: Finger[]) => touch('touchEnd', ...fingers);
const wait = (ms: number) => page.waitForTimeout(ms);
/** What the next frame gets. */
const controls = () => page.evaluate(() => ({ ...window.hud.input.update(0, 0) }));
/**
 * `splice(0)` empties the list as it reads it, so each call tells only what came since the last
 * one.
 */
const heard = () => page.evaluate(() => window.hud.heard.splice(0));

test('one thumb steers, the other sheets and taps buttons', async () => {
  await land([0, 100, 400]);
  // The pause keeps the second finger from counting as landing together with the first, which
  // would turn the view instead of sheeting.
  await wait(400);
  await land([1, 300, 400]);
  // The steering thumb goes 60 px to the right. Full helm takes 55 px, as the long press test
  // shows, so the rudder stops at 1.
  await move([0, 160, 400], [1, 300, 300]);
  expect(await controls()).toMatchObject({ rudder: 1, sheet: expect.closeTo(0.9) });
  // Lifting the sheet finger leaves the sheet where it was, whereas lifting the steering thumb at
  // the end brings the rudder back to 0.
  await lift([1, 300, 300]);
  expect(await controls()).toMatchObject({ rudder: 1, sheet: expect.closeTo(0.9) });
  await land([1, 350, 30]);
  await lift([1, 350, 30]);
  await expect.poll(heard).toEqual(['click']);
  await lift([0, 160, 400]);
  expect(await controls()).toMatchObject({ rudder: 0 });
});

test('two fingers that land together turn and zoom the view', async () => {
  await land([0, 100, 400], [1, 200, 400]);
  await heard();
  await move([0, 90, 400], [1, 290, 400]);
  expect((await controls()).rudder).toBe(0);
  const told = (await heard()) as [string, number][];
  const zoom = told.filter(([kind]) => kind === 'zoom').reduce((all, [, factor]) => all * factor, 1);
  const look = told.filter(([kind]) => kind === 'look').reduce((sum, [, dx]) => sum + dx, 0);
  // The fingers go from 100 px apart to 200, so the zoom is 100 / 200 = 0.5. Their middle goes
  // from 150 to 190, so the view turns by 40. Multiplying the factors and adding up the steps
  // gives the same answer however many events the move is split into.
  expect([zoom, look]).toEqual([expect.closeTo(0.5), expect.closeTo(40)]);
});

test('a long press keeps hold of the pads', async () => {
  await land([0, 40, 735]);
  await wait(1200);
  // The pad spans 10 to 170 px, so its middle is at 90. The finger at 40 is 50 px to the left of
  // it, out of 55 for full helm.
  expect((await controls()).rudder).toBeCloseTo(-50 / 55);
  await lift([0, 40, 735]);
  expect((await controls()).rudder).toBe(0);
});

test.each<[string, () => Promise<unknown>]>([
  ['the system takes the finger', () => touch('touchCancel')],
  ['a call comes in', () => page.evaluate(() => window.dispatchEvent(new Event('blur')))],
  [
    'the phone is turned',
    () =>
      cdp.send('Emulation.setDeviceMetricsOverride', {
        width: PHONE.height,
        height: PHONE.width,
        deviceScaleFactor: 1,
        mobile: true,
        screenOrientation: { type: 'landscapePrimary', angle: 90 },
      }),
  ],
  [
    'the capture is lost',
    async () => {
      await page.evaluate(() => {
        const layer = document.getElementById('touch')!;
        // The browser chooses the pointer's id, so the test tries 0 to 8 and releases whichever is
        // captured.
        for (let id = 0; id < 9; id++) if (layer.hasPointerCapture(id)) layer.releasePointerCapture(id);
      });
      // A released capture is only reported with the pointer's next event, so the finger moves by
      // a single pixel.
      await move([0, 161, 400]);
    },
  ],
])('no helm is left over when %s', async (_, happen) => {
  await land([0, 100, 400]);
  await move([0, 160, 400]);
  expect((await controls()).rudder).toBe(1);
  await happen();
  // Asked repeatedly, because the page may hear of the change a little after `happen` has
  // returned.
  await expect.poll(async () => (await controls()).rudder).toBe(0);
});

test('a pen steers, and hovering does not', async () => {
  const pen = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', x: number, buttons: number) =>
    cdp.send('Input.dispatchMouseEvent', {
      type,
      x,
      y: 400,
      button: buttons ? 'left' : 'none',
      buttons,
      pointerType: 'pen',
    });
  await pen('mouseMoved', 60, 0);
  await pen('mousePressed', 100, 1);
  await pen('mouseMoved', 160, 1);
  expect((await controls()).rudder).toBe(1);
  // No release is sent: the pen simply moves on with no button down, and that alone must end the
  // steering.
  await pen('mouseMoved', 170, 0);
  expect((await controls()).rudder).toBe(0);
});

test('keys work from the first touch of the water, and are let go of wherever that happens', async () => {
  await page.focus('#slider');
  // While the slider has the focus, a key belongs to it and the game must hear nothing.
  await page.keyboard.press('KeyC');
  expect(await heard()).toEqual([]);
  await page.mouse.click(100, 400);
  await page.keyboard.press('KeyC');
  await page.keyboard.down('ArrowLeft');
  // A second `down` without an `up` is sent as a repeat, as when a key is held. Space is pressed
  // the same way and must be heard as `spin` just once.
  await page.keyboard.down('ArrowLeft');
  await page.keyboard.down('Space');
  await page.keyboard.down('Space');
  expect(await heard()).toEqual(['cam', 'spin']);
  const steered = () => page.evaluate(() => window.hud.input.update(0.1, 0).rudder);
  expect(await steered()).toBeLessThan(0);
  await page.evaluate(() => {
    window.hud.input.enabled = false;
  });
  // The key is let go while input is switched off. That must still be noticed, or the helm would
  // stay over.
  await page.keyboard.up('ArrowLeft');
  await page.keyboard.press('KeyC');
  await page.keyboard.press('Enter');
  // `KeyC` goes unheard while input is off, but Enter gets through. The rudder may lie between
  // -0.14 and -0.04, as one digit of precision allows 0.05 either way.
  expect([await heard(), await steered()]).toEqual([['enter'], expect.closeTo(-0.09, 1)]);
});

test('the card is dragged, comes back where it was left, and goes home by a double tap', async () => {
  const corner = () =>
    page.evaluate(() => {
      const { left, top } = window.hud.card.rect();
      return [left, top];
    });
  await land([0, 100, 150]);
  // Five pixels are still a tap, so the card stays. Once it is dragged, the whole way from the
  // landing point counts: 8 + 100 = 108 and 70 + 200 = 270.
  await move([0, 105, 150]);
  expect(await corner()).toEqual([8, 70]);
  await move([0, 200, 350]);
  await lift([0, 200, 350]);
  expect([await corner(), await heard()]).toEqual([[108, 270], ['dragged']]);

  await openPage();
  expect(await corner()).toEqual([108, 270]);
  // Turned, the phone has less room below the top bar.
  await page.setViewportSize({ width: 780, height: 390 });
  // The place is kept as a share of the window: 108 of 390 px becomes 216 of 780, and 270 of 780
  // becomes 135 of 390.
  await expect.poll(corner).toEqual([216, 135]);
  await page.evaluate(() => {
    document.getElementById('hud')!.style.height = '300px';
  });
  // At 300 px high the card would reach below the window's 390 px. It moves up to 86, which leaves
  // 4 px under it.
  await expect.poll(corner).toEqual([216, 86]);

  for (let taps = 0; taps < 2; taps++) {
    await land([0, 300, 200]);
    await lift([0, 300, 200]);
  }
  expect([await heard(), await corner()]).toEqual([
    ['tap', 'reset'],
    [8, 70],
  ]);
  // Going home must be remembered as well, so the old place does not return with a new page.
  await openPage();
  expect(await page.evaluate(() => window.hud.card.moved)).toBe(false);
});
