/*
 * Gathers the shores, ground cover, house quarters and landmarks of one lake and hands them to
 * `drawVenue`. The lake's outline is the root of it: smoothed whole it becomes the water, and runs
 * of its corners become the reed belts. The belts and the islets are turned into reed beds once,
 * and those same beds feed both the wetland patches and the reed models. The outlines are worked
 * out as the module loads, while the drawing waits for the call.
 */
import { drawVenue } from '../draw';
import type { Ground } from '../ground';
import type { Venue } from '../pack';
import { circle, frame, path, paths, type Ring, smooth } from '../plane';
import { moleOutline } from '../seamarks';
import type { Stroke } from '../shore';
import { COTTAGES, FLATS, VILLAS } from '../styles';
import type { HouseStyle } from '../town';
import { kisezersHeroes, type ReedBed } from './kisezers/heroes';

/** A wide shallow lake inside a city: the park's tall pines with the zoo on one side, reeds and gardens on the
 *  other, and blocks of flats over the trees. Metres from the lake's middle, off the park. */

/** Clockwise from the channel to the great river. */
const LAKE = path(`
  -1835 1665, -1550 1860, -1170 1740, -850 1680, -420 1345, -55 1265, 295 965, 720 910, 1005 545,
  1335 325, 1415 -130, 1685 -420, 1605 -835, 1440 -1150, 1020 -1155, 640 -1210, 435 -940, 340 -700,
  135 -555, -110 -610, -285 -415, -520 -225, -635 60, -980 285, -1175 585, -1565 860, -1740 1225`);

const CHANNELS = paths(`
  -1770 1530, -2040 1700, -2380 1870;
  1495 -985, 1770 -1225, 1940 -1565, 2245 -1970`);

/** Where the reeds grow, from one corner of the lake's outline to another. */
const REED_SHORES: [from: number, to: number][] = [
  [1, 3],
  [4, 6],
  [7, 9],
  [10, 12],
  [13, 16],
  [24, 26],
];
/**
 * Serves whole as the width of the painted belt and halved as the offset of its front, so the two
 * stay in step.
 */
const REED_WIDTH = 90;

/** Reeds that stand alone in the shallows: their middle, half their length and half their width. */
const REED_ISLETS: [x: number, y: number, long: number, wide: number][] = [
  [400, 390, 62, 24],
  [505, 325, 34, 15],
  [-330, 560, 52, 22],
  [1062, -901, 60, 30],
  [1148, -867, 30, 16],
];

/**
 * Both indices are corners of `LAKE` and both are included, hence the `+ 1`: `[1, 3]` takes
 * corners 1, 2 and 3. Adding or removing a corner shifts the belts after it, and a range cannot
 * run past the last corner, 26, back to 0.
 */
function reedShore([from, to]: [number, number]): Ring {
  return smooth(LAKE.slice(from, to + 1), 7, false);
}

/** Where a belt of reeds ends toward the water. */
function front(shore: Ring): Ring {
  // The cut relies on `moleOutline` giving one whole side first, point for point with the shore.
  // Which side that is follows from the direction of `LAKE`.
  return moleOutline(shore, REED_WIDTH / 2).slice(0, shore.length);
}

const islets = REED_ISLETS.map(([x, y, long, wide]) =>
  frame([x, y], 125).ring(
    circle(1, Math.round(long * 1.4)).map(([u, v]) => {
      // Varies the radius between 0.68 and 1.32 at the most; adding `x` shifts the wave, so the
      // islets do not share one shape.
      const bulge = 1 + 0.22 * Math.sin(5 * v + x) + 0.1 * Math.sin(11 * u);
      return [u * wide * bulge, v * long * bulge];
    }),
  ),
);
/**
 * A front is an open line, so an islet repeats its first point to close the loop. `islets` keeps
 * the order of `REED_ISLETS`, which lets `k` pair an outline with its width: 24 gives a depth of
 * 19.2.
 */
const REEDS: ReedBed[] = [
  ...REED_SHORES.map((reach) => ({ front: front(reedShore(reach)), depth: 40 })),
  ...REED_ISLETS.map(([, , , wide], k) => ({ front: [...islets[k]!, islets[k]![0]!], depth: wide * 0.8 })),
];

/**
 * Order matters: the islets and reed belts are land laid over the lake's water, and would be lost
 * if the lake came after them.
 */
const STROKES: Stroke[] = [
  { paint: 'water', line: smooth(LAKE), wander: 34, coves: 260 },
  ...CHANNELS.map(
    (line): Stroke => ({ paint: 'water', line: smooth(line, 12, false), width: 90, wander: 12 }),
  ),
  ...islets.map((line): Stroke => ({ paint: 'land', line })),
  ...REED_SHORES.map((reach): Stroke => ({ paint: 'land', line: reedShore(reach), width: REED_WIDTH })),
];

/** The garden city among the pines behind the zoo. */
const PARK_STREETS = paths(`
  -1940 475, -1600 170, -1260 -135, -950 -440, -680 -780;
  -2005 340, -1665 35, -1325 -270, -1020 -580, -750 -920;
  -2075 205, -1735 -100, -1395 -410, -1090 -715, -815 -1055;
  -1600 170, -1835 -135; -1260 -135, -1495 -440; -950 -440, -1190 -750`);

const FLAT_STREETS = paths(`
  100 -1370, 545 -1405, 1020 -1435, 1565 -1405;
  35 -1450, 545 -1505, 1090 -1540, 1700 -1515;
  -70 -1585, 545 -1630, 1155 -1665, 1770 -1655;
  -2110 1020, -1940 850; -2175 885, -2005 720`);

const GARDEN_ROADS = paths(`
  -1290 1940, -715 1740, -340 1540, 55 1335, 435 1155, 835 950, 1180 665, 1400 305, 1590 -55, 1790 -440;
  -205 1645, 160 1450, 545 1280, 950 1060, 1305 750, 1530 380, 1715 20, 1915 -410;
  55 1335, 160 1450, 285 1700; 835 950, 950 1060, 1190 1325; 1400 305, 1530 380, 1835 545`);

/**
 * Centred on the point where the zoo's model stands, so the two have to move together.
 */
const ZOO = circle(150, 16, -595, -293);

/**
 * Patches go from wide to narrow, forest, then the zoo's grass, then its sand paddocks, so the
 * later ones must lie on top.
 */
const GROUND: Ground = {
  hills: [
    { at: [-1020, -238], r: 286, h: 8 },
    { at: [-442, -782], r: 258, h: 9 },
    { at: [-1598, 408], r: 286, h: 7 },
  ],
  rolling: { h: 4, size: 420 },
  rise: 160,
  patches: [
    {
      cover: 'forest',
      wander: 90,
      ring: path(`
        -2310 1290, -1700 1360, -1020 610, -340 -70, 205 -545, 240 -750, 285 -1190, -205 -1325, -680 -1325,
        -1155 -885, -1700 -340, -2310 205`),
    },
    ...GARDEN_ROADS.map((ring) => ({ cover: 'forest' as const, ring, reach: 90, wander: 60 })),
    { cover: 'grass', wander: 12, ring: ZOO },
    // Its paddocks.
    { cover: 'sand', ring: circle(45, 12, -586, -217) },
    { cover: 'sand', ring: circle(45, 12, -536, -268) },
    { cover: 'grass', wander: 20, ring: circle(120, 16, -157, -756) },
    // The park's bathing beach.
    { cover: 'sand', ring: path(`-55 -600, 130 -585`), reach: 48 },
    ...REEDS.map(({ front: ring }) => ({ cover: 'wetland' as const, ring, reach: 75, wander: 12 })),
  ],
  // Nearness to the shore is tested first: at 30 m inland a noise of 0.5 still gives wetland, and
  // from 40 m on the noise decides.
  wild: (noise, inland) => (inland < 40 ? 'wetland' : noise > 0.1 ? 'forest' : 'grass'),
};

const TALL_FLATS: HouseStyle = { ...FLATS, h: [26, 29], front: [50, 110], gap: [25, 70] };

export const kisezers = (): Venue =>
  drawVenue({
    id: 'kisezers',
    center: [57.021, 24.168],
    water: 'Ķīšezers',
    place: 'Rīga, Mežaparks',
    region: 'Rīga',
    country: { code: 'LV', name: 'Latvia' },
    names: {
      en: 'Lake Ķīšezers — Riga, Mežaparks',
      lt: 'Kyšezeris — Ryga, Mežaparkas',
      lv: 'Ķīšezers — Rīga, Mežaparks',
      it: 'Lago Ķīšezers — Riga, Mežaparks',
      pl: 'Jezioro Ķīšezers — Ryga, Mežaparks',
      sv: 'Ķīšezers — Riga, Mežaparks',
      el: 'Λίμνη Κίσεζερς — Ρίγα, Μέζαπαρκς',
    },
    area: [-2142, -1842, 2058, 1938],
    base: 'land',
    strokes: STROKES,
    ground: GROUND,
    gridStep: 25,
    // A function rather than a list, because the zoo and the pines need the height of the ground
    // beneath them.
    heroes: (height) => kisezersHeroes(REEDS, height),
    seed: 5702,
    open: [ZOO, circle(120, 16, -157, -756)],
    quarters: [
      { roads: FLAT_STREETS, style: TALL_FLATS, paved: 60 },
      { roads: PARK_STREETS, style: VILLAS },
      { roads: GARDEN_ROADS, style: { ...COTTAGES, gap: [14, 40] } },
    ],
  });
