import type { Node } from './gltf';
import { CLOTH, MATERIALS } from './palette';
import { type Color, mix, Shape, type Vec3 } from './shape';

export interface SailPlan {
  /** The flat cloth, [y, z]: u from the luff (0) to the leech (1), v from the foot (0) to the head (1). */
  flat(u: number, v: number): [y: number, z: number];
  /** Depth of the belly at a place, metres. */
  belly(u: number, v: number): number;
  /** How far the head falls off to leeward, radians. */
  twist: number;
  /** Where one band ends and the next begins, from the foot up. */
  bands: number[];
  seams: number[];
  battens: { v: number; from: number }[];
  window?: { u: [number, number]; v: [number, number] };
}

interface TriangularSail extends Omit<SailPlan, 'flat' | 'belly'> {
  /** [y, z] of the corners, from the node that swings the sail. */
  tack: [number, number];
  clew: [number, number];
  head: [number, number];
  /** Width of the headboard, and how far the leech stands out beyond its straight line, metres. */
  headboard: number;
  roach: number;
  /** Depth of the belly as a share of the chord. */
  camber: number;
  /** Seams meet the leech squarely, so they run down toward the luff: by how much at mid-height. */
  droop: number;
}

const SEAM_WIDTH = 0.022;
const BATTEN_WIDTH = 0.05;
const COLUMNS = 8;
const ROWS = 8;
/** Below 1: the belly is deepest forward of the middle. */
const DRAFT_FORWARD = 0.78;

export function triangularSail(sail: TriangularSail): SailPlan {
  const { tack, clew, head, headboard, roach, camber, droop } = sail;
  const luff = (v: number) => {
    const low = v - droop * 4 * v * (1 - v);
    return [mix(tack[0], head[0], low), mix(tack[1], head[1], low)] as const;
  };
  const leech = (v: number) => {
    const out = roach * Math.sin(Math.PI * v ** 0.85);
    return [mix(clew[0], head[0], v), mix(clew[1], head[1] - headboard, v) - out] as const;
  };
  return {
    ...sail,
    flat(u, v) {
      const [from, to] = [luff(v), leech(v)];
      return [mix(from[0], to[0], u), mix(from[1], to[1], u)];
    },
    belly(u, v) {
      const chord = Math.abs(leech(v)[1] - luff(v)[1]);
      const depth = camber * (0.3 + 0.7 * Math.sin(Math.PI * Math.min(1, 0.1 + v)));
      return depth * chord * Math.sin(Math.PI * u ** DRAFT_FORWARD);
    },
  };
}

/** The cloth band by band, bellied out to starboard (−x). */
export function cutSail(sail: SailPlan): Shape[] {
  const height = Math.abs(sail.flat(1, 1)[0] - sail.flat(1, 0)[0]);
  const strips = [
    ...sail.seams.map((v) => ({ v, half: SEAM_WIDTH / 2 / height, from: 0, color: CLOTH.seam })),
    ...sail.battens.map(({ v, from }) => ({ v, half: BATTEN_WIDTH / 2 / height, from, color: CLOTH.batten })),
  ];
  const columns = cutsOf(COLUMNS, [
    0.02,
    0.98,
    ...sail.battens.map(({ from }) => from),
    ...(sail.window?.u ?? []),
  ]);
  const rows = cutsOf(ROWS, [
    ...sail.bands,
    ...strips.flatMap(({ v, half }) => [v - half, v + half]),
    ...(sail.window?.v ?? []),
  ]);
  const colorAt = (u: number, v: number): Color => {
    const strip = strips.filter((one) => Math.abs(v - one.v) < one.half && u > one.from).at(-1);
    if (strip) return strip.color;
    const { window } = sail;
    if (window && isWithin(u, window.u) && isWithin(v, window.v)) return CLOTH.window;
    if (u < 0.02 || u > 0.98) return CLOTH.tape;
    return sail.seams.filter((seam) => seam < v).length % 2 ? CLOTH.next : CLOTH.plain;
  };
  const edges = [0, ...sail.bands, 1];
  const bands = edges.slice(1).map((top, i) => {
    const band = rows.filter((v) => v >= edges[i]! && v <= top);
    // From the leech forward, so that the clew is the mesh's first point.
    const across = [...columns].reverse();
    return new Shape().skin(
      (r, c) => colorAt((across[c]! + across[c + 1]!) / 2, (band[r]! + band[r + 1]!) / 2),
      band.map((v) => across.map((u) => sailPoint(sail, u, v))),
    );
  });
  for (const [u, v] of [
    [1, 0],
    [0, 0],
    [0, 1],
    [1, 1],
  ] as const) {
    patchCorner(v ? bands.at(-1)! : bands[0]!, sail, u, v);
  }
  return bands;
}

/** A place on the bellied, twisted cloth; `off` stands off its starboard side, metres. */
export function sailPoint(sail: SailPlan, u: number, v: number, off = 0): Vec3 {
  const [y, z] = sail.flat(u, v);
  const luff = sail.flat(0, v)[1];
  const x = -sail.belly(u, v) - off;
  const twist = sail.twist * v ** 1.2;
  const aft = z - luff;
  return [x * Math.cos(twist) + aft * Math.sin(twist), y, luff + aft * Math.cos(twist) - x * Math.sin(twist)];
}

/** A flat badge sewn onto both sides of the cloth; its points are [u, v]. */
export function sewOn(shape: Shape, sail: SailPlan, color: Color, outline: [number, number][]): void {
  const OFF = 0.012;
  shape.face(color, ...outline.map(([u, v]) => sailPoint(sail, u, v, OFF)));
  shape.face(color, ...outline.map(([u, v]) => sailPoint(sail, u, v, -OFF)).reverse());
}

/** Layers of cloth that spread the load of a corner. */
function patchCorner(shape: Shape, sail: SailPlan, u: 0 | 1, v: 0 | 1): void {
  const at = (across: number, up: number): [number, number] => [Math.abs(u - across), Math.abs(v - up)];
  sewOn(shape, sail, CLOTH.patch, [at(0.02, 0.003), at(0.2, 0.003), at(0.15, 0.03), at(0.02, 0.05)]);
}

/** From 0 to 1 in some even steps, but for those that would leave a sliver beside one of the given cuts. */
function cutsOf(steps: number, given: number[]): number[] {
  const needed = [...new Set([0, 1, ...given])];
  const even = Array.from({ length: steps }, (_, i) => i / steps);
  const spare = even.filter((cut) => needed.every((other) => Math.abs(cut - other) > 0.3 / steps));
  return [...needed, ...spare].sort((a, b) => a - b);
}

function isWithin(value: number, [low, high]: [number, number]): boolean {
  return value > low && value < high;
}

/** How full the cloth hangs until somebody says how the wind fills it. */
const SLACK = 0.25;

/** The bands under one node whose x scale fills the sail: 1 with the boom to starboard, −1 to port, 0 flat. */
export function clothNode(bands: Shape[]): Node {
  return {
    name: 'cloth',
    scale: [SLACK, 1, 1],
    children: bands.map((shape, i) => ({ name: `sail_b${i}`, shape, material: MATERIALS.sail })),
  };
}
