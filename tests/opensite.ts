import type { Browser } from 'playwright-core';
import { afterAll, afterEach, beforeAll } from 'vitest';
import { openBrowser, type Site, startSite } from './browser';

/** There while the tests of a file run that has called `openSite`. */
export let site: Site;
export let browser: Browser;

/** Opens the site and a browser for a file's tests. Each test's pages close behind it, unless they share one. */
export function openSite({ sharesPages = false } = {}): void {
  beforeAll(async () => {
    [site, browser] = await Promise.all([startSite(), openBrowser()]);
  });
  afterAll(() => Promise.all([site?.close(), browser?.close()]));
  if (sharesPages) return;
  afterEach(() => Promise.all(browser.contexts().map((context) => context.close())));
}
