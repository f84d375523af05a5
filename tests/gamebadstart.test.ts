/*
 * Opens the game while some of its files are refused, replaced or never answered, and checks that
 * it copes and recovers. Each row gives an address, the troubles by a part of the file's path, and
 * two conditions on the page: `meanwhile` for the time of trouble and `healed` for afterwards.
 * `recovers` takes the row from there. The last test cuts the line itself instead, between two
 * races.
 */
import { test } from 'vitest';
import { becomes, onBadLine, PORTAL, type Row, recovers } from './badstart';
import { openSite } from './opensite';

openSite({ sharesPages: true });

/** For the game: a sheet is there, and "Sail!" leads to a race. */
declare const opens: (sheet: string) => boolean;
declare const sails: () => boolean;

test.concurrent.each<[what: string, row: Row]>([
  [
    'the game’s places and language, never answered',
    {
      address: 'race/?lang=lt&room=none',
      troubles: {
        'race/i18n/lt.json': 'silent',
        'venues/index.json': 'silent',
        'venues-playable.json': 'silent',
      },
      // Lithuanian was asked for, but its file stays silent, so the menu has to open in English
      // rather than wait.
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
      // The race must not start without the boat's model; the status has to say so instead.
      meanwhile: () =>
        !__race.running && document.getElementById('status')!.textContent!.includes('did not load'),
      healed: () => sails(),
    },
  ],
])('%s: the page goes on as well as it can, and is whole once the line is', (_, row) => recovers(row));

test.concurrent('without a network the next race has its boats all the same', () =>
  onBadLine(async ({ page, line }) => {
    await page.goto(`${line.address}race/?go=1&learn=0`);
    await becomes(page, () => __race.running);
    const first = await page.evaluateHandle(() => __race.race);
    // Cut only when the first race is running, so the second has to make do with what is already
    // loaded.
    line.cut(60_000);
    await page.evaluate(() => void __race.sailAgain());
    // `running` may still be true from the first race, so the race must also be another object.
    await page.waitForFunction((before) => __race.running && __race.race !== before, first, { polling: 50 });
  }));
