/*
 * Opens the built site in a new page, waits until its status line is hidden and adds up the
 * scripts the browser has loaded by then. The sizes come from the browser's own record of its
 * requests.
 */
import { newPage, openBrowser, startSite } from '../tests/browser';
import type { Figure } from '../tools/bench';

/** What a viewer's connection carries as script before the replay shows its first picture. */
export default async function scriptSize(): Promise<Figure[]> {
  const [site, browser] = await Promise.all([startSite(), openBrowser()]);
  try {
    const { page } = await newPage(browser);
    await page.goto(site.url);
    await page.locator('#status').waitFor({ state: 'hidden', timeout: 60_000 });
    // Only the path is tested, so a query after `.js` doesn't matter. The encoded size is that of
    // the body before unpacking.
    const bytes = await page.evaluate(() =>
      (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
        .filter((file) => new URL(file.name).pathname.endsWith('.js'))
        .reduce((sum, file) => sum + file.encodedBodySize, 0),
    );
    return [
      {
        what: 'replay: compressed script before the first picture',
        value: `${(bytes / 1000).toFixed(0)} KB`,
        aim: 'under 400 KB',
      },
    ];
  } finally {
    await Promise.all([site.close(), browser.close()]);
  }
}
