/*
 * Puts two browser pages into one room on a real site and follows them from the room code to the
 * results. One page makes the room and the other enters by its address, then each waits until it
 * has seen the other's boat. A finish is planted on the guest's page, so the test need not wait
 * for a whole race. Both pages must end without collected problems.
 */
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Game } from '#race/game/game';
import { newPage, openBrowser, type Site, startSite } from './browser';

declare const __race: Game;

let site: Site;
let browser: Browser;
beforeAll(async () => {
  // The two starts do not depend on each other, so they run side by side.
  [site, browser] = await Promise.all([startSite(), openBrowser()]);
});
// Either may be unset if its start failed, and closing must not hide that first error.
afterAll(() => Promise.all([site?.close(), browser?.close()]));

const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 100, timeout: 90_000 });

async function player(sail: string, address = '') {
  const opened = await newPage(browser, { viewport: { width: 420, height: 500 } });
  await opened.page.addInitScript((number) => {
    const prefs = { seen: true, learned: true, ai: 1, layers: [], phone: false, sail: number };
    localStorage.setItem('ventrellorace.prefs.v1', JSON.stringify(prefs));
  }, sail);
  await opened.page.goto(`${site.url}race/${address}`);
  return opened;
}

test('two players meet by a code, race each other and hear how it ended', async () => {
  const { page: host, problems } = await player('11');
  await host.getByRole('button', { name: 'Race friends' }).click();
  const field = host.getByLabel('Room code');
  await field.fill('a-bc de1');
  // The field raises letters to capitals and drops the dash, the space, B and 1. That leaves four
  // characters, too few to join; the 3 typed below makes the fifth.
  expect(await field.inputValue()).toBe('ACDE');
  expect(await host.getByRole('button', { name: 'Join' }).isDisabled()).toBe(true);
  await field.press('End');
  await field.pressSequentially('3');
  await field.press('Enter');
  await host.getByText('No room with that code.').waitFor();
  await host.getByRole('button', { name: 'Make a room' }).click();
  const code = await host.locator('#roomCode').textContent();

  // The code goes into the address in small letters, so this also checks that case does not matter
  // there.
  const { page: guest, problems: guestProblems } = await player('22', `?room=${code!.toLowerCase()}`);
  await guest.getByText('Waiting for the room').waitFor();
  await host.getByText('22', { exact: true }).waitFor();
  await host.getByRole('button', { name: 'Start the race!' }).click();
  for (const page of [host, guest]) await becomes(page, () => __race.running && __race.race!.t > -25);
  // Each sees the other where it is, as far as a slow machine draws it in time.
  await becomes(guest, () => __race.race!.boats.some(({ sail, net }) => sail === '11' && net?.seen));
  await becomes(host, () => __race.race!.boats.some(({ sail, net }) => sail === '22' && net?.seen));

  await guest.evaluate(() => __race.rooms!.signal(7));
  await host.getByText('22: 👋 Hi!').waitFor();
  await host.evaluate(() => __race.toMenu());
  // When the host goes to the menu, its boat has to be marked as gone for the guest, while the
  // guest's own race runs on.
  await becomes(guest, () => __race.race!.boats.every(({ kind, gone }) => kind === 'player' || gone));

  // As if the player had come in without a start.
  await becomes(guest, () => __race.race!.t > 1);
  await guest.evaluate(() => {
    const race = __race.race!;
    const numbers = {
      time: 9,
      place: 1,
      n: 1,
      added: 0,
      tips: [],
      splits: [],
      vmgBest: 2,
      tacks: 0,
      tackLoss: 0,
    };
    // Only some of the result's fields are filled in, hence the cast. The finish is set before the
    // event is emitted, so listeners find both in place.
    race.result = { ...numbers, luff: 0, tight: 0, fouls: 0, unserved: 0 } as unknown as typeof race.result;
    race.me.p.finished = race.t;
    race.emit('finished', race.me);
  });
  await guest.getByText('Not counted').last().waitFor({ timeout: 60_000 });
  await guest.getByText('22 (You)').waitFor();
  expect([...problems, ...guestProblems]).toEqual([]);
});
