/*
 * Builds the coaches' inflatable as three nodes: a planked hull, the tubes round it, and one shape
 * that gathers the floor, console, engine, arch and driver. The add functions append to the shape
 * that deck() hands them and return nothing. Heights inside the boat count from the floor and the
 * console's parts from its z, so those move together, while the engine and arch have fixed places
 * at the stern.
 */
import type { Node } from './gltf';
import { hullThrough, plank } from './hull';
import { COLORS, MATERIALS } from './palette';
import { mix, Shape, type Vec3 } from './shape';

const TUBE = 0.24;
const FLOOR_Y = 0.3;
const CONSOLE_Z = -0.25;

const lines = hullThrough(
  [
    { z: -2.45, half: 0.72, sheer: 0.36, keel: -0.28, bilge: 1.5 },
    { z: 0, half: 0.74, sheer: 0.38, keel: -0.3, bilge: 1.4 },
    { z: 1.5, half: 0.52, sheer: 0.46, keel: -0.18, bilge: 1.3 },
    { z: 2.4, half: 0.05, sheer: 0.6, keel: 0.3, bilge: 1.2 },
  ],
  { slices: 10, corners: 4 },
);

/** The inflatable that coaches and race officers drive, with somebody at its wheel. */
export function motorboat(): Node[] {
  const hull = new Shape();
  plank(hull, lines, 0xffffff);
  return [
    { name: 'hull', shape: hull, material: MATERIALS.hull },
    { name: 'body', shape: tubes(), material: MATERIALS.body },
    { name: 'deck', shape: deck(), material: MATERIALS.fittings },
  ];
}

function tubes(): Shape {
  const side = (x: number): Vec3[] => [
    [x * 0.82, 0.42, -2.95],
    [x * 0.84, 0.42, -2.6],
    [x * 0.86, 0.42, -1],
    [x * 0.84, 0.44, 0.4],
    [x * 0.72, 0.49, 1.4],
    [x * 0.45, 0.57, 2.1],
  ];
  // One unbroken run of 13 points, up the +x side, round the bow and back down the other side. The
  // second side is reversed, or the tube would jump from the bow to the far stern.
  const path = [...side(1), [0, 0.61, 2.36] as Vec3, ...side(-1).reverse()];
  // Only the two stern ends are thin, so each tube tapers to a cone over its last 0.35 m.
  const radii = path.map((_, i) => (i === 0 || i === path.length - 1 ? 0.07 : TUBE));
  return new Shape().tube(0xffffff, path, radii, { sides: 10 });
}

function deck(): Shape {
  const shape = new Shape();
  // The floor height is the greater of FLOOR_Y and 0.7 of the way from keel to sheer. At z 0 that
  // way gives 0.176, so 0.3 wins; at the stem it gives 0.51 and the floor climbs.
  const floor = lines.cuts.map((z): Vec3[] => {
    const { half: widest, sheer, keel } = lines.station(z);
    const half = widest * 0.92;
    // It rises with the stem to a step in the bow.
    const y = Math.max(FLOOR_Y, mix(keel, sheer, 0.7));
    return [
      [-half, y, z],
      [half, y, z],
    ];
  });
  shape.skin(COLORS.grip, floor);
  shape.box(COLORS.white, [1.3, 0.45, 0.08], { at: [0, 0.4, -2.42] });
  addConsole(shape);
  addEngine(shape);
  addArch(shape);
  // At z -0.8 the driver stands between the console's back at -0.5 and the seat's front at -0.95.
  addDriver(shape, [0, FLOOR_Y, CONSOLE_Z - 0.55]);
  for (const x of [-1, 1]) {
    // Each z gives a high point and, 0.4 further on, a low one, so the rope zigzags evenly over
    // eight points. Both lie just off the tube's skin: from a centre at 0.86, 0.42 the high one is
    // 0.25 away, against a radius of 0.24.
    const line: Vec3[] = [-2.1, -1.3, -0.5, 0.3].flatMap((z): Vec3[] => [
      [x * 0.98, 0.64, z],
      [x * 1.03, 0.6, z + 0.4],
    ]);
    shape.tube(COLORS.dark, line, 0.012, { sides: 4 });
  }
  return shape;
}

function addConsole(shape: Shape): void {
  shape.box(COLORS.white, [0.62, 0.75, 0.5], { at: [0, FLOOR_Y + 0.375, CONSOLE_Z] }, { top: 0.85 });
  shape.box(COLORS.glass, [0.56, 0.32, 0.02], {
    at: [0, FLOOR_Y + 0.9, CONSOLE_Z + 0.18],
    turn: [-0.35, 0, 0],
  });
  shape.box(COLORS.black, [0.4, 0.02, 0.22], {
    at: [0, FLOOR_Y + 0.77, CONSOLE_Z - 0.08],
    turn: [-0.3, 0, 0],
  });
  // Nine points over eight steps: the last falls on the first and closes the ring. The sine in z
  // tips the top of the rim 0.05 forward.
  const wheel = Array.from({ length: 9 }, (_, i): Vec3 => {
    const angle = (2 * Math.PI * i) / 8;
    return [
      0.16 * Math.cos(angle),
      FLOOR_Y + 0.62 + 0.15 * Math.sin(angle),
      CONSOLE_Z - 0.31 + 0.05 * Math.sin(angle),
    ];
  });
  shape.tube(COLORS.black, wheel, 0.014, { sides: 4, open: true });
  shape.box(COLORS.dark, [0.44, 0.5, 0.7], { at: [0, FLOOR_Y + 0.25, CONSOLE_Z - 1.05] });
  shape.box(COLORS.grey, [0.4, 0.12, 0.68], { at: [0, FLOOR_Y + 0.55, CONSOLE_Z - 1.05] }, { top: 0.85 });
}

function addEngine(shape: Shape): void {
  // All the engine's parts hang on this z, so it can be shifted as a whole.
  const z = -2.68;
  shape.box(COLORS.black, [0.34, 0.42, 0.5], { at: [0, 0.92, z], turn: [0.08, 0, 0] }, { top: 0.7 });
  shape.box(COLORS.white, [0.36, 0.05, 0.52], { at: [0, 0.76, z] });
  shape.box(COLORS.dark, [0.16, 0.95, 0.22], { at: [0, 0.25, z] });
  shape.tube(
    COLORS.dark,
    [
      [0, -0.32, z + 0.16],
      [0, -0.32, z - 0.2],
    ],
    [0.03, 0.07],
    { sides: 6 },
  );
  shape.box(COLORS.dark, [0.3, 0.015, 0.34], { at: [0, -0.14, z] });
}

function addArch(shape: Shape): void {
  const arch: Vec3[] = [
    [0.6, 0.6, -2.2],
    [0.56, 1.5, -2.35],
    [0.44, 1.62, -2.37],
    [-0.44, 1.62, -2.37],
    [-0.56, 1.5, -2.35],
    [-0.6, 0.6, -2.2],
  ];
  shape.tube(COLORS.metal, arch, 0.025, { sides: 6 });
  shape.tube(
    COLORS.white,
    [
      [0, 1.64, -2.37],
      [0, 1.74, -2.37],
    ],
    0.035,
    { sides: 6 },
  );
  const flag: Vec3[] = [
    [0.44, 1.92, -2.37],
    [0.44, 1.66, -2.37],
    [0.46, 1.68, -2.75],
    [0.43, 1.9, -2.75],
  ];
  shape.tube(
    COLORS.metal,
    [
      [0.44, 1.6, -2.37],
      [0.44, 1.95, -2.37],
    ],
    0.01,
    { sides: 4 },
  );
  shape.face(COLORS.yellow, ...flag);
  // The same corners in the opposite order give the flag a face on its other side too.
  shape.face(COLORS.yellow, ...flag.slice().reverse());
}

function addDriver(shape: Shape, [x, y, z]: Vec3): void {
  // Turns offsets from the point between the feet into boat coordinates, so the whole figure
  // follows the place it is given.
  const at = (dx: number, dy: number, dz: number): Vec3 => [x + dx, y + dy, z + dz];
  for (const side of [-1, 1]) {
    shape.tube(
      COLORS.dark,
      [at(side * 0.11, 0.02, 0.02), at(side * 0.11, 0.45, 0.06), at(side * 0.09, 0.86, 0)],
      [0.055, 0.06, 0.085],
      { sides: 6 },
    );
    shape.tube(COLORS.black, [at(side * 0.11, 0.05, -0.05), at(side * 0.11, 0.05, 0.16)], 0.05, { sides: 6 });
    // Shoulder, elbow, hand. With the driver placed by deck(), the hand ends at y 1.08 and z -0.5,
    // level with the top of the wheel's rim at 1.07 and -0.51.
    const arm = [at(side * 0.13, 1.36, 0), at(side * 0.26, 1.08, 0.04), at(side * 0.15, 0.78, 0.3)];
    shape.tube(COLORS.dark, arm, [0.06, 0.05, 0.04], { sides: 6 });
  }
  // Starts at 0.84, below the legs' top at 0.86, and ends above the neck's start at 1.4, so the
  // overlaps hide the joints.
  shape.tube(
    COLORS.red,
    [at(0, 0.84, 0), at(0, 1.05, 0), at(0, 1.3, 0), at(0, 1.42, 0)],
    [0.13, 0.14, 0.16, 0.08],
    { sides: 8 },
  );
  const skin = 0xd9a27e;
  shape.tube(
    skin,
    [at(0, 1.4, 0), at(0, 1.5, 0.01), at(0, 1.6, 0.02), at(0, 1.68, 0.01)],
    [0.05, 0.075, 0.095, 0.08],
    { sides: 8 },
  );
  // The radius of 0.102 is a little more than the head's 0.095, which keeps the skin from showing
  // through the cap.
  shape.tube(COLORS.white, [at(0, 1.62, 0), at(0, 1.68, 0), at(0, 1.73, 0)], [0.102, 0.095, 0.04], {
    sides: 8,
  });
  shape.box(COLORS.white, [0.15, 0.015, 0.1], { at: at(0, 1.63, 0.13) });
}
