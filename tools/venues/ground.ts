import { smooth } from '#base/numbers';
import type { HeightGrid } from '#world/venue/files';
import { insideRing } from '#world/venue/shapes/rings';
import { rough } from './noise';
import { type Point, type Ring, smooth as smoothCurve, toSegment } from './plane';
import type { Shore } from './shore';

const COVER = ['field', 'grass', 'urban', 'heath', 'wetland', 'forest', 'sand'] as const;
type Cover = (typeof COVER)[number];

export interface Hill {
  at: Point;
  /** Where the hill has fallen to about a third of its height, metres. */
  r: number;
  h: number;
}

interface Patch {
  cover: Cover;
  /** An outline, or with `reach` a line and how far the patch lies on either side of it. */
  ring: Ring;
  reach?: number;
  /** How far the patch's edge wanders, metres. */
  wander?: number;
}

/** The land of a venue: its lie and what grows on it. */
export interface Ground {
  hills: Hill[];
  /** Rolling height everywhere, metres, and the size of its waves. */
  rolling: { h: number; size: number };
  /** How far inland the land has reached its own height. */
  rise: number;
  /** Later patches lie over earlier ones. */
  patches: Patch[];
  /** What lies where no patch does, from a place's own noise (-1 to 1) and distance to the shore. */
  wild(noise: number, inland: number): Cover;
}

/** Open coasts: sand along the sea, and behind it dunes with their grass, up to `reach` metres inland. */
export function beaches(coasts: Ring[], reach = 130): Patch[] {
  const lines = coasts.map((coast) => smoothCurve(coast, 40, false));
  return [
    ...lines.map((ring): Patch => ({ cover: 'heath', ring, reach, wander: 40 })),
    ...lines.map((ring): Patch => ({ cover: 'sand', ring, reach: reach - 45, wander: 25 })),
  ];
}

export function heightAt({ hills, rolling, rise }: Ground, shore: Shore, x: number, y: number): number {
  const inland = shore.depth(x, y);
  if (inland <= 0) return 0;
  const roll = rolling.h * (0.5 + 0.5 * rough(x, y, rolling.size, 21));
  const raised = hills.reduce((sum, { at, r, h }) => {
    const square = ((x - at[0]) ** 2 + (y - at[1]) ** 2) / (r * r);
    return square > 9 ? sum : sum + h * Math.exp(-square);
  }, roll);
  return Math.max(0, raised) * smooth(0, rise, inland);
}

function coverAt(ground: Ground, shore: Shore, x: number, y: number): Cover {
  const shift = rough(x, y, 160, 31);
  for (let k = ground.patches.length - 1; k >= 0; k--) {
    const { ring, reach, wander = 0, cover } = ground.patches[k]!;
    const p: Point = [x + shift * wander, y + rough(x, y, 160, 32) * wander];
    if (reach === undefined ? insideRing(...p, ring) : isNearLine(ring, p, reach)) return cover;
  }
  return ground.wild(rough(x, y, 420, 33), shore.depth(x, y));
}

function isNearLine(line: Ring, p: Point, reach: number): boolean {
  return line.some((a, k) => k + 1 < line.length && toSegment(p, a, line[k + 1]!) < reach);
}

/** The pack's grid of heights and cover. */
export function heightGrid(ground: Ground, shore: Shore, step: number): HeightGrid {
  const [x0, y0, x1, y1] = shore.area;
  const nx = Math.floor((x1 - x0) / step) + 1;
  const ny = Math.floor((y1 - y0) / step) + 1;
  const h: number[] = [];
  const rle: [number, number][] = [];
  let last = 0;
  for (let j = 0; j < ny; j++) {
    for (let i = 0; i < nx; i++) {
      const x = x0 + i * step;
      const y = y0 + j * step;
      const height = Math.round(heightAt(ground, shore, x, y) * 10);
      h.push(height - last);
      last = height;
      const cover = shore.depth(x, y) > 0 ? COVER.indexOf(coverAt(ground, shore, x, y)) + 1 : 0;
      const run = rle[rle.length - 1];
      if (run && run[0] === cover) run[1]++;
      else rle.push([cover, 1]);
    }
  }
  const tenths = (metres: number) => Math.round(metres * 10);
  const cover = { classes: [...COVER], rle };
  return { nx, ny, x0: tenths(x0), y0: tenths(y0), step: tenths(step), h, drawn: true, cover };
}
