import { newPage } from '../tests/browser';
import type { Ground } from './frames';
import { count, type Figure } from './table';

/** What a viewer's connection carries as script, packed, before there is something to see. */
export async function scripts(ground: Ground): Promise<Figure[]> {
  const kilobytes = async (address: string) => `${count((await bytesBefore(ground, address)) / 1000)} KB`;
  return [
    {
      what: 'replay: script before the first picture',
      value: await kilobytes('?session=trakai-race'),
      aim: 'under 300 KB',
    },
    { what: 'game: script before the menu', value: await kilobytes('race/'), aim: 'under 100 KB' },
    {
      what: 'game: script before the first picture',
      value: await kilobytes('race/?go=1&learn=0'),
      aim: 'under 450 KB',
    },
  ];
}

/** The scripts that had come when the page no longer said that it was loading. */
async function bytesBefore({ site, browser }: Ground, address: string): Promise<number> {
  const { page } = await newPage(browser, { draws: true });
  await page.addInitScript(() => {
    const hidden = Object.getOwnPropertyDescriptor(HTMLElement.prototype, 'hidden')!;
    Object.defineProperty(HTMLElement.prototype, 'hidden', {
      ...hidden,
      set(this: HTMLElement, isHidden: boolean) {
        // At this very moment: what may come later is asked for in the same breath.
        if (isHidden && this.id === 'status') performance.mark('shown');
        hidden.set!.call(this, isHidden);
      },
    });
  });
  await page.goto(site.url + address);
  const isShown = () => performance.getEntriesByName('shown').length > 0;
  await page.waitForFunction(isShown, undefined, { polling: 50, timeout: 60_000 });
  const bytes = await page.evaluate(() => {
    const end = performance.getEntriesByName('shown')[0]!.startTime;
    return (
      (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
        .filter((file) => new URL(file.name).pathname.endsWith('.js') && file.responseEnd <= end)
        // A script may be read first and run from the browser's cache then.
        .reduce((sum, file) => sum + (file.transferSize ? file.encodedBodySize : 0), 0)
    );
  });
  await page.context().close();
  return bytes;
}
