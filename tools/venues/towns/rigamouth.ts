import { drawVenue } from '../draw';
import { beaches } from '../ground';
import type { Venue } from '../pack';
import { box, path, paths, smooth } from '../plane';
import type { Stroke } from '../shore';
import { COTTAGES, FLATS, SHEDS_AND_HALLS } from '../styles';
import { rigaMouthHeroes } from './rigamouth/heroes';

/** Where a great river meets its gulf: two long moles, a sandy coast with pines on either side, and behind
 *  them the fairway between port quays. Metres from a point in the gulf, beside the western mole. */

const COAST =
  path(`-3600 -1960, -2550 -1710, -1550 -1410, -650 -1070, 150 -710, 730 -480, 1450 -90, 2050 120, 2850 400, 3850 820,
  5050 1230`);
const RIVER = path(
  '890 50, 1020 -400, 1210 -850, 1480 -1300, 1870 -1730, 2330 -2130, 2900 -2520, 3650 -3000',
);
/** The river's old arm, which makes the pine woods on the right bank almost an island. */
const OLD_ARM = path('2650 -2150, 2950 -1920, 3200 -1600, 3500 -1250, 4050 -1000');
const SIDE_ARM = path(
  '2150 -2180, 1750 -2450, 1250 -2520, 650 -2430, -50 -2600, -850 -2500, -2050 -2700, -3600 -2600',
);

const STROKES: Stroke[] = [
  {
    paint: 'land',
    line: [...smooth(COAST, 20, false), [5050, -3950], [-3600, -3950]],
    wander: 14,
    coves: 700,
  },
  { paint: 'water', line: smooth(RIVER, 20, false), width: 560 },
  { paint: 'water', line: smooth(OLD_ARM, 15, false), width: 210, wander: 26 },
  { paint: 'water', line: smooth(SIDE_ARM, 15, false), width: 140, wander: 20 },
];

const QUAYS = paths(`
  919 -1025, 1205 -1500, 1618 -1958;
  810 -1080, 1100 -1570, 1530 -2040;
  3160 -2290, 3800 -2690`);
/** The suburb whose roofs look over the pines behind the beach. */
const TALL_FLATS = [-1210, -1450, -1690, -1930].map((y) => path(`-450 ${y - 180}, 450 ${y + 100}`));
const VILLA_ROADS = paths(`
  3000 250, 3450 430, 3840 590;
  3050 90, 3500 280, 3840 410;
  1770 -600, 2150 -490, 2530 -430;
  150 -2770, 850 -2650, 1650 -2730`);

export function rigaMouth(): Venue {
  return drawVenue({
    id: 'riga',
    center: [57.0658, 24.001],
    water: 'Rīgas jūras līcis',
    place: 'Rīga, Daugavas grīva',
    region: 'Rīga',
    country: { code: 'LV', name: 'Latvia' },
    names: {
      en: 'Gulf of Riga — Riga, river mouth',
      lt: 'Rygos įlanka — Ryga, Dauguvos žiotys',
      lv: 'Rīgas jūras līcis — Rīga, Daugavas grīva',
      it: 'Golfo di Riga — Riga, foce del fiume',
      pl: 'Zatoka Ryska — Ryga, ujście Dźwiny',
      sv: 'Rigabukten — Riga, flodmynningen',
      el: 'Κόλπος της Ρίγας — Ρίγα, εκβολή του ποταμού',
    },
    area: [-2750, -2850, 3850, 2250],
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
      hills: Array.from({ length: 16 }, (_, k) => ({
        at: [k * 500 - 2850, k * 200 - 2080],
        r: 230,
        h: 6 + ((k * 5) % 7),
      })),
      rolling: { h: 4, size: 500 },
      rise: 120,
      patches: [{ cover: 'wetland', ring: box(-2900, -2950, -150, -2150), wander: 120 }, ...beaches([COAST])],
      wild: (noise, inland) => (inland < 380 || noise > 0.25 ? 'forest' : 'grass'),
    },
  });
}
