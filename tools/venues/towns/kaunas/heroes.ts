/*
 * Builds the landmarks around the Kaunas lake: the monastery, the yacht harbour, its clubhouse and
 * the power station in the dam. Models are drawn around their own origin with heights from a local
 * zero, and plain blocks repeat their main shapes in world metres. The dam line and the
 * monastery's place are exported because the venue also shapes its ground with them.
 */
import { heroFrame, Model, type Openings } from '../../model';
import type { Hero } from '../../pack';
import { circle, type Frame, frame, type Point, path, type Ring, rectangle } from '../../plane';
import { mole, moleOutline } from '../../seamarks';
import { marinaSight } from '../../sights';
import type { Building } from '../../town';

const WHITE = '#efe9dc';
const OCHRE = '#ecd3a4';
const TILE = '#a4553c';
const COPPER = '#5d7f74';
const DARK = '#35302c';

/**
 * The middle point is the origin of the power station, so it must stay second in the list and lie
 * where the hall should stand.
 */
export const DAM = path('-2160 1330, -2190 760, -2170 -120');

/** On the headland; its church looks at the lake over the trees. */
export const MONASTERY_AT: Point = [-600, 1175];
/**
 * Used for the model's frame and for the blocks' frame alike, which keeps the two aligned.
 */
const MONASTERY_BEARING = 175;

const WINDOWS: Openings = { colour: DARK, w: 1.3, h: 2.6, every: 5, sills: [3.5, 9.5] };

export function kaunasHeroes(): Hero[] {
  return [
    monastery(),
    marinaSight({ id: 'yacht-harbour', name: 'Yacht Harbour' }, [-1290, 1490], 172, {
      pontoons: 3,
      length: 70,
    }),
    yachtClub(),
    powerStation(),
  ];
}

/** A six-sided church under a high dome, two towers before it and the monks' wings on both sides. */
function monastery(): Hero {
  const model = new Model();
  const at = heroFrame(MONASTERY_BEARING);
  const nave = at.ring(circle(15, 6));
  model.walls(nave, -1, 17, WHITE, WINDOWS);
  model.spire(nave, 17, 9, TILE, 0.8);
  // The drum starts at 17, where the nave's walls end, so its lower part is hidden in the roof,
  // which climbs from there to 26. The profile then goes up over the cornice, dome and lantern to
  // the tip at 48.
  model.turned([0, 0], 16, [
    [8.6, 17, OCHRE],
    [8.6, 27, WHITE],
    [9.3, 27],
    [9.3, 28, COPPER],
    [8.8, 31],
    [7.2, 34.5],
    [4.4, 37.2],
    [2, 38.4, WHITE],
    [2, 42.5, COPPER],
    [2.5, 42.5],
    [1, 44.6],
    [0, 48],
  ]);
  circle(8.7, 12).forEach((a, k, drum) => {
    // Sills count from 19, so these windows run from 21 to 25.4 and stay below the cornice at 27.
    model.openings(a, drum[(k + 1) % drum.length]!, 19, { ...WINDOWS, h: 4.4, sills: [2], pointed: true });
  });
  // The front is 17 wide and the towers begin at 8 on either side, so they overlap by half a metre
  // and no slit remains.
  model.block(at.ring(rectangle(17, 7, 0, 16)), -1, 19, OCHRE, TILE, { ...WINDOWS, sills: [4, 12] });
  for (const side of [-1, 1]) tower(model, at, side * 11.5, 15);
  const wing = { foot: -1, top: 8, rise: 4.5, roof: 'hipped', wall: WHITE, tile: TILE } as const;
  const openings = { ...WINDOWS, w: 1.1, h: 1.6, every: 4, sills: [2.6, 5.6] };
  for (const side of [-1, 1]) {
    // The ranges are written out for each side so that the smaller number comes first in both.
    const [near, far] = side < 0 ? [-58, -20] : [20, 58];
    model.house(at, [near, -9, far, 2], { ...wing, openings });
    // The outer 12 of the wing continue backwards from -9 to -46, which makes an L on each side.
    const end = side < 0 ? [-58, -46] : [46, 58];
    model.house(at, [end[0]!, -46, end[1]!, -9], { ...wing, openings });
  }
  const world = frame(MONASTERY_AT, MONASTERY_BEARING);
  const part = (ring: Ring, h: number, roof: Building['roof'], rh: number, top: string): Building => ({
    kind: 'church',
    h,
    roof,
    rh,
    wall: WHITE,
    top,
    anchor: MONASTERY_AT,
    rings: [world.ring(ring)],
  });
  // The same shapes as above, given by centre and size: a wing from 20 to 58 becomes centre 39 and
  // width 38, and its back part from -46 to -9 becomes centre -27.5 and depth 37. Changes to the
  // model must be repeated here.
  const blocks = [
    part(circle(15, 6), 20, 'pyramidal', 6, TILE),
    part(circle(8, 10), 30, 'cone', 15, COPPER),
    ...[-11.5, 11.5].map((u) => part(rectangle(7, 7, u, 15), 29, 'pyramidal', 8, COPPER)),
    ...[-39, 39].map((u) => part(rectangle(38, 11, u, -3.5), 8, 'hipped', 4.5, TILE)),
    ...[-52, 52].map((u) => part(rectangle(12, 37, u, -27.5), 8, 'hipped', 4.5, TILE)),
  ];
  return { id: 'monastery', name: 'Pažaislis', at: MONASTERY_AT, model, blocks, lod: 7000, onHill: true };
}

function tower(model: Model, at: Frame, u: number, v: number): void {
  const shaft = at.ring(rectangle(7, 7, u, v));
  model.walls(shaft, -1, 29, OCHRE, {
    colour: DARK,
    w: 1.6,
    h: 3.6,
    every: 9,
    sills: [8, 17, 25],
    pointed: true,
  });
  // The cap begins at 28.6, a little below the shaft's top at 29, to close the joint. Its radius
  // of 5 is about the distance from the axis to the shaft's corners, 4.95.
  model.turned(at.point(u, v), 10, [
    [5, 28.6, COPPER],
    [4.4, 31],
    [2, 33],
    [1.6, 34.5],
    [2, 35.6],
    [0, 39],
  ]);
}

/** The clubhouse with its terrace over the boats. */
function yachtClub(): Hero {
  const at: Point = [-1210, 1555];
  const bearing = 80;
  const model = new Model();
  const local = heroFrame(bearing);
  const glass: Openings = { colour: '#4d6a7c', w: 2.8, h: 2, every: 3.4, sills: [1.9, 5.2] };
  model.block(local.ring(rectangle(12, 34)), -1, 8, '#f2f0ea', '#7d858a', glass);
  model.block(local.ring(rectangle(7, 9, 0, -6)), 8, 12, '#2f5f8c', '#7d858a', { ...glass, sills: [1.2] });
  // At 9 from the middle the mast stands clear of the house, whose wall is at 6.
  const mast: Point = local.point(9, 12);
  model.bar([...mast, 0], [...mast, 17], 0.25, '#f2f0ea');
  const block: Building = {
    kind: 'ordinary',
    h: 8,
    roof: 'flat',
    wall: '#f2f0ea',
    top: '#7d858a',
    rings: [frame(at, bearing).ring(rectangle(12, 34))],
  };
  return { id: 'yacht-club', name: 'Yacht Club', at, model, blocks: [block], lod: 4000, onHill: true };
}

/** The dam and the power station's long hall in it. */
function powerStation(): Hero {
  const at: Point = DAM[1]!;
  const model = new Model();
  // The model needs the dam relative to the station, while `solid` below takes the same line in
  // world metres.
  mole(
    model,
    DAM.map(([x, y]): Point => [x - at[0], y - at[1]]),
    24,
    6,
  );
  const local = heroFrame(2);
  const glass: Openings = { colour: '#3d4f5a', w: 5, h: 7, every: 9, sills: [4] };
  model.block(local.ring(rectangle(20, 150)), 0, 21, '#cfc9bb', '#8b8f90', glass);
  // Six piers, 24 apart from -60 to 60, stand beside the hall, and each carries a bar from its top
  // at 11 up to 15.
  for (let v = -60; v <= 60; v += 24) {
    model.block(local.ring(rectangle(5, 4, 22, v)), -1, 11, '#b9b6ac');
    model.bar([...local.point(22, v), 11], [...local.point(22, v), 15], 0.8, '#c98f2f');
  }
  const block: Building = {
    kind: 'ordinary',
    h: 21,
    roof: 'flat',
    wall: '#cfc9bb',
    top: '#8b8f90',
    rings: [frame(at, 2).ring(rectangle(20, 150))],
  };
  return {
    id: 'power-station',
    name: 'Power Station',
    at,
    model,
    blocks: [block],
    lod: 8000,
    solid: [moleOutline(DAM, 27)],
  };
}
