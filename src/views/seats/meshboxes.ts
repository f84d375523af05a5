import { Box3, Matrix4, Mesh, type Object3D } from 'three';
import type { FleetBoat } from '#world/fleet/boats';
import type { MeshBox } from '../seateye';

const gathered = new WeakMap<Object3D, readonly MeshBox[]>();

/** The bounds of a boat's meshes, upright and in its own frame. They are its plain model's at every level of detail:
 *  all levels are the same boat, and the eye must not jump between them. */
export function meshBoxes(b: Pick<FleetBoat, 'model' | 'att' | 'sail'>): readonly MeshBox[] {
  let boxes = gathered.get(b.model);
  if (!boxes) {
    boxes = gather(b);
    gathered.set(b.model, boxes);
  }
  return boxes;
}

function gather({ model, att, sail }: Pick<FleetBoat, 'model' | 'att' | 'sail'>): MeshBox[] {
  const boxes: MeshBox[] = [];
  const intoBoat = new Matrix4();
  const bounds = new Box3();
  model.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    intoBoat.identity();
    let swings = false;
    for (let at: Object3D | null = node; at && at !== att; at = at.parent) {
      at.updateMatrix();
      intoBoat.premultiply(at.matrix);
      swings ||= at === sail;
    }
    node.geometry.computeBoundingBox();
    bounds.copy(node.geometry.boundingBox!).applyMatrix4(intoBoat);
    // Whatever swings with the sail counts as sail, the boom too: the camera need not sit above it.
    const name = swings ? 'sail' : node.name;
    boxes.push({ name, min: bounds.min.toArray(), max: bounds.max.toArray() });
  });
  return boxes;
}
