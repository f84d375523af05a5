/*
 * Bundles tests/venue.page.ts, runs it on an empty page of the site and checks the rows that come
 * back. Each venue must add geometries while it is shown and leave the counts exactly as they
 * were.
 */
import { build, type Rolldown } from 'vite';
import { expect, test } from 'vitest';
import { newPage, openBrowser, startSite } from './browser';

test('a venue is a few draw calls and gives the graphics card its memory back', async () => {
  // Nothing is written to disk, and the iife format runs from a plain script tag.
  const bundle = (await build({
    configFile: false,
    logLevel: 'error',
    build: {
      write: false,
      rolldownOptions: { input: 'tests/venue.page.ts', output: { format: 'iife' } },
    },
  })) as Rolldown.RolldownOutput;
  const [site, browser] = await Promise.all([startSite(), openBrowser()]);
  try {
    const { page, problems } = await newPage(browser, { viewport: { width: 300, height: 200 } });
    // Answered here, yet under the site's address, so that ./venues/ leads to the site's files.
    await page.route('**/3dnew/empty.html', (route) =>
      route.fulfill({ contentType: 'text/html', body: '<!doctype html><body></body>' }),
    );
    await page.goto(`${site.url}3dnew/empty.html`);
    await page.addScriptTag({ content: bundle.output[0].code });
    const venues = await page.evaluate(() => window.countMemory());
    expect(venues.map(({ id }) => id)).toContain('trakai');
    for (const { id, isBuilt, before, during, after, calls } of venues) {
      // The id stands on both sides so that a failure names its venue.
      expect([id, isBuilt, after]).toEqual([id, true, before]);
      expect(during.geometries).toBeGreaterThan(before.geometries);
      expect(calls).toBeLessThan(20);
    }
    expect(problems).toEqual([]);
  } finally {
    await Promise.all([site.close(), browser.close()]);
  }
});
