import { smooth } from '#base/numbers';
import type { HeightGrid } from '#world/venue/files';
import { insideRing } from '#world/venue/shapes/rings';
import { rough } from './noise';
import { distance, type Point, type Ring, smooth as smoothCurve, toSegment } from './plane';
import type { Shore } from './shore';

const COVER = ['field', 'grass', 'urban', 'heath', 'wetland', 'forest', 'sand'] as const;
type Cover = (typeof COVER)[number] | 'rock';

export interface Hill {
  at: Point;
  /** Where the hill has fallen to about a third of its height, metres. */
  r: number;
  h: number;
}

/** A mountain's crest, and how its flanks fall to their foot `reach` metres away on either side. */
interface Ridge {
  crest: [x: number, y: number, height: number][];
  reach: number;
  /** 1 for an even slope; below 1 it begins with a wall at the foot, above 1 it ends with one at the crest. */
  bend?: number;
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
  /** Mountains stand `shelf` metres back from the water, wherever their flanks would reach into it. */
  ridges?: Ridge[];
  shelf?: number;
  /** Rolling height everywhere, metres, and the size of its waves. */
  rolling: { h: number; size: number };
  /** How far inland the land has reached its own height. */
  rise: number;
  /** Later patches lie over earlier ones. */
  patches: Patch[];
  /** What lies where no patch does, from a place's own noise (-1 to 1), its distance to the shore, its height
   *  and its slope (1 for 45 degrees). */
  wild(noise: number, inland: number, height: number, slope: number): Cover;
}

/** Open coasts: sand along the sea, and behind it dunes with their grass, up to `reach` metres inland. */
export function beaches(coasts: Ring[], reach = 130): Patch[] {
  const lines = coasts.map((coast) => smoothCurve(coast, 40, false));
  return [
    ...lines.map((ring): Patch => ({ cover: 'heath', ring, reach, wander: 40 })),
    ...lines.map((ring): Patch => ({ cover: 'sand', ring, reach: reach - 45, wander: 25 })),
  ];
}

export function heightAt(ground: Ground, shore: Shore, x: number, y: number): number {
  const inland = shore.depth(x, y);
  if (inland <= 0) return 0;
  const { hills, rolling, rise, ridges, shelf = 0 } = ground;
  const roll = rolling.h * (0.5 + 0.5 * rough(x, y, rolling.size, 21));
  const raised = hills.reduce((sum, { at, r, h }) => {
    const square = ((x - at[0]) ** 2 + (y - at[1]) ** 2) / (r * r);
    return square > 9 ? sum : sum + h * Math.exp(-square);
  }, roll);
  const low = Math.max(0, raised) * smooth(0, rise, inland);
  return ridges ? low + mountainAt(ridges, x, y) * smooth(shelf, shelf + rise, inland) : low;
}

/** Flanks are cut by ravines that run down from the crest, with spurs between them. */
function mountainAt(ridges: Ridge[], x: number, y: number): number {
  const p: Point = [x + rough(x, y, 900, 41) * 220, y + rough(x, y, 900, 44) * 220];
  const crags = 1 + 0.17 * rough(x, y, 280, 47);
  let top = 0;
  for (const { crest, reach, bend = 1 } of ridges) {
    let passed = 0;
    for (let k = 0; k + 1 < crest.length; k++) {
      const [ax, ay, ah] = crest[k]!;
      const [bx, by, bh] = crest[k + 1]!;
      const length = Math.hypot(bx - ax, by - ay);
      const along = ((p[0] - ax) * (bx - ax) + (p[1] - ay) * (by - ay)) / length;
      const at = Math.max(0, Math.min(1, along / length));
      const gap = distance(p, [ax + (bx - ax) * at, ay + (by - ay) * at]) / reach;
      if (gap < 1) {
        const spur = 0.5 - Math.abs(rough(passed + along, gap * 260, 640, 50)) * 2.4;
        const flank = (1 - gap) ** bend + 0.2 * spur * Math.sin(Math.PI * gap);
        top = Math.max(top, (ah + (bh - ah) * at) * flank * crags);
      }
      passed += length;
    }
  }
  return top;
}

function coverAt(ground: Ground, shore: Shore, x: number, y: number, step: number): Cover {
  const shift = rough(x, y, 160, 31);
  for (let k = ground.patches.length - 1; k >= 0; k--) {
    const { ring, reach, wander = 0, cover } = ground.patches[k]!;
    const p: Point = [x + shift * wander, y + rough(x, y, 160, 32) * wander];
    if (reach === undefined ? insideRing(...p, ring) : isNearLine(ring, p, reach)) return cover;
  }
  const height = heightAt(ground, shore, x, y);
  const east = heightAt(ground, shore, x + step, y) - height;
  const north = heightAt(ground, shore, x, y + step) - height;
  const slope = Math.hypot(east, north) / step;
  return ground.wild(rough(x, y, 420, 33), shore.depth(x, y), height, slope);
}

function isNearLine(line: Ring, p: Point, reach: number): boolean {
  return line.some((a, k) => k + 1 < line.length && toSegment(p, a, line[k + 1]!) < reach);
}

/** From here up, metres, heights are noted in whole metres, which compress better. */
const MOUNTAIN = 100;

/** The pack's grid of heights and cover. */
export function heightGrid(ground: Ground, shore: Shore, step: number): HeightGrid {
  const [x0, y0, x1, y1] = shore.area;
  const nx = Math.floor((x1 - x0) / step) + 1;
  const ny = Math.floor((y1 - y0) / step) + 1;
  const h: number[] = [];
  const rle: [number, number][] = [];
  const classes: Cover[] = [...COVER];
  const numberOf = (cover: Cover) => {
    if (!classes.includes(cover)) classes.push(cover);
    return classes.indexOf(cover) + 1;
  };
  let last = 0;
  for (let j = 0; j < ny; j++) {
    for (let i = 0; i < nx; i++) {
      const x = x0 + i * step;
      const y = y0 + j * step;
      const metres = heightAt(ground, shore, x, y);
      const height = metres > MOUNTAIN ? Math.round(metres) * 10 : Math.round(metres * 10);
      h.push(height - last);
      last = height;
      const cover = shore.depth(x, y) > 0 ? numberOf(coverAt(ground, shore, x, y, step)) : 0;
      const run = rle[rle.length - 1];
      if (run && run[0] === cover) run[1]++;
      else rle.push([cover, 1]);
    }
  }
  const tenths = (metres: number) => Math.round(metres * 10);
  const cover = { classes, rle };
  return { nx, ny, x0: tenths(x0), y0: tenths(y0), step: tenths(step), h, drawn: true, cover };
}
