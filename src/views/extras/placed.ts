/*
 * Keeps a fixed store of instances of one shape: `begin` empties it, each `put` fills the next
 * slot, and it shows only while something was put.
 */
import { type BufferGeometry, InstancedMesh, type Material, type Matrix4 } from 'three';

/** Things of one shape, placed anew for every picture. */
export class Placed<Own extends Material> extends InstancedMesh<BufferGeometry, Own> {
  constructor(
    name: string,
    shape: BufferGeometry,
    material: Own,
    private readonly most: number,
  ) {
    super(shape, material, most);
    this.name = name;
    // Culling would go by bounds that do not follow the instances.
    this.frustumCulled = false;
    this.begin();
  }

  begin(): void {
    this.count = 0;
    this.visible = false;
  }

  override dispose(): void {
    this.geometry.dispose();
    this.material.dispose();
    super.dispose();
  }

  /** What does not fit is left out. */
  protected put(place: Matrix4): void {
    if (this.count === this.most) return;
    this.setMatrixAt(this.count++, place);
    this.instanceMatrix.needsUpdate = true;
    this.visible = true;
  }
}
