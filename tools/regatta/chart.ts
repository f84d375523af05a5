/*
 * Turns a sailed race into an SVG map as a string, with x to the right and z down the page, in the
 * course's own units. The chosen boats and time span decide the frame, and land, tracks and buoys
 * are then drawn into it. Line widths and lettering scale with the frame, so a short stretch reads
 * as well as a whole race.
 */
import type { Drawing } from './sail';

const COLOURS = [
  '#ff5b2e',
  '#2e86de',
  '#1f9d0e',
  '#a259ff',
  '#c98700',
  '#e0409c',
  '#0f9aaa',
  '#c0392b',
  '#00a676',
  '#3d5a80',
];
const MARGIN = 60;
const LAND_CELL = 8;

/** Draws a race seen from above; `ids` picks boats, `span` race seconds. */
export function drawRace({ course, tracks, map }: Drawing, ids: readonly string[], span: [number, number]) {
  const picked = Object.entries(tracks).filter(([id]) => !ids.length || ids.includes(id));
  const lines = picked.map(([id, track]) => ({
    id,
    track: track.filter(([t]) => t >= span[0] && t <= span[1]),
  }));
  const seen = lines.flatMap(({ track }) => track);
  const marks = Object.values(course.marks);
  // Marks widen the frame only when neither end of the span is limited. Otherwise it closes in on
  // the tracks, and marks outside it fall out of view.
  const whole = span[0] === Number.NEGATIVE_INFINITY && span[1] === Number.POSITIVE_INFINITY;
  const xs = [...seen.map(([, x]) => x), ...(whole ? marks.map(({ x }) => x) : [])];
  const zs = [...seen.map(([, , z]) => z), ...(whole ? marks.map(({ z }) => z) : [])];
  const [x0, z0] = [least(xs) - MARGIN, least(zs) - MARGIN];
  const [width, height] = [most(xs) + MARGIN - x0, most(zs) + MARGIN - z0];
  // One thousandth of the longer side: a frame 500 across gives 0.5, so tracks are 0.75 wide and
  // letters 6 high.
  const size = Math.max(width, height) / 1000;

  const land: string[] = [];
  for (let z = z0; z < z0 + height; z += LAND_CELL) {
    for (let x = x0; x < x0 + width; x += LAND_CELL) {
      // Each cell is judged by its corner at the lowest x and z, so the shoreline is accurate to
      // about one cell.
      if (!map.isWater(x, z)) land.push(`M${fixed(x)} ${fixed(z)}h${LAND_CELL}v${LAND_CELL}h-${LAND_CELL}z`);
    }
  }
  const boats = lines.map(({ id, track }) => {
    // The index comes from all tracks, not the picked ones, so a boat keeps its colour whichever
    // others are shown. The colours repeat after ten boats.
    const colour = COLOURS[Object.keys(tracks).indexOf(id) % COLOURS.length];
    const path = track.map(([, x, z]) => `${fixed(x)} ${fixed(z)}`).join('L');
    const stamps = track
      .filter(([t]) => Math.abs(t % 20) < 0.3)
      .map(([t, x, z]) => `<text x="${fixed(x)}" y="${fixed(z)}" fill="${colour}">${Math.round(t)}</text>`);
    const [, x, z] = track.at(-1) ?? [0, 0, 0, 0];
    return [
      `<path d="M${path}" fill="none" stroke="${colour}" stroke-width="${fixed(1.5 * size)}"/>`,
      `<text x="${fixed(x)}" y="${fixed(z)}" fill="${colour}" font-weight="bold">${id}</text>`,
      ...(lines.length > 3 ? [] : stamps),
    ].join('');
  });
  const buoys = marks.map(
    ({ id, x, z }) =>
      `<circle cx="${fixed(x)}" cy="${fixed(z)}" r="${fixed(4 * size)}"/><text x="${fixed(x)}" y="${fixed(z)}">${id}</text>`,
  );
  // SVG paints in order, so the land covers the water, the tracks cross the land and the buoys lie
  // on top.
  return [
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${[x0, z0, width, height].map(fixed).join(' ')}" font-size="${fixed(12 * size)}" font-family="sans-serif">`,
    `<rect x="${fixed(x0)}" y="${fixed(z0)}" width="100%" height="100%" fill="#eaf4fb"/>`,
    `<path d="${land.join('')}" fill="#cbbf95"/>`,
    ...boats,
    ...buoys,
    '</svg>',
  ].join('\n');
}

/**
 * Reduces instead of spreading into Math.min, because a long race's samples could exceed the limit
 * on arguments.
 */
function least(values: readonly number[]): number {
  return values.reduce((a, b) => Math.min(a, b), Number.POSITIVE_INFINITY);
}

function most(values: readonly number[]): number {
  return values.reduce((a, b) => Math.max(a, b), Number.NEGATIVE_INFINITY);
}

function fixed(value: number): string {
  return value.toFixed(2);
}
