import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { writeFile } from 'node:fs/promises';
import { parseArgs } from 'node:util';
import { chromium, type Page } from 'playwright-core';
import { findChromium } from '../site/chromium';
import { aim, look, play, takeOverFrames } from './filming';
import { whistleSound } from './sound';
import { SIZE, TAKES, type Take } from './takes';

const USAGE = `npx tsx tools/clips/shoot.ts <address of the open site> [<name of a take> ...]

Films the sample session's clips anew, all or those named, into tools/clips/taken/. It needs ffmpeg on PATH.
Look at them before they go in.`;

const SOFTWARE_GL = ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--no-sandbox'];
const FPS = 15;
/** Frames between two records of where the camera was. */
const LOOK_EVERY = 5;
/** H.264 and AAC: what phones, tablets and desktop browsers all play. */
const PACKED =
  '-c:v libx264 -profile:v main -pix_fmt yuv420p -preset veryslow -crf 32 -g 60 -c:a aac -b:a 32k -movflags +faststart';
/** Nothing but the boats, the water and the land. */
const BARE = 'tail=0&marks=0&rings=0&layers=0&labels=0&view=3d';
/** Boats come nearer in steps of detail, and the swell has to settle. */
const SETTLE_MS = 12_000;

const { positionals } = parseArgs({ allowPositionals: true });
const [site, ...names] = positionals;
if (site) await film(site, names);
else {
  console.error(USAGE);
  process.exitCode = 2;
}

async function film(site: string, names: readonly string[]): Promise<void> {
  const browser = await chromium.launch({ executablePath: findChromium(), args: SOFTWARE_GL });
  try {
    const page = await browser.newPage({ viewport: SIZE });
    // What the compiler of this tool leaves in functions that run in the page.
    await page.addInitScript('globalThis.__name = (what) => what');
    await page.addInitScript(takeOverFrames);
    await page.goto(new URL(`3dnew/?session=trakai-race&${BARE}`, site).href);
    await page.waitForFunction(() => '__replayhub' in window, undefined, { polling: 50, timeout: 60_000 });
    for (const take of TAKES.filter(({ name }) => !names.length || names.includes(name))) {
      await page.evaluate(aim, take);
      await page.waitForTimeout(SETTLE_MS);
      await record(page, take);
      console.log(take.name);
    }
  } finally {
    await browser.close();
  }
}

async function record(page: Page, take: Take): Promise<void> {
  const target = `tools/clips/taken/${take.name}`;
  const packer = pack(take, `${target}.mp4`);
  const done = once(packer, 'close');
  const samples: number[][] = [];
  await page.evaluate(() => window.holdFrames());
  for (let frame = 0; frame < take.dur_s * FPS; frame++) {
    // The clip's first frame is the moment that the clock stands at.
    const address = await page.evaluate((ms) => window.nextFrame(ms), frame ? 1000 / FPS : 0);
    const picture = Buffer.from(address.slice(address.indexOf(',') + 1), 'base64');
    if (frame === 0) {
      await writeFile(`${target}.jpg`, picture);
      await page.evaluate(play);
    }
    if (frame % LOOK_EVERY === 0) samples.push([frame / FPS, ...(await page.evaluate(look))]);
    if (!packer.stdin!.write(picture)) await once(packer.stdin!, 'drain');
  }
  await page.evaluate(() => window.letFramesGo());
  packer.stdin!.end();
  const [code] = await done;
  if (code !== 0) throw new Error(`ffmpeg ended with ${code}.`);
  const rows = samples.map((sample) => `  [${sample.map(shortened).join(', ')}]`);
  await writeFile(`${target}.json`, `[\n${rows.join(',\n')}\n]\n`);
}

function pack(take: Take, file: string): ChildProcess {
  const pictures = ['-f', 'image2pipe', '-framerate', String(FPS), '-c:v', 'mjpeg', '-i', '-'];
  const sound = ['-f', 'lavfi', '-t', String(take.dur_s), '-i', whistleSound(take.whistles)];
  const options = ['-v', 'error', '-y', ...pictures, ...sound, ...PACKED.split(' '), file];
  return spawn('ffmpeg', options, { stdio: ['pipe', 'inherit', 'inherit'] });
}

/** Seven places are a centimetre of latitude. */
function shortened(value: number): string {
  return String(Number(value.toFixed(7)));
}
