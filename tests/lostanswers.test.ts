/*
 * Makes changes to a recorded session over a line that breaks, and checks what the page says while
 * it cannot know whether they were done, and after it has found out. One page and one line serve
 * the whole run, so the order of the table is part of the test: the boat is renamed first and goes
 * by its new name afterwards, and the merge is undone before the merged session is stopped. Every
 * test leaves the line mended for the next.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BadLine } from './badline';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';

const DOUBT = 'it is not known yet whether this was done';

openSite({ sharesPages: true });
let line: BadLine;
let page: Page;
beforeAll(async () => {
  line = await BadLine.to(site.url);
  const body = JSON.stringify({ email: 'coach@ventrello.example', password: 'fair-winds' });
  // Signs in directly at the site and not over the line, so the token is there whatever the line
  // does later.
  const { token } = await (await fetch(`${site.url}v1/auth/login`, { method: 'POST', body })).json();
  ({ page } = await newPage(browser, { viewport: { width: 900, height: 700 } }));
  await page.addInitScript((token) => localStorage.setItem('brisvane.utok', token), token);
  await page.goto(`${line.address}?session=trakai-race&view=2d&t=1783784900000`);
  // The editing rights arrive some time after the page has loaded, and writes tried before that
  // would not test the line.
  await page.waitForFunction(() => '__replayhub' in window && __replayhub.editing?.rights, undefined, {
    timeout: 60_000,
  });
  await page.evaluate(() => __replayhub.timeline.userPause());
});
afterAll(() => line?.close());

const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const confirm = () => page.locator('#cfm .ok').click();

async function openList(): Promise<void> {
  // An earlier test may have left the list open, and another press on the title could then do
  // something else.
  if (await page.locator('#sesssheet').isVisible()) return;
  await page.locator('#title').click();
  await press('🗂 Sessions');
}

async function act(session: string, what: string): Promise<void> {
  await openList();
  await press(`More for ${session}`);
  await press(what);
}

/**
 * Returns a function, so nothing is written while the table is being built. The boat's id is
 * passed along because code run in the page cannot see the test's variables.
 */
const edit = (run: (id: string) => void) => () => page.evaluate(run, 'ltu-755');

/** Each with what the page says at last. */
const WRITES: [what: string, write: () => Promise<unknown>, done: string][] = [
  ['a name', edit((id) => void __replayhub.editing!.rename(id, 'Gannet')), 'Renamed ltu-755 → Gannet'],
  ['a class', edit((id) => void __replayhub.editing!.saveType(id, 'ilca')), 'Gannet is now: '],
  [
    'an end of sailing',
    async () => {
      // `void` drops the promise. Otherwise `evaluate` would wait for a write whose answer is held
      // up, and the dialog below would never be confirmed.
      await page.evaluate(() => void __replayhub.editing!.cuts.endHere());
      await confirm();
    },
    'All boats: sailing ends at',
  ],
  [
    'a wind set by hand',
    async () => {
      await page.locator('#hud-wind').click();
      await page.locator('#wd-wdir').fill('123');
      await page.locator('#wd-edit [data-wd=save]').click();
      await page.getByText('The whole session').click();
    },
    'Saved.',
  ],
  [
    'names in shared links',
    async () => {
      await page.locator('#hud-wind').click();
      await page.locator('#gear').click();
      await page.locator('[data-key=share-reveal][data-value="1"]').click();
    },
    'Real names are shown.',
  ],
  ['a session out of the lists', () => act('Family boats', 'Hide from the list'), 'Hidden from the list.'],
  [
    'a merge',
    async () => {
      await act('Latecomers', '⤵ Merge into Lake Galvė evening race');
      await press('Merge');
    },
    'Latecomers merged into Lake Galvė evening race',
  ],
  ['a merge undone', () => press('Undo'), 'Undone: Latecomers is back in the list'],
  [
    'a session stopped',
    async () => {
      await act('Latecomers', '■ Stop session');
      await confirm();
    },
    'Latecomers stopped',
  ],
  [
    'a session deleted',
    async () => {
      await act('Club training', '🗑 Delete');
      await confirm();
    },
    'Club training deleted.',
  ],
  [
    'a boat hidden',
    async () => {
      // `edit` only prepares the write, so the second pair of brackets runs it at once.
      await edit((id) => void __replayhub.editing!.hideBoat(id))();
      await confirm();
    },
    'Gannet is hidden',
  ],
];

test('what never arrived is taken back once that is known', async () => {
  const name = () => page.evaluate(() => __replayhub.fleet.get('ltu-812')!.info.name);
  const before = await name();
  // Broken before the write, so the change cannot reach the site, unlike in the tests below, where
  // only the answer is lost.
  line.break();
  await page.evaluate(() => void __replayhub.editing!.rename('ltu-812', 'Nobody'));
  await page.getByText(DOUBT).waitFor();
  // The new name is shown while the write is still in doubt. Once the line is back and the write
  // proves lost, the old name has to return.
  expect(await name()).toBe('Nobody');
  line.mend();
  await page.getByText('Name not saved').waitFor();
  expect(await name()).toBe(before);
});

test.each(WRITES)('%s, done behind a broken line, is in doubt and then told', async (_, write, done) => {
  line.breakAtAnswer();
  await write();
  await page.getByText(DOUBT).waitFor();
  expect(line.isCut).toBe(true);
  // The write may well have been done, so the page must not claim the opposite.
  expect(await page.getByText('nothing was changed').count()).toBe(0);
  line.mend();
  // Tells the page that the network is back, as a browser would, so that it asks again without
  // waiting for its next try.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await page.getByText(done).first().waitFor();
  // The doubt has to go once the outcome is told, or the next test would find this old message and
  // pass too early.
  await page.getByText(DOUBT).waitFor({ state: 'hidden' });
});
