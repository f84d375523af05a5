/*
 * Tries out `Sheet` and `confirmBox` in a browser page, apart from the sheets of the replay
 * itself. The script from `sheets.page.ts` is built once, and `openSheets` adds it to a page,
 * makes a left and a right sheet with a button for each, and collects in `covers` what
 * `Sheet.onCover` reports. The tests then use mouse and keyboard, and compare the open sheets and
 * the reports.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import type { confirmBox as Confirm } from '#replay/chrome/popups';
import type { Sheet as SheetClass, SheetCover } from '#replay/chrome/sheets';
import { newPage } from './browser';
import { browser, openSite, site } from './opensite';
import { pageScript } from './pagescript';

/**
 * These are types only. The names exist in the page, so they may be used only inside functions
 * passed to `evaluate`.
 */
declare const Sheet: typeof SheetClass;
declare const confirmBox: typeof Confirm;
declare const covers: SheetCover[];

openSite();
let modules: string;
beforeAll(async () => {
  modules = (await pageScript('sheets.page.ts')).code;
});

/**
 * The width decides the form of the sheets: 1000 gives side panels, 390 a bottom sheet.
 */
async function openSheets(width: number): Promise<Page> {
  const { page } = await newPage(browser, { viewport: { width, height: 700 } });
  // A session that doesn't exist leaves the page without a replay. Its message tells that the page
  // has got that far.
  await page.goto(`${site.url}?session=nobody`);
  await page.getByText('Session not found.').waitFor();
  await page.addScriptTag({ content: modules });
  await page.evaluate(() => {
    const seen: SheetCover[] = [];
    // The same array is put on the window, so that later calls of `evaluate` can read what the
    // handler adds.
    Object.assign(window, { covers: seen });
    Sheet.onCover = (cover) => seen.push(cover);
    for (const side of ['left', 'right'] as const) {
      document.body.insertAdjacentHTML(
        'beforeend',
        `<button id="open-${side}" style="position:fixed;top:60px;${side}:20%">${side}</button>
        <section id="${side}" class="sheet" hidden>
          <div class="sheet-head"><b>${side}</b><button data-close>✕</button></div>
          <div class="sheet-body" style="height:200px">${side}</div>
        </section>`,
      );
      new Sheet(document.getElementById(side)!, document.getElementById(`open-${side}`)!, { side });
    }
  });
  return page;
}

const openOnes = (page: Page) =>
  page.evaluate(() => [...document.querySelectorAll('.sheet:not([hidden])')].map(({ id }) => id));

test('side panels: one at a time, and the page learns once what each covers', async () => {
  const page = await openSheets(1000);
  await page.locator('#open-left').click();
  await page.locator('#open-right').click();
  expect(await openOnes(page)).toEqual(['right']);
  // Changing from left to right makes one report. Another one of zeros in between, for the left
  // sheet closing, would fail here.
  expect(await page.evaluate(() => covers)).toEqual([
    { left: 338, right: 0, bottom: 0 },
    { left: 0, right: 338, bottom: 0 },
  ]);

  // Not awaited yet: the promise settles only when the box is answered, which happens further
  // down.
  const answer = page.evaluate(() => confirmBox({ title: 'Sure?', body: ['', 'Really.'], ok: 'Yes' }));
  await page.getByRole('alertdialog', { name: 'Sure?' }).waitFor();
  // Of the two parts of the body the blank one gets no paragraph.
  expect(await page.locator('#cfm p').count()).toBe(1);
  // Escape goes to the box first and counts as a no, while the sheet below stays open. The second
  // Escape closes the sheet.
  await page.keyboard.press('Escape');
  expect(await answer).toBe(false);
  expect(await openOnes(page)).toEqual(['right']);
  await page.keyboard.press('Escape');
  expect(await openOnes(page)).toEqual([]);
});

test('a bottom sheet goes when its head is pulled down far enough', async () => {
  const page = await openSheets(390);
  await page.locator('#open-left').click();
  const pull = async (distance: number) => {
    // Measured before each pull, since the sheet's place changes with the window.
    const head = (await page.locator('#left .sheet-head').boundingBox())!;
    await page.mouse.move(head.x + 60, head.y + 20);
    await page.mouse.down();
    // Several steps give the page moves to follow, as a finger would, and not one jump.
    await page.mouse.move(head.x + 60, head.y + 20 + distance, { steps: 4 });
    await page.mouse.up();
    await page.waitForTimeout(200);
  };
  // 50 px is too short and 70 px is enough, so the limit lies between them.
  await pull(50);
  expect(await openOnes(page)).toEqual(['left']);
  // Turned on its side and back, the sheet becomes a side panel and then a bottom sheet again. It
  // must stay open through this and still be closed by a pull.
  await page.setViewportSize({ width: 740, height: 390 });
  await page.waitForFunction(() => document.querySelector('#left')!.classList.contains('side'));
  await page.setViewportSize({ width: 390, height: 700 });
  await page.waitForFunction(() => !document.querySelector('#left')!.classList.contains('side'));
  await pull(70);
  expect(await openOnes(page)).toEqual([]);
  // A closed sheet must report that it covers nothing any more.
  expect(await page.evaluate(() => covers.at(-1))).toEqual({ left: 0, right: 0, bottom: 0 });
});
