/*
 * Photographs web pages in Chromium from the command line, one after another. The arguments become
 * a list of shots; each gets its own browser context, is loaded, polled until it is ready or out
 * of time, and written to its file. Readiness joins what the page says of itself with a count of
 * its open requests, kept by listeners that must be attached before navigation. A page that fails
 * costs its own picture and sets exit code 1, and the next one still gets its turn.
 */
import { parseArgs } from 'node:util';
import { type Browser, chromium, type Page, type Request } from 'playwright-core';
import { findChromium } from './site/chromium';

const USAGE = `npx tsx tools/shoot.ts <url> <out.png> [<url> <out.png> ...] [--size 1280x800] [--wait 60000]

Takes a picture of each page as soon as it is ready, or else after --wait ms: once it says so (window.__ready is
true, or its title is "ready" or "error"), or has read all that it wants and drawn it. A width under 600 is a phone with a touch screen.
The browser is CHROMIUM, or the first one found on PATH.`;

const PHONE_WIDTH = 600;
/** A page that has asked for nothing for so long wants no more, ms. */
const QUIET_MS = 700;
/** WebGL drawn in software, so that pictures need no graphics card. */
const SOFTWARE_GL = ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'];

interface Shot {
  url: string;
  file: string;
  width: number;
  height: number;
  waitMs: number;
}

const shots = readArguments();
if (shots) {
  const browser = await chromium.launch({ executablePath: findBrowser(), args: SOFTWARE_GL });
  try {
    for (const shot of shots) await shoot(browser, shot);
  } finally {
    await browser.close();
  }
} else {
  console.error(USAGE);
  process.exitCode = 2;
}

function readArguments(): Shot[] | null {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      size: { type: 'string', default: '1280x800' },
      wait: { type: 'string', default: '60000' },
    },
  });
  const size = /^(\d+)x(\d+)$/.exec(values.size);
  const waitMs = Number(values.wait);
  // The negated test also turns away NaN, which `--wait soon` gives and a plain `waitMs < 0` would
  // let through. Addresses and files come in pairs, so three positionals are refused as well.
  if (!size || !(waitMs >= 0) || !positionals.length || positionals.length % 2) return null;
  const shots: Shot[] = [];
  for (let i = 0; i < positionals.length; i += 2) {
    shots.push({
      url: positionals[i]!,
      file: positionals[i + 1]!,
      width: Number(size[1]),
      height: Number(size[2]),
      waitMs,
    });
  }
  return shots;
}

async function shoot(browser: Browser, { url, file, width, height, waitMs }: Shot): Promise<void> {
  const isPhone = width < PHONE_WIDTH;
  const size = { width, height };
  const context = await browser.newContext({
    viewport: size,
    screen: size,
    isMobile: isPhone,
    hasTouch: isPhone,
  });
  const started = Date.now();
  try {
    const page = await context.newPage();
    printTroubles(page);
    const isQuiet = watchReads(page);
    await page.goto(url, { waitUntil: 'domcontentloaded' });
    const isReady = await waitUntilReady(page, isQuiet, waitMs);
    // Taken even when the time ran out, so a page that never gets ready still leaves a picture,
    // marked NOT READY in the log.
    await page.screenshot({ path: file, timeout: 60_000 });
    const seconds = ((Date.now() - started) / 1000).toFixed(1);
    console.log(`${file}  ${isReady ? 'ready' : 'NOT READY'} after ${seconds} s: ${await page.title()}`);
  } catch (error) {
    console.error(`${file}  no picture of ${url}: ${error instanceof Error ? error.message : error}`);
    process.exitCode = 1;
  } finally {
    await context.close();
  }
}

function printTroubles(page: Page): void {
  page.on('pageerror', (error) => console.error(`  page error: ${error.stack ?? error.message}`));
  page.on('console', (message) => {
    if (message.type() === 'error' || message.type() === 'warning') {
      console.error(`  console ${message.type()}: ${message.text()}`);
    }
  });
  page.on('requestfailed', (request) =>
    console.error(
      `  request failed: ${request.url()} (${request.failure()?.errorText ?? 'no reason given'})`,
    ),
  );
  page.on('response', (response) => {
    if (response.status() >= 400) console.error(`  status ${response.status()}: ${response.url()}`);
  });
}

/** Answers a function that tells whether the page reads nothing any more. */
function watchReads(page: Page): () => boolean {
  const open = new Set<Request>();
  let changedAt = Date.now();
  const close = (request: Request) => {
    // Only a request that was counted moves the clock; the end of a video, which was never put in
    // the set, leaves it alone.
    if (open.delete(request)) changedAt = Date.now();
  };
  page.on('request', (request) => {
    // A browser reads a video as far as it likes, and leaves the request open.
    if (request.resourceType() === 'media') return;
    open.add(request);
    changedAt = Date.now();
  });
  page.on('requestfinished', close);
  page.on('requestfailed', close);
  // Both tests are needed: with nothing open but the last change 300 ms ago, a script may be about
  // to ask for more, so the answer stays false until more than 700 ms have passed.
  return () => !open.size && Date.now() - changedAt > QUIET_MS;
}

/**
 * The time limit is looked at between rounds, so a wait of 0 gives false without asking the page
 * once.
 */
async function waitUntilReady(page: Page, isQuiet: () => boolean, timeout: number): Promise<boolean> {
  const until = Date.now() + timeout;
  while (Date.now() < until) {
    if (await page.evaluate(saysReady)) return true;
    // What came last is worked on, and drawn with the second frame from here; it may ask for more.
    if (isQuiet() && (await page.evaluate(drawsAll)) && isQuiet()) return true;
    await page.waitForTimeout(50);
  }
  return false;
}

/**
 * Runs inside the page: Playwright sends its source text there, so it can use nothing from this
 * module, and neither can `drawsAll`.
 */
function saysReady(): boolean {
  return (window as { __ready?: boolean }).__ready === true || /^(ready|error)$/.test(document.title);
}

async function drawsAll(): Promise<boolean> {
  // A frame callback runs before its own frame is painted, so it takes the second one to tell that
  // the first was drawn.
  for (let i = 0; i < 2; i++) await new Promise(requestAnimationFrame);
  // The game works on its water long after it has read it.
  return !document.querySelector('.load-bar')?.checkVisibility();
}

function findBrowser(): string {
  const found = findChromium();
  if (!found) throw new Error('No Chromium found: set CHROMIUM to its path.');
  return found;
}
