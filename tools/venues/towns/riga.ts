/*
 * Builds a city venue step by step, driving the shore painter and the town itself instead of
 * leaving that to `drawVenue`. The shore comes first because the town is built on it, then the
 * landmarks, whose footprints the town has to know. Ground is reserved and streets are laid before
 * any district or row is filled, and the finished buildings are read at the end. Outlines are in
 * metres, apart from the main grid, which is planned in the frame of the main street and turned
 * into place later.
 */
import type { Ground } from '../ground';
import type { Venue } from '../pack';
import {
  box,
  circle,
  frame,
  grow,
  hull,
  type Point,
  path,
  paths,
  planeAbout,
  type Ring,
  smooth,
} from '../plane';
import { paintShore, type Stroke } from '../shore';
import { CITY_BLOCKS, COTTAGES, FLATS, OLD_BLOCKS, SHEDS_AND_HALLS } from '../styles';
import { Town } from '../town';
import { APPROACHES } from './riga/bridges';
import { rigaHeroes } from './riga/heroes';

/** A wide river through a city: the old town and its three spires on the right bank, long islands, and a
 *  grid of tall blocks behind a ring of parks. Metres from a point on the river beside the old town. */

const RIVER = path(`
  3600 -3500, 2750 -2650, 2150 -1900, 1610 -1380, 1100 -960, 640 -575, 345 -315, 110 20, 30 280, -60 620,
  -165 950, -310 1280, -440 1720, -500 2300, -420 3400, -1220 3400, -1180 2300, -1130 1550, -980 950,
  -730 480, -560 70, -420 -400, -90 -780, 150 -1100, 420 -1500, 690 -2020, 1010 -2650, 1500 -3500`);

/** The channel behind the island of Ķīpsala, and the bay at its southern end. */
const BACK_CHANNEL = path(
  `-560 -480, -820 -300, -1030 -60, -1190 420, -1340 1020, -1500 1650, -1480 2180, -1250 2480, -1000 2520`,
);

/**
 * The back channel's line starts inside this ring, so the two waters join.
 */
const BAY = path(`-330 -560, -450 -350, -760 -270, -930 -380, -800 -560, -530 -700`);

const LITTLE_RIVER = path(`180 -1200, 300 -1550, 400 -1950, 570 -2450, 800 -2950, 1080 -3500`);

const LONG_ISLAND = path(`
  760 -1330, 1080 -1600, 1480 -2080, 1880 -2660, 2300 -3500, 1850 -3500, 1500 -2740, 1140 -2080,
  850 -1600`);

/** The old moat, a narrow canal in its parks. */
const CITY_CANAL = path(
  `-60 640, 130 600, 330 480, 500 330, 700 190, 850 -20, 980 -270, 1060 -560, 1090 -1020`,
);

/**
 * Each dock starts in the river and reaches inland across the right bank, which leaves its mouth
 * open.
 */
const DOCKS = paths(`
  -190 760, 90 940, 30 1040, -260 880;
  -440 1420, -40 1500, -50 1600, -470 1530;
  -480 1900, -90 1960, -90 2060, -500 2010`);

/**
 * The long island has to follow the river, or the river's water would cover it. The docks and the
 * canal are cut into land at the end.
 */
const STROKES: Stroke[] = [
  { paint: 'water', line: smooth(RIVER, 25) },
  { paint: 'water', line: smooth(BACK_CHANNEL, 15, false), width: 85, wander: 10 },
  { paint: 'water', line: smooth(BAY, 12), wander: 8 },
  { paint: 'water', line: smooth(LITTLE_RIVER, 15, false), width: 120, wander: 16 },
  { paint: 'land', line: smooth(LONG_ISLAND, 15), wander: 14 },
  ...DOCKS.map((line): Stroke => ({ paint: 'water', line })),
  { paint: 'water', line: smooth(CITY_CANAL, 10, false), width: 17 },
];

const OLD_TOWN = paths(`
  165 60, 395 -255, 560 -80, 640 70, 420 270, 230 330;
  405 -265, 690 -520, 880 -480, 850 -240, 750 -10, 650 60, 570 -85`);

/**
 * Reserved before the old town is filled, so they stay open among its houses.
 */
const SQUARES: Ring[] = [circle(34, 10, 330, -170), circle(30, 10, 450, -270), circle(26, 10, 560, 10)];

/** The straight main street out of the old town; the grid beyond the parks lies along it. */
const MAIN_STREET = frame([830, 160], 48);

/**
 * Across and along the main street, not east and north. The gap from -14 to 14 leaves the street
 * itself 28 m wide. The first four rings are the inner city and the last two the outer; `rigaCity`
 * tells them apart by position.
 */
const GRID_PLAN: Ring[] = [
  path(`-1180 60, -500 40, -500 1150, -1180 1150`),
  box(-485, 130, -14, 1150),
  box(14, 130, 500, 1150),
  box(515, 60, 1100, 1150),
  box(-1180, 1175, -14, 2350),
  box(14, 1175, 1100, 2350),
];

const SOUTH_SUBURB = paths(`
  1420 -680, 1500 -1060, 2150 -1650, 2450 -1250, 1830 -500;
  2180 -1680, 2850 -2480, 2960 -2400, 2960 -1500, 2480 -1230;
  1880 -470, 2480 -1190, 2960 -1450, 2960 -300, 2300 180`);

const LEFT_BANK = paths(`
  -2950 -1300, -1150 -1350, -1000 -700, -1300 -420, -2950 -300;
  -950 -1350, -330 -1180, -380 -820, -860 -660;
  -2950 -2950, -1400 -2950, -1180 -1400, -2950 -1350;
  -1330 -2950, 120 -2950, 180 -2050, 30 -1420, -1050 -1420;
  -2950 -250, -1550 -300, -1450 500, -1650 1500, -2950 1500`);

/** Between the port and the parks, and round the station: streets that follow the water, not the grid. */
const INNER_QUARTERS = paths(`
  160 720, 420 560, 620 640, 420 960, 240 1060;
  -30 330, 160 380, 330 400, 100 545, -60 580;
  1060 -280, 1130 -560, 1380 -660, 1420 -560, 1180 -160;
  1130 -730, 1330 -930, 1480 -1080, 1470 -900, 1400 -690;
  700 -560, 860 -560, 900 -500, 760 -480`);

const PORT_ROADS = paths(`
  170 1120, 170 1700, 190 2400, 230 2950;
  -130 2130, -150 2950;
  -80 1120, -190 1350;
  -1880 1600, -1900 2900;
  -1640 2350, -1550 2900`);

const ISLAND_ROADS = paths(`
  -830 420, -1025 820, -1210 1350, -1290 2000;
  -950 250, -1130 750, -1310 1350`);

/**
 * The first group's rows grow longer to the north: y = 1650 ends at x = 900, y = 2850 at 900 + 240
 * = 1140.
 */
const FLAT_ROADS: Ring[] = [
  ...[1650, 1850, 2050, 2250, 2450, 2650, 2850].map(
    (y): Ring => [
      [430, y],
      [900 + (y - 1650) * 0.2, y + 40],
    ],
  ),
  ...[1750, 1990, 2230, 2470, 2710].map(
    (y): Ring => [
      [-2900, y],
      [-2030, y + 20],
    ],
  ),
];

/**
 * Used twice, as forest in `GROUND` and as ground kept free of houses.
 */
const PARKS: Ring[] = [circle(150, 14, 560, 430), circle(130, 14, 960, 10), circle(120, 12, -1050, -720)];

/**
 * Along the canal, trees with a reach of 62 come first and grass with a reach of 30 goes over
 * them, leaving lawns by the water and trees behind. The trees skip the first two corners and the
 * last one, so both ends of the canal have grass alone.
 */
const GROUND: Ground = {
  hills: [
    { at: [-2200, -1700], r: 700, h: 7 },
    { at: [2300, 2300], r: 900, h: 6 },
  ],
  rolling: { h: 5, size: 900 },
  rise: 220,
  patches: [
    { cover: 'urban', ring: circle(1150, 24, 900, 250), wander: 80 },
    { cover: 'urban', ring: circle(900, 24, 300, -100) },
    { cover: 'forest', ring: hull(LONG_ISLAND), wander: 30 },
    {
      cover: 'grass',
      wander: 90,
      ring: path(`260 -1350, 640 -2050, 1400 -3100, 900 -3100, 480 -2100`),
    },
    ...PARKS.map((ring) => ({ cover: 'forest' as const, wander: 30, ring })),
    { cover: 'forest', ring: smooth(CITY_CANAL.slice(2, -1), 30, false), reach: 62 },
    { cover: 'grass', ring: smooth(CITY_CANAL, 30, false), reach: 30 },
  ],
  // Built-up ground is the fallback, for noise up to 0.08; above 0.3 it is forest, with grass
  // between.
  wild: (noise) => (noise > 0.3 ? 'forest' : noise > 0.08 ? 'grass' : 'urban'),
};

/** The widest open reach, below the cable bridge. */
const FOCUS: Point = [-560, 1000];

export function rigaCity(): Venue {
  const shore = paintShore([-3000, -3000, 3000, 3000], 5, 'land', STROKES);
  const heroes = rigaHeroes();
  const town = new Town(shore, 5695);
  // Reserving must come before the districts and rows below, or houses would already stand on the
  // bridge ramps, squares and parks.
  for (const ring of [...APPROACHES, ...SQUARES, ...PARKS]) town.reserve(ring);
  // Keeps 7 m clear round each landmark building. Only the first ring of a block counts, and a
  // landmark with no blocks reserves nothing here.
  for (const { blocks } of heroes) {
    for (const block of blocks) town.reserve(grow(block.rings[0]!, 7));
  }
  // These roads are laid now and lined with houses further down, once the districts are filled.
  for (const road of [...PORT_ROADS, ...ISLAND_ROADS, ...FLAT_ROADS]) town.street(road, 10);
  // Wider than the 17 m of water, so the canal's green banks stay free of houses too.
  town.street(CITY_CANAL, 80);

  // The cast keeps `h` a pair; in a plain object it would widen to a number array.
  const old = { ...OLD_BLOCKS, h: [9, 15] as [number, number], empty: 0.02 };
  for (const ring of OLD_TOWN) town.district(ring, 3600, 7, old, 0.22);
  // `map` turns the plan into the venue's metres and keeps its order, so `k` still tells inner
  // from outer: rings 0 to 3 get fronts of 24 to 38 m, rings 4 and 5 of 48 to 80 m. `ring` is
  // passed on its own, so it must work without its frame as `this`.
  GRID_PLAN.map(MAIN_STREET.ring).forEach((ring, k) => {
    const front: [number, number] = k < 4 ? [24, 38] : [48, 80];
    town.district(ring, 21000, 17, { ...CITY_BLOCKS, front }, 0.05);
  });
  const low = {
    ...CITY_BLOCKS,
    h: [6, 14] as [number, number],
    front: [34, 64] as [number, number],
    empty: 0.4,
  };
  for (const ring of [...SOUTH_SUBURB, ...LEFT_BANK]) town.district(ring, 24000, 15, low, 0.16);
  for (const ring of INNER_QUARTERS) town.district(ring, 11000, 13, CITY_BLOCKS, 0.1);
  for (const road of PORT_ROADS) town.row(road, SHEDS_AND_HALLS);
  for (const road of ISLAND_ROADS) town.row(road, { ...COTTAGES, gap: [6, 20] });
  for (const road of FLAT_ROADS) town.row(road, { ...FLATS, h: [15, 28] });

  // `town.buildings` is read only here, after the last call that adds houses.
  return {
    id: 'riga-city',
    plane: planeAbout(56.95, 24.1),
    water: 'Daugava',
    place: 'Rīga, centrs',
    region: 'Rīga',
    country: { code: 'LV', name: 'Latvia' },
    names: {
      en: 'Daugava — Riga, centre',
      lt: 'Dauguva — Ryga, centras',
      lv: 'Daugava — Rīga, centrs',
      it: 'Daugava — Riga, centro',
      pl: 'Dźwina — Ryga, centrum',
      sv: 'Daugava — Riga, centrum',
      el: 'Νταουγκάβα — Ρίγα, κέντρο',
    },
    focus: FOCUS,
    shore,
    ground: GROUND,
    gridStep: 40,
    buildings: town.buildings,
    heroes,
  };
}
