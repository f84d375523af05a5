/*
 * Describes the Jūrmala venue and hands it to `drawVenue` when the exported function is called.
 * Nearly everything hangs on one coast line: streets, beach paths, dune hills, land cover and the
 * landmarks are placed by their distance from it, with smaller `y` lying further inland. Moving
 * the coast moves them all, while the river and the meadow road have their own fixed points.
 */
import { drawVenue } from '../draw';
import type { Ground } from '../ground';
import type { Venue } from '../pack';
import { path, type Ring, smooth } from '../plane';
import { COTTAGES, TOWN_HOUSES, VILLAS } from '../styles';
import type { HouseStyle } from '../town';
import { jurmalaHeroes } from './jurmala/heroes';

/** A beach without an end along the open gulf: pines on the dune behind it, wooden villas under the pines, and
 *  a wide slow river at their back. Metres from a point at sea. */

const COAST: Ring = path(
  `-4000 -170, -3000 -370, -2000 -520, -1000 -620, 0 -660, 1000 -630, 2000 -540, 3000 -390, 4000 -190`,
);

const RIVER: Ring = path(
  `-4000 -2000, -3000 -1580, -2300 -1120, -1650 -970, -1000 -1180, -300 -1600, 500 -1830, 1400 -1720, 2200 -1420, 3000 -1390, 4000 -1750`,
);

/** A line that keeps its distance from the sea. */
function inland(metres: number, from = -3600, to = 3600): Ring {
  // The shift goes straight along `y`, not at right angles to the shore, so the true distance is a
  // little shorter where the coast slants: with a fall of 200 over 1000, a shift of 360 lies about
  // 353 from it.
  return smooth(COAST, 60, false)
    .filter(([x]) => x >= from && x <= to)
    .map(([x, y]) => [x, y - metres]);
}

const VILLA_STREETS = [190, 275, 450, 545, 640].map((metres) => inland(metres));
/** The strolling street with its cafés, and how the villas' street goes on at both its ends. */
const STROLL = inland(360, -900, 900);
/**
 * These start 60 beyond the strolling street's ends, so the two styles of houses do not overlap on
 * the same line.
 */
const STROLL_ENDS = [inland(360, -3600, -960), inland(360, 960)];
const BEACH_PATHS = Array.from({ length: 25 }, (_, k): Ring => {
  const x = -3480 + k * 290;
  // Takes `y` from the coast point nearest in `x`. The paths run from -3480 to 3480, inside the
  // range that `inland` returns by default.
  const [, y] = inland(0).reduce((best, p) => (Math.abs(p[0] - x) < Math.abs(best[0] - x) ? p : best));
  return [
    [x, y - 130],
    [x + 25, y - 780],
  ];
});

const MEADOW_ROAD = path(
  `-3500 -2050, -2500 -1550, -1650 -1300, -900 -1600, -300 -1950, 500 -2180, 1500 -2080, 2300 -1750, 3500 -1900`,
);

/**
 * Every third point of the shifted coast gets a dune, with heights that repeat after five: 3.2,
 * 4.6, 6, 3.9 and 5.3. The forest ring goes out along the shore and back along the reversed inner
 * line; without the reversal its sides would cross.
 */
const GROUND: Ground = {
  hills: inland(125)
    .filter((_, k) => k % 3 === 0)
    .map((at, k) => ({ at, r: 120, h: 3.2 + ((k * 7) % 5) * 0.7 })),
  rolling: { h: 3, size: 260 },
  rise: 110,
  patches: [
    { cover: 'forest', ring: [...inland(0), ...inland(740).reverse()], wander: 30 },
    { cover: 'heath', ring: inland(0, -4000, 4000), reach: 84, wander: 12 },
    { cover: 'sand', ring: inland(0, -4000, 4000), reach: 52, wander: 6 },
  ],
  // The test for the shore comes first, so ground within 45 is wetland whatever the noise says.
  wild(noise, shore) {
    if (shore < 45) return 'wetland';
    if (noise > 0.5) return 'forest';
    return noise < -0.1 ? 'field' : 'grass';
  },
};

const MAJORI: HouseStyle = { ...TOWN_HOUSES, gap: [2, 12], h: [6, 10] };

export const jurmala = (): Venue =>
  drawVenue({
    id: 'jurmala',
    center: [56.982, 23.795],
    water: 'Rīgas jūras līcis',
    place: 'Jūrmala',
    region: 'Jūrmala',
    country: { code: 'LV', name: 'Latvia' },
    names: {
      en: 'Gulf of Riga — Jūrmala',
      lt: 'Rygos įlanka — Jūrmala',
      lv: 'Rīgas jūras līcis — Jūrmala',
      it: 'Golfo di Riga — Jūrmala',
      pl: 'Zatoka Ryska — Jurmała',
      sv: 'Rigabukten — Jūrmala',
      el: 'Κόλπος της Ρίγας — Γιούρμαλα',
    },
    area: [-3498, -2298, 3498, 2202],
    base: 'water',
    strokes: [
      {
        paint: 'land',
        line: [...smooth(COAST, 30, false), [4000, -4000], [-4000, -4000]],
        wander: 7,
        coves: 260,
      },
      { paint: 'water', line: smooth(RIVER, 20, false), width: 230, wander: 24, coves: 300 },
    ],
    ground: GROUND,
    gridStep: 33,
    // The landmarks get the same unshifted line that the streets are measured from, ordered from
    // west to east.
    heroes: (height) => jurmalaHeroes(inland(0), height),
    seed: 5698,
    // Nothing is built on the dune.
    open: [[...inland(0), ...inland(150).reverse()]],
    quarters: [
      { roads: BEACH_PATHS },
      { roads: [STROLL], style: MAJORI, paved: 26 },
      { roads: [...VILLA_STREETS, ...STROLL_ENDS], style: VILLAS },
      { roads: [MEADOW_ROAD], style: { ...COTTAGES, gap: [15, 70] } },
    ],
  });
