import { drawVenue } from '../draw';
import type { Ground } from '../ground';
import type { Venue } from '../pack';
import { path, paths, smooth } from '../plane';
import type { Stroke } from '../shore';
import { ITALIAN_BLOCKS, ITALIAN_HOUSES, ITALIAN_VILLAS } from '../styles';
import { gardaHeroes, VINEYARDS } from './garda/heroes';

/** The northern end of a long lake between mountains: walls of rock in the west, the long back of a higher
 *  mountain in the east, and a plain between them with two small towns and a hill like a wedge. Metres from
 *  the middle of the water off the eastern town. */

const LAKE = path(`
  -1180 2470, -960 2540, -700 2500, -420 2330, -130 2150, 130 1930, 330 1700, 520 1610, 700 1620, 860 1480,
  1020 1290, 1210 1220, 1400 1120, 1530 1010, 1590 850, 1560 640, 1500 380, 1520 80, 1440 -350, 1350 -900,
  1260 -1400, 1020 -1950, 800 -2500, 480 -3100, 250 -3600, -60 -4150, -330 -4700, -620 -5300, -900 -6200,
  -4900 -6200, -4560 -5500, -4330 -5000, -3750 -4500, -3240 -3900, -2900 -3300, -2500 -2750, -2260 -2250,
  -2050 -1600, -1800 -1000, -1640 -500, -1480 0, -1540 480, -1500 1000, -1440 1500, -1390 1950, -1310 2280`);

const RIVER = path('1040 1250, 1170 1600, 1120 2100, 1250 2700, 1500 3400, 1560 4300, 1500 6000');

const STROKES: Stroke[] = [
  { paint: 'water', line: smooth(LAKE, 25), wander: 14, coves: 260 },
  { paint: 'water', line: smooth(RIVER, 20, false), width: 34, wander: 4 },
  // The castle's moat, the ferry's basin and the eastern town's little harbour.
  { paint: 'water', line: path('-905 2470, -905 2590, -790 2590, -790 2470') },
  { paint: 'land', line: path('-885 2480, -885 2570, -810 2570, -810 2480') },
  { paint: 'water', line: path('1480 950, 1530 1030, 1610 980, 1560 900') },
];

const GROUND: Ground = {
  hills: [{ at: [1950, 1150], r: 260, h: 60 }],
  rolling: { h: 7, size: 600 },
  rise: 230,
  shelf: 25,
  ridges: [
    // The western walls, cut by the gorge of a side valley.
    {
      bend: 0.62,
      reach: 1180,
      crest: [
        [-2000, 4700, 1050],
        [-2300, 3600, 1180],
        [-2450, 2500, 1290],
        [-2680, 1500, 1480],
        [-2620, 750, 1050],
      ],
    },
    {
      bend: 0.62,
      reach: 1650,
      crest: [
        [-2750, -600, 880],
        [-3250, -1500, 1230],
        [-3900, -2500, 1560],
        [-4350, -3500, 1450],
        [-4800, -4500, 1150],
      ],
    },
    {
      bend: 0.8,
      reach: 2300,
      crest: [
        [-4300, 5300, 1000],
        [-4700, 2400, 1350],
        [-4800, 300, 1150],
        [-5300, -1700, 1500],
      ],
    },
    // The eastern mountain, rising southward to its bald top.
    {
      bend: 1.1,
      reach: 1500,
      crest: [
        [3000, 1500, 480],
        [3250, 500, 900],
        [3300, -500, 1250],
      ],
    },
    {
      bend: 1.15,
      reach: 2450,
      crest: [
        [3300, -900, 1350],
        [3150, -2300, 1750],
        [2850, -3600, 2060],
        [2300, -4700, 1900],
      ],
    },
    // The wedge: a long slope to the west, a wall to the east.
    {
      bend: 0.8,
      reach: 520,
      crest: [
        [700, 1880, 190],
        [640, 2350, 360],
        [500, 3150, 210],
      ],
    },
    // What closes the valley.
    {
      bend: 0.9,
      reach: 1500,
      crest: [
        [3600, 2800, 900],
        [3500, 4000, 1500],
        [3100, 5200, 1100],
      ],
    },
    {
      bend: 0.8,
      reach: 950,
      crest: [
        [-2000, 4700, 1050],
        [-600, 4950, 900],
        [150, 5000, 480],
      ],
    },
  ],
  patches: [
    {
      cover: 'field',
      wander: 60,
      ring: path(
        '-900 2750, 200 2500, 420 3500, 1100 1500, 1900 1350, 2000 2300, 1900 3900, -800 3900, -1200 3100',
      ),
    },
    ...VINEYARDS.map((ring) => ({ cover: 'field' as const, ring })),
  ],
  wild(noise, _inland, height, slope) {
    // Bushes hold on the ledges of the walls.
    if (slope > 1.15 + noise * 0.6) return Math.sin(height / 9) > 0.5 ? 'forest' : 'rock';
    if (height > 1550 + noise * 200) return 'grass';
    return height < 140 && noise > 0.35 ? 'grass' : 'forest';
  },
};

/** Round both towns' harbours, and the western one's newer streets. */
const OLD_QUARTERS = paths(`
  -1190 2530, -930 2610, -960 2790, -1190 2740;
  -780 2590, -600 2530, -520 2680, -700 2800, -920 2790;
  1470 1200, 1630 1100, 1720 1190, 1560 1330`);
const NEW_QUARTERS = paths(`
  -1150 2790, -700 2830, -620 3180, -1000 3250, -1150 3060;
  -660 2810, -480 2680, -150 2560, -60 2900, -580 3170`);

/** Up the slope from the eastern town's harbour. */
const VILLAGE_LANES = paths(`
  1290 1270, 1480 1170, 1620 1080, 1670 930, 1640 700, 1590 450;
  1640 1080, 1740 1190, 1900 1240;
  1680 930, 1790 960, 1880 1060;
  1650 700, 1760 720, 1800 880;
  1500 1180, 1600 1290, 1790 1330`);

const VILLA_ROADS = paths(`
  -420 2440, -80 2260, 160 2060;
  1250 1420, 1420 1560, 1700 1640;
  -80 2950, 150 3250, 180 3700;
  1330 1900, 1700 2000, 1950 2400;
  -900 3400, -400 3450, 100 3400;
  1400 2700, 1750 2900, 1800 3500`);

export const garda = (): Venue =>
  drawVenue({
    id: 'garda',
    center: [45.862, 10.855],
    water: 'Lago di Garda',
    place: 'Torbole',
    region: 'Trentino-Alto Adige',
    country: { code: 'IT', name: 'Italy' },
    names: {
      en: 'Lake Garda — Torbole',
      lt: 'Gardos ežeras — Torbolė',
      lv: 'Gardas ezers — Torbole',
      it: 'Lago di Garda — Torbole',
      pl: 'Jezioro Garda — Torbole',
      sv: 'Gardasjön — Torbole',
      el: 'Λίμνη Γκάρντα — Τόρμπολε',
    },
    focus: [-50, 100],
    area: [-5320, -5600, 4440, 5600],
    base: 'land',
    cell: 8,
    strokes: STROKES,
    ground: GROUND,
    gridStep: 60,
    heroes: gardaHeroes,
    open: VINEYARDS,
    seed: 4586,
    quarters: [
      { districts: OLD_QUARTERS, size: 3200, street: 7, style: ITALIAN_BLOCKS, jitter: 0.2 },
      { roads: VILLAGE_LANES, style: ITALIAN_HOUSES, width: 8, paved: 26 },
      { districts: NEW_QUARTERS, size: 7000, street: 12, style: { ...ITALIAN_BLOCKS, empty: 0.4 } },
      { roads: VILLA_ROADS, style: ITALIAN_VILLAS, paved: 18 },
    ],
  });
