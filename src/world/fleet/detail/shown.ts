import { Group } from 'three';

/** A group that spares its hidden children the work on their world matrices. */
export class ShownGroup extends Group {
  override updateMatrixWorld(force = false): void {
    if (this.matrixAutoUpdate) this.updateMatrix();
    const moved = this.matrixWorldNeedsUpdate || force;
    if (moved) {
      if (this.parent) this.matrixWorld.multiplyMatrices(this.parent.matrixWorld, this.matrix);
      else this.matrixWorld.copy(this.matrix);
      this.matrixWorldNeedsUpdate = false;
    }
    for (const child of this.children) {
      if (child.visible) child.updateMatrixWorld(moved);
    }
  }
}
