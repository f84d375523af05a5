/*
 * Tests the race HUD in a browser whose timers the test moves by hand. The page script is built
 * once, and each test gets a fresh page with its own `window.tv`. `tell` merges changes into the
 * HUD's world and lets timers run; `text` and `rows` then read what is on the screen. As changes
 * are merged, whatever an earlier call set stays until it is replaced. A test also fails if its
 * page reported problems.
 */
import type { Browser, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import type { BoardRow, RaceBoard } from '#broadcast/board';
import type { FrameInfo } from '#broadcast/types';
import { newPage, openBrowser } from './browser';
import { pageScript } from './pagescript';

const SCREEN = { width: 1920, height: 1080 };
/**
 * Only the layout that the tests depend on: the panels' boxes, from which tags keep away, and what
 * counts as hidden.
 */
const MARKUP = `<!doctype html><style>
  body { margin: 0 }
  [hidden] { display: none !important }
  #root { position: fixed; inset: 0 }
  #bc-strip { position: absolute; left: 0; top: 0; width: 100%; height: 90px }
  #bc-lb { position: absolute; left: 20px; top: 100px; width: 380px; height: 700px }
  #bc-side { position: absolute; right: 20px; top: 100px; width: 300px }
  #bc-banner { opacity: 0 }
  #bc-banner.on { opacity: 1 }
  .bc-tag, .bc-labs span { position: absolute; left: 0; top: 0 }
</style><div id="root"></div>`;

let browser: Browser;
let script: string;
beforeAll(async () => {
  browser = await openBrowser();
  script = (await pageScript('tvhud.page.ts')).code;
});
// The browser is undefined if it could not be opened, and that first error should stay the one
// reported.
afterAll(() => browser?.close());

let page: Page;
let problems: string[];
beforeEach(async () => {
  ({ page, problems } = await newPage(browser, { viewport: SCREEN }));
  // Each request gets this markup, so the address below needs no server.
  await page.route('**/*', (route) => route.fulfill({ contentType: 'text/html', body: MARKUP }));
  // Comes before the script, so that the timers the HUD sets are the ones `runFor` moves.
  await page.clock.install();
  await page.goto('http://tv.test/');
  await page.addScriptTag({ content: script });
  await page.evaluate(() => {
    // In braces, so that nothing is returned: `evaluate` would try to send the whole HUD back.
    window.tv = window.openTv();
  });
});
afterEach(async () => {
  expect(problems).toEqual([]);
  await page.context().close();
});

type World = Window['tv']['world'];

/** Lets the page say something else, and time pass. */
async function tell(changes: Partial<World>, ms = 300): Promise<void> {
  // `world.now` does not follow the timers. A test in which race time passes has to set `now` as
  // well as `ms`.
  await page.evaluate((changes) => void Object.assign(window.tv.world, changes), changes);
  await page.clock.runFor(ms);
}

const text = (id: string) => page.locator(`#${id}`).innerText();
/**
 * One string per row, with empty cells left out, so a boat without a speed leaves no trailing gap.
 */
const rows = (id: string) =>
  page.locator(`#${id} .bc-row`).evaluateAll((lines) =>
    lines.map((line) =>
      Array.from(line.children, (cell) => cell.textContent)
        .filter(Boolean)
        .join(' '),
    ),
  );

function boat(rank: number, more: Partial<BoardRow> = {}): BoardRow {
  return { boat_id: `b${rank}`, name: `Boat ${rank}`, rank, status: 'racing', leg: 1, ...more };
}

/**
 * The angle brackets in the name have to show up as text and not as markup.
 */
function race(boats: BoardRow[], more: Partial<RaceBoard> = {}): RaceBoard {
  return { phase: 'racing', t_ms: 1_000_000, session: { name: 'Cup <1>' }, boats, ...more };
}

const finished = (elapsed_s: number, gap_s: number): Partial<BoardRow> => ({
  status: 'finished',
  gap_s,
  finish: { t_ms: 990_000, elapsed_s },
});

test('the leaderboard tells who leads and by how much, page by page', async () => {
  // Ranks 4 to 11, which makes eleven boats together with the three above.
  const others = Array.from({ length: 8 }, (_, i) => boat(i + 4, { gap_m: 10 * i }));
  const start = [boat(1), boat(2, { gap_m: 12.4 }), boat(3, { ocs: true })];
  await tell({ board: race([...start, ...others]), speeds: { b1: 2 } });
  expect(await text('bc-ev')).toBe('Cup <1>');
  expect(await text('bc-sub')).toBe('Replay · 11 boats');
  // Speeds come in metres per second and show in knots: 2 becomes 3.9. The gap of 12.4 m is
  // rounded, and an early start takes the place of a gap.
  expect((await rows('bc-rows')).slice(0, 3)).toEqual([
    '1 Boat 1 Leader 3.9',
    '2 Boat 2 +12 m',
    '3 Boat 3 OCS',
  ]);
  await tell({}, 8500);
  expect(await text('bc-lbp')).toBe('2/2');
  // The eleventh boat is alone on the second page, so a page holds ten.
  expect(await page.evaluate(() => window.tv.hud.rowIds())).toEqual(['b11']);
  // The row is written anew under the finger.
  await page.locator('.bc-row').hover();
  // Press and release fall on either side of a redraw, so a pick cannot depend on both hitting the
  // same element.
  await page.mouse.down();
  await tell({ speeds: { b11: 3 } });
  await page.mouse.up();
  expect(await page.evaluate(() => window.tv.world.picked)).toBe('b11');
  // 3723 seconds are 1:02:03, and a gap of 75 seconds is +1:15.
  await tell({
    board: race([boat(1, finished(3723, 0)), boat(2, finished(3798, 75)), boat(3)]),
    speeds: { b1: 2 },
  });
  expect(await rows('bc-rows')).toEqual(['1 Boat 1 1:02:03 3.9', '2 Boat 2 +1:15', '3 Boat 3']);
});

test('places won show for half a minute', async () => {
  await tell({ board: race([boat(1), boat(2)]) });
  // The ids change places while the names stay with the ranks, so the arrows have to follow
  // `boat_id`.
  const swapped = [boat(1, { boat_id: 'b2' }), boat(2, { boat_id: 'b1' })];
  await tell({ board: race(swapped), now: 1_010_000 });
  expect(await rows('bc-rows')).toEqual(['1 Boat 1 ▲ Leader', '2 Boat 2 ▼']);
  // 31 seconds after the swap was told, just past the half minute.
  await tell({ now: 1_041_000 });
  expect(await rows('bc-rows')).toEqual(['1 Boat 1 Leader', '2 Boat 2']);
});

test('news comes one after another, once, and a seek back ends it', async () => {
  const events = [
    { kind: 'ocs', t_ms: 990_000, boats: ['b2'] },
    { kind: 'finish', t_ms: 999_000, boat: 'b1', name: 'Tom & Eva', place: 11 },
  ];
  const banner = page.locator('#bc-banner');
  await tell({ board: race([boat(1), boat(2)], { events }) });
  expect(await banner.innerText()).toMatch(/Over early\s+OCS: Boat 2/);
  // The same events are told again, and the first must not come back.
  await tell({ board: race([boat(1), boat(2)], { events }) }, 5000);
  expect(await banner.innerText()).toMatch(/Finish\s+Tom & Eva finishes 11th/);
  // The board's time now lies before both events. Only 50 ms pass, so the banner has to go at once
  // and not run out.
  await tell({ board: race([boat(1), boat(2)], { events, t_ms: 900_000 }) }, 50);
  expect(await banner.getAttribute('class')).not.toContain('on');
});

test('the results come when the race is over, and go when the viewer has seen them', async () => {
  const card = page.locator('#bc-res');
  const boats = [boat(1, finished(600, 0)), boat(2, finished(600.5, 0.5)), boat(3)];
  // Even when forced, the card stays away as long as nobody has finished.
  await tell({ board: race([boat(1)]), forced: true });
  expect(await card.isVisible()).toBe(false);
  await tell({ board: race(boats), forced: false });
  expect(await card.isVisible()).toBe(false);
  await tell({ board: race(boats, { all_finished: true }) });
  expect(await text('bc-res')).toContain('provisional');
  // The gap keeps its tenths although both times read 10:00, and a boat without a finish gets a
  // dash for its rank.
  expect(await rows('bc-res')).toEqual(['1 Boat 1 10:00', '2 Boat 2 10:00 +0.5 s', '– Boat 3 DNF']);
  await tell({ board: race(boats, { all_finished: true, confirmed: true }) });
  expect(await text('bc-res')).toContain('final');
  await page.evaluate(() => window.tv.hud.dismissResults());
  // Another round of timers, which must not bring the dismissed card back.
  await tell({});
  expect(await card.isVisible()).toBe(false);
});

test('the results wait until the last finish has been seen, though not for ever', async () => {
  const card = page.locator('#bc-res');
  const frame = (kind: 'FINISH' | 'WIDE') =>
    ({
      boats: [],
      objs: [],
      marks: [],
      ends: [],
      rungs: [],
      shot: { kind, ids: [] },
    }) as unknown as FrameInfo;
  const over = race([boat(1, finished(600, 0))], { all_finished: true });
  // The finish is still in the picture after five seconds, so the card is held back.
  await tell({ board: over, frame: frame('FINISH') }, 5000);
  expect(await card.isVisible()).toBe(false);
  await tell({ frame: frame('WIDE') });
  expect(await card.isVisible()).toBe(true);
  // Once shown, the card stays, even if the picture returns to a finish.
  await tell({ frame: frame('FINISH') });
  expect(await card.isVisible()).toBe(true);
  // Another race, and its replay stands still at the finish.
  await tell({ board: race([boat(1)]) });
  await tell({ board: over }, 5000);
  expect(await card.isVisible()).toBe(false);
  // About 16 seconds in all: the wait ends somewhere between five and that, though the shot never
  // changes.
  await tell({}, 11_000);
  expect(await card.isVisible()).toBe(true);
});

test('tags keep off the panels and each other; what is far is a dot', async () => {
  const at = (id: string, x: number, y: number, d = 100) => ({ id, x, y, d, sog: 2, heel: 0 });
  const frame: FrameInfo = {
    boats: [at('b1', 1000, 500), at('b2', 1010, 505), at('b3', 1300, 800, 2000), at('b4', 200, 400)],
    objs: [{ id: 'c', kind: 'coach', name: 'Rib', x: 700, y: 900, d: 50 }],
    marks: [
      { id: 'm1', name: 'Top & 1', x: 1500, y: 300, d: 300 },
      { id: 'm2', name: '2', x: 1520, y: 310, d: 300 },
    ],
    ends: [{ kind: 'start', end: 'a', x: 600, y: 700, d: 90 }],
    rungs: [{ x: 1600, y: 900, m: 50, lead: true }],
    shot: { kind: 'LEADER', ids: ['b1'] },
    fps: 60,
    tier: 3,
    step: 25,
    next: null,
  };
  await tell({ board: race([1, 2, 3, 4].map((rank) => boat(rank))), frame });
  const tags = await page
    .locator('.bc-tag')
    .evaluateAll((all) => all.map((tag) => `${tag.className}|${tag.textContent}`));
  // b2 is only 10 px beside b1, yet both keep a tag. b3 is 2000 away and shrinks to a dot, and b4
  // lies under the leaderboard. `textContent` runs the cells together: 1, Boat 1, 3.9.
  expect(tags).toEqual([
    'bc-tag tag lead|1Boat 13.9',
    'bc-tag tag|2Boat 23.9',
    'bc-tag dot|3',
    'bc-tag hidden|4',
  ]);
  // The label of m2 is missing, as it would lie on that of m1, 20 px away.
  expect(await page.locator('.bc-labs span').allTextContents()).toEqual(['Coach', 'Top & 1', 'Pin', '50 m']);
  expect(await text('bc-shot')).toBe('Leader · auto');
  // The same record, as the picture writes it from frame to frame.
  await page.evaluate(() => Object.assign(window.tv.world.frame!.marks[0]!, { x: 900 }));
  // The marks are now 620 px apart, so both labels fit. The frame is still the same object, so
  // comparing objects would miss the change.
  await tell({});
  expect(await page.locator('.bc-labs .bc-ml').allTextContents()).toEqual(['Top & 1', '2']);
  // The left edge lies 16 px beyond the leaderboard, which ends at 20 + 380 = 400; the top lies 10
  // px below the strip of 90.
  expect(await page.evaluate(() => window.tv.tvs.clear!())).toEqual({ x0: 416, y0: 100, x1: 1920, y1: 1080 });
  await tell({ frame: null });
  expect(await page.locator('#bc-tags').isVisible()).toBe(false);
});

test('a start, and a training', async () => {
  const rows8 = [
    { boat_id: 'b1', name: 'x', dist_m: 40 },
    { boat_id: 'b2', name: 'x', dist_m: -3.4, over: true },
  ];
  const ladder = { gun_ms: 1_010_400, rows: rows8 };
  const board = race([boat(1), boat(2)], { phase: 'prestart', ladder });
  await tell({ board, speeds: { b1: 2 } });
  // The gun is 10.4 seconds away, and the countdown rounds up to 11.
  expect(await text('bc-start')).toMatch(/Start line\s*−0:11/);
  // The boat over the line comes first. The other needs 40 m at 2 m/s, so 20 s. Names come from
  // the board, not from the ladder's rows.
  expect(await rows('bc-start')).toEqual(['Boat 2 3 m over', 'Boat 1 40 m 20 s']);
  await tell({ now: 1_010_400, board: { ...board, start: { ocs: ['b1'] } } });
  // b1 is named by the start, b2 only by `over` in the ladder; either is enough.
  expect(await rows('bc-start')).toEqual(['Boat 2 OCS', 'Boat 1 OCS']);
  await tell({ training: true });
  expect(await rows('bc-train')).toEqual(['1 Boat 1 3.9kn']);
  expect(await text('bc-train')).toContain('No tacks yet');
  expect(await text('bc-banner')).toMatch(/Fastest now\s+Boat 1 — 3.9 kn/);
  // The first tack is no news, nor is what is learnt about it later.
  await tell({ tacks: [{ id: 'b1', t: 1, loss: 0.5 }] }, 6000);
  // Same boat and same time make it the same tack, only measured better.
  await tell({ tacks: [{ id: 'b1', t: 1, loss: 0.4 }] });
  expect(await page.locator('#bc-banner.on').count()).toBe(0);
  await tell({ tacks: [{ id: 'b2', t: 2, loss: 0.2 }] });
  // 0.2 m/s beats the 0.4 before it and reads as 0.4 knots.
  expect(await text('bc-banner')).toMatch(/Best tack\s+Boat 2 — lost only 0.4 kn through the tack/);
});
