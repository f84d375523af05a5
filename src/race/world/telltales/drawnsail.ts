import { Matrix4, type Object3D, Vector3 } from 'three';
import type { Cloth, Tie } from './cloth';
import { SEGS, type Tail, tailPoints } from './yarn';

const scratchPlane = new Float32Array(2 * (SEGS + 1));
const scratchSide = new Float32Array(SEGS + 1);
const scratchJoints = new Float32Array(3 * (SEGS + 1));
const scratchPoint = new Vector3();

/** One sail as it stands in this picture, for yarns to be laid on. */
export class DrawnSail {
  private cloth: Cloth = new Float32Array();
  /** From the cloth's frame to the scene's directions about the eye. */
  private readonly frame = new Matrix4();
  /** The models' cloth is filled, and turned over to the other side, by its node's x scale. */
  private fill = 1;

  set(node: Object3D, cloth: Cloth, eye: Vector3): void {
    this.cloth = cloth;
    this.fill = node.scale.x;
    node.updateWorldMatrix(true, false);
    const { elements } = this.frame.copy(node.matrixWorld);
    elements[12]! -= eye.x;
    elements[13]! -= eye.y;
    elements[14]! -= eye.z;
  }

  /** The joints of a yarn so long, x, y and z of each from the eye. It stands `off` metres to starboard of the cloth, and
   *  its tip `drift` more. The result is good until the next call. */
  lay(tail: Tail, tie: Tie, length: number, off: number, drift = 0): Float32Array {
    tailPoints(tail, length, scratchPlane, scratchSide);
    for (let k = 0; k <= SEGS; k++) {
      tie.drape(this.cloth, scratchPlane[2 * k]!, scratchPlane[2 * k + 1]!, scratchPoint);
      scratchPoint.x -= (off + (drift * k) / SEGS + scratchSide[k]!) / this.fill;
      scratchPoint.applyMatrix4(this.frame).toArray(scratchJoints, 3 * k);
    }
    return scratchJoints;
  }
}
