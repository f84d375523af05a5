/*
 * Builds the glTF node tree of one dinghy from the shared hull lines and sail plan. Hull, fittings
 * and mast stand in boat coordinates, while everything that swings hangs under a node placed at
 * MAST, so the boom, cloth and sprit are drawn relative to that point. The hull's outer and inner
 * surfaces come from the same stations, row for row, which lets the gunwale bridge them by index.
 * The module's one sail plan shapes both the cloth and the sprit's upper end, so a change to it
 * moves the two together.
 */
import { HL, profile, SOLE_Y, soleHalf } from '#world/optimist/hull/lines';
import { BESIDE_SPARS, LUFF_OVERLAP, MAST, SAIL, sailBelly, sailYZ } from '#world/optimist/sail/plan';
import type { Node } from './gltf';
import { CLOTH, COLORS, MATERIALS } from './palette';
import { clothNode, cutSail, type SailPlan, sailPoint, sewOn } from './sail';
import { mix, Shape, type Vec3 } from './shape';

const SLICES = 9;
const MAST_TOP = MAST[1] + 2.35;
/**
 * The inner skin stops this far short of the outer one at either end, which gives the end walls
 * their thickness.
 */
const TRANSOM = 0.02;
const FILL = 0.65;

const sail: SailPlan = {
  flat(u, v) {
    const [y, z] = sailYZ(u, v);
    // Just the edge at u = 0 is shifted by LUFF_OVERLAP. cutSail always cuts a column at 0.02, so
    // the first narrow strip takes up the whole shift and the rest of the cloth keeps its place.
    return [y, u === 0 ? z + LUFF_OVERLAP : z];
  },
  belly: (u, v) => sailBelly(u, v, FILL),
  twist: 0.12,
  bands: [0.32, 0.62, 0.8],
  seams: [0.16, 0.32, 0.47, 0.62, 0.8],
  battens: [
    { v: 8 / 12, from: 0.72 },
    { v: 0.36, from: 0.76 },
  ],
  window: { u: [0.16, 0.42], v: [0.05, 0.145] },
};

/** The children's pram dinghy with its spritsail; its near view is drawn from the same lines. */
export function optimist(): Node[] {
  // clothNode scales x to fill the sail, and a child added here is scaled with it. That keeps the
  // sprit's tip at the cloth's corner however full the sail is; the boom stays outside and keeps
  // its shape.
  const swinging = clothNode(cloth());
  // It leans to leeward with the cloth's peak.
  swinging.children!.push({ name: 'sprit', shape: sprit(), material: MATERIALS.fittings });
  return [
    { name: 'hull', shape: hull(), material: MATERIALS.hull },
    { name: 'deck', shape: fittings(), material: MATERIALS.fittings },
    {
      name: 'mast',
      shape: new Shape().tube(
        COLORS.metal,
        [
          [0, 0, MAST[2]],
          [0, MAST_TOP, MAST[2]],
        ],
        0.0225,
        { sides: 10 },
      ),
      material: MATERIALS.fittings,
    },
    {
      name: 'sail',
      at: MAST,
      children: [swinging, { name: 'boom', shape: boom(), material: MATERIALS.fittings }],
    },
  ];
}

/**
 * Ten cross-sections from t = −1 to 1, in steps of 2/9. The inner set uses the same t but a
 * shorter z, so row i of one set always faces row i of the other.
 */
function stationsAt(inner: boolean): Vec3[][] {
  return Array.from({ length: SLICES + 1 }, (_, i) => {
    const t = mix(-1, 1, i / SLICES);
    const z = t * (inner ? HL - TRANSOM : HL);
    return profile(t, inner).map(([x, y]): Vec3 => [x, y, z]);
  });
}

function hull(): Shape {
  const rows = stationsAt(false);
  const shape = new Shape().skin(0xffffff, rows);
  shape.face(0xffffff, ...rows[0]!);
  // reverse() turns the row in place, so it must come after skin() has read the rows. The closing
  // face needs the opposite winding from the one at row 0 to look outward.
  return shape.face(0xffffff, ...rows.at(-1)!.reverse());
}

function fittings(): Shape {
  const shape = new Shape();
  const [outer, inner] = [stationsAt(false), stationsAt(true)];
  // Reversed rows turn the facets toward the inside of the boat. They are copied first because
  // addGunwale still needs the original column order.
  shape.skin(
    COLORS.deck,
    inner.map((row) => [...row].reverse()),
  );
  shape.face(COLORS.deck, ...[...inner[0]!].reverse());
  shape.face(COLORS.deck, ...inner.at(-1)!);
  addGunwale(shape, outer, inner);
  addSole(shape);

  shape.box(COLORS.wood, [0.93, 0.028, 0.16], { at: [0, 0.255, MAST[2]] });
  shape.box(COLORS.deck, [0.06, 0.3, 0.44], { at: [0, 0.03, 0.12] });
  shape.box(COLORS.white, [0.02, 0.74, 0.28], { at: [0, -0.12, 0.12] });
  shape.box(COLORS.dark, [0.035, 0.03, 0.3], { at: [0, 0.26, 0.12] });
  for (const side of [-1, 1]) {
    const x = side * 0.33;
    shape.tube(
      COLORS.white,
      [
        [x, 0.05, -0.45],
        [x, 0.05, -0.36],
        [x, 0.05, 0.46],
        [x, 0.05, 0.55],
      ],
      [0.04, 0.1, 0.1, 0.04],
      { sides: 8 },
    );
  }
  shape.tube(
    COLORS.white,
    [
      [-0.34, 0.17, 0.93],
      [-0.25, 0.17, 0.93],
      [0.25, 0.17, 0.93],
      [0.34, 0.17, 0.93],
    ],
    [0.04, 0.1, 0.1, 0.04],
    { sides: 8 },
  );
  // The box is 0.012 high and centred 0.012 above the sole, so its underside clears that surface
  // by 0.006 and the two don't share a plane.
  shape.box(COLORS.rope, [0.05, 0.012, 0.75], { at: [0, SOLE_Y + 0.012, -0.32] });

  const stock = -HL - 0.05;
  // Sections run from the lowest y to the highest, as foil() expects, and front is the larger z
  // because the bow lies toward +z.
  shape.foil(COLORS.wood, [
    { y: -0.47, front: stock + 0.06, back: stock - 0.12, thick: 0.018 },
    { y: 0.02, front: stock + 0.02, back: stock - 0.16, thick: 0.022 },
    { y: 0.1, front: stock + 0.02, back: stock - 0.06, thick: 0.026 },
    { y: 0.36, front: stock + 0.025, back: stock - 0.035, thick: 0.032 },
  ]);
  return shape.tube(
    COLORS.wood,
    [
      [0, 0.335, stock],
      [0, 0.35, stock + 0.64],
    ],
    0.014,
    { sides: 5 },
  );
}

/** The wooden cap on the hull's edge, and the rubbing strake under it. */
function addGunwale(shape: Shape, outer: Vec3[][], inner: Vec3[][]): void {
  const [LIFT, OUT, DROP] = [0.012, 0.016, 0.045];
  // Here a column is a point of the profile: 0 is the edge on the +x side, 6 the one on the −x
  // side. The three points make two facets, a strake 0.057 high (DROP + LIFT) and the cap reaching
  // in to the inner skin. In paint below, column counts those facets instead.
  const edge = (row: number, column: number): Vec3[] => {
    const side = column === 0 ? 1 : -1;
    const [x, y, z] = outer[row]![column]!;
    const [innerX] = inner[row]![column]!;
    return [
      [x + side * OUT, y - DROP, z],
      [x + side * OUT, y + LIFT, z],
      [innerX, y + LIFT, z],
    ];
  };
  const rows = outer.map((_, row) => row);
  const paint = (_row: number, column: number) => (column === 0 ? COLORS.dark : COLORS.wood);
  shape.skin(
    paint,
    rows.map((row) => edge(row, 6)),
  );
  // This side mirrors the other, so its rows run backwards to keep the facets turned outward.
  shape.skin(paint, rows.map((row) => edge(row, 0)).reverse());
  // Closes the cap across both ends. Each box is moved 0.01 inboard, and its top lies at y +
  // 0.015, just above the side caps at y + 0.012, so the corners overlap without sharing a plane.
  for (const end of [0, SLICES]) {
    const [x, y, z] = outer[end]![0]!;
    shape.box(COLORS.wood, [2 * (x + OUT), 0.03, 0.035], {
      at: [0, y + LIFT - 0.012, z + (end ? -0.01 : 0.01)],
    });
  }
}

function addSole(shape: Shape): void {
  const rows = Array.from({ length: SLICES + 1 }, (_, i): Vec3[] => {
    const t = mix(-1, 1, i / SLICES);
    const half = soleHalf(t);
    const z = t * (HL - TRANSOM);
    return [
      [-half, SOLE_Y, z],
      [half, SOLE_Y, z],
    ];
  });
  // With x rising along a row and z rising from row to row, the facets face up.
  shape.skin(COLORS.deck, rows);
}

function cloth(): Shape[] {
  const bands = cutSail(sail);
  // The badge spans v from about 0.85 to 0.95, inside the top band, which starts at 0.8. Moved
  // below that, it would have to be sewn onto another band.
  sewOn(bands.at(-1)!, sail, CLOTH.ink, oval(0.62, 0.9, 0.085, 0.05));
  return bands;
}

/** The boom, and the line that holds the sprit up. */
function boom(): Shape {
  const shape = new Shape();
  shape.tube(COLORS.metal, [SAIL.BOOM_A, SAIL.BOOM_B], 0.017, { sides: 8 });
  const [, footY, footZ] = SAIL.SPRIT_FOOT;
  return shape.tube(
    COLORS.rope,
    [
      [0, footY, footZ],
      [0.02, 1.35, 0.02],
    ],
    0.005,
    { sides: 3 },
  );
}

function sprit(): Shape {
  // A negative offset puts the sprit on the port side of the cloth, clear of it by BESIDE_SPARS
  // before the cloth node's scale is applied.
  const peak = sailPoint(sail, 1, 1, -BESIDE_SPARS);
  return new Shape().tube(COLORS.metal, [SAIL.SPRIT_FOOT, peak], 0.0125, { sides: 6 });
}

/** [u, v] points around a centre. */
function oval(u: number, v: number, wide: number, high: number): [number, number][] {
  return Array.from({ length: 10 }, (_, i) => {
    const angle = (2 * Math.PI * i) / 10;
    return [u + wide * Math.cos(angle), v + high * Math.sin(angle)];
  });
}
