/*
 * Changes the replay's settings by keyboard and checks that they take effect and last. `inForce`
 * gathers the values from the objects that the page works with, and `chosen` is what they should
 * be at the end. The test compares the two after the choices, after the reload that a change of
 * names brings, and on a new visit.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

openSite();

async function openSettings(page: Page): Promise<void> {
  const gear = page.locator('#gear');
  await gear.waitFor({ timeout: 60_000 });
  await gear.press('Enter');
}

/** What the page draws by, and not what its settings say. */
const inForce = (page: Page) =>
  page.evaluate(() => {
    // The last of `names` tells whether one sample boat carries a `fun` name, which is how the row
    // "Sailor names" shows its effect.
    const { tails, units, fleet, map2d, extras, layers } = __replayhub;
    return {
      tracks: [tails.meaning, tails.mode],
      speed: units.speedUnit,
      names: [fleet.showLabels, map2d.showLabels, fleet.get('ltu-755')!.info.fun !== null],
      water: [extras.showRings, extras.showCourse, extras.showMarkers],
      layers: [...layers.layerSet()],
      times: [TF!.tz, TF!.clock],
    };
  });

/**
 * The state once sailor names are hidden as well. Before that step the last of `names` is still
 * false.
 */
const chosen = {
  tracks: ['tack', '10'],
  speed: 'km/h',
  names: [false, false, true],
  water: [true, false, true],
  layers: ['grid', 'lay', 'zone', 'wind'],
  times: ['UTC', '12'],
};

test('every setting is changed by keyboard, acts at once, and is kept for the next visit', async () => {
  const { page, problems } = await newPage(browser, { viewport: { width: 700, height: 400 } });
  await page.goto(`${site.url}?session=trakai-race&view=3d&names=real`);
  await openSettings(page);
  const choose = async (row: string, value: string) => {
    const chip = page.getByRole('group', { name: row }).getByRole('button', { name: value, exact: true });
    await chip.press('Space');
    // The chip must keep the focus after it is pressed. If the sheet were built anew at each
    // choice, a keyboard user would lose their place.
    expect(await chip.evaluate((element) => element === document.activeElement)).toBe(true);
  };
  await page.locator('#setsheet').getByRole('button', { name: 'Tack Starboard' }).press('Enter');
  // The text is read once and without a retry, so the legend must have changed by then.
  expect(await page.locator('#legend').textContent()).toMatch(/^Tack · /);
  await choose('Track length', '10 min');
  await choose('Boat names', 'Off');
  await choose('Rings', 'On');
  await choose('Course marks', 'Off');
  await choose('Water layers', 'Wind');
  await choose('Speed in', 'km/h');
  await choose('Times in', 'UTC');
  await choose('Clock', '12 h');
  // The page was opened with `names=real`, so the boat has no `fun` name yet.
  expect(await inForce(page)).toEqual({ ...chosen, names: [false, false, false] });

  // Boats get their names when the page opens.
  const reloaded = page.waitForEvent('load');
  // This choice makes the page reload by itself, so the wait for it was set up before the press.
  await page
    .getByRole('group', { name: 'Sailor names' })
    .getByRole('button', { name: 'Hide' })
    .press('Enter');
  await reloaded;
  await openSettings(page);
  expect(await inForce(page)).toEqual(chosen);

  await page.goto('about:blank');
  // This address says nothing about names, so the hidden ones must come from what the browser
  // kept.
  await page.goto(`${site.url}?session=trakai-race&view=3d`);
  await openSettings(page);
  expect(await inForce(page)).toEqual(chosen);
  // What was still being read when the page was left is no fault.
  expect(problems.filter((problem) => !problem.includes('ERR_ABORTED'))).toEqual([]);
});
