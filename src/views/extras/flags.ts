/*
 * Draws up to 40 manoeuvre flags as instances of one shape, a pole merged with a pennant. Vertex
 * colours paint the pole dark and the pennant white; each instance's own colour is multiplied with
 * them, so the pennant shows it unchanged. For every picture `begin` has to empty the set first,
 * then `place` writes colour and matrix at the same index.
 */
import {
  BufferGeometry,
  Color,
  CylinderGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Matrix4,
  MeshBasicMaterial,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { ManoeuvreKind } from '#session/manoeuvres';
import { MAX_MARKERS } from './flagged';
import { Placed } from './placed';

export const FLAG_COLOURS: Record<ManoeuvreKind, string> = {
  tack: '#ffce4d',
  gybe: '#b48cff',
  turn: '#ffffff',
};

/** Metres. */
const POLE = { height: 2.4, radius: 0.04, colour: '#10222c' };
const PENNANT = [
  [0, 2.4, 0],
  [0, 1.6, 0],
  [0.9, 2, 0],
];

const scratchMatrix = new Matrix4();
const scratchSize = new Vector3();
const scratchColor = new Color();

/** Little flags on the water. */
export class Flags extends Placed<MeshBasicMaterial> {
  constructor() {
    const material = new MeshBasicMaterial({ vertexColors: true, side: DoubleSide });
    super('manoeuvre-flags', shape(), material, MAX_MARKERS);
    // The first call makes room for a colour of each flag's own.
    this.setColorAt(0, scratchColor);
  }

  /** `turn` in radians shows the pennant's face to whoever looks from there. */
  place(kind: ManoeuvreKind, x: number, y: number, z: number, size: number, turn: number): void {
    // Before `put`, which raises `count`: afterwards the colour would go to the next flag.
    this.setColorAt(this.count, scratchColor.set(FLAG_COLOURS[kind]));
    this.instanceColor!.needsUpdate = true;
    this.put(scratchMatrix.makeRotationY(turn).scale(scratchSize.setScalar(size)).setPosition(x, y, z));
  }
}

function shape(): BufferGeometry {
  // mergeGeometries wants all parts indexed or none, and the same attributes in each, so the pole
  // sheds its index, normals and uv to match the pennant.
  const pole = new CylinderGeometry(POLE.radius, POLE.radius, POLE.height, 6, 1, true)
    .translate(0, POLE.height / 2, 0)
    .toNonIndexed();
  pole.deleteAttribute('normal').deleteAttribute('uv');
  const pennant = new BufferGeometry();
  pennant.setAttribute('position', new Float32BufferAttribute(PENNANT.flat(), 3));
  return mergeGeometries([painted(pole, POLE.colour), painted(pennant, '#ffffff')]);
}

function painted(geometry: BufferGeometry, colour: string): BufferGeometry {
  const { r, g, b } = scratchColor.set(colour);
  const { count } = geometry.getAttribute('position');
  const colours = Array.from({ length: count }, () => [r, g, b]).flat();
  return geometry.setAttribute('color', new Float32BufferAttribute(colours, 3));
}
