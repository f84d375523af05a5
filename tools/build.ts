import { makeData } from './site/data';
import { BUILD_LOCK, withLock } from './site/lock';
import { buildPages, buildPlainScripts } from './site/pages';
import { release } from './site/release';

/** Brings `dist/` and the sample data up to date; what has not changed is not made again. */
try {
  await withLock(BUILD_LOCK, async () => {
    const parts = [...makeData(), buildPages(), buildPlainScripts()];
    // A part that fails must not cut the others short: what they make is good for the next try.
    await Promise.allSettled(parts);
    await Promise.all(parts);
    await release();
  });
} catch (error) {
  console.error(`\nThe site could not be built. ${error instanceof Error ? error.message : error}`);
  process.exit(1);
}
