import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { newPage, PHONE } from './browser';
import { browser, openSite, site } from './opensite';

openSite({ sharesPages: true });

/** Polled by the clock: in software, frames may be seconds apart. */
const becomes = (condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 50, timeout: 60_000 });

/** One race for all tests, as opening it takes longest. Each leaves the page free. */
let page: Page;
let problems: string[];
beforeAll(async () => {
  ({ page, problems } = await newPage(browser, PHONE));
  await page.goto(`${site.url}race/?go=1&ai=0&learn=0&lang=en`);
  await becomes(() => window.__race?.running && __race.race!.me.st.v > 0);
});

/** Lets a computer sailor take the player's boat round the course in no time. */
async function sailHome() {
  await page.evaluate(() => {
    const race = __race.race!;
    race.options.autopilot = 'hard';
    race.reset();
    while (race.me.p.finished === null && race.t < 900) race.step();
  });
  await becomes(() => !document.getElementById('results')!.hidden);
}

test('a load screen takes every press, and gives the page back', async () => {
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

test('who reads while finishing, or while the picture is lost, finds the sheet afterwards', async () => {
  const help = page.locator('#rxHelp');
  await help.tap();
  await page.evaluate(() => __race.world!.view.renderer.forceContextLoss());
  await becomes(() => __race.paused && !document.getElementById('pause')!.hidden);
  await page.locator('#rxGloss button').tap();
  await page.evaluate(() => __race.world!.view.renderer.forceContextRestore());
  await page.getByRole('button', { name: 'Back to the race' }).tap();
  await becomes(() => !__race.paused);

  await help.tap();
  await sailHome();
  await page.keyboard.press('Escape');
  const before = await page.evaluateHandle(() => __race.race);
  await page.locator('#againBtn').tap();
  await page.waitForFunction((former) => __race.running && __race.race !== former, before, { polling: 50 });
});

test('whatever is read and whatever sheet comes, before or after, both can be used', async () => {
  // During a race, nobody is told about marks.
  await sailHome();
  const states = await page.evaluate(async () => {
    const { sheets, raceUi, account, input } = __race;
    // The sheet of live rooms draws what it knows of them.
    Object.assign(__race, { rooms: { view: 'choose', note: '', typed: '' } });
    account!.on = true;
    /** What the player opens, and the presses that end it. */
    const dialogs: Record<string, { open: () => unknown; presses: string[] }> = {
      glossary: { open: () => raceUi!.glossary(), presses: ['#rxGloss button'] },
      // Two taps, as a mark's name may hear them.
      'mark card, opened twice': {
        open() {
          raceUi!.markCard();
          raceUi!.markCard();
        },
        presses: ['#rxCard button:last-child'],
      },
      'signing in': { open: () => account!.open(), presses: ['#acctCard .close'] },
      'phone’s hints': {
        open() {
          localStorage.removeItem('ventrellorace.phoneHints.v1');
          raceUi!.overlay!.open();
        },
        presses: Array(3).fill('.ph-hint button'),
      },
    };
    /** What comes by itself, and a button on it. */
    const buttons = {
      results: '#againBtn',
      pause: '#pauseCard .on',
      rooms: '#liveCard button',
      menu: '#goBtn',
    };

    /** A button, if a press in its middle gets there: what is inert or covered has none. */
    function reach(selector: string): HTMLElement | null {
      const button = document.querySelector<HTMLElement>(selector);
      button?.scrollIntoView({ block: 'center' });
      const { left, top, width, height } = button?.getBoundingClientRect() ?? new DOMRect();
      const hit = document.elementFromPoint(left + width / 2, top + height / 2);
      return button?.contains(hit) ? button : null;
    }

    const seen: Record<string, string[]> = {};
    for (const [dialog, { open, presses }] of Object.entries(dialogs)) {
      for (const [sheet, button] of Object.entries(buttons)) {
        for (const order of ['before', 'after']) {
          const dead: string[] = [];
          seen[`${dialog} ${order} ${sheet}`] = dead;
          const expectReach = (selector: string) => {
            const found = reach(selector);
            if (!found) dead.push(selector);
            return found;
          };
          const name = sheet as 'menu';
          sheets.hide();
          if (order === 'after') await sheets.show(name);
          open();
          // Signing in has a script of its own.
          while (!document.querySelector(presses[0]!)) await new Promise((done) => setTimeout(done, 10));
          if (order === 'before') await sheets.show(name);
          // Come while both are open: one of the page's own, and one that a browser's extension lays over everything.
          const late = document.createElement('a');
          const over = document.createElement('button');
          over.id = 'over';
          over.style.cssText = 'position: fixed; z-index: 9999; top: 0; left: 0; width: 9px; height: 9px';
          document.body.append(late, over);
          await Promise.resolve();
          if (!late.inert) dead.push('late');
          expectReach('#over');
          for (const selector of presses) expectReach(selector)?.click();
          expectReach(button);
          if (!document.activeElement!.closest('.sheet')) dead.push('focus');
          late.remove();
          over.remove();
          sheets.hide();
          raceUi!.overlay!.close();
          input.enabled = true;
          expectReach('#camBtn');
          if (document.querySelector('body > [inert]')) dead.push('page');
        }
      }
    }
    return seen;
  });
  expect(Object.entries(states).filter(([, dead]) => dead.length)).toEqual([]);
  expect(Object.keys(states)).toHaveLength(32);
  expect(problems).toEqual([]);
});
