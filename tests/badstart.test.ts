import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { BadLine, type Trouble } from './badline';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

let line: BadLine;
beforeEach(async () => {
  line = await BadLine.to(site.url);
});
afterEach(() => line.close());

const REPLAY = '3dnew/?session=trakai-race&view=3d';
const TV = 'tv.html?session=trakai-race';
/** What a place's Wi-Fi answers to everything until somebody has signed in to it. */
const PORTAL = { status: 200, body: '<!doctype html><title>Welcome to the harbour Wi-Fi</title>' };

/** Polled by the clock: in software, frames may be seconds apart. What is not there yet is not so yet. */
const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(`(() => { try { return (${condition})(); } catch {} })()`, undefined, {
    polling: 50,
    timeout: 60_000,
  });

const plays = () => __replayhub.stats.frames > 1;
const says = (text: string) =>
  new Function(`return document.getElementById('status').textContent.startsWith('${text}')`) as () => unknown;

/** For the game: a sheet is there, and "Sail!" leads to a race. */
declare const opens: (sheet: string) => boolean;
declare const sails: () => boolean;
const HELPERS = `
  window.opens = (sheet) => !document.getElementById(sheet).hidden && document.getElementById('status').hidden;
  window.sails = () => {
    if (opens('menu')) document.getElementById('goBtn').click();
    return __race.running;
  };`;

interface Row {
  address: string;
  troubles: Record<string, Trouble>;
  /** What the page comes to while they last, and after them. */
  meanwhile: () => unknown;
  healed: () => unknown;
}

test.each<[what: string, row: Row]>([
  [
    'the replay’s own script',
    {
      address: REPLAY,
      troubles: { 'assets/replay-': 'cut' },
      meanwhile: says('Loading…'),
      healed: plays,
    },
  ],
  [
    'the session, without a connection',
    {
      address: REPLAY,
      troubles: { '/bounds': 'cut' },
      meanwhile: says('No connection'),
      healed: plays,
    },
  ],
  [
    'the session, behind a harbour’s Wi-Fi',
    {
      address: REPLAY,
      troubles: { '/v1/': PORTAL },
      meanwhile: says('Could not load the session.'),
      healed: plays,
    },
  ],
  [
    'the tracks, with nonsense for an answer',
    {
      address: REPLAY,
      troubles: { '/window?': { status: 200, body: 'null' } },
      meanwhile: says('Could not load the tracks.'),
      healed: plays,
    },
  ],
  [
    'the boats’ models, never answered',
    {
      address: REPLAY,
      troubles: { '/models/': 'silent' },
      meanwhile: () =>
        __replayhub.stats.frames > 1 &&
        __replayhub.fleet.boats.size > 10 &&
        !__replayhub.fleet.templates.has('optimist'),
      healed: () => __replayhub.fleet.templates.has('optimist') && __replayhub.fleet.lodInfo.mid > 0,
    },
  ],
  [
    'panels, language, wind and shore',
    {
      address: `${REPLAY}&lang=lt`,
      troubles: {
        'assets/component-': 'cut',
        'i18n/lt.js': 'cut',
        '/wind-at': { status: 503 },
        '/water-area': 'cut',
        '/race-line': 'cut',
      },
      meanwhile: () =>
        __replayhub.stats.frames > 1 &&
        !__replayhub.settings &&
        __replayhub.weather.windState(__replayhub.clock.t) === 'loading',
      healed: () =>
        __replayhub.settings &&
        window.t!('Settings') !== 'Settings' &&
        __replayhub.sound &&
        __replayhub.extras.hasCourse &&
        __replayhub.weather.windAt(__replayhub.clock.t) &&
        __replayhub.view.scene.getObjectByName('venue')?.children.length,
    },
  ],
  [
    'television’s first board and its 3D picture',
    {
      address: TV,
      troubles: { '/board': { status: 503 }, 'assets/cast-': 'cut' },
      meanwhile: () => window.TVS && !window.TVS.board() && !document.getElementById('map')!.hidden,
      healed: () => {
        const gun = window.TVS!.board()?.gun_ms;
        return window.CAST && gun && window.TVS!.now() > gun - 80_000;
      },
    },
  ],
  [
    'the game’s places and language, never answered',
    {
      address: 'race/?lang=lt&room=none',
      troubles: {
        'race/i18n/lt.json': 'silent',
        'venues/index.json': 'silent',
        'venues-playable.json': 'silent',
      },
      meanwhile: () => opens('menu') && __race.lang === 'en',
      healed: () => __race.lang === 'lt' && document.querySelectorAll('#menuCard .opt').length > 12,
    },
  ],
  [
    'the game’s places, refused: asked for again by who sails',
    {
      address: 'race/?lang=en',
      troubles: { 'venues/index.json': { status: 404 } },
      meanwhile: () => opens('menu'),
      healed: () => sails(),
    },
  ],
  [
    'the game’s picture and its race, behind a harbour’s Wi-Fi',
    {
      address: 'race/?go=1&learn=0&lang=en',
      troubles: { 'assets/world-': PORTAL, 'assets/table-': PORTAL },
      meanwhile: () => document.getElementById('status')!.textContent!.includes('did not load'),
      healed: () => sails(),
    },
  ],
  [
    'the model of the player’s own boat',
    {
      address: 'race/?go=1&learn=0&lang=en&boat=ilca',
      troubles: { '/ilca': { status: 503 } },
      meanwhile: () =>
        !__race.running && document.getElementById('status')!.textContent!.includes('did not load'),
      healed: () => sails(),
    },
  ],
])('%s: the page goes on as well as it can, and is whole once the line is', async (_, row) => {
  for (const [part, trouble] of Object.entries(row.troubles)) line.troubles.set(part, trouble);
  const { page, problems } = await newPage(browser, { viewport: { width: 500, height: 400 } });
  await page.addInitScript(HELPERS);
  void page.goto(line.address + row.address).catch(() => {});
  await becomes(page, row.meanwhile);
  line.troubles.clear();
  await becomes(page, row.healed);
  expect(problems.filter((problem) => problem.startsWith('uncaught'))).toEqual([]);
});

test('a script that is gone does not have the page loaded over and over', async () => {
  line.troubles.set('assets/replay-', { status: 404 });
  const { page } = await newPage(browser, { viewport: { width: 500, height: 400 } });
  let loads = 0;
  page.on('domcontentloaded', () => loads++);
  await page.goto(line.address + REPLAY);
  await page.waitForTimeout(7000);
  expect(loads).toBe(1);
});

test('without a network the next race has its boats all the same', async () => {
  const { page } = await newPage(browser, { viewport: { width: 500, height: 400 } });
  await page.goto(`${line.address}race/?go=1&learn=0`);
  await becomes(page, () => __race.running);
  const first = await page.evaluateHandle(() => __race.race);
  line.cut(60_000);
  await page.evaluate(() => void __race.sailAgain());
  await page.waitForFunction((before) => __race.running && __race.race !== before, first, { polling: 50 });
});
