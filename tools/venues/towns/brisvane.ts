/*
 * Describes one town as plain data and hands it to drawVenue, which turns it into a Venue.
 * Shorelines become strokes, street lines and districts are paired with house styles, and hills
 * and patches shape the ground. Everything, the landmarks from brisvaneHeroes included, shares one
 * grid of metres with x to the east and y to the north, so moving a shore or hill means checking
 * what stands on it.
 */
import { drawVenue } from '../draw';
import { beaches } from '../ground';
import type { Venue } from '../pack';
import { circle, path, paths, smooth } from '../plane';
import type { Stroke } from '../shore';
import { COTTAGES, FARMS, GABLE_HOUSES, OLD_BLOCKS, TOWN_HOUSES } from '../styles';
import { brisvaneHeroes } from './brisvane/heroes';

/** A town that exists only here: painted houses round a small harbour in a wide bay, a lighthouse on the hill
 *  above their roofs, and down the beach a dune as high as a church. Metres from a point in the bay. */

const BEACH = path(`260 -3500, 130 -2700, 20 -2000, -50 -1450, -70 -950, 0 -600, 130 -300, 340 -90`);
/**
 * Takes up the coast where BEACH ends and must run on northward: STROKES joins the two into one
 * outline and closes it at x 2600, beyond the area's edge at 2200. Reversed, the outline would
 * cross itself.
 */
const HEAD =
  path(`470 100, 480 330, 380 580, 180 780, -60 930, -330 1060, -560 1250, -660 1480, -560 1720, -330 1900,
  -230 2300, -290 2800, -200 3500`);
/**
 * The day mark, its hill and the heath are all centred on (-1360, 1260) inside this ring, so they
 * have to move with it.
 */
const SKERRY = path('-1430 1280, -1350 1350, -1290 1270, -1330 1180, -1400 1190');

/**
 * The harbour is cut out of the land, so its stroke comes after the land's. Its eastern side at x
 * 490 lies just inland of HEAD's first points, at 470 and 480.
 */
const STROKES: Stroke[] = [
  {
    paint: 'land',
    line: [...smooth([...BEACH, ...HEAD], 15, false), [2600, 3500], [2600, -3500]],
    wander: 14,
  },
  { paint: 'land', line: smooth(SKERRY, 10), wander: 18, coves: 60 },
  // The harbour's straight quays.
  { paint: 'water', line: path('200 100, 490 100, 490 470, 200 470') },
];

/** Where `src/world/venue/placeholders.ts` has the lighthouse and the dune, too. */
const LIGHTHOUSE = [758, 500] as const;
const DUNE = [316, -979] as const;

/** Stronger than paint, since walls keep only a part of their own colour. */
const PAINT = ['#d01f14', '#f0a800', '#0f6fc0', '#12883a', '#e65a10', '#ffffff', '#fff0c0', '#7fd0e0'];

/**
 * Each ring has to stay convex for Town.district. The edge at x 545 leaves room for the row along
 * QUAY, where the deepest house ends at 519 + 6.2 + 16 = 541.2.
 */
const OLD_TOWN = paths(`
  545 110, 545 350, 640 360, 800 250, 800 90;
  545 -90, 545 95, 800 75, 860 -90;
  815 90, 815 250, 980 200, 1010 60, 870 -80`);
/** The painted fronts that look over the harbour. */
const QUAY = path('519 -95, 519 370');
const MAIN_STREETS = paths(`
  390 -120, 680 -140, 1000 -110, 1400 20, 2100 60;
  520 380, 560 560, 480 760, 300 950, 80 1090`);
/**
 * The second lane swings round the lighthouse's hill: its nearest point, (950, 520), is 193 metres
 * from the top, outside the hill's radius of 170.
 */
const HILL_LANES = paths(`
  900 320, 1060 330, 1180 230, 1330 200;
  950 520, 960 680, 860 800, 640 820;
  1060 440, 1120 620, 1060 830, 860 960, 560 1010;
  600 -260, 900 -260, 1250 -170;
  560 -380, 900 -390, 1300 -310;
  1080 -40, 1200 130, 1420 330`);
const COUNTRY_ROADS = paths(`
  560 1040, 900 1500, 1000 2100, 900 2900;
  1300 330, 1600 900, 1700 1700;
  1300 -330, 1500 -1200, 1400 -2300, 1500 -2900`);

export function brisvane(): Venue {
  return drawVenue({
    id: 'brisvane',
    center: [55.376, 21.04],
    water: 'Korvalės įlanka',
    place: 'Brisvane',
    region: 'Brisvane',
    country: { code: 'LT', name: 'Lithuania' },
    names: {
      en: 'Korvale Bay — Brisvane',
      lt: 'Korvalės įlanka — Brisvanė',
      lv: 'Korvales līcis — Brisvane',
      it: 'Baia di Korvale — Brisvane',
      pl: 'Zatoka Korvale — Brisvane',
      sv: 'Korvaleviken — Brisvane',
      el: 'Κόλπος Κόρβαλε — Μπρισβάνε',
    },
    focus: [-480, 60],
    area: [-3000, -3000, 2200, 3000],
    base: 'water',
    strokes: STROKES,
    seed: 5538,
    gridStep: 40,
    heroes: brisvaneHeroes(),
    open: [circle(45, 12, ...LIGHTHOUSE)],
    quarters: [
      {
        districts: OLD_TOWN,
        size: 3400,
        street: 7,
        jitter: 0.2,
        style: { ...OLD_BLOCKS, walls: PAINT },
      },
      {
        roads: [QUAY],
        style: {
          ...GABLE_HOUSES,
          walls: PAINT,
          gap: [0.2, 0.6],
          setback: [6, 6.2],
          h: [8, 12],
          sheds: 0,
          empty: 0,
        },
        paved: 25,
      },
      { roads: MAIN_STREETS, style: { ...TOWN_HOUSES, walls: PAINT }, paved: 25 },
      { roads: HILL_LANES, style: { ...COTTAGES, gap: [5, 14] }, paved: 18 },
      { roads: COUNTRY_ROADS, style: FARMS },
    ],
    ground: {
      hills: [
        { at: [...LIGHTHOUSE], r: 170, h: 32 },
        { at: [1350, 330], r: 420, h: 52 },
        { at: [1250, -420], r: 380, h: 40 },
        { at: [820, 1230], r: 400, h: 44 },
        { at: [-380, 1480], r: 250, h: 34 },
        { at: [-1360, 1260], r: 60, h: 9 },
        // The great dune and its lower neighbours.
        { at: [...DUNE], r: 210, h: 58 },
        { at: [330, -1340], r: 200, h: 34 },
        { at: [380, -700], r: 130, h: 12 },
        { at: [420, -1900], r: 330, h: 24 },
      ],
      rolling: { h: 6, size: 700 },
      rise: 90,
      patches: [
        { cover: 'forest', ring: path('60 -3300, -80 -1000, 200 -420, 1150 -480, 1300 -3300'), wander: 70 },
        {
          cover: 'forest',
          ring: path('-800 1200, -200 1050, 250 1250, 300 1700, -100 2100, -700 1800'),
          wander: 60,
        },
        { cover: 'heath', ring: circle(130, 12, -1360, 1260) },
        ...beaches([BEACH]),
        {
          cover: 'sand',
          ring: path('-120 -620, 330 -560, 640 -850, 660 -1250, 480 -1620, -120 -1650'),
          wander: 50,
        },
        { cover: 'urban', ring: path('500 -130, 500 420, 1000 240, 1040 -100'), wander: 15 },
      ],
      // Tested from high to low, or grass would swallow the forest. A noise of 0.3 gives forest, 0
      // grass and -0.4 field; exactly 0.12 is still grass.
      wild: (noise) => (noise > 0.12 ? 'forest' : noise > -0.15 ? 'grass' : 'field'),
    },
  });
}
