import { parseArgs } from 'node:util';
import { type Browser, chromium, type Page } from 'playwright-core';
import { findChromium } from './site/chromium';

const USAGE = `npx tsx tools/shoot.ts <url> <out.png> [<url> <out.png> ...] [--size 1280x800] [--wait 20000]

Takes a picture of each page as soon as it says that it is ready (window.__ready is true, or its title is
"ready" or "error"), or else after --wait ms. A width under 600 is a phone with a touch screen.
The browser is CHROMIUM, or the first one found on PATH.`;

const PHONE_WIDTH = 600;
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
      wait: { type: 'string', default: '20000' },
    },
  });
  const size = /^(\d+)x(\d+)$/.exec(values.size);
  const waitMs = Number(values.wait);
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
    await page.goto(url, { waitUntil: 'domcontentloaded' });
    const isReady = await waitUntilReady(page, waitMs);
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

async function waitUntilReady(page: Page, timeout: number): Promise<boolean> {
  if (timeout === 0) return false;
  const isReady = () =>
    (window as { __ready?: boolean }).__ready === true || /^(ready|error)$/.test(document.title);
  // Polled by the clock: frames may be seconds apart when drawn in software.
  return page.waitForFunction(isReady, undefined, { timeout, polling: 50 }).then(
    () => true,
    () => false,
  );
}

function findBrowser(): string {
  const found = findChromium();
  if (!found) throw new Error('No Chromium found: set CHROMIUM to its path.');
  return found;
}
