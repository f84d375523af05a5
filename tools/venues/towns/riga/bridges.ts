/*
 * Describes the bridges as plain records and turns each one into a model and a record of its line
 * and piers. Both the ground kept free for a bridge and its landmark come from the same list, so a
 * new entry there gets both. A bridge is drawn in a frame whose `v` is the distance from its first
 * bank and whose `u` is the offset from its middle line. The roadway, piers and ramps are common
 * to all, and the `above` function of a record adds what is special to it.
 */
import { heroFrame, Model, type Spot } from '../../model';
import type { Hero } from '../../pack';
import { between, box, distance, type Frame, frame, type Point, type Ring } from '../../plane';

/** A straight bridge from bank to bank. */
interface Crossing {
  id: string;
  name: string;
  style: string;
  from: Point;
  to: Point;
  width: number;
  /** Height of the roadway, and free height below it. */
  deck: number;
  /**
   * Also the underside of the roadway, so it must be less than `deck`: 13 over 11 gives a slab 2 m
   * thick.
   */
  clearance: number;
  /** Distances of the piers from `from`. */
  piers: number[];
  colour: string;
  /** What rises above the roadway, drawn in a frame that runs along the bridge. */
  above?(model: Model, along: Frame, crossing: Crossing): void;
}

const STEEL = '#79838a';
const CONCRETE = '#bdb9ae';
const STONE = '#9a958a';
/**
 * Length of the ramp at each end. The reserved ground uses it too, so longer ramps keep their own
 * room.
 */
const RAMP = 150;

/**
 * The pier at 520 carries the mast, whose place is written again in `mastAndCables`; move both
 * together.
 */
const CABLE_BRIDGE: Crossing = {
  id: 'vansu-bridge',
  name: 'Vanšu Bridge',
  style: 'cable-stayed',
  from: [75, 290],
  to: [-590, 60],
  width: 28,
  deck: 13,
  clearance: 11,
  piers: [70, 170, 520, 610],
  colour: CONCRETE,
  above: mastAndCables,
};

const STONE_BRIDGE: Crossing = {
  id: 'stone-bridge',
  name: 'Stone Bridge',
  style: 'girder',
  from: [372, -290],
  to: [-112, -800],
  width: 27,
  deck: 9.5,
  clearance: 6.5,
  piers: [90, 180, 270, 360, 450, 540, 630],
  colour: CONCRETE,
  above: lampposts,
};

const RAILWAY_BRIDGE: Crossing = {
  id: 'railway-bridge',
  name: 'Railway Bridge',
  style: 'arch',
  from: [660, -560],
  to: [130, -1120],
  width: 11,
  deck: 10,
  clearance: 7.5,
  piers: [60, 190, 320, 450, 580, 710],
  colour: STEEL,
  above: archedSpans,
};

const ISLAND_BRIDGE: Crossing = {
  id: 'island-bridge',
  name: 'Island Bridge',
  style: 'girder',
  from: [1640, -1360],
  to: [1090, -1830],
  width: 32,
  deck: 11,
  clearance: 8.5,
  piers: [80, 180, 280, 380, 480, 580],
  colour: CONCRETE,
  above: lampposts,
};

/**
 * Takes width, deck and clearance from the first span, so a change there keeps the two level. The
 * piers are its own, because the span is shorter.
 */
const SECOND_ISLAND_BRIDGE: Crossing = {
  ...ISLAND_BRIDGE,
  id: 'island-bridge-west',
  name: 'Island Bridge, west span',
  from: [1060, -1850],
  to: [640, -2150],
  piers: [110, 210, 310, 410],
};

const CANAL_BRIDGE: Crossing = {
  id: 'kipsala-bridge',
  name: 'Ķīpsala Bridge',
  style: 'girder',
  from: [-950, -5],
  to: [-1130, -70],
  width: 24,
  deck: 7,
  clearance: 4.5,
  piers: [70, 122],
  colour: CONCRETE,
  above: lampposts,
};

const CROSSINGS = [
  CABLE_BRIDGE,
  STONE_BRIDGE,
  RAILWAY_BRIDGE,
  ISLAND_BRIDGE,
  SECOND_ISLAND_BRIDGE,
  CANAL_BRIDGE,
];

/** The ground that each bridge and its ramps need. */
export const APPROACHES: Ring[] = CROSSINGS.map(({ from, to, width }) => {
  // This runs while the module loads, ahead of the line that defines `bearing`, which works
  // because function declarations are hoisted.
  const along = frame(from, bearing(from, to));
  // A margin of 4 m on each side and a ramp at each end: the cable bridge, 28 m wide and about 704
  // m long, takes 36 by 1004 m.
  return along.ring(box(-width / 2 - 4, -RAMP, width / 2 + 4, distance(from, to) + RAMP));
});

export function bridgeHeroes(): Hero[] {
  return CROSSINGS.map(bridgeHero);
}

function bridgeHero(crossing: Crossing): Hero {
  const { id, name, style, from, to, width, deck, clearance, colour } = crossing;
  const at = between(from, to, 0.5);
  const length = distance(from, to);
  // The model is anchored at the middle of the bridge, but `v` is counted from the first bank, so
  // the frame starts at that bank's offset from the middle.
  const along = heroFrame(bearing(from, to), [from[0] - at[0], from[1] - at[1]]);
  const model = new Model();
  // Drops piers less than 12 m from the far bank, or beyond it.
  const piers = crossing.piers.filter((v) => v < length - 12);
  model.block(along.ring(box(-width / 2, 0, width / 2, length)), clearance, deck, colour, '#6d6f70');
  for (const side of [-1, 1]) {
    const edge = (side * width) / 2;
    model.bar([...along.point(edge, 0), deck + 1.1], [...along.point(edge, length), deck + 1.1], 0.25, STEEL);
  }
  // The walls start 2 m below zero, so the piers go down into the water, and end at the underside
  // of the roadway.
  for (const v of piers) model.walls(along.ring(pier(width, v)), -2, clearance, STONE);
  ramp(model, along, width, deck, 0, -RAMP);
  ramp(model, along, width, deck, length, length + RAMP);
  crossing.above?.(model, along, crossing);
  // The same frame, but in the venue's metres: the `bridges` record is not relative to the anchor
  // as the model is.
  const world = frame(from, bearing(from, to));
  const entry = { name, style, deck, clearance, width, line: [from, to] as [Point, Point] };
  return {
    id,
    name,
    at,
    model,
    blocks: [],
    lod: 9000,
    bridges: [{ ...entry, piers: piers.map((v) => world.ring(pier(width, v))) }],
  };
}

/**
 * Six corners with a point at each end, 4.4 m thick. A width of 28 puts the points at 16 m to
 * either side of the middle and the shoulders at 13 m.
 */
function pier(width: number, v: number): Ring {
  return [
    [-width / 2 - 2, v],
    [-width / 2 + 1, v - 2.2],
    [width / 2 - 1, v - 2.2],
    [width / 2 + 2, v],
    [width / 2 - 1, v + 2.2],
    [-width / 2 + 1, v + 2.2],
  ];
}

/** The road's way down to the ground beyond a bank, on a solid wall. */
function ramp(model: Model, along: Frame, width: number, deck: number, top: number, foot: number): void {
  const spot = (u: number, v: number, h: number): Spot => [...along.point(u, v), h];
  const half = width / 2;
  // -1 for the ramp before the first bank and 1 for the one past the far bank. Swapping left and
  // right with it keeps the corners in the same turning order, so the faces look outward on both
  // ramps.
  const turn = Math.sign(foot - top);
  const [left, right] = [-half * turn, half * turn];
  model.facet(
    '#6d6f70',
    spot(right, top, deck),
    spot(right, foot, 0.3),
    spot(left, foot, 0.3),
    spot(left, top, deck),
  );
  // The side walls go down to -1 m and follow the slope from the deck to 0.3 m at the foot.
  model.facet(
    STONE,
    spot(right, top, -1),
    spot(right, foot, -1),
    spot(right, foot, 0.3),
    spot(right, top, deck),
  );
  model.facet(STONE, spot(left, foot, -1), spot(left, top, -1), spot(left, top, deck), spot(left, foot, 0.3));
}

/** One slender mast near the far bank, its cables in two fans. */
function mastAndCables(model: Model, along: Frame, { deck }: Crossing): void {
  const foot = 520;
  const top = 108;
  model.turned(along.point(0, foot), 8, [
    [3.4, -2, '#d9d6cc'],
    [2.6, deck + 30],
    [1.6, top],
    [0, top + 1],
  ]);
  // How far along the roadway a cable lands from the mast, and how high it is held. The longest go
  // highest: 520 - 330 = 190 and 520 + 180 = 700, the latter just short of the far bank at about
  // 704.
  for (const [reach, hold] of [
    [-330, 104],
    [-230, 82],
    [-130, 58],
    [75, 58],
    [130, 82],
    [180, 104],
  ] as const) {
    for (const u of [-1.4, 1.4]) {
      model.bar(
        [...along.point(u, foot), hold],
        [...along.point(u, foot + reach), deck + 0.4],
        0.55,
        '#4d565c',
      );
    }
  }
}

function lampposts(model: Model, along: Frame, { from, to, width, deck }: Crossing): void {
  const length = distance(from, to);
  // Starts 20 m in and goes on every 45 m, so the 703 m stone bridge gets 16 pairs, the last at
  // 695.
  for (let v = 20; v < length; v += 45) {
    for (const side of [-1, 1]) {
      // The post stands 0.6 m inside the edge and its arm reaches 2.4 m further in; `side` mirrors
      // both.
      const [u, tip] = [side * (width / 2 - 0.6), side * (width / 2 - 3)];
      model.bar([...along.point(u, v), deck], [...along.point(u, v), deck + 9], 0.25, STEEL);
      model.bar([...along.point(u, v), deck + 9], [...along.point(tip, v), deck + 9.4], 0.25, STEEL);
    }
  }
}

/** Steel arches over each span, hangers below them and braces between the two sides. */
function archedSpans(model: Model, along: Frame, { piers, width, deck }: Crossing): void {
  const rise = 15;
  const steps = 12;
  // Arches stand only between neighbouring piers, so the stretches from the banks to the outer
  // piers have none.
  for (let span = 0; span + 1 < piers.length; span++) {
    const [start, end] = [piers[span]!, piers[span + 1]!];
    const at = (u: number, k: number, foot = false): Spot => {
      const f = k / steps;
      // A parabola that is 0 at both piers and highest in the middle: step 3 gives 15 × 4 × 0.25 ×
      // 0.75 = 11.25 m, step 6 the full 15.
      const up = foot ? 0 : rise * 4 * f * (1 - f);
      return [...along.point(u, start + (end - start) * f), deck + up];
    };
    for (const u of [-width / 2, width / 2]) {
      for (let k = 0; k < steps; k++) {
        model.bar(at(u, k), at(u, k + 1), 0.9, STEEL);
        // No hanger at step 0, where the arch meets the roadway and the bar would have no length.
        if (k) model.bar(at(u, k, true), at(u, k), 0.35, STEEL);
      }
    }
    // Braces run from step 3 to step 9, where the arch is at least 11.25 m up, and so leave the
    // way free below.
    for (let k = 3; k <= steps - 3; k++) model.bar(at(-width / 2, k), at(width / 2, k), 0.4, STEEL);
  }
}

/**
 * Degrees clockwise from the y axis, which is why x is the first argument of `atan2`: a bridge
 * running straight along x gets 90.
 */
function bearing(from: Point, to: Point): number {
  return (Math.atan2(to[0] - from[0], to[1] - from[1]) * 180) / Math.PI;
}
