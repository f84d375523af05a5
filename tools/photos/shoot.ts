/*
 * Opens the replay page in a headless browser, strips it down to its canvas and saves one JPEG for
 * each chosen shot. All shots share one page: each in turn seeks the clock, takes over the camera,
 * waits for the scene to settle and is then captured. The camera work runs inside the page,
 * through the global handle declared below.
 */
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { chromium } from 'playwright-core';
import type { PerspectiveCamera } from 'three';
import { findChromium } from '../site/chromium';
import { SHOTS, type Shot } from './shots';

/** The replay page's handle, as far as a photographer needs it. */
declare const __replayhub: {
  cams: { update(): boolean };
  clock: { t: number };
  timeline: { userPause(): void; seekTo(t: number): void };
  tracks: { sample(boat: string, t: number): { x: number; z: number } | null };
  api: { json(path: string): Promise<{ started_at_ms: number }> };
  view: { camera: PerspectiveCamera };
};

const USAGE = `npx tsx tools/photos/shoot.ts <address of the open site> [<file.jpg> ...]

Takes the sample session's photos anew, all or those named, into tools/photos/taken/. Look at them before they go in.`;

/**
 * SwiftShader draws WebGL on the processor, so no graphics card is needed.
 */
const SOFTWARE_GL = ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--no-sandbox'];
const SIZE = { width: 800, height: 600 };
const QUALITY = 62;
/** Nothing but the boats, the water and the land. */
const BARE = 'tail=0&marks=0&rings=0&layers=0&labels=0&view=3d';
/** Boats come nearer in steps of detail, and the swell has to settle. */
const SETTLE_MS = 12_000;

const { positionals } = parseArgs({ allowPositionals: true });
const [site, ...files] = positionals;
// takePhotos is hoisted but the constants it reads are not, so this call has to stay below them.
if (site) await takePhotos(site, files);
else {
  console.error(USAGE);
  process.exitCode = 2;
}

async function takePhotos(site: string, files: readonly string[]): Promise<void> {
  const browser = await chromium.launch({ executablePath: findChromium(), args: SOFTWARE_GL });
  try {
    const page = await browser.newPage({ viewport: SIZE });
    await page.goto(new URL(`3dnew/?session=trakai-race&${BARE}`, site).href);
    await page.waitForFunction(() => '__replayhub' in window, undefined, { polling: 50, timeout: 60_000 });
    // Hides the page's controls, since a screenshot takes in everything over the canvas too.
    await page.addStyleTag({ content: 'body > :not(#gl) { display: none !important; }' });
    // With no names given every shot is taken; a name that matches none is passed over without a
    // message.
    for (const shot of SHOTS.filter(({ file }) => !files.length || files.includes(file))) {
      // Playwright sends the function's source to the page, so aim can use its argument and the
      // page's globals but nothing from this module.
      await page.evaluate(aim, shot);
      await page.waitForTimeout(SETTLE_MS);
      const path = join('tools/photos/taken', shot.file);
      await page.screenshot({ path, type: 'jpeg', quality: QUALITY, timeout: 60_000 });
      console.log(path);
    }
  } finally {
    await browser.close();
  }
}

/** Holds the page's camera where the phone was; runs in the page. */
async function aim({ boat, t_ms, of, fov, height }: Shot): Promise<void> {
  const { cams, timeline, tracks, api, view, clock } = __replayhub;
  const { started_at_ms } = await api.json('/bounds');
  timeline.userPause();
  timeline.seekTo(started_at_ms + t_ms);
  // Replacing update() keeps the page's own camera logic from moving the view back. Both boats are
  // sampled anew at each call, so the aim follows the clock, and false means that one of them has
  // no position at that time.
  cams.update = () => {
    const from = tracks.sample(boat, clock.t);
    const to = tracks.sample(of, clock.t);
    if (!from || !to) return false;
    const away = Math.hypot(to.x - from.x, to.z - from.z);
    // The photographer's own boat is behind the phone.
    const share = 2.2 / away;
    view.camera.position.set(from.x + (to.x - from.x) * share, height, from.z + (to.z - from.z) * share);
    view.camera.lookAt(to.x, 1.1, to.z);
    view.camera.fov = fov;
    view.camera.updateProjectionMatrix();
    return true;
  };
}
