/** Draws a made venue as a north-up plan: `tsx tools/venues/preview.ts <folder> <venue id> <picture.png>
 *  [x y width]`, the last three being a close-up's middle and width in metres. */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { makeProjector } from '#base/geo';
import {
  decodeHeight,
  decodeLand,
  decodeObstacles,
  decodePack,
  type LandmarksFile,
  type Relief,
  type Ring,
  type VenuePack,
} from '#world/venue/files';

/**
 * Picture width in pixels, also both sides of the browser window; the drawing's height follows
 * from the box it shows.
 */
const SIZE = 1400;
const COVER_COLOURS: Record<string, string> = {
  field: '#cfd08e',
  grass: '#a9c77b',
  urban: '#c9c4b6',
  heath: '#b3ae77',
  wetland: '#86a88b',
  forest: '#5c8a55',
  sand: '#ecdcae',
};

const [folder, id, picture, ...view] = process.argv.slice(2);
if (!folder || !id || !picture)
  throw new Error('usage: preview.ts <folder> <venue id> <picture.png> [x y width]');

const pack = JSON.parse(await readFile(join(folder, `${id}.json`), 'utf8')) as VenuePack;
/**
 * A failed read gives null, so a venue without landmarks is still drawn. Text that isn't valid
 * JSON still stops the run, because the second handler doesn't catch what the first one throws.
 */
const landmarks = await readFile(join(folder, `${id}-landmarks.json`), 'utf8').then(
  (text) => JSON.parse(text) as LandmarksFile,
  () => null,
);
await render(plan(pack, landmarks, view.map(Number)), picture);

function plan(venue: VenuePack, file: LandmarksFile | null, [x, y, width]: number[]): string {
  const proj = makeProjector(...venue.center);
  const land = decodeLand(venue, proj)!;
  const [x0, z0, x1, z1] = land.box;
  // The arguments count y northwards while the drawing's second axis grows southwards, hence the
  // minus. A close-up at 100 200 400 becomes [-100, -400, 400, 400]: left, top, width, height.
  // Without a width, or with 0, the whole land box is shown.
  const box = width ? [x! - width / 2, -y! - width / 2, width, width] : [x0, z0, x1 - x0, z1 - z0];
  const relief = decodeHeight(venue, proj)!;
  const shapes = land.polys.map(({ outer, holes }) => path([outer, ...holes], '')).join('');
  const houses = decodePack(venue, proj).map(({ rings, kind, roof, rc, wc }) =>
    path(
      rings,
      `fill="${rc ?? wc ?? '#8c5544'}" stroke="${kind === 'ordinary' ? (roof === 'flat' ? '#555' : '#733') : '#f00'}"`,
    ),
  );
  const { solid, bridges } = decodeObstacles(file, proj);
  const decks = bridges.map(
    ({ line: [a, b], width: wide }) =>
      `<line x1="${a[0]}" y1="${a[1]}" x2="${b[0]}" y2="${b[1]}" stroke="#444" stroke-width="${wide}"/>`,
  );
  const piers = [...solid, ...bridges.flatMap((bridge) => bridge.piers)];
  // Later elements cover earlier ones: ground clipped to the land, shoreline, decks, piers, then
  // houses. Units are metres, so line widths scale with the box; box[2] / 1400 is one pixel as
  // long as SIZE is 1400.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${(SIZE * box[3]!) / box[2]!}"
    viewBox="${box.join(' ')}" style="background:#7fb2cf"><defs><clipPath id="land">${shapes}</clipPath></defs>
    <g clip-path="url(#land)">${ground(relief)}</g>
    <g fill="none" stroke="#245" stroke-width="${box[2]! / 1400}">${shapes}</g>
    ${decks.join('')}${piers.map((ring) => path([ring], 'fill="#333"')).join('')}
    <g stroke-width="${box[2]! / 5000}">${houses.join('')}</g></svg>`;
}

function ground(relief: Relief): string {
  const cells: string[] = [];
  for (let j = 0; j < relief.ny; j++) {
    for (let i = 0; i < relief.nx; i++) {
      const [x, z] = relief.node(i, j);
      const fill = COVER_COLOURS[relief.classAt(x, z)] ?? '#ddd';
      // A height of 18 m gives 0.2, and from 45 m up the shade stays at 0.5, so the cover colour
      // still shows through. Cells at 0.02 or less get no second square.
      const shade = Math.min(0.5, relief.h[j * relief.nx + i]! / 90);
      // One metre larger than the step, so neighbouring squares overlap and leave no seams.
      const square = `x="${x - relief.step / 2}" y="${z - relief.step / 2}" width="${relief.step + 1}" height="${relief.step + 1}"`;
      cells.push(`<rect ${square} fill="${fill}"/>`);
      if (shade > 0.02) cells.push(`<rect ${square} fill="#530" opacity="${shade.toFixed(2)}"/>`);
    }
  }
  return cells.join('');
}

/**
 * Even-odd filling keeps holes open whichever way the rings turn. Painted paths obey fill-rule,
 * while the same paths inside the clipPath obey clip-rule, so both are set.
 */
function path(rings: Ring[], style: string): string {
  const line = rings.map((ring) => `M${ring.map(([x, z]) => `${x.toFixed(1)} ${z.toFixed(1)}`).join('L')}Z`);
  return `<path fill-rule="evenodd" clip-rule="evenodd" ${style} d="${line.join('')}"/>`;
}

async function render(svg: string, file: string): Promise<void> {
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' });
  try {
    const page = await browser.newPage({ viewport: { width: SIZE, height: SIZE } });
    await page.setContent(`<body style="margin:0">${svg}`);
    // A plan taller than the square window is still captured whole.
    await page.screenshot({ path: file, fullPage: true });
  } finally {
    await browser.close();
  }
}
