/*
 * Runs the chosen benches one after another and prints their rows as one table at the end. Those
 * in Node come first; the site is built and a browser opened only if a page bench was asked for. A
 * bench that throws or takes too long becomes a row with its error, so the others still get
 * measured.
 */
import { openBrowser, startSite } from '../tests/browser';
import { runScript } from '../tools/site/run';
import { broadcast } from './broadcast';
import { game } from './game';
import { replay } from './replay';
import { scripts } from './scripts';
import { sim } from './sim';
import { type Figure, print } from './table';
import { tracks } from './tracks';

const IN_NODE = { sim, tracks };
const IN_PAGES = { scripts, replay, game, broadcast };
const NAMES = [...Object.keys(IN_NODE), ...Object.keys(IN_PAGES)];
/** For one bench; it then leaves the others their turn. */
const PATIENCE_S = 90;

/** `npm run bench` measures all there is, `npm run bench sim game` what is named. A slow figure is for reading: it never
 *  fails the run. */
const asked = process.argv.slice(2);
/**
 * Names choose benches but don't order them: `game sim` still runs sim first.
 */
const names = asked.length ? asked : NAMES;
const unknown = names.filter((name) => !NAMES.includes(name));
// Stops on a misspelt name before the slow build begins.
if (unknown.length) throw new Error(`No bench ${unknown.join(', ')}: there are ${NAMES.join(', ')}.`);

const figures: Figure[] = [];
for (const [name, bench] of Object.entries(IN_NODE)) {
  if (names.includes(name)) figures.push(...(await run(name, bench)));
}
if (names.some((name) => name in IN_PAGES)) {
  // Progress goes to stderr, which leaves stdout to the table.
  console.error('building the site …');
  await runScript('tools/build.ts');
  const [site, browser] = await Promise.all([startSite(), openBrowser()]);
  for (const [name, bench] of Object.entries(IN_PAGES)) {
    if (names.includes(name)) figures.push(...(await run(name, () => bench({ site, browser }))));
  }
  await Promise.all([site.close(), browser.close()]);
}
print(figures);

async function run(name: string, bench: () => Promise<Figure[]>): Promise<Figure[]> {
  const began = performance.now();
  let timer: NodeJS.Timeout | undefined;
  const tooLong = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`no answer in ${PATIENCE_S} s`)), 1000 * PATIENCE_S);
  });
  try {
    // The `await` is needed: without it a rejection would pass by the catch below.
    return await Promise.race([bench(), tooLong]);
  } catch (error) {
    return [{ what: name, value: `failed: ${String(error).split('\n')[0]}` }];
  } finally {
    // A timer left pending would keep the process alive for up to 90 s after the table.
    clearTimeout(timer);
    console.error(`${name}: ${((performance.now() - began) / 1000).toFixed(0)} s`);
  }
}
