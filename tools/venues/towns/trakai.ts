/*
 * Lays out the Trakai venue from hand-drawn coordinates. The tables come first: water and land
 * outlines that become paint strokes, road lines grouped by the kind of house along them, and the
 * ground cover. The trakai function then paints the shore, sets up a Town on it, reserves the
 * landmarks' plots, lays the streets and fills them with rows of houses. Several tables serve more
 * than one purpose, so moving a road or an island shifts its ground cover as well.
 */
import type { Ground } from '../ground';
import type { Venue } from '../pack';
import { circle, frame, grow, hull, type Point, path, paths, planeAbout, type Ring, smooth } from '../plane';
import { paintShore, type Stroke } from '../shore';
import { COTTAGES, FARMS, FLATS, GABLE_HOUSES, SHEDS_AND_HALLS, TOWN_HOUSES } from '../styles';
import { Town } from '../town';
import { CASTLE_AT, CASTLE_BEARING, trakaiHeroes } from './trakai/heroes';

/** A lake full of wooded islands with a red castle on one of them and a small town on the isthmus south
 *  of it. Metres east and north of the lake's middle. */

const LAKE = path(`
  -1010 -520, -800 -640, -600 -690, -430 -650, -320 -680, -230 -712, -110 -715, -20 -690, 60 -760,
  140 -870, 205 -830, 250 -700, 340 -655, 430 -710, 560 -700, 700 -560, 800 -380, 850 -160, 810 60,
  745 230, 725 420, 755 600, 850 740, 860 950, 940 1120, 900 1330, 740 1470, 560 1560, 330 1720,
  110 1790, 20 1640, -90 1540, -190 1590, -230 1760, -350 1800, -560 1900, -800 1880, -960 1730,
  -1120 1500, -1050 1260, -1130 1040, -1300 880, -1330 690, -1180 590, -1040 560, -1060 440, -1190 330,
  -1160 180, -1290 40, -1260 -220, -1120 -380`);

/**
 * Each semicolon ends one lake. The rings are closed by smoothing, so the first point is not
 * repeated at the end.
 */
const NEIGHBOUR_LAKES = paths(`
  -680 -800, -570 -900, -530 -1100, -700 -1270, -610 -1400, -560 -1600, -680 -1780, -860 -1800,
    -980 -1620, -960 -1350, -1040 -1120, -960 -900, -830 -800;
  570 -850, 700 -900, 820 -1080, 790 -1330, 860 -1480, 1000 -1620, 940 -1900, 800 -2060, 620 -2000,
    510 -1800, 480 -1550, 420 -1350, 440 -1100, 490 -930;
  1120 1500, 1300 1620, 1500 1560, 1590 1330, 1480 1180, 1530 1060, 1700 980, 1850 750, 1900 450,
    1780 180, 1600 -60, 1430 -180, 1280 -80, 1250 150, 1330 420, 1420 640, 1330 790, 1180 900,
    1090 1150;
  -2700 1600, -2400 1450, -2050 1480, -1750 1600, -1440 1850, -1260 2080, -1120 2330, -1230 2650,
    -1500 2750, -1850 2600, -2020 2380, -1990 2180, -2130 2150, -2260 2380, -2480 2370, -2700 2100,
    -2800 1850;
  -2050 -650, -1900 -820, -1960 -1080, -2130 -1150, -2240 -960, -2200 -720;
  -1350 -2200, -1150 -2350, -1180 -2600, -1450 -2690, -1620 -2520, -1560 -2280;
  2250 950, 2480 900, 2560 680, 2420 520, 2260 640`);

/**
 * Centre lines of the channels between the lakes. Both ends of each lie inside a lake, so the
 * painted band leaves no strip of land across its mouth.
 */
const STRAITS = paths(`
  -860 1700, -1180 1930, -1480 2120;
  820 1200, 1010 1230, 1140 1270;
  545 -640, 590 -780, 610 -930;
  -620 -610, -700 -740, -730 -880`);

/** Middle, half length, half width and the bearing of the length. */
const WOODED_ISLANDS: [Point, number, number, number][] = [
  [[-520, -300], 125, 55, 50],
  [[-760, -210], 70, 52, 120],
  [[-690, 20], 110, 45, 15],
  [[-940, 40], 62, 45, 0],
  [[-880, 400], 130, 62, 150],
  [[-610, 560], 95, 50, 75],
  [[-560, 760], 48, 34, 20],
  [[-830, 960], 85, 60, 30],
  [[-520, 1120], 135, 70, 65],
  [[-820, 1420], 75, 50, 110],
  [[-310, 1410], 60, 42, 95],
  [[420, 1240], 105, 52, 40],
  [[610, 980], 55, 36, 160],
  [[-470, -560], 46, 28, 110],
];

/**
 * Drawn around the castle's own middle and turned by its bearing when the strokes are made, so the
 * island follows CASTLE_AT and CASTLE_BEARING.
 */
const CASTLE_ISLAND = path(`-50 -70, 0 -82, 50 -70, 60 -20, 52 22, 36 66, 0 80, -36 66, -52 22, -60 -20`);

/**
 * This one is already in the lake's metres and is used without a frame.
 */
const BRIDGE_ISLAND = path(`-275 -600, -235 -640, -170 -642, -120 -612, -130 -574, -185 -556, -245 -562`);

/**
 * Stretches a unit circle into an ellipse and turns it into place. The length goes on v, the axis
 * along the bearing: for the first island the point (0, 1) becomes (0, 125), and (1, 0) becomes
 * (55, 0), before the turn to 50 degrees. The rings are used again for the forest patches.
 */
const islandRings: Ring[] = WOODED_ISLANDS.map(([at, long, wide, bearing]) =>
  frame(at, bearing).ring(circle(1, 14).map(([u, v]) => [u * wide, v * long])),
);

/**
 * Order matters: lakes and straits are painted first and the islands after them, because an island
 * painted before its lake would be covered by water. Straits are open lines, hence the false and a
 * width, while the other strokes are closed shapes.
 */
const STROKES: Stroke[] = [
  ...[LAKE, ...NEIGHBOUR_LAKES].map(
    (ring): Stroke => ({ paint: 'water', line: smooth(ring), wander: 75, coves: 330 }),
  ),
  ...STRAITS.map(
    (line): Stroke => ({ paint: 'water', line: smooth(line, 12, false), width: 44, wander: 22, coves: 90 }),
  ),
  ...islandRings.map((ring): Stroke => ({ paint: 'land', line: smooth(ring, 8), wander: 26, coves: 120 })),
  { paint: 'land', line: smooth(BRIDGE_ISLAND, 8), wander: 3 },
  { paint: 'land', line: smooth(frame(CASTLE_AT, CASTLE_BEARING).ring(CASTLE_ISLAND), 8), wander: 1.5 },
];

/**
 * The key decides the house style in trakai: gabled houses on old, town houses on main and
 * cottages on back. All three also count as streets and as paved ground.
 */
const STREETS: Record<'old' | 'main' | 'back', Ring[]> = {
  // From the footbridge south, wooden houses with their gables to the street.
  old: [path(`-205 -760, -185 -900, -150 -1080, -115 -1300, -80 -1480`)],
  main: [
    path(`-80 -1480, -40 -1700, 30 -1950, 120 -2200, 250 -2450`),
    path(`-350 -1480, -80 -1480, 200 -1470`),
  ],
  back: [
    path(`-340 -850, -385 -1080, -400 -1280, -380 -1480, -370 -1700, -320 -1950, -230 -2200, -150 -2450`),
    path(`170 -1060, 215 -1250, 205 -1470, 250 -1650, 310 -1850, 390 -2080, 560 -2200`),
    path(`-385 -1080, -150 -1080, 50 -1085, 170 -1060, 255 -930, 300 -875`),
    path(`-400 -1280, -115 -1300`),
    path(`60 -1285, 215 -1265`),
    path(`-375 -1630, -55 -1620, 245 -1630`),
    path(`-345 -1820, -5 -1820, 300 -1820`),
    path(`-290 -2030, 55 -2020, 365 -2020`),
    path(`-50 -1085, -20 -1285`),
    path(`60 -880, 55 -1085, 60 -1285`),
    path(`-260 -1480, -235 -1630, -205 -1820, -140 -2025`),
    path(`120 -1475, 125 -1630, 165 -1820, 235 -2020`),
  ],
};

/**
 * Treated like the back streets, with the same cottages and the same paved reach of 20.
 */
const LANES = paths(`
  -275 -880, -270 -1080, -265 -1290;
  -360 -965, -175 -955;
  -395 -1180, -135 -1185;
  -130 -1190, 60 -1190, 195 -1165;
  55 -965, 215 -985;
  -395 -1385, -100 -1390;
  -375 -1555, -65 -1558, 225 -1550;
  -365 -1725, -30 -1722, 270 -1735;
  -330 -1922, 25 -1920, 330 -1925;
  -260 -2125, 90 -2115`);

const FLAT_ROADS = paths(`
  -230 -2240, 120 -2215, 420 -2280, 700 -2330;
  -150 -2450, 250 -2460, 620 -2520;
  250 -2460, 380 -2700, 480 -2960`);

/**
 * The second line starts at the end of the first flat road and finishes on a point of the line
 * above, which ties the two networks together. The shared points are plain copies, so they have to
 * be moved together.
 */
const YARD_ROADS = paths(`
  -120 -2760, 380 -2700, 900 -2760, 1400 -2900;
  700 -2330, 900 -2760`);

const VILLAGE_ROADS = paths(`
  -1180 -700, -1230 -1000, -1190 -1350, -1130 -1700, -950 -1980, -560 -2080, -300 -2060;
  -1420 560, -1460 250, -1500 -150, -1380 -480, -1180 -700;
  -1260 1180, -1330 1450, -1290 1700;
  -900 2080, -500 2060, -100 1930, 250 1900, 620 1720;
  1010 -1150, 1080 -1450, 1140 -1750, 1060 -2080, 820 -2250;
  1400 1780, 1750 1550, 1900 1200, 2080 900`);

/**
 * These lines meet the village roads by repeating one of their points, as at -1420 560 or 2080
 * 900. The one from the south joins another farm road instead, at -2200 -1700.
 */
const FARM_ROADS = paths(`
  -2950 -300, -2300 -250, -1500 -150;
  -2900 900, -2200 900, -1420 560;
  -2950 -1900, -2200 -1700, -1130 -1700;
  -1800 -2950, -1750 -2300, -2200 -1700;
  1060 -2080, 1900 -2500, 2900 -2600;
  620 1720, 900 2200, 850 2900;
  2080 900, 2200 200, 2900 -150;
  -500 2060, -700 2500, -500 2950`);

/**
 * Centres of small groves, not a line to be followed. Each becomes a wooded circle of radius 34 in
 * the ground cover.
 */
const ORCHARDS: Point[] = path(`
  -230 -830, -60 -860, -60 -980, -320 -1230, 120 -1110, -190 -1430, 130 -1400, -300 -1760, 100 -1870,
  -120 -1960, 330 -960, -170 -2300`);

/**
 * The patches overlap and run from broad to narrow: the clearing follows the manor's park, the
 * orchards follow the gardens, and the castle's grass comes near the end. That works when the
 * later patch wins, so a new one belongs after whatever it should cover. Island woods are grown by
 * 30 m, a little more than the 26 m their shores may wander, to keep the trees reaching the water.
 */
const GROUND: Ground = {
  hills: [
    { at: [-2150, 250], r: 750, h: 24 },
    { at: [1900, -1400], r: 800, h: 26 },
    { at: [-100, 2650], r: 700, h: 24 },
    { at: [-1900, -1700], r: 620, h: 17 },
    { at: [2600, 1500], r: 800, h: 25 },
    { at: [-60, -1500], r: 420, h: 5 },
    { at: [-2700, 2800], r: 700, h: 20 },
    { at: [1000, 430], r: 200, h: 4 },
  ],
  rolling: { h: 17, size: 700 },
  rise: 190,
  patches: [
    {
      cover: 'forest',
      wander: 380,
      ring: path(`1120 -300, 1700 -350, 2150 -700, 2250 -1600, 1800 -2050, 1300 -1800, 1000 -1050, 860 -700`),
    },
    {
      cover: 'forest',
      wander: 380,
      ring: path(`-450 1950, 700 1880, 1500 1850, 2150 2150, 1700 2600, -100 2650`),
    },
    {
      cover: 'forest',
      wander: 260,
      ring: path(`-2500 1350, -1500 1400, -1330 900, -1500 700, -2400 1000`),
    },
    // The manor's park.
    {
      cover: 'forest',
      wander: 25,
      ring: path(`820 60, 1200 80, 1260 600, 1080 1120, 900 1000, 820 700`),
    },
    { cover: 'grass', wander: 12, ring: circle(105, 16, 830, 470) },
    ...islandRings.map((ring) => ({ cover: 'forest' as const, ring: grow(ring, 30) })),
    // Gardens and orchards round the town, paved ground along its streets.
    {
      cover: 'grass',
      wander: 110,
      ring: path(`
  -440 -740, 60 -820, 270 -1010, 300 -1650, 420 -2050, 720 -2300, 640 -2900, -180 -2800, -380 -2000,
  -470 -1300`),
    },
    ...ORCHARDS.map(([x, y]) => ({ cover: 'forest' as const, wander: 30, ring: circle(34, 10, x, y) })),
    ...[...Object.values(STREETS).flat(), ...LANES].map((ring) => ({
      cover: 'urban' as const,
      reach: 20,
      ring,
    })),
    ...[...FLAT_ROADS, ...YARD_ROADS].map((ring) => ({ cover: 'urban' as const, reach: 48, ring })),
    { cover: 'grass', ring: grow(BRIDGE_ISLAND, 25) },
    { cover: 'grass', ring: circle(110, 16, ...CASTLE_AT) },
    { cover: 'grass', wander: 10, ring: circle(95, 16, 330, -800) },
  ],
  // The tests run in order and the first match decides. With noise at -0.3 the ground is wetland
  // 20 m from the shore, grass at 45 m and field at 80 m, since wetland needs less than 30 and
  // fields more than 60.
  wild(noise, inland) {
    if (inland < 30 && noise < -0.25) return 'wetland';
    if (noise > 0.3) return 'forest';
    return noise < -0.04 && inland > 60 ? 'field' : 'grass';
  },
};

export function trakai(): Venue {
  const shore = paintShore([-3000, -3000, 3000, 3000], 6, 'land', STROKES);
  const heroes = trakaiHeroes();
  const town = new Town(shore, 5465);
  // Keeps houses off each landmark by reserving the hull of its block outlines plus 8 m, which has
  // to happen before any row is placed. It reads the first ring of every block, so a block without
  // rings would fail here, and a hero without blocks would hand hull an empty list.
  for (const { blocks } of heroes) town.reserve(grow(hull(blocks.flatMap(({ rings }) => rings[0]!)), 8));
  const roads = [
    ...Object.values(STREETS).flat(),
    ...LANES,
    ...FLAT_ROADS,
    ...YARD_ROADS,
    ...VILLAGE_ROADS,
    ...FARM_ROADS,
  ];
  // All roads are laid before the first row of houses, so every row is placed with the whole
  // network already in the town, crossings included.
  for (const road of roads) town.street(road, 9);

  for (const line of STREETS.old) town.row(line, GABLE_HOUSES);
  for (const line of STREETS.main) town.row(line, TOWN_HOUSES);
  // The same cottage style serves town and villages, and the gap sets them apart: 4 to 13 here
  // against 10 to 45 along the village roads. The spread makes a copy, leaving the shared style
  // untouched.
  for (const line of [...STREETS.back, ...LANES]) town.row(line, { ...COTTAGES, gap: [4, 13] });
  for (const line of FLAT_ROADS) town.row(line, FLATS);
  for (const line of YARD_ROADS) town.row(line, SHEDS_AND_HALLS);
  for (const line of VILLAGE_ROADS) town.row(smooth(line, 60, false), { ...COTTAGES, gap: [10, 45] });
  for (const line of FARM_ROADS) town.row(smooth(line, 120, false), FARMS);

  // The buildings are read from the town at this point, after the last row has been placed.
  return {
    id: 'trakai',
    plane: planeAbout(54.656, 24.936),
    water: 'Galvė',
    place: 'Trakai',
    region: 'Vilniaus apskritis',
    country: { code: 'LT', name: 'Lithuania' },
    names: {
      en: 'Lake Galvė — Trakai',
      lt: 'Galvė — Trakai',
      lv: 'Galves ezers — Traķi',
      it: 'Lago Galvė — Trakai',
      pl: 'Galwe — Troki',
      sv: 'Galvėsjön — Trakai',
      el: 'Λίμνη Γκάλβε — Τρακάι',
    },
    shore,
    ground: GROUND,
    gridStep: 30,
    buildings: town.buildings,
    heroes,
  };
}
