import { drawVenue } from '../draw';
import { beaches } from '../ground';
import type { Venue } from '../pack';
import { box, path, paths, smooth } from '../plane';
import type { Stroke } from '../shore';
import { COTTAGES, FLATS, SHEDS_AND_HALLS } from '../styles';
import { rigaMouthHeroes } from './rigamouth/heroes';

/** Where a great river meets its gulf: two long moles, a sandy coast with pines on either side, and behind
 *  them the fairway between port quays. Metres from the mouth. */

const COAST =
  path(`-3700 -1060, -2700 -760, -1800 -420, -1000 -60, -420 170, 300 560, 900 770, 1700 1050, 2700 1470,
  3900 1880`);
const RIVER = path('-260 700, -130 250, 60 -200, 330 -650, 720 -1080, 1180 -1480, 1750 -1870, 2500 -2350');
/** The river's old arm, which makes the pine woods on the right bank almost an island. */
const OLD_ARM = path('1500 -1500, 1800 -1270, 2050 -950, 2350 -600, 2900 -350');
const SIDE_ARM = path('1000 -1530, 600 -1800, 100 -1870, -500 -1780, -1200 -1950, -2000 -1850, -3200 -2050');

const STROKES: Stroke[] = [
  {
    paint: 'land',
    line: [...smooth(COAST, 20, false), [3900, -3300], [-3700, -3300]],
    wander: 14,
    coves: 700,
  },
  { paint: 'water', line: smooth(RIVER, 20, false), width: 560 },
  { paint: 'water', line: smooth(OLD_ARM, 15, false), width: 210, wander: 26 },
  { paint: 'water', line: smooth(SIDE_ARM, 15, false), width: 140, wander: 20 },
];

const QUAYS = paths(`
  -231 -375, 55 -850, 468 -1308;
  -340 -430, -50 -920, 380 -1390;
  2010 -1640, 2650 -2040`);
/** The suburb whose roofs look over the pines behind the beach. */
const TALL_FLATS = [-560, -800, -1040, -1280].map((y) => path(`-1600 ${y - 180}, -700 ${y + 100}`));
const VILLA_ROADS = paths(`
  1850 900, 2300 1080, 2690 1240;
  1900 740, 2350 930, 2690 1060;
  620 50, 1000 160, 1380 220;
  -1000 -2120, -300 -2000, 500 -2080`);

export function rigaMouth(): Venue {
  return drawVenue({
    id: 'riga',
    center: [57.06, 24.02],
    water: 'Rīgas līcis',
    place: 'Rīga, Daugavas grīva',
    region: 'Rīga',
    country: { code: 'LV', name: 'Latvia' },
    names: {
      en: 'Gulf of Riga — Riga, river mouth',
      lt: 'Rygos įlanka — Ryga, Dauguvos žiotys',
      lv: 'Rīgas līcis — Rīga, Daugavas grīva',
      it: 'Golfo di Riga — Riga, foce del fiume',
      pl: 'Zatoka Ryska — Ryga, ujście Dźwiny',
      sv: 'Rigabukten — Riga, flodmynningen',
      el: 'Κόλπος της Ρίγας — Ρίγα, εκβολή του ποταμού',
    },
    focus: [-1150, 650],
    area: [-2900, -2200, 2700, 2900],
    base: 'water',
    seed: 5706,
    strokes: STROKES,
    gridStep: 40,
    heroes: rigaMouthHeroes(),
    quarters: [
      { roads: QUAYS, style: SHEDS_AND_HALLS, paved: 110 },
      { roads: TALL_FLATS, style: { ...FLATS, front: [35, 60], gap: [40, 110], h: [27, 36] }, paved: 70 },
      { roads: VILLA_ROADS, style: COTTAGES, paved: 20 },
    ],
    ground: {
      // The foredune, just behind the beach.
      hills: Array.from({ length: 15 }, (_, k) => ({
        at: [k * 500 - 3500, k * 200 - 1230],
        r: 230,
        h: 6 + ((k * 5) % 7),
      })),
      rolling: { h: 4, size: 500 },
      rise: 120,
      patches: [
        { cover: 'wetland', ring: box(-3200, -2300, -1300, -1500), wander: 120 },
        ...beaches([COAST]),
      ],
      wild: (noise, inland) => (inland < 380 || noise > 0.25 ? 'forest' : 'grass'),
    },
  });
}
