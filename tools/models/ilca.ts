/*
 * Builds the node tree of a single-hander from code: one set of hull lines feeds both the planking
 * and the deck, so the two meet along the same sheer. Lengths are metres, with the bow toward +z
 * and y counted up from the water. Hull, deck and mast are placed in the boat's own frame, while
 * cloth and boom hang under a node on the mast's axis, so their points are measured from the
 * gooseneck and turn about the mast.
 */
import type { Node } from './gltf';
import { hullThrough, layDeck, plank, type Well } from './hull';
import { CLOTH, COLORS, MATERIALS } from './palette';
import { clothNode, cutSail, sewOn, triangularSail } from './sail';
import { Shape, type Vec3 } from './shape';

const MAST = { z: 1.05, foot: 0.1, top: 6.6 };
const GOOSENECK_Y = 0.98;
const BOOM = 2.74;
/**
 * The back lies forward of the stern at -2.1, so layDeck takes this well as closed and gives it an
 * end wall aft. At -2.1 or beyond it would run out over the stern, and the transom would then need
 * a notch to match.
 */
const WELL: Well = { front: 0.28, back: -1.42, half: [0.3, 0.36], floor: 0.1 };
/** Where the game slides its board through the deck. */
const BOARD_Z = MAST.z - 0.42;

/**
 * Stations must rise in z, because the lookup walks forward through them and divides by the gap
 * between neighbours.
 */
const lines = hullThrough(
  [
    { z: -2.1, half: 0.55, sheer: 0.3, keel: -0.03, bilge: 3.2 },
    { z: -1, half: 0.68, sheer: 0.29, keel: -0.11, bilge: 3 },
    { z: 0, half: 0.69, sheer: 0.3, keel: -0.13, bilge: 2.7 },
    { z: 1, half: 0.54, sheer: 0.34, keel: -0.1, bilge: 2.2 },
    { z: 1.7, half: 0.28, sheer: 0.39, keel: 0, bilge: 1.8 },
    { z: 2.1, half: 0.03, sheer: 0.43, keel: 0.2, bilge: 1.5 },
  ],
  { slices: 14, corners: 5 },
);

/**
 * Corners are [height, fore-and-aft] from the gooseneck. The head at 5.58 thus comes to 6.56 over
 * the water, just under the mast's 6.6, and the clew at -2.66 stops 0.08 short of the boom's end.
 */
const sail = triangularSail({
  tack: [0.02, -0.02],
  clew: [0.14, -2.66],
  head: [5.58, -0.01],
  headboard: 0.1,
  roach: 0.2,
  camber: 0.1,
  twist: 0.14,
  droop: 0.13,
  bands: [0.3, 0.56, 0.74],
  seams: [0.1, 0.2, 0.3, 0.43, 0.56, 0.65, 0.74, 0.86],
  battens: [
    { v: 0.26, from: 0.74 },
    { v: 0.5, from: 0.68 },
    { v: 0.78, from: 0.55 },
  ],
  window: { u: [0.2, 0.5], v: [0.045, 0.085] },
});

/** The single-hander: flat deck, one sail sleeved over a bare mast. */
export function ilca(): Node[] {
  const hull = new Shape();
  plank(hull, lines, 0xffffff);
  const mast: Vec3[] = [
    [0, MAST.foot, MAST.z],
    [0, 3.6, MAST.z],
    [0, MAST.top, MAST.z],
  ];
  return [
    { name: 'hull', shape: hull, material: MATERIALS.hull },
    { name: 'deck', shape: deck(), material: MATERIALS.fittings },
    {
      name: 'mast',
      shape: new Shape().tube(COLORS.metal, mast, [0.032, 0.028, 0.022], { sides: 8 }),
      material: MATERIALS.fittings,
    },
    {
      name: 'sail',
      at: [0, GOOSENECK_Y, MAST.z],
      children: [clothNode(cloth()), { name: 'boom', shape: boom(), material: MATERIALS.fittings }],
    },
  ];
}

function deck(): Shape {
  const shape = new Shape();
  layDeck(shape, lines, { crown: 0.05, well: WELL, color: COLORS.deck, floor: COLORS.grip });
  // Repeats the centreline height of layDeck, so the 0.05 has to follow the crown above. It holds
  // only where the half width is 0.5 or more; nearer the bow the crown flattens and fittings would
  // float.
  const deckY = (z: number) => lines.station(z).sheer + 0.05;
  shape.tube(
    COLORS.grey,
    [
      [0, deckY(MAST.z) - 0.02, MAST.z],
      [0, deckY(MAST.z) + 0.035, MAST.z],
    ],
    [0.07, 0.05],
    { sides: 8 },
  );
  shape.box(COLORS.dark, [0.05, 0.012, 0.36], { at: [0, deckY(BOARD_Z) + 0.004, BOARD_Z] });
  shape.box(COLORS.dark, [0.1, 0.014, 1.45], { at: [0, WELL.floor + 0.12, -0.6] });
  shape.box(COLORS.grey, [0.06, 0.05, 0.1], { at: [0, deckY(0.2) + 0.01, 0.34] });
  // Traveller rope across the stern, and the grab rails along the cockpit.
  shape.tube(
    COLORS.rope,
    [
      [-0.42, 0.36, -1.72],
      [0, 0.44, -1.62],
      [0.42, 0.36, -1.72],
    ],
    0.006,
    { sides: 4 },
  );
  for (const side of [-1, 1]) {
    shape.tube(
      COLORS.grey,
      [
        [side * 0.4, 0.365, 0.2],
        [side * 0.47, 0.345, -1.3],
      ],
      0.014,
      { sides: 5 },
    );
    shape.box(COLORS.grip, [0.16, 0.006, 1.3], {
      at: [side * 0.54, 0.325, -0.55],
      turn: [0, 0, side * -0.1],
    });
  }
  addRudder(shape);
  return shape;
}

function addRudder(shape: Shape): void {
  // Everything on the rudder is measured from here, 0.05 behind the transom, so blade, head and
  // tiller move together.
  const stock = -2.15;
  shape.foil(COLORS.white, [
    { y: -0.62, front: stock - 0.1, back: stock - 0.25, thick: 0.012 },
    { y: -0.2, front: stock - 0.01, back: stock - 0.22, thick: 0.02 },
    { y: 0.14, front: stock + 0.02, back: stock - 0.2, thick: 0.02 },
  ]);
  shape.box(COLORS.grey, [0.05, 0.28, 0.17], { at: [0, 0.24, stock - 0.05] });
  shape.tube(
    COLORS.grey,
    [
      [0, 0.37, stock],
      [0, 0.42, stock + 1],
    ],
    0.016,
    { sides: 6 },
  );
  // Starts 0.05 forward of the stock's far end of the tiller's reach, at -1.2 against -1.15, so
  // the two overlap instead of leaving a gap.
  shape.tube(
    COLORS.dark,
    [
      [0, 0.44, stock + 0.95],
      [0.26, 0.43, stock + 1.85],
    ],
    0.012,
    { sides: 5 },
  );
}

function cloth(): Shape[] {
  const bands = cutSail(sail);
  const top = bands.at(-1)!;
  // The sleeve turns with the sail around the mast.
  const edges = [0, ...sail.bands, 1];
  // Each band gets its own length of sleeve, added to the band's shape. Three inner edges make
  // four bands: the first runs from 0 to 0.3, the last from 0.74 to 1.
  bands.forEach((band, i) => {
    const [from, to] = [sail.flat(0, edges[i]!), sail.flat(0, edges[i + 1]!)];
    band.tube(
      CLOTH.tape,
      [
        [0, ...from],
        [0, ...to],
      ],
      0.045,
      { sides: 6 },
    );
  });
  // The rows sit at 0.865, 0.843 and 0.821, all above the last band edge at 0.74, so they can be
  // sewn on the top band alone.
  for (const row of [0, 1, 2]) {
    const v = 0.865 - row * 0.022;
    sewOn(top, sail, CLOTH.ink, [
      [0.3 + row * 0.06, v],
      [0.3 + row * 0.06, v + 0.01],
      [0.66, v + 0.01],
      [0.66, v],
    ]);
  }
  return bands;
}

/** With its kicker and the outhaul. */
function boom(): Shape {
  const shape = new Shape();
  shape.tube(
    COLORS.metal,
    [
      [0, 0, 0],
      [0, 0.06, -BOOM],
    ],
    0.03,
    { sides: 8 },
  );
  shape.tube(
    COLORS.rope,
    [
      [0, -0.5, -0.06],
      [0, 0.01, -0.75],
    ],
    0.012,
    { sides: 4 },
  );
  shape.tube(
    COLORS.rope,
    [
      [0, 0.02, -1.15],
      [0, -0.05, -1.5],
      [0, 0.03, -BOOM + 0.1],
    ],
    0.006,
    { sides: 4 },
  );
  return shape;
}
