import {
  BufferGeometry,
  Color,
  CylinderGeometry,
  DoubleSide,
  Float32BufferAttribute,
  InstancedMesh,
  Matrix4,
  MeshBasicMaterial,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { ManoeuvreKind } from '#session/manoeuvres';
import { MAX_MARKERS } from './flagged';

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
export class Flags extends InstancedMesh<BufferGeometry, MeshBasicMaterial> {
  constructor() {
    super(shape(), new MeshBasicMaterial({ vertexColors: true, side: DoubleSide }), MAX_MARKERS);
    this.name = 'manoeuvre-flags';
    this.frustumCulled = false;
    // Its own colour for each flag, from the first one on.
    this.setColorAt(0, scratchColor);
    this.begin();
  }

  begin(): void {
    this.count = 0;
    this.visible = false;
  }

  /** `turn` in radians shows the pennant's face to whoever looks from there. */
  place(kind: ManoeuvreKind, x: number, y: number, z: number, size: number, turn: number): void {
    const i = this.count++;
    scratchMatrix.makeRotationY(turn).scale(scratchSize.setScalar(size)).setPosition(x, y, z);
    this.setMatrixAt(i, scratchMatrix);
    this.setColorAt(i, scratchColor.set(FLAG_COLOURS[kind]));
    this.instanceMatrix.needsUpdate = true;
    this.instanceColor!.needsUpdate = true;
    this.visible = true;
  }

  override dispose(): void {
    this.geometry.dispose();
    this.material.dispose();
    super.dispose();
  }
}

function shape(): BufferGeometry {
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
