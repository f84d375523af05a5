/*
 * Builds the node tree of a sloop-rigged keelboat from one set of hull lines and a few shared rig
 * points. The planking, deck and coachroof all read the same lines, and the stays, jib and mast
 * share the tack and hounds, so moving one of these points carries its neighbours along. The
 * mainsail and boom are children of a node at the gooseneck and are measured from there; the jib
 * is measured from its own tack, and everything else from the boat's origin, with the bow toward
 * +z and the water at y 0.
 */
import type { Node } from './gltf';
import { hullThrough, layDeck, plank, type Well } from './hull';
import { CLOTH, COLORS, MATERIALS } from './palette';
import { clothNode, cutSail, sewOn, triangularSail } from './sail';
import { minus, Shape, type Vec3 } from './shape';

const MAST = { z: 0.62, foot: 0.9, top: 11.2 };
const GOOSENECK_Y = 1.86;
const BOOM = 3.15;
const TACK: Vec3 = [0, 1.08, 3.62];
/**
 * Set 0.07 forward of the mast's axis, which is the mast's radius at its foot, so the forestay
 * meets the front of the spar and not its middle.
 */
const HOUNDS: Vec3 = [0, 9.5, MAST.z + 0.07];
const CHAINPLATE: Vec3 = [1.14, 0.96, MAST.z - 0.18];
/**
 * Listed from the lowest up: the shrouds pass through the tips in this order, and the first entry
 * also sets where the lower shrouds meet the mast.
 */
const SPREADERS = [
  { y: 4.1, half: 0.72 },
  { y: 7, half: 0.56 },
];
/**
 * The back equals the z of the sternmost station, which is what makes layDeck leave out the after
 * wall and run the cockpit out over the stern. Moving either one alone would close the cockpit
 * behind a transom that is still cut away.
 */
const WELL: Well = { front: -0.75, back: -3.75, half: [0.72, 0.8], floor: 0.5 };

/**
 * The waterline at 0.1 is higher than the keel of every station here, the highest being 0.06, so a
 * strip of the lower paint remains along the whole hull. Where a keel rose above it, that strip
 * would shrink to nothing.
 */
const lines = hullThrough(
  [
    { z: -3.75, half: 0.98, sheer: 0.9, keel: 0.06, bilge: 2.6 },
    { z: -2, half: 1.23, sheer: 0.87, keel: -0.2, bilge: 2.5 },
    { z: 0, half: 1.27, sheer: 0.9, keel: -0.36, bilge: 2.3 },
    { z: 2, half: 0.82, sheer: 0.99, keel: -0.3, bilge: 1.9 },
    { z: 3.1, half: 0.36, sheer: 1.06, keel: -0.13, bilge: 1.55 },
    { z: 3.75, half: 0.02, sheer: 1.11, keel: 0.04, bilge: 1.1 },
  ],
  { slices: 18, corners: 6, waterline: 0.1 },
);

const main = triangularSail({
  tack: [0.04, -0.09],
  clew: [0.1, -BOOM + 0.08],
  head: [9.1, -0.09],
  headboard: 0.2,
  roach: 0.5,
  camber: 0.1,
  twist: 0.17,
  droop: 0.11,
  bands: [0.32, 0.58, 0.74],
  seams: [0.08, 0.16, 0.24, 0.32, 0.41, 0.5, 0.58, 0.66, 0.74, 0.83, 0.92],
  battens: [
    { v: 0.2, from: 0.62 },
    { v: 0.41, from: 0.6 },
    { v: 0.62, from: 0.5 },
    { v: 0.82, from: 0.02 },
  ],
});

/**
 * The head is the hounds seen from the tack, let down 0.25 to [8.17, -2.84]. The 0.09 moves it
 * forward by what the stay slopes over that drop, 0.25 * 2.93 / 8.42, so the luff stays on the
 * forestay. With no bands the cut gives a single piece, which is why keelboat() takes the first.
 */
const jib = triangularSail({
  tack: [0, 0],
  clew: [0.32, -2.9],
  head: [HOUNDS[1] - TACK[1] - 0.25, HOUNDS[2] - TACK[2] + 0.09],
  headboard: 0.07,
  roach: -0.06,
  camber: 0.1,
  twist: 0.12,
  droop: 0.05,
  bands: [],
  seams: [0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9],
  battens: [
    { v: 0.24, from: 0.75 },
    { v: 0.5, from: 0.7 },
    { v: 0.75, from: 0.6 },
  ],
  window: { u: [0.25, 0.55], v: [0.03, 0.075] },
});

/** The 7.5 m sports keelboat: sloop rig on swept spreaders, long open cockpit, fin keel with a bulb. */
export function keelboat(): Node[] {
  const hull = new Shape();
  // The notch opens the transom down to the cockpit's floor. Its 0.94 is the factor by which
  // layDeck draws the well's walls in at the bottom, so change both together.
  plank(hull, lines, 0xffffff, COLORS.antifouling, { half: WELL.half[1] * 0.94, floor: WELL.floor });
  const mast: Vec3[] = [
    [0, MAST.foot, MAST.z],
    [0, HOUNDS[1], MAST.z],
    [0, MAST.top, MAST.z],
  ];
  return [
    { name: 'hull', shape: hull, material: MATERIALS.hull },
    { name: 'deck', shape: deck(), material: MATERIALS.fittings },
    {
      name: 'mast',
      shape: new Shape().tube(COLORS.metal, mast, [0.07, 0.065, 0.035], { sides: 8, narrow: 0.75 }),
      material: MATERIALS.fittings,
    },
    // Named as cloth: seen as solid, the stays would roof over the whole boat.
    { name: 'jib_stays', shape: stays(), material: MATERIALS.fittings },
    {
      name: 'sail',
      at: [0, GOOSENECK_Y, MAST.z],
      children: [clothNode(cloth()), { name: 'boom', shape: boom(), material: MATERIALS.fittings }],
    },
    { name: 'jib', at: TACK, shape: cutSail(jib)[0]!, material: MATERIALS.sail },
  ];
}

function deck(): Shape {
  const shape = new Shape();
  layDeck(shape, lines, { crown: 0.06, well: WELL, color: COLORS.deck, floor: COLORS.grip });
  addCoachroof(shape);
  addFoils(shape);
  // Traveller, primary winches, tiller and its extension.
  shape.box(COLORS.dark, [1.5, 0.05, 0.06], { at: [0, 0.56, -2.2] });
  for (const side of [-1, 1]) {
    const winch: Vec3[] = [
      [side * 0.96, 0.92, -1.1],
      [side * 0.96, 1, -1.1],
      [side * 0.96, 1.07, -1.1],
    ];
    shape.tube(COLORS.metal, winch, [0.075, 0.05, 0.06], { sides: 8 });
    // The sheet leaves from the winch's middle point, where the drum is narrowest at 0.05, and
    // ends over the dark track beside it, which spans z -0.1 to 0.8.
    shape.tube(COLORS.rope, [winch[1]!, [side * 0.82, 1, 0.1]], 0.008, { sides: 3 });
    shape.box(COLORS.dark, [0.05, 0.03, 0.9], { at: [side * 0.84, 1.0, 0.35] });
  }
  shape.tube(
    COLORS.wood,
    [
      [0, 0.62, -3.25],
      [0, 0.95, -2.9],
      [0, 1.02, -2.05],
    ],
    0.025,
    { sides: 6 },
  );
  addPulpit(shape);
  // The retracted bowsprit looks out beside the stem.
  shape.tube(
    COLORS.dark,
    [
      [0.16, 1.16, 1.9],
      [0.1, 1.16, 3.7],
    ],
    0.04,
    { sides: 8 },
  );
  return shape;
}

function addCoachroof(shape: Shape): void {
  // One cross-section from side to side. Its foot follows the sheer, 0.02 above it, and stands
  // 0.08 wider than the roof edge, so the sides lean inward.
  const roof = (z: number, half: number, top: number): Vec3[] => {
    const side = lines.station(z).sheer + 0.02;
    return [
      [-half - 0.08, side, z],
      [-half, top - 0.03, z],
      [0, top, z],
      [half, top - 0.03, z],
      [half + 0.08, side, z],
    ];
  };
  const rows = [roof(-0.75, 0.72, 1.24), roof(0.3, 0.7, 1.25), roof(1.2, 0.55, 1.22), roof(2.1, 0.3, 1.1)];
  // Four sections of five points make three strips by four columns. Columns 0 and 3 are the sides,
  // so the glass falls only on them, between z 0.3 and 1.2.
  shape.skin(
    (row, column) => (row === 1 && (column === 0 || column === 3) ? COLORS.glass : COLORS.white),
    rows,
  );
  shape.face(COLORS.white, ...rows[0]!.slice().reverse());
  // Stands 0.02 aft of the coachroof's end at -0.75; in the same plane the two surfaces would
  // fight for the same pixels.
  shape.box(COLORS.glass, [0.62, 0.5, 0.03], { at: [0, 0.95, -0.77] });
  shape.box(COLORS.grip, [0.62, 0.03, 0.7], { at: [0, 1.26, -0.36] });
}

function addFoils(shape: Shape): void {
  // The foot at -1.5 ends inside the bulb and the top at -0.25 inside the hull, whose keel is at
  // -0.36 amidships, so neither joint shows.
  shape.foil(COLORS.antifouling, [
    { y: -1.5, front: 0.42, back: -0.16, thick: 0.09 },
    { y: -0.25, front: 0.62, back: -0.22, thick: 0.12 },
  ]);
  const bulb: Vec3[] = [
    [0, -1.52, -0.85],
    [0, -1.5, -0.3],
    [0, -1.5, 0.4],
    [0, -1.52, 0.7],
  ];
  shape.tube(COLORS.antifouling, bulb, [0.02, 0.15, 0.17, 0.04], { sides: 8 });
  shape.foil(COLORS.antifouling, [
    { y: -1.25, front: -3.18, back: -3.42, thick: 0.04 },
    { y: 0.1, front: -3.05, back: -3.48, thick: 0.06 },
  ]);
}

function addPulpit(shape: Shape): void {
  const rail: Vec3[] = [
    [0.5, 1.06, 2.6],
    [0.44, 1.52, 2.75],
    [0.2, 1.6, 3.5],
    [-0.2, 1.6, 3.5],
    [-0.44, 1.52, 2.75],
    [-0.5, 1.06, 2.6],
  ];
  shape.tube(COLORS.metal, rail, 0.014, { sides: 4 });
  for (const side of [-1, 1]) {
    shape.tube(
      COLORS.metal,
      [
        [side * 0.12, 1.1, 3.4],
        [side * 0.2, 1.6, 3.5],
      ],
      0.014,
      { sides: 4 },
    );
  }
}

function stays(): Shape {
  const shape = new Shape();
  const wire = (...path: Vec3[]) => shape.tube(COLORS.dark, path, 0.008, { sides: 3, open: true });
  wire(TACK, HOUNDS);
  // The backstay comes down from the masthead as one wire to this point, then parts into a leg for
  // each corner of the stern.
  const split: Vec3 = [0, 3.4, -2.9];
  wire([0, MAST.top - 0.05, MAST.z - 0.03], split);
  for (const side of [-1, 1]) {
    wire(split, [side * 0.92, 0.9, -3.68]);
    // The tips are swept aft by 0.3 of their length: the lower one, 0.72 long, ends at z 0.404
    // with the mast at 0.62.
    const tips = SPREADERS.map(({ y, half }): Vec3 => [side * half, y, MAST.z - half * 0.3]);
    wire([side * CHAINPLATE[0], CHAINPLATE[1], CHAINPLATE[2]], ...tips, HOUNDS);
    wire([side * CHAINPLATE[0], CHAINPLATE[1], CHAINPLATE[2]], [0, SPREADERS[0]!.y, MAST.z]);
    for (const tip of tips) shape.tube(COLORS.metal, [[0, tip[1], MAST.z], tip], 0.02, { sides: 4 });
  }
  return shape;
}

function cloth(): Shape[] {
  const bands = cutSail(main);
  const top = bands.at(-1)!;
  // Both marks keep between 0.765 and 0.805, above the last band edge at 0.74, because they are
  // sewn on the top band only.
  for (const column of [0, 1]) {
    const u = 0.3 + column * 0.22;
    sewOn(top, main, CLOTH.ink, [
      [u, 0.765],
      [u + 0.12, 0.765],
      [u + 0.18, 0.805],
      [u + 0.06, 0.805],
    ]);
  }
  return bands;
}

/** With its vang. */
function boom(): Shape {
  const shape = new Shape();
  shape.tube(
    COLORS.metal,
    [
      [0, 0, -0.05],
      [0, 0, -BOOM],
    ],
    0.06,
    { sides: 8, narrow: 0.7 },
  );
  // The lower end comes to 1.31 over the water, which just clears the coachroof's 1.25.
  const vang: Vec3[] = [
    [0, -0.55, -0.1],
    [0, -0.05, -1],
  ];
  shape.tube(COLORS.dark, vang, 0.022, { sides: 5 });
  shape.tube(
    COLORS.rope,
    vang.map((at) => minus(at, [0, 0.06, 0])),
    0.008,
    { sides: 3 },
  );
  return shape;
}
