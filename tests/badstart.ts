import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect } from 'vitest';
import { BadLine, type Trouble } from './badline';
import { newPage } from './browser';
import { browser, site } from './opensite';

/** A new one for each test of a file that has called `useBadLine`. */
export let line: BadLine;

export function useBadLine(): void {
  beforeEach(async () => {
    line = await BadLine.to(site.url);
  });
  afterEach(() => line.close());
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
export async function recovers(row: Row): Promise<void> {
  for (const [part, trouble] of Object.entries(row.troubles)) line.troubles.set(part, trouble);
  const { page, problems } = await newPage(browser, { viewport: { width: 500, height: 400 } });
  await page.addInitScript(HELPERS);
  void page.goto(line.address + row.address).catch(() => {});
  await becomes(page, row.meanwhile);
  line.troubles.clear();
  await becomes(page, row.healed);
  expect(problems.filter((problem) => problem.startsWith('uncaught'))).toEqual([]);
}
