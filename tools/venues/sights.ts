/*
 * Assembles complete heroes from the shared builders, each function filling a fresh model and
 * returning it with whatever plain blocks and water outlines that sight needs. Two sets of
 * coordinates run side by side: the model is in metres from the hero's `at`, while blocks and
 * `solid` rings stay in the coordinates `at` itself is given in. `localTo` and `heroFrame` serve
 * the first, `frame` the second. Mixing them up would part the model from its blocks or its
 * outline.
 */
import { mulberry32 } from '#base/rng';
import { heroFrame, Model, type Openings } from './model';
import type { Hero } from './pack';
import { circle, frame, type Point, type Ring, rectangle, smooth } from './plane';
import { gantryCrane, lighthouse, mole, moleOutline, ship, slewingCrane, yacht } from './seamarks';
import type { Building } from './town';

/** Heroes that many places have, each whole with its model, its plain blocks and its outline in the water. */

type Named = Pick<Hero, 'id' | 'name'>;

/**
 * Shared defaults with no rows of their own; users spread these first, then set `sills`, and the
 * caller's openings come last and win.
 */
const WINDOWS: Openings = { colour: '#33424f', w: 2.2, h: 1.9, every: 3.6, sills: [] };
const MOLE = { half: 6, top: 2.8 };

/** A mole from the land to its head, where a light in `bands` stands. */
export function moleSight(named: Named, line: Point[], bands: string[]): Hero {
  // The third point of the line is the hero's origin, or the first when the line is shorter. Any
  // point would serve, provided `local` is measured from the same one.
  const at = line[2] ?? line[0]!;
  const model = new Model();
  const local = line.map(localTo(at));
  mole(model, local, MOLE.half, MOLE.top);
  const head = local[local.length - 1]!;
  // The round head tops out at 3, just above the paving at 2.8, so the two surfaces don't
  // coincide, and the light stands on it.
  model.turned(head, 16, [
    [13, -1.5, '#8b877f'],
    [9, 3, '#c3bdb0'],
    [0, 3],
  ]);
  lighthouse(model, head, 3, 14, 1.9, bands);
  // Taken from `line`, not `local`. At height 0 the model's slopes lie about 6.9 m from the middle
  // line and the head's about 11.7 m from its centre, so 8.5 and 12 enclose both.
  const solid = [moleOutline(line, MOLE.half + 2.5), circle(12, 12, ...line[line.length - 1]!)];
  return { ...named, at, model, blocks: [], lod: 9000, solid };
}

/** A lighthouse on land; `plain` is its colour from afar. */
export function lighthouseSight(
  named: Named,
  at: Point,
  { height, r, bands, plain }: { height: number; r: number; bands: string[]; plain: string },
): Hero {
  const model = new Model();
  // The foot is sunk 2 m so that uneven ground shows no gap below it; the tip is therefore at
  // height - 2.
  lighthouse(model, [0, 0], -2, height, r, bands);
  const block: Building = {
    kind: 'ordinary',
    h: height - 6,
    roof: 'cone',
    rh: 5,
    wall: plain,
    top: '#a33227',
    rings: [circle(r - 0.6, 10, ...at)],
  };
  return { ...named, at, model, blocks: [block], lod: 7000, onHill: true };
}

interface Harbour {
  /** Places with the bearing of the water. */
  gantries?: [at: Point, bearing: number, colour: string][];
  slewing?: [at: Point, bearing: number][];
  ships?: [at: Point, bearing: number, length: number, hull: string, cargo: string[]][];
}

/** The quays' cranes and the ships alongside. */
export function harbourSight(
  named: Named,
  at: Point,
  { gantries = [], slewing = [], ships = [] }: Harbour,
): Hero {
  const model = new Model();
  const local = localTo(at);
  for (const [place, bearing, colour] of gantries)
    gantryCrane(model, heroFrame(bearing, local(place)), colour);
  for (const [place, bearing] of slewing) slewingCrane(model, heroFrame(bearing, local(place)), '#d99a2b');
  for (const [place, bearing, length, hull, cargo] of ships) {
    ship(model, heroFrame(bearing, local(place)), length, hull, cargo);
  }
  // Only ships block the water, as the cranes add nothing here. The rectangle takes the beam ratio
  // from `ship` and ignores the tapering bow: a 100 m ship covers 15 by 100.
  const solid = ships.map(([place, bearing, length]) =>
    frame(place, bearing).ring(rectangle(length * 0.15, length)),
  );
  return { ...named, at, model, blocks: [], lod: 9000, solid };
}

/** Tall flat-roofed houses that stand out of a town. */
export function highRiseSight(
  named: Named,
  at: Point,
  towers: [at: Point, w: number, d: number, height: number, colour: string][],
  bearing: number,
  windows: Partial<Openings> = {},
): Hero {
  const model = new Model();
  const blocks = towers.map(([place, w, d, height, colour]): Building => {
    const ring = frame(place, bearing).ring(rectangle(w, d));
    // Window rows start at 3 m and repeat every 3.4 m. A 40 m tower gets floor(11.76) - 1 = 10
    // rows, the last at 33.6, which leaves wall above the top windows. Below 6.8 m there are none.
    const floors = Array.from({ length: Math.floor(height / 3.4) - 1 }, (_, k) => 3 + k * 3.4);
    model.block(ring.map(localTo(at)), -2, height, colour, '#8f9498', {
      ...WINDOWS,
      sills: floors,
      ...windows,
    });
    return { kind: 'ordinary', h: height, roof: 'flat', wall: colour, top: '#8f9498', rings: [ring] };
  });
  return { ...named, at, model, blocks, lod: 7000, onHill: true };
}

interface Church {
  /** Across and along; its walls, and its ridge above them. */
  nave: { w: number; d: number; h: number; rise: number; windows?: Partial<Openings> };
  /** A square tower, its middle `v` along the nave's middle line. */
  tower: { w: number; v: number; h: number; spire: number; bells?: Partial<Openings> };
  /**
   * `wall` colours nave and tower alike; `tile` goes on the nave's roof and `spire` on the
   * tower's, in the model only.
   */
  wall: string;
  tile: string;
  spire: string;
}

/** A church with one tower; `bearing` is that of its nave. */
export function churchSight(
  named: Named,
  at: Point,
  bearing: number,
  { nave, tower, wall, tile, spire }: Church,
): Hero {
  const model = new Model();
  // Given no place, this frame stands at the model's origin, which is where the hero's `at` falls.
  // `world` below lays the same shapes out for the blocks.
  const local = heroFrame(bearing);
  const [u, v] = [nave.w / 2, nave.d / 2];
  // Windows start at 4 m and are half the nave's height, so they stay below the eaves only if the
  // nave is over 8 m; a lower one needs its own `windows`.
  const openings = { ...WINDOWS, w: 1.2, h: nave.h * 0.5, every: 5, sills: [4], ...nave.windows };
  const hall = { foot: -2, top: nave.h, rise: nave.rise, roof: 'gabled', wall, tile, openings } as const;
  model.house(local, [-u, -v, u, v], hall);
  const shaft = rectangle(tower.w, tower.w, 0, tower.v);
  const bells = { ...WINDOWS, w: tower.w * 0.3, h: 3, every: 9, sills: [tower.h - 4], ...tower.bells };
  model.walls(local.ring(shaft), -2, tower.h, wall, bells);
  model.spire(local.ring(shaft), tower.h, tower.spire, spire, 0.3);
  const world = frame(at, bearing);
  const part = (ring: Point[], h: number, roof: Building['roof'], rh: number): Building => ({
    kind: 'church',
    h,
    roof,
    rh,
    wall,
    anchor: at,
    rings: [world.ring(ring)],
  });
  const blocks = [
    part(rectangle(nave.w, nave.d), nave.h, 'gabled', nave.rise),
    part(shaft, tower.h, 'pyramidal', tower.spire),
  ];
  return { ...named, at, model, blocks, lod: 6000, onHill: true };
}

/** Pontoons that run out along `bearing`, side by side, with yachts on both sides of each. */
export function marinaSight(
  named: Named,
  at: Point,
  bearing: number,
  { pontoons, length, apart = 34 }: { pontoons: number; length: number; apart?: number },
): Hero {
  const model = new Model();
  const world = frame(at, bearing);
  const solid: Point[][] = [];
  for (let k = 0; k < pontoons; k++) {
    // Centres the row on `at`: three pontoons 34 m apart lie at -34, 0 and 34, two at -17 and 17.
    const u = (k - (pontoons - 1) / 2) * apart;
    const local = heroFrame(bearing);
    model.block(local.ring(rectangle(2.4, length, u, length / 2)), -0.4, 0.7, '#a99b84');
    // Keeps the last yacht's middle more than 1 m from the pontoon's end. A length of 60 gives 12
    // berths a side, from 5 m to 55.6 m out.
    for (let berth = 0; berth * 4.6 + 6 < length; berth++) {
      for (const side of [-1, 1] as const) {
        // Some are out sailing.
        if ((berth * 7 + k * 5 + side) % 6 === 0) continue;
        // Lengths run from 7.5 to 11.5 m in whole steps. Adding 1 to `side` keeps the sum from
        // going negative, which would make the remainder negative too.
        const long = 7.5 + ((berth * 5 + k * 3 + side + 1) % 5);
        // The near end lies 2 m from the pontoon's middle line, clear of its 1.2 m half-width. The
        // longest yacht reaches 13.5 m, inside the 14 m that the solid rectangle covers on each
        // side.
        const place = local.point(u + side * (2 + long / 2), berth * 4.6 + 5);
        yacht(model, heroFrame(bearing + 90 * side, place), long);
      }
    }
    solid.push(world.ring(rectangle(28, length, u, length / 2)));
  }
  return { ...named, at, model, blocks: [], lod: 3500, solid };
}

/** Slim dark trees along lines, `count` on each, every one on its own ground. */
export function cypressSight(
  named: Named,
  at: Point,
  lines: [line: Ring, count: number][],
  height: (x: number, y: number) => number,
): Hero {
  const model = new Model();
  // The fixed seed plants the same trees on each run. Every tree takes four draws in order, so an
  // added draw or a changed count shifts all the trees after it.
  const rng = mulberry32(31);
  for (const [line, count] of lines) {
    const curve = smooth(line, 4, false);
    for (let k = 0; k < count; k++) {
      // Splits the curve into `count` equal parts and picks a point in the first 70% of each,
      // which spaces the trees unevenly and keeps the index below the curve's length.
      const [x, y] = curve[Math.floor(((k + rng() * 0.7) / count) * curve.length)]!;
      const place: Point = [x + (rng() - 0.5) * 14, y + (rng() - 0.5) * 14];
      // Asked after the scatter of up to 7 m each way, and in the coordinates of `at`, so the foot
      // matches the ground where the tree really stands.
      const foot = height(...place);
      const tall = 11 + rng() * 9;
      model.turned([place[0] - at[0], place[1] - at[1]], 5, [
        [0.9, foot - 1, '#27432b'],
        [1.5, foot + tall * 0.35],
        [0, foot + tall],
      ]);
    }
  }
  return { ...named, at, model, blocks: [], lod: 4000 };
}

/**
 * Shifts without turning; pass the same `at` that the hero returns.
 */
function localTo(at: Point): (point: Point) => Point {
  return ([x, y]) => [x - at[0], y - at[1]];
}
