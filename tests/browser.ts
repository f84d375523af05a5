import { spawn } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { findChromium } from '../tools/site/chromium';
import { drawNothing } from './undrawn';

/** Chromium drawing WebGL in software, so that pages look the same on every machine. */
export async function openBrowser(): Promise<Browser> {
  const executablePath = findChromium();
  if (!executablePath) throw new Error('Chromium is missing: install it or set CHROMIUM to its program.');
  return chromium.launch({
    executablePath,
    args: [
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      '--ignore-gpu-blocklist',
      // With a software card, putting a page together is what takes longest, and that goes better without it.
      '--disable-gpu-compositing',
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ],
  });
}

export const PHONE: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  screen: { width: 390, height: 844 },
  isMobile: true,
  hasTouch: true,
};

export interface Site {
  /** Where the site is open, with a slash at its end. */
  url: string;
  /** Where it keeps what is written. */
  storeDir: string;
  close(): Promise<void>;
}

/** The site as it was last built, on a free port, with an empty store of its own. */
export async function startSite(): Promise<Site> {
  const storeDir = await mkdtemp(join(tmpdir(), 'ventrello-'));
  const server = spawn(process.execPath, ['--import', 'tsx', 'service/main.ts'], {
    env: { ...process.env, PORT: '0', HOST: '127.0.0.1', STORE_DIR: storeDir, FAULTS: '1' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const ended = new Promise<void>((resolve) => server.once('exit', () => resolve()));
  const url = await new Promise<string>((resolve, reject) => {
    let said = '';
    server.stdout.on('data', (text) => {
      said += text;
      const opened = /http:\S+/.exec(said);
      if (opened) resolve(opened[0]);
    });
    ended.then(() => reject(new Error(`The site did not start. ${said}`)));
  });
  return {
    url,
    storeDir,
    async close() {
      server.kill();
      await ended;
      await rm(storeDir, { recursive: true, force: true });
    },
  };
}

export interface PageOptions extends BrowserContextOptions {
  /** For who looks at the 3D picture itself. In software it takes most of a page's time, so others do without. */
  draws?: boolean;
}

/** A page in a fresh context, and the list of what went wrong in it so far. */
export async function newPage(
  browser: Browser,
  { draws = false, ...options }: PageOptions = {},
): Promise<{ page: Page; problems: string[] }> {
  const context = await browser.newContext({ viewport: { width: 1000, height: 640 }, ...options });
  const page = await context.newPage();
  if (!draws) await drawNothing(page);
  const problems: string[] = [];
  page.on('pageerror', (error) => problems.push(`uncaught: ${error.message}`));
  page.on('console', (message) => {
    if (message.type() === 'error') problems.push(`console: ${message.text()}`);
  });
  page.on('requestfailed', (request) => {
    // The page was left while it still read.
    if (request.failure()?.errorText === 'net::ERR_ABORTED') return;
    problems.push(`request failed: ${request.url()} (${request.failure()?.errorText})`);
  });
  page.on('response', (response) => {
    if (response.status() >= 400) problems.push(`answer ${response.status()}: ${response.url()}`);
  });
  return { page, problems };
}
