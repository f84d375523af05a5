import { type Ground, heightAt } from './ground';
import type { Hero, Venue } from './pack';
import { grow, type Point, planeAbout, type Ring } from './plane';
import { paintShore, type Shore, type Stroke } from './shore';
import { type HouseStyle, Town } from './town';

/** What is special about a place; `drawVenue` makes the rest of it. */
export interface Drawing
  extends Pick<
    Venue,
    'id' | 'water' | 'place' | 'region' | 'country' | 'names' | 'focus' | 'ground' | 'gridStep'
  > {
  /** Degrees north and east. */
  center: Point;
  /** The strokes are painted over land or over water, as finely as `cell`, metres. */
  area: Shore['area'];
  base: 'land' | 'water';
  cell?: number;
  strokes: Stroke[];
  /** Decides every chance in the building of the town. */
  seed: number;
  /** Heroes that stand on slopes ask for the land's height, metres. */
  heroes: Hero[] | ((height: (x: number, y: number) => number) => Hero[]);
  /** Squares and parks that stay free of houses. */
  open?: Ring[];
  /** Built one after the other; each gives the houses its own look. */
  quarters: (Blocks | Rows)[];
}

/** Convex districts cut into blocks, with streets between them. */
interface Blocks {
  districts: Ring[];
  style: HouseStyle;
  /** Of a block, square metres. */
  size: number;
  street?: number;
  jitter?: number;
}

/** Houses along both sides of roads. */
interface Rows {
  roads: Ring[];
  /** None for a road without houses. */
  style?: HouseStyle;
  width?: number;
  /** How far the ground is built on or paved on either side, metres. */
  paved?: number;
}

/** Ground that stays free round a hero, metres. */
const CLEAR = 10;
/** Nobody builds on steeper slopes; 1 is 45 degrees. */
const STEEPEST = 0.5;

export function drawVenue(drawing: Drawing): Venue {
  const { center, area, base, cell = 6, strokes, open = [], seed, quarters, ...venue } = drawing;
  const shore = paintShore(area, cell, base, strokes);
  const rows = quarters.filter((quarter) => 'roads' in quarter);
  const streets = rows.flatMap(({ roads, paved: reach }) =>
    reach ? roads.map((ring) => ({ cover: 'urban' as const, ring, reach })) : [],
  );
  const ground: Ground = { ...venue.ground, patches: [...venue.ground.patches, ...streets] };
  const height = (x: number, y: number) => heightAt(ground, shore, x, y);
  const isSteep = (x: number, y: number) =>
    Math.hypot(height(x + 10, y) - height(x - 10, y), height(x, y + 10) - height(x, y - 10)) > 20 * STEEPEST;
  const heroes = typeof drawing.heroes === 'function' ? drawing.heroes(height) : drawing.heroes;

  const town = new Town(shore, seed, isSteep);
  for (const { blocks } of heroes) for (const { rings } of blocks) town.reserve(grow(rings[0]!, CLEAR));
  for (const ring of open) town.reserve(ring);
  for (const { roads, width = 10 } of rows) for (const road of roads) town.street(road, width);
  for (const quarter of quarters) {
    if ('districts' in quarter) {
      const { districts, size, street = 12, style, jitter = 0.1 } = quarter;
      for (const ring of districts) town.district(ring, size, street, style, jitter);
    } else if (quarter.style) {
      for (const road of quarter.roads) town.row(road, quarter.style);
    }
  }
  return { ...venue, plane: planeAbout(...center), shore, ground, buildings: town.buildings, heroes };
}
