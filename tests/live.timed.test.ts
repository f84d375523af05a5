/*
 * Races real pages against each other through a room, including reloads, cut connections and a
 * whole race on a shared false clock. `player` opens a page with stored settings and lets a test
 * prepare it before it loads, which is needed for anything that must be there before the game's
 * own scripts. For the whole race, the test holds the time, and hands the same number to the relay
 * and to both pages with every leap. The last test sends one player through a line that can be
 * broken and mended.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Game } from '#race/game/game';
import type { Race } from '#race/sim/race';
import { BadLine } from './badline';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';
import { TestService } from './service';

declare const __race: Game;

openSite({ sharesPages: true });

const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(condition, undefined, { polling: 100, timeout: 90_000 });

async function player(sail: string, address = '', prepare = async (_: Page) => {}, url = site.url) {
  const opened = await newPage(browser, { viewport: { width: 420, height: 500 } });
  await opened.page.addInitScript((number) => {
    const prefs = { seen: true, learned: true, ai: 1, layers: [], phone: false, sail: number };
    localStorage.setItem('ventrellorace.prefs.v1', JSON.stringify(prefs));
  }, sail);
  // Runs before `goto`, because init scripts and routes only act on pages that load after they
  // were set.
  await prepare(opened.page);
  await opened.page.goto(`${url}race/${address}`);
  return opened;
}

test.concurrent('two players meet by a code, race each other and hear how it ended', async () => {
  const { page: host, problems } = await player('11');
  await host.getByRole('button', { name: 'Race friends' }).click();
  const field = host.getByLabel('Room code');
  await field.fill('a-bc de1');
  expect(await field.inputValue()).toBe('ACDE');
  expect(await host.getByRole('button', { name: 'Join' }).isDisabled()).toBe(true);
  await field.press('End');
  await field.pressSequentially('3');
  await field.press('Enter');
  await host.getByText('No room with that code.').waitFor();
  await host.getByRole('button', { name: 'Make a room' }).click();
  const code = await host.locator('#roomCode').textContent();
  // While a player sends the code to friends, phones may reload the page or cut its connection.
  await host.reload();
  // The same code has to come back after the reload, so the room must have outlived its maker's
  // absence.
  await host.getByText(code!).waitFor();
  await host.evaluate(async () => {
    // The cast reaches down to the socket that carries the room, to cut it from within the page.
    const { live } = (__race.rooms as unknown as { quay: { live: { line: { socket: WebSocket } } } }).quay;
    const { socket } = live.line;
    await new Promise((done) => {
      // Listens before closing, so the event cannot be missed. Only once the socket is really
      // closed does the check for the code below say anything about a return.
      socket.addEventListener('close', done);
      socket.close();
    });
  });
  await host.getByText(code!).waitFor();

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
    race.result = { ...numbers, luff: 0, tight: 0, penDone: 0, unserved: 0 } as unknown as typeof race.result;
    race.me.p.finished = race.t;
    race.emit('finished', race.me);
  });
  await guest.getByText('Not counted').last().waitFor({ timeout: 60_000 });
  await guest.getByText('22 (You)').waitFor();
  expect([...problems, ...guestProblems]).toEqual([]);
});

/** A race in a room takes minutes. To save them, pages and relay share a clock that leaps so far with every frame. */
const LEAP_MS = 700;

declare let roomNow: number;

/** Stops a page's clock: from now on it is set from outside. */
function stopClock(): void {
  // Kept before it is replaced below, and bound, because the browser's function fails when called
  // without its window.
  const frame = requestAnimationFrame.bind(window);
  Object.assign(window, { roomNow: 0 });
  // Reads the variable anew at each call, so setting `roomNow` moves the time for everything that
  // asks `performance.now`.
  performance.now = () => roomNow;
  // Frames still come at the browser's own pace, but callbacks are told the false time instead of
  // the real one.
  window.requestAnimationFrame = (draw) => frame(() => draw(roomNow));
}

/** Sets the stopped clock, and waits for a frame, so that no page falls behind. True once the player reads the results. */
async function leapTo(now: number): Promise<boolean> {
  roomNow = now;
  // Callbacks asked for earlier in this page run before this one, so the game has drawn with the
  // new time when the wait ends.
  await new Promise(requestAnimationFrame);
  // Both are needed: the sheet can be open while the room's results are still to come.
  return __race.sheets.open === 'results' && __race.rooms!.race!.results !== null;
}

/** Lets one of the game's own sailors steer the player's boat, and saves the time that pictures take in software. */
function sailByItself(): void {
  const race = __race.race!;
  // A second race with the same options is built only to take its sailor. The race that is running
  // stays as it is, with its clock, boats and room.
  const { ai } = new (race.constructor as typeof Race)({ ...race.options, autopilot: 'hard' }).me;
  race.me.ai = ai;
  __race.world!.view.renderer.render = () => {};
}

test.concurrent('a whole race ends with the same official times on both screens', async ({
  onTestFinished,
}) => {
  const begun = Date.now();
  let now = 0;
  // The room's clock is the real starting time plus the leaps so far. It reads `now` at each call,
  // so it moves with the loop below, while the relay's other clock stays real.
  const relay = await TestService.start({ roomClock: () => begun + now, now: Date.now });
  onTestFinished(() => relay.stop());
  const keys = `relay=${relay.base.replace('http', 'ws')}`;
  const crews = [];
  // One after the other, since the second address needs the code that the first page shows.
  for (const sail of ['11', '22']) {
    const room = crews[0] ? `&room=${await crews[0].page.locator('#roomCode').textContent()}` : '';
    const opened = await player(sail, `?${keys}${room}`, async (page) => {
      await page.addInitScript(stopClock);
      // The page comes from the site but the room from the test's own relay, so this request has
      // to be answered by the relay as well.
      await page.route('**/race/api/hello.json', async (route) =>
        route.fulfill({ json: await (await fetch(`${relay.base}/race/api/hello.json`)).json() }),
      );
    });
    crews.push(opened);
    // The second player is already in the room by its address and has nothing to press.
    if (room) continue;
    await opened.page.getByRole('button', { name: 'Race friends' }).click();
    await opened.page.getByRole('button', { name: 'Make a room', exact: true }).click();
  }
  const pages = crews.map(({ page }) => page);
  await pages[0]!.getByText('22', { exact: true }).waitFor();
  await pages[0]!.getByRole('button', { name: 'Start the race!' }).click();
  for (const page of pages) {
    await becomes(page, () => __race.running);
    await page.evaluate(sailByItself);
  }
  let isOver = false;
  while (!isOver) {
    // A minute of racing takes about 86 leaps of 700 ms. The relay sees the new time at once, and
    // the pages get it in the next line.
    now += LEAP_MS;
    // Waits for both pages before the next leap, so neither clock runs ahead by more than one. The
    // loop ends when both show their results in the same round.
    isOver = (await Promise.all(pages.map((page) => page.evaluate(leapTo, now)))).every(Boolean);
  }
  const told = await Promise.all(
    pages.map((page) =>
      page.evaluate(() => {
        const { official, results, race } = __race.rooms!.race!;
        // The race counts in seconds and the official time in milliseconds.
        return { official, results, finished: 1000 * race.me.p.finished! };
      }),
    ),
  );
  for (const { official, finished } of told) {
    expect(official).toMatchObject({ sv: 1 });
    // The relay's time may differ from the page's own by a little more than two leaps, which are
    // 1400 ms.
    expect(Math.abs(official!.rt - finished)).toBeLessThan(1500);
  }
  expect(told[0]!.results).toEqual(told[1]!.results);
  const players = told[0]!.results!.filter(({ ai }) => !ai);
  // Without a comparator, `sort` orders numbers as text. That is enough here, as both sides are
  // sorted the same way and only have to hold the same times.
  expect(players.map(({ rt }) => rt).sort()).toEqual(told.map(({ official }) => official!.rt).sort());
  for (const page of pages) await page.getByText('Official time').waitFor();
  expect(crews.flatMap(({ problems }) => problems)).toEqual([]);
});

/** Ends the race as if the player had just crossed the line, first of all. */
function finish(): void {
  const race = __race.race!;
  const numbers = { time: 200, place: 1, n: race.boats.length, added: 0, tips: [], splits: [0, 200] };
  const faults = { vmgBest: 2, tacks: 0, tackLoss: 0, luff: 0, tight: 0, fouls: 0, unserved: 0 };
  race.result = { ...numbers, ...faults } as unknown as typeof race.result;
  race.me.p.finished = race.t;
  race.emit('finished', race.me);
}

test('a lost line keeps the lobby’s code, and leaves a finish without a place', async ({
  onTestFinished,
}) => {
  const { page: maker } = await player('33');
  await maker.getByRole('button', { name: 'Race friends' }).click();
  await maker.getByRole('button', { name: 'Make a room', exact: true }).click();
  await maker.getByText('are the ones you chose').waitFor();
  const code = (await maker.locator('#roomCode').textContent())!;

  // Only the second player's page goes through this line. The maker talks to the site directly and
  // is not touched when it breaks.
  const line = await BadLine.to(site.url);
  onTestFinished(() => line.close());
  const { page } = await player('44', `?room=${code}`, undefined, line.address);
  await page.getByText('Waiting for the room').waitFor();
  // Hands the room over to the remaining player, who can then start the race alone.
  await maker.getByRole('button', { name: 'Leave the room' }).click();
  // The room's new host has not chosen its wind.
  await page.getByText('the same for everyone').waitFor();

  const start = page.getByRole('button', { name: 'Start the race!' });
  line.break();
  await page.getByText('Live racing needs a connection.').waitFor();
  expect(await page.locator('#roomCode').textContent()).toBe(code);
  // The code stays on screen without a connection, but a start could not reach the room, so its
  // button has to be off.
  expect(await start.isDisabled()).toBe(true);
  line.mend();
  await page.getByText('Live racing needs a connection.').waitFor({ state: 'detached' });
  expect(await page.locator('#roomCode').textContent()).toBe(code);

  await start.click();
  await becomes(page, () => __race.running && __race.race!.t > -29);
  await page.evaluate(finish);
  // Broken after the finish, so the page knows its own time but cannot get the official one. The
  // place has to stay empty while it waits and also after it has given up, although the planted
  // result says 1.
  line.break();
  await page.getByText('waiting for the official time').waitFor();
  expect(await page.locator('.res-place').textContent()).toBe('');
  await page.getByText('this result is not official').waitFor();
  expect(await page.locator('.res-place').textContent()).toBe('');
  expect(await page.getByText('Waiting for the others').count()).toBe(0);
});
