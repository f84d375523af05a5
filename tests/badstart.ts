import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { BadLine, type Trouble } from './badline';
import { newPage } from './browser';
import { browser, site } from './opensite';

/** A page and its line to the site. These tests mostly wait, so those of a file run side by side. */
export async function onBadLine(
  test: (opened: { page: Page; problems: string[]; line: BadLine }) => Promise<void>,
): Promise<void> {
  const line = await BadLine.to(site.url);
  const { page, problems } = await newPage(browser, { viewport: { width: 500, height: 400 } });
  try {
    await test({ page, problems, line });
  } finally {
    await page.context().close();
    line.close();
  }
}

/** What a place's Wi-Fi answers to everything until somebody has signed in to it. */
export const PORTAL = { status: 200, body: '<!doctype html><title>Welcome to the harbour Wi-Fi</title>' };

/** Polled by the clock: in software, frames may be seconds apart. What is not there yet is not so yet. */
export const becomes = (page: Page, condition: () => unknown) =>
  page.waitForFunction(`(() => { try { return (${condition})(); } catch {} })()`, undefined, {
    polling: 50,
    timeout: 60_000,
  });

export const says = (text: string) =>
  new Function(`return document.getElementById('status').textContent.startsWith('${text}')`) as () => unknown;

const HELPERS = `
  window.opens = (sheet) => !document.getElementById(sheet).hidden && document.getElementById('status').hidden;
  window.sails = () => {
    if (opens('menu')) document.getElementById('goBtn').click();
    return __race.running;
  };`;

export interface Row {
  address: string;
  troubles: Record<string, Trouble>;
  /** What the page comes to while they last, and after them. */
  meanwhile: () => unknown;
  healed: () => unknown;
}

/** The page goes on as well as it can, and is whole once the line is. */
export const recovers = (row: Row): Promise<void> =>
  onBadLine(async ({ page, problems, line }) => {
    for (const [part, trouble] of Object.entries(row.troubles)) line.troubles.set(part, trouble);
    await page.addInitScript(HELPERS);
    void page.goto(line.address + row.address).catch(() => {});
    await becomes(page, row.meanwhile);
    line.troubles.clear();
    await becomes(page, row.healed);
    expect(problems.filter((problem) => problem.startsWith('uncaught'))).toEqual([]);
  });
