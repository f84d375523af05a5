/*
 * Builds the wind sensor from simple shapes and returns it as one group. Parts that share a
 * material are welded into one mesh, while the status light stays a mesh of its own and is handed
 * out in userData with the places of the transducers. The posts, the small cylinders beside them
 * and those places all come from atPost, so they stay in line when GAP changes.
 */
import {
  BoxGeometry,
  CatmullRomCurve3,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  SphereGeometry,
  TorusGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import { polished } from './materials';
import { logoPrint } from './prints';
import { dome, post, weld } from './shapes';
import type { SensorData } from './types';

const QUARTER = Math.PI / 2;
/** The open gap that the wind blows through: its middle, and the posts around it. */
const GAP = { y: 0.145, height: 0.08, radius: 0.046 };
/**
 * On the diagonals, in order around the axis, so entries i and i + 2 face each other.
 */
const POST_ANGLES = [45, 135, 225, 315].map((degrees) => (degrees * Math.PI) / 180);

/** The ultrasonic wind sensor, some 13 cm across; its origin is where it sits on the mast. */
export function makeSensor(lite: boolean): Group & { userData: SensorData } {
  const pick = (full: number, coarse: number) => (lite ? coarse : full);
  const sensor = new Group();
  const around = pick(32, 8);
  const domeAround = pick(32, 12);
  const domeHigh = pick(10, 4);

  weld(
    sensor,
    polished(lite, { color: 0xeef3f2, roughness: 0.42 }, { clearcoat: 0.4, clearcoatRoughness: 0.35 }),
    [
      post(0.058, 0.064, 0.08, around).translate(0, 0.05, 0),
      dome(0.058, 0.12, domeAround, domeHigh).translate(0, 0.099, 0),
      post(0.064, 0.064, 0.012, around).translate(0, 0.191, 0),
      dome(0.064, 0.22, domeAround, domeHigh).translate(0, 0.197, 0),
    ],
  );

  const cable = new CatmullRomCurve3([
    new Vector3(0, 0.02, -0.075),
    new Vector3(0, 0, -0.085),
    new Vector3(0, -0.05, -0.04),
    new Vector3(0, -0.1, -0.02),
  ]);
  // mergeGeometries needs either every part indexed or none; the shapes used here are all indexed.
  weld(sensor, new MeshStandardMaterial({ color: 0x2a3238, roughness: 0.5, metalness: 0.2 }), [
    post(0.026, 0.026, 0.045, pick(20, 8)).translate(0, -0.03, 0),
    ...[-0.03, 0.03].map((x) => new BoxGeometry(0.014, 0.03, 0.02).translate(x, -0.03, 0)),
    post(0.03, 0.026, 0.02, pick(20, 8)),
    post(0.06, 0.06, 0.01, around).translate(0, 0.094, 0),
    post(0.009, 0.011, 0.02, pick(12, 8)).rotateX(-QUARTER).translate(0, 0.02, -0.066),
    new TubeGeometry(cable, pick(16, 6), 0.004, 6),
    // Each faces its partner across the gap.
    ...POST_ANGLES.map((angle) =>
      post(0.0085, 0.0085, 0.012, pick(16, 8))
        .rotateZ(QUARTER)
        .rotateY(-angle)
        .translate(...atPost(angle, 0.86)),
    ),
    new TorusGeometry(0.064, 0.004, 8, pick(40, 14)).rotateX(QUARTER).translate(0, 0.191, 0),
  ]);
  // Each post is 9 cm long around y = 0.145, from 0.1 to 0.19, so its ends sink into the parts
  // below and above.
  weld(
    sensor,
    new MeshStandardMaterial({ color: 0xbfc8ce, roughness: 0.3, metalness: 0.85 }),
    POST_ANGLES.map((angle) =>
      post(0.0042, 0.0042, GAP.height + 0.01, pick(10, 8)).translate(...atPost(angle, 1)),
    ),
  );
  // Half a millimetre wider than the body at its foot, so the print lies clear of the surface
  // beneath.
  weld(sensor, new MeshStandardMaterial({ map: logoPrint(), roughness: 0.5 }), [
    post(0.0645, 0.0645, 0.022, pick(48, 16), true).translate(0, 0.04, 0),
  ]);

  const statusLight = new Mesh(
    new SphereGeometry(0.0045, pick(10, 6), pick(8, 4)),
    new MeshBasicMaterial({ color: 0x3be3a0, toneMapped: false }),
  );
  statusLight.position.set(0, 0.07, 0.063);
  sensor.add(statusLight);

  // 0.78 × 0.046 puts each place about 3.6 cm from the axis, just inside the posts.
  const transducers = POST_ANGLES.map((angle) => new Vector3(...atPost(angle, 0.78)));
  // Replaces the group's userData as a whole.
  return Object.assign(sensor, { userData: { transducers, statusLight, gapY: GAP.y } });
}

/** On the line from the sensor's axis to a post, at the gap's middle. */
function atPost(angle: number, share: number): [x: number, y: number, z: number] {
  const out = GAP.radius * share;
  return [out * Math.cos(angle), GAP.y, out * Math.sin(angle)];
}
