import {
  BoxGeometry,
  type BufferGeometry,
  Group,
  LatheGeometry,
  Mesh,
  PlaneGeometry,
  SphereGeometry,
  SplineCurve,
  TorusGeometry,
  Vector2,
} from 'three';
import type { MarkMaterials } from './materials';
import { lyingCapsule, post, weld } from './shapes';

const QUARTER = Math.PI / 2;
const SIDES = [-1, 1] as const;
const PONTOON_X = 0.46;
/** The marker, the mast and all on it stand this far forward of the middle, metres. */
export const MAST_Z = 0.12;

/** Where the propellers turn, starboard first. */
export const THRUSTERS = SIDES.map((side) => ({ x: side * PONTOON_X, y: -0.03, z: -0.84 }));

/** The marker's outline from the bottom up: radius and height, metres. */
const MARKER_OUTLINE = [
  [0, 0.22],
  [0.22, 0.23],
  [0.29, 0.3],
  [0.31, 0.45],
  [0.31, 1.35],
  [0.29, 1.52],
  [0.22, 1.63],
  [0.1, 1.68],
  [0, 1.69],
] as const;
const MARKER = { bottom: 0.22, height: 1.47 };
/** Turns the number, printed on two opposite sides, to face ahead and astern; radians. */
const PRINT_TURN = -Math.PI / 2;

/** Everything that neither moves nor has a picture of its own. */
export function addBody(body: Group, materials: MarkMaterials, lite: boolean): void {
  const pick = (full: number, coarse: number) => (lite ? coarse : full);
  const both = (make: () => BufferGeometry, y: number, z: number) =>
    SIDES.map((side) => make().translate(side * PONTOON_X, y, z));

  weld(
    body,
    materials.white,
    both(() => lyingCapsule(0.12, 1.15, pick(8, 3), pick(18, 8)), 0.03, 0),
  );
  weld(
    body,
    materials.yellow,
    both(() => post(0.123, 0.123, 0.06, pick(18, 8), true).rotateX(QUARTER), 0.03, 0.42),
  );
  weld(body, materials.dark, [
    ...both(() => lyingCapsule(0.045, 0.16, pick(4, 2), pick(12, 6)), -0.05, -0.72),
    ...both(() => new BoxGeometry(0.02, 0.12, 0.08), 0.01, -0.68),
    ...both(() => new TorusGeometry(0.085, 0.016, pick(8, 4), pick(22, 10)), -0.03, -0.84),
  ]);
  const crossTube = () => post(0.022, 0.022, 0.92, pick(12, 6)).rotateZ(QUARTER);
  weld(body, materials.metal, [
    crossTube().translate(0, 0.12, -0.42),
    crossTube().translate(0, 0.12, 0.38),
    post(0.07, 0.09, 0.05, pick(16, 8)).translate(0, 1.7, MAST_Z),
    post(0.014, 0.017, 0.6, pick(10, 6)).translate(0, 2, MAST_Z),
  ]);
  const pod = lyingCapsule(0.17, 0.62, pick(6, 3), pick(16, 8)).scale(1.25, 0.55, 1);
  weld(body, materials.blue, [pod.translate(0, 0.17, -0.06)]);
  const lid = new BoxGeometry(0.34, 0.012, 0.3).rotateX(-0.12);
  weld(body, materials.solar, [lid.translate(0, 0.27, -0.4)]);
}

/** The inflated column that sailors see, with its print. */
export function makeMarker({ fabric }: MarkMaterials, lite: boolean): Mesh {
  const outline = new SplineCurve(MARKER_OUTLINE.map(([radius, y]) => new Vector2(radius, y)));
  const geometry = new LatheGeometry(outline.getPoints(lite ? 20 : 48), lite ? 18 : 44, PRINT_TURN);
  const { position, uv } = geometry.attributes;
  for (let i = 0; i < position!.count; i++) {
    uv!.setY(i, (position!.getY(i) - MARKER.bottom) / MARKER.height);
  }
  return new Mesh(geometry, fabric);
}

/** The phone that steers the mark, its screen toward the bow. */
export function makePhone({ dark, metal, screen, clear }: MarkMaterials): Group {
  const phone = new Group();
  phone.rotation.x = -0.15;
  weld(phone, dark, [new BoxGeometry(0.078, 0.158, 0.009)]);
  weld(phone, metal, [new BoxGeometry(0.05, 0.03, 0.04).translate(0, 0, -0.03)]);
  weld(phone, screen, [new PlaneGeometry(0.07, 0.146).translate(0, 0, 0.0051)]);
  // Drawn last, over what is seen through it.
  if (clear) weld(phone, clear, [new BoxGeometry(0.105, 0.195, 0.034)]).renderOrder = 4;
  return phone;
}

/** Its inner edge is on the mast, so that it swings about it. */
export function makeFlag({ flag }: MarkMaterials): Mesh {
  return new Mesh(new PlaneGeometry(0.26, 0.16, 10, 1).translate(0.13, 0, 0), flag);
}

export function makePropeller({ metal }: MarkMaterials, lite: boolean): Group {
  const propeller = new Group();
  const blades = [0, 1, 2].map((i) =>
    new BoxGeometry(0.022, 0.07, 0.008)
      .rotateY(0.5)
      .translate(0, 0.035, 0)
      .rotateZ((2 * Math.PI * i) / 3),
  );
  weld(propeller, metal, [...blades, new SphereGeometry(0.018, lite ? 5 : 10, lite ? 4 : 8)]);
  return propeller;
}
