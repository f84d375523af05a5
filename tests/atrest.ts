import type { Page } from 'playwright-core';

/** Waits until a replay has all its panels, and none of them changes its place any more: on a busy machine, the last
 *  ones come long after what they were read from. */
export async function atRest(page: Page): Promise<void> {
  const hasPanels = () => '__replayhub' in window && __replayhub.sound;
  // Polled by the clock: in software, frames may be seconds apart.
  await page.waitForFunction(hasPanels, undefined, { polling: 50, timeout: 60_000 });
  await page.waitForLoadState('networkidle');
  await page.evaluate(async () => {
    let places = '';
    for (let still = 0; still < 20; still++) {
      const now = JSON.stringify(__replayhub.room.boxes);
      if (now !== places) still = 0;
      places = now;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  });
}
