import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage, PHONE } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

/** Polled by the clock: in software, frames may be seconds apart. */
const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });

async function openRace(options: object) {
  const { page, problems } = await newPage(browser, options);
  await page.goto(`${site.url}race/?go=1&ai=0&learn=0&lang=en`);
  await becomes(page, () => window.__race?.running && __race.race!.me.st.v > 0);
  return { page, problems };
}

/** Lets a computer sailor take the player's boat round the course in no time. */
const sailHome = (page: Page) =>
  page.evaluate(() => {
    const race = __race.race!;
    race.options.autopilot = 'hard';
    race.reset();
    while (race.me.p.finished === null && race.t < 900) race.step();
  });

const resultsCome = (page: Page) => becomes(page, () => !document.getElementById('results')!.hidden);

/** What the player opens, and the presses that end it. */
const DIALOGS: Record<string, { open: () => unknown; presses: string[] }> = {
  glossary: { open: () => __race.raceUi!.glossary(), presses: ['#rxGloss button'] },
  // Two taps, as a mark's name may hear them.
  'mark card, opened twice': {
    open() {
      __race.raceUi!.markCard();
      __race.raceUi!.markCard();
    },
    presses: ['#rxCard button >> nth=1'],
  },
  'signing in': {
    open() {
      __race.account!.on = true;
      __race.account!.open();
    },
    presses: ['#acctCard .close'],
  },
  'phone’s hints': {
    open() {
      localStorage.removeItem('ventrellorace.phoneHints.v1');
      __race.raceUi!.overlay!.open();
    },
    presses: ['text="Next"', 'text="Next"', 'text="Got it"'],
  },
};

/** What comes by itself, and a button on it. */
const SHEETS = { results: '#againBtn', pause: '#pauseCard .on', rooms: '#liveCard button', menu: '#goBtn' };

const ORDERS = Object.keys(DIALOGS).flatMap((dialog) => [
  [dialog, 'before'] as const,
  [dialog, 'after'] as const,
]);

test.each([
  ['mouse', { viewport: { width: 1000, height: 640 } }],
  ['fingers', PHONE],
])(
  'whatever sheet comes while something is read, %s can go on',
  { timeout: 300_000 },
  async (kind, options) => {
    const { page, problems } = await openRace(options);
    await sailHome(page);
    await resultsCome(page);
    await page.evaluate(() => {
      __race.sheets.hide();
      // The sheet of live rooms draws what it knows of them.
      Object.assign(__race, { rooms: { view: 'choose', note: '', typed: '' } });
    });
    const press = (selector: string) => {
      const button = page.locator(selector).first();
      return kind === 'mouse' ? button.click({ timeout: 10_000 }) : button.tap({ timeout: 10_000 });
    };
    /** Presses a button of a sheet, which hears it but does not act: that may end the race. */
    const reaches = async (selector: string) => {
      await page.evaluate((within) => {
        const hear = (event: Event) => {
          if (!(event.target as Element).closest(within)) return;
          event.stopImmediatePropagation();
          document.body.dataset['heard'] = within;
          window.removeEventListener('click', hear, { capture: true });
        };
        window.addEventListener('click', hear, { capture: true });
      }, selector);
      await press(selector);
      expect(await page.evaluate(() => document.body.dataset['heard'])).toBe(selector);
    };
    const showSheet = (name: string) => page.evaluate((sheet) => __race.sheets.show(sheet as 'menu'), name);

    for (const [dialog, order] of ORDERS) {
      for (const [sheet, button] of Object.entries(SHEETS)) {
        const { open, presses } = DIALOGS[dialog]!;
        if (order === 'after') await showSheet(sheet);
        await page.evaluate(open);
        await page.locator(presses[0]!).first().waitFor();
        if (order === 'before') await showSheet(sheet);
        // Added while both are open.
        await page.evaluate(() =>
          document.body.append(Object.assign(document.createElement('a'), { id: 'late' })),
        );
        for (const selector of presses) await press(selector);
        await reaches(button);
        expect(await page.evaluate(() => document.activeElement!.closest('.sheet') !== null)).toBe(true);
        await page.evaluate(() => {
          __race.sheets.hide();
          __race.raceUi!.overlay!.close();
          __race.input.enabled = true;
        });
        const left = await page.evaluate(() => {
          document.getElementById('late')!.remove();
          return document.querySelectorAll('body > [inert]').length;
        });
        expect([dialog, order, sheet, left]).toEqual([dialog, order, sheet, 0]);
        await reaches('#camBtn');
      }
    }
    expect(problems).toEqual([]);
  },
);

test('who reads while finishing, or while the picture is lost, finds the sheet afterwards', async () => {
  const { page, problems } = await openRace({ viewport: { width: 1000, height: 640 } });
  const help = page.locator('#rxHelp');
  const close = page.locator('#rxGloss button');
  await help.click();
  await page.evaluate(() => __race.world!.view.renderer.forceContextLoss());
  await becomes(page, () => __race.paused && !document.getElementById('pause')!.hidden);
  await close.click();
  await page.evaluate(() => __race.world!.view.renderer.forceContextRestore());
  await page.getByRole('button', { name: 'Back to the race' }).click();
  await becomes(page, () => !__race.paused);

  await help.click();
  await sailHome(page);
  await resultsCome(page);
  await page.keyboard.press('Escape');
  const before = await page.evaluateHandle(() => __race.race);
  await page.locator('#againBtn').click();
  await page.waitForFunction((former) => __race.running && __race.race !== former, before, { polling: 50 });
  expect(problems).toEqual([]);
});

test('a load screen takes every press, and gives the page back', async () => {
  const { page } = await openRace({ viewport: { width: 1000, height: 640 } });
  await page.evaluate(() => {
    __race.raceUi!.glossary();
    __race.loadScreen.show('Wait');
  });
  const { x, y, width, height } = (await page.locator('#rxGloss button').boundingBox())!;
  await page.mouse.click(x + width / 2, y + height / 2);
  await page.keyboard.press('Enter');
  expect(await page.locator('#rxGloss').count()).toBe(1);
  await page.evaluate(() => __race.loadScreen.hide());
  // The focus is in the card again, too.
  await page.keyboard.press('Escape');
  expect(await page.locator('#rxGloss').count()).toBe(0);
  await page.locator('#camBtn').click();
});
