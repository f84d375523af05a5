/*
 * Builds the buoy as two nodes, an orange body and its trimmings. Both are laid out with rings of
 * points around the vertical axis, and these share one number of sides so that band and edges
 * follow the body's corners.
 */
import type { Node } from './gltf';
import { COLORS, MATERIALS } from './palette';
import { linear, Shape, type Vec3 } from './shape';

const SIDES = 14;
/** Radius and height, from the ballast ring under water to the top at 1.8 m. */
const OUTLINE: [radius: number, y: number][] = [
  [0.3, -0.12],
  [0.42, -0.06],
  [0.45, 0.05],
  [0.45, 1.6],
  [0.41, 1.72],
  [0.28, 1.79],
  [0, 1.8],
];
/**
 * Heights between which the body is straight, so one radius fits the whole band.
 */
const BAND = { low: 0.6, high: 1 };

/** An inflated cylinder with a white band, moored by a line. */
export function buoy(): Node[] {
  return [
    { name: 'body', shape: cylinder(), material: { ...MATERIALS.body, color: linear(0xff5b2e) } },
    { name: 'deck', shape: trimmings(), material: MATERIALS.fittings },
  ];
}

function cylinder(): Shape {
  const rings = OUTLINE.map(([radius, y]) => ringAt(radius, y));
  // White vertices leave the colour to the material, as glTF multiplies the two. Only the bottom
  // needs a face, without the ring's repeated last point; at the top the outline closes at radius
  // 0.
  return new Shape().skin(0xffffff, rings).face(0xffffff, ...rings[0]!.slice(0, SIDES));
}

function trimmings(): Shape {
  const shape = new Shape();
  // Six millimetres outside the body's 0.45, since surfaces at the same depth would flicker.
  shape.skin(COLORS.white, [ringAt(0.456, BAND.low), ringAt(0.456, BAND.high)]);
  for (const y of [BAND.low, BAND.high, 1.6])
    shape.tube(COLORS.dark, ringAt(0.457, y), 0.012, { sides: 4, open: true });
  // Four handles a quarter turn apart, each standing 5 cm out from the body's radius.
  for (const angle of [0, Math.PI / 2, Math.PI, -Math.PI / 2]) {
    const at = (radius: number, y: number): Vec3 => [radius * Math.sin(angle), y, radius * Math.cos(angle)];
    shape.tube(COLORS.dark, [at(0.44, 1.28), at(0.5, 1.24), at(0.5, 1.12), at(0.44, 1.08)], 0.016, {
      sides: 4,
    });
  }
  return shape.tube(
    COLORS.rope,
    [
      [0, -0.12, 0],
      [0, -1, 0],
    ],
    0.012,
    { sides: 4 },
  );
}

function ringAt(radius: number, y: number): Vec3[] {
  // One point more than there are sides: the modulo makes point 14 exactly equal to point 0, so
  // the ring closes without a rounding gap.
  return Array.from({ length: SIDES + 1 }, (_, i) => {
    const angle = (2 * Math.PI * (i % SIDES)) / SIDES;
    return [radius * Math.cos(angle), y, radius * Math.sin(angle)];
  });
}
