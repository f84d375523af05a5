/*
 * Describes the Kaunas venue and hands it to `drawVenue` when the exported function is called.
 * Unlike a sea coast, the base is land, and the lake, its side valleys and the lower river are
 * painted on it as water. The dam line and the monastery's place come from the landmarks module,
 * so that the painted ground and the models agree. The remaining constants are roads, grouped by
 * the style of house that lines them.
 */
import { drawVenue } from '../draw';
import type { Ground } from '../ground';
import type { Venue } from '../pack';
import { circle, path, paths, smooth } from '../plane';
import type { Stroke } from '../shore';
import { COTTAGES, FARMS, FLATS, SHEDS_AND_HALLS } from '../styles';
import { DAM, kaunasHeroes, MONASTERY_AT } from './kaunas/heroes';

/** A river dammed to a wide lake between wooded bluffs: the dam in the west with the city behind it, a
 *  monastery on its headland, and a yacht harbour in the bay beside. Metres from the middle of the lake. */

const LAKE = path(`
  -2160 1180, -1800 1290, -1500 1430, -1260 1500, -1040 1420, -880 1200, -640 1040, -420 1060, -260 1230,
  -170 1500, 20 1680, 280 1640, 560 1440, 980 1360, 1420 1280, 1820 1060, 2130 680, 2260 220, 2420 -300,
  2750 -800, 3400 -1250, 3400 -2500, 2760 -2280, 2150 -1960, 1640 -1500, 1200 -1080, 700 -960, 220 -1120,
  -250 -1260, -720 -1100, -1180 -840, -1620 -520, -1980 -160, -2160 120`);

/** Side valleys that the lake filled. */
const COVES = paths(`
  -250 -1200, -330 -1500, -480 -1720;
  1750 1050, 1980 1350, 2060 1600;
  1300 -1080, 1250 -1400, 1080 -1700`);

/**
 * Starts at 760, the height of the dam's middle point, and just west of the dam's strip, then
 * leads away from the lake.
 */
const LOWER_RIVER = path('-2230 760, -2500 830, -2850 1060, -3300 1180');

/**
 * The order counts: the dam is land laid over water, so it must come after the lake and the river
 * to keep them apart.
 */
const STROKES: Stroke[] = [
  { paint: 'water', line: smooth(LAKE), wander: 34, coves: 300 },
  ...COVES.map((line): Stroke => ({ paint: 'water', line: smooth(line, 12, false), width: 90, wander: 26 })),
  { paint: 'water', line: smooth(LOWER_RIVER, 12, false), width: 210, wander: 8 },
  { paint: 'land', line: DAM, width: 62 },
];

/**
 * The hills stand around the lake, with centres well away from its shore. The small grass patches
 * clear the ground at the yacht harbour, around the monastery and along the dam, where the wild
 * cover would otherwise decide.
 */
const GROUND: Ground = {
  hills: [
    { at: [-200, 3000], r: 1600, h: 36 },
    { at: [2600, 2000], r: 1500, h: 36 },
    { at: [-1900, -1700], r: 1500, h: 42 },
    { at: [300, -2600], r: 1500, h: 46 },
    { at: [3100, -300], r: 900, h: 34 },
  ],
  rolling: { h: 26, size: 800 },
  rise: 105,
  patches: [
    { cover: 'urban', wander: 90, ring: path('-3100 1350, -1750 1450, -1500 2000, -1700 3100, -3100 3100') },
    { cover: 'grass', wander: 15, ring: circle(75, 14, -1330, 1570) },
    { cover: 'grass', wander: 6, ring: circle(95, 16, ...MONASTERY_AT) },
    { cover: 'grass', ring: DAM, reach: 45 },
  ],
  // The sand test must come first, because nearly all ground that close to the shore would pass
  // the forest test. The forest's depth changes with the noise: 0.2 gives 520 and -0.4 gives 220.
  // Beyond it the noise chooses between grass and field.
  wild(noise, inland) {
    // The bluffs are wooded but for a few falls of bare sand.
    if (inland < 60 && noise > 0.31) return 'sand';
    if (inland < 420 + noise * 500) return 'forest';
    return noise > 0.12 ? 'grass' : 'field';
  },
};

/**
 * All four lie within the urban patch of `GROUND`; keep them inside it if they are moved.
 */
const FLAT_ROADS = paths(`
  -2950 1800, -2050 1850; -2950 2050, -2000 2090; -2950 2300, -1950 2340; -2950 2560, -1900 2590`);
/**
 * The first road lies in the urban patch, the second on the other side of the lower river.
 */
const WORKS = paths('-2900 1480, -2100 1500; -2950 330, -2350 260');

/** Summer gardens with their little houses, on the flat land over the bluffs. */
const GARDENS = paths(`
  -1500 -1050, -1250 -1300, -900 -1450; -1600 -1200, -1350 -1450, -950 -1620; -1700 -1400, -1400 -1640, -1000 -1800;
  700 -1180, 900 -1330; 620 -1330, 850 -1500; 560 -1500, 800 -1680;
  900 1620, 1300 1560, 1560 1500; 880 1780, 1330 1720, 1640 1660; 900 1950, 1350 1890;
  2480 500, 2620 150, 2800 -150; 2620 620, 2780 260, 2950 0`);
/**
 * Passes behind the yacht harbour and the clubhouse and crosses the round grass patch there, so a
 * change to either place concerns this line too.
 */
const CLUB_ROAD = path('-1700 1460, -1450 1600, -1180 1610, -950 1560');
const FARM_ROADS = paths(`
  -600 2300, 400 2500, 1600 2400, 2900 2700; 2300 1700, 2900 1300;
  -2900 -900, -2000 -1900, -1200 -2700; -200 -2300, 900 -2500, 2200 -2800`);

export const kaunas = (): Venue =>
  drawVenue({
    id: 'kaunas',
    center: [54.862, 24.03],
    water: 'Kauno marios',
    place: 'Kaunas',
    region: 'Kauno apskritis',
    country: { code: 'LT', name: 'Lithuania' },
    names: {
      en: 'Kaunas Lagoon — Kaunas',
      lt: 'Kauno marios — Kaunas',
      lv: 'Kauņas jūra — Kauņa',
      it: 'Laguna di Kaunas — Kaunas',
      pl: 'Zalew Kowieński — Kowno',
      sv: 'Kaunaslagunen — Kaunas',
      el: 'Λίμνη Κάουνας — Κάουνας',
    },
    // Off the monastery.
    focus: [-420, 230],
    area: [-3000, -3000, 3200, 3000],
    base: 'land',
    strokes: STROKES,
    ground: GROUND,
    gridStep: 34,
    heroes: kaunasHeroes(),
    seed: 5486,
    quarters: [
      { roads: FLAT_ROADS, style: { ...FLATS, h: [14, 27] }, paved: 45 },
      { roads: WORKS, style: SHEDS_AND_HALLS, paved: 60 },
      { roads: GARDENS, style: { ...COTTAGES, gap: [6, 16], h: [2.8, 5] }, width: 7 },
      { roads: [CLUB_ROAD], style: { ...COTTAGES, gap: [14, 40] } },
      { roads: FARM_ROADS, style: FARMS },
    ],
  });
