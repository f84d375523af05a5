/*
 * Opens the replay and the television page over a line that spoils chosen requests, and checks
 * what they show during the trouble and after it. A row names the address, the troubles by a part
 * of the request's address, and two conditions; `recovers` sets the troubles, waits for the first
 * condition, clears them and waits for the second. The last test uses `onBadLine` directly, since
 * its trouble never ends.
 */
import { expect, test } from 'vitest';
import { onBadLine, PORTAL, type Row, recovers, says } from './badstart';
import { openSite } from './opensite';

openSite({ sharesPages: true });

const REPLAY = '3dnew/?session=trakai-race&view=3d';
const TV = 'tv.html?session=trakai-race';
/**
 * Conditions are sent to the page as source text, so they can use the page's globals but no
 * variable of this module. One that throws because something is not there yet counts as not met.
 */
const plays = () => __replayhub.stats.frames > 1;
test.concurrent.each<[what: string, row: Row]>([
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
      // Clearing the troubles does not revive a request that was swallowed, so the page has to ask
      // for the model again by itself.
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
      // `t` gives back the key itself while the translation is missing. The venue's group is in
      // the scene, empty, before its files are read, so its children are what counts.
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
      // The board must be there and the page's clock past 80 seconds before the gun: with a gun at
      // 100000, from 20001 on.
      healed: () => {
        const gun = window.TVS!.board()?.gun_ms;
        return window.CAST && gun && window.TVS!.now() > gun - 80_000;
      },
    },
  ],
])('%s: the page goes on as well as it can, and is whole once the line is', (_, row) => recovers(row));

test.concurrent('a script that is gone does not have the page loaded over and over', () =>
  onBadLine(async ({ page, line }) => {
    // Here the script gets a definite 404, unlike the cut connection in the first row. The seven
    // seconds below leave time for repeated loads to show up in the count.
    line.troubles.set('assets/replay-', { status: 404 });
    let loads = 0;
    page.on('domcontentloaded', () => loads++);
    await page.goto(line.address + REPLAY);
    await page.waitForTimeout(7000);
    expect(loads).toBe(1);
  }));
