/*
 * Assembles a sea coast venue and passes it to `drawVenue`. The base is water: the spit and the
 * mainland are laid on it as land, then the basins, the marina and the river are cut back out. The
 * same outlines serve again for the ground, where the first corners of each land ring mark the
 * beaches and several roads lay built-up strips through the forest. Because of this, the order of
 * corners and of roads carries meaning.
 */
import { drawVenue } from '../draw';
import { beaches, type Ground, type Hill } from '../ground';
import type { Venue } from '../pack';
import { box, grow, hull, path, paths, type Ring, smooth } from '../plane';
import type { Stroke } from '../shore';
import { CITY_BLOCKS, COTTAGES, FLATS, OLD_BLOCKS, SHEDS_AND_HALLS, TOWN_HOUSES } from '../styles';
import type { HouseStyle } from '../town';
import { klaipedaHeroes } from './klaipeda/heroes';

/** An open sea coast with a harbour's gate: a long sandy spit to the south, a strait behind it, and the
 *  port and its town on the strait's far side. Metres from a point at sea off the gate. */

const SPIT = path(`
  960 900, 840 560, 830 100, 900 -700, 1020 -1500, 1160 -2400, 1260 -3300, 1300 -3900, 2560 -3900,
  2530 -3300, 2470 -2600, 2330 -1750, 2130 -980, 1960 -420, 1720 60, 1440 420, 1230 740, 1080 900`);

/** The sea coast north of the gate, the strait's eastern shore and the land behind them. */
const MAINLAND = path(`
  640 4300, 700 3500, 760 2700, 800 2050, 770 1560, 930 1420, 1180 1330, 1420 1180, 1700 900, 1980 600,
  2190 300, 2390 20, 2600 -260, 2760 -520, 2850 -640, 2960 -980, 3050 -1350, 3130 -1750, 3230 -2200,
  3330 -2650, 3420 -3200, 3470 -3900, 4900 -3900, 4900 4300`);

/**
 * The second and third rings start slightly out in the strait, so no sliver of land closes their
 * mouths.
 */
const BASINS = paths(`
  1560 1050, 1690 1170, 2080 830, 1960 700;
  2960 -1060, 3290 -990, 3310 -1090, 2990 -1160;
  3300 -2720, 3640 -2640, 3660 -2750, 3320 -2830`);

/**
 * Begins in the strait and ends beyond the eastern edge of the venue's area, so neither end shows
 * as a stump.
 */
const RIVER = path(`2700 -560, 2960 -530, 3200 -470, 3430 -420, 3650 -260, 3830 -40, 4050 60, 4650 20`);

const MARINA = path(`2030 -380, 1900 -420, 1940 -560, 2090 -520`);

/**
 * Land comes first, since the water strokes after it have to cut into it. The spit is smoothed and
 * wanders, while the mainland keeps the straight edges it is drawn with.
 */
const STROKES: Stroke[] = [
  { paint: 'land', line: smooth(SPIT, 15), wander: 22, coves: 420 },
  { paint: 'land', line: MAINLAND, wander: 0 },
  ...BASINS.map((line): Stroke => ({ paint: 'water', line })),
  { paint: 'water', line: MARINA },
  { paint: 'water', line: smooth(RIVER, 12, false), width: 46 },
];

/**
 * The first eight corners of the spit and the first five of the mainland are the sides that face
 * the sea. The sheltered shores get no beach, so a corner added at the start of either ring means
 * changing these counts.
 */
const SEA_COASTS: Ring[] = [SPIT.slice(0, 8), MAINLAND.slice(0, 5)];

const OLD_TOWN = path(`2900 -620, 3440 -500, 3560 -900, 3470 -1000, 2990 -960`);

const NEW_TOWN = paths(`
  2900 -420, 3400 -340, 3420 120, 2640 60;
  2620 90, 3420 150, 3380 760, 2460 560;
  3480 -130, 3690 -60, 3900 180, 3900 760, 3440 760`);

/** Newer quarters round the old town, lower and looser. */
const SUBURBS = paths(`
  3500 -470, 3680 -520, 3690 -930, 3620 -960;
  3010 -1190, 3180 -1190, 3640 -1100, 3560 -980, 3000 -990;
  3590 -1180, 3740 -1190, 3860 -2560, 3770 -2560;
  3920 0, 4390 110, 4390 900, 3940 850;
  3380 790, 3900 790, 3900 950, 3300 940`);

/**
 * Used for the rows of sheds and again in `GROUND`, where each road spreads urban cover with a
 * reach of 150.
 */
const PORT_ROADS = paths(`
  1150 1480, 1500 1330, 1830 1090, 2180 720;
  1230 1640, 1640 1440, 2040 1120, 2340 760;
  2150 480, 2430 110, 2640 -180;
  3230 -1250, 3330 -1800, 3440 -2300, 3540 -2620;
  3400 -1220, 3500 -1800, 3600 -2300, 3700 -2600`);

/**
 * The western ends of the first group step east as the rows go south, as the strait's shore does:
 * y = -1300 starts at x = 3760, y = -2500 at 3760 + 144 = 3904.
 */
const FLAT_ROADS: Ring[] = [
  ...[-1300, -1500, -1700, -1900, -2100, -2300, -2500].map(
    (y): Ring => [
      [3760 - (y + 1300) * 0.12, y + 50],
      [4380, y - 40],
    ],
  ),
  ...[1000, 1180, 1360].map(
    (y): Ring => [
      [3250, y],
      [4350, y + 60],
    ],
  ),
];

/**
 * The first four must stay the ones in the northern forest, because `GROUND` takes them by
 * position to lay urban strips among the trees.
 */
const VILLA_ROADS = paths(`
  1060 2050, 1090 2450, 1060 2900;
  1190 2070, 1240 2450, 1210 2880;
  960 2230, 1400 2260;
  970 2620, 1400 2650;
  2500 850, 2900 1000, 3250 1000;
  2350 1060, 2800 1230, 3200 1230;
  4000 -160, 4380 -220;
  3800 -350, 4380 -430;
  3720 -560, 4380 -640`);

/** The few houses among the spit's pines, along its sheltered side. */
const SPIT_ROAD = path(`1330 330, 1660 -80, 1870 -460, 2040 -980, 2150 -1350`);

/** The foredune along the sea, and the old high dunes in the spit's middle. */
const DUNES: Hill[] = [
  ...[300, -200, -700, -1200, -1700, -2200, -2700, -3200].map(
    (y, k): Hill => ({ at: [1250 + Math.max(0, -y) * 0.16, y], r: 260, h: 9 + ((k * 5) % 11) }),
  ),
  ...[2300, 2900, 3400].map((y): Hill => ({ at: [1100, y], r: 300, h: 9 })),
];

/**
 * The foredune's heights, from `9 + ((k * 5) % 11)`, come out as 9, 14, 19, 13, 18, 12, 17 and 11
 * m, uneven yet fixed. Among the patches, the forest over the whole spit comes first, so that the
 * road strips and the beaches can lie on top of it.
 */
const GROUND: Ground = {
  hills: [...DUNES, { at: [1750, -1900], r: 380, h: 20 }, { at: [1820, -2900], r: 420, h: 24 }],
  rolling: { h: 5, size: 500 },
  rise: 130,
  patches: [
    { cover: 'forest', ring: grow(hull(SPIT), 60) },
    {
      cover: 'forest',
      wander: 120,
      ring: path(`500 2950, 500 4400, 2300 4400, 2200 2600, 1500 2300, 1420 1850, 1200 1750, 800 1800`),
    },
    {
      cover: 'urban',
      wander: 60,
      ring: path(`2850 -3900, 4600 -3900, 4600 1450, 2300 1450, 2300 100, 2700 -600`),
    },
    { cover: 'grass', wander: 60, ring: box(3850, -900, 4350, -720) },
    ...[...VILLA_ROADS.slice(0, 4), SPIT_ROAD].map((ring) => ({ cover: 'urban' as const, ring, reach: 22 })),
    ...PORT_ROADS.map((ring) => ({ cover: 'urban' as const, ring, reach: 150 })),
    ...beaches(SEA_COASTS),
  ],
  // Noise from -0.05 to 0.1, both ends included, gives grass.
  wild: (noise) => (noise > 0.1 ? 'forest' : noise < -0.05 ? 'field' : 'grass'),
};

/**
 * `satisfies` checks the style here and keeps `h` and `front` as pairs; without it they would
 * widen to plain number arrays.
 */
const CITY = { ...CITY_BLOCKS, h: [9, 15], front: [15, 28] } satisfies HouseStyle;
const SUBURB = { ...CITY_BLOCKS, h: [6, 12], empty: 0.35 } satisfies HouseStyle;

/**
 * The area stops at 4400 east, 3600 north and -3200 south, inside the mainland ring's 4900, 4300
 * and -3900, so the ring's straight closing sides stay out of the picture. Quarters with
 * `districts` fill a ring with blocks, those with `roads` line a street with houses. The landmarks
 * are a ready list, as none of them asks for the height of the ground.
 */
export const klaipeda = (): Venue =>
  drawVenue({
    id: 'klaipeda',
    center: [55.712, 21.08],
    water: 'Baltijos jūra',
    place: 'Klaipėda',
    region: 'Klaipėdos apskritis',
    country: { code: 'LT', name: 'Lithuania' },
    names: {
      en: 'Baltic Sea — Klaipėda',
      lt: 'Baltijos jūra — Klaipėda',
      lv: 'Baltijas jūra — Klaipēda',
      it: 'Mar Baltico — Klaipėda',
      pl: 'Morze Bałtyckie — Kłajpeda',
      sv: 'Östersjön — Klaipėda',
      el: 'Βαλτική Θάλασσα — Κλάιπεντα',
    },
    area: [-3200, -3200, 4400, 3600],
    base: 'water',
    strokes: STROKES,
    ground: GROUND,
    gridStep: 38,
    heroes: klaipedaHeroes(),
    seed: 5570,
    quarters: [
      { districts: [OLD_TOWN], size: 5200, street: 8, style: OLD_BLOCKS, jitter: 0.06 },
      { districts: NEW_TOWN, size: 13000, street: 14, style: CITY, jitter: 0.08 },
      { districts: SUBURBS, size: 9000, street: 14, style: SUBURB },
      { roads: PORT_ROADS, style: SHEDS_AND_HALLS },
      { roads: FLAT_ROADS, style: FLATS },
      { roads: VILLA_ROADS, style: { ...COTTAGES, gap: [5, 14] } },
      { roads: [SPIT_ROAD], style: { ...TOWN_HOUSES, gap: [25, 90], h: [4, 7] } },
    ],
  });
