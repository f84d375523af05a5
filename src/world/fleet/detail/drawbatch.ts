import {
  BatchedMesh,
  BufferGeometry,
  type DataTexture,
  type Material,
  type Mesh,
  type MeshBasicMaterial,
  type MeshPhysicalMaterial,
  SkinnedMesh,
} from 'three';
import { refresh } from './refresh';

const ROOM = { instances: 16, vertices: 2048, indices: 8192 };
const ATTRIBUTES = ['position', 'normal', 'color'] as const;

/** Its matrices and the list of what is in sight change in every frame. */
class MovingBatch extends BatchedMesh {
  // Named so by the renderer's library.
  declare _matricesTexture: DataTexture;
  declare _indirectTexture: DataTexture;

  override onBeforeRender(...drawing: Parameters<BatchedMesh['onBeforeRender']>): void {
    super.onBeforeRender(...drawing);
    refresh(drawing[0], this._matricesTexture);
    refresh(drawing[0], this._indirectTexture);
  }
}

/** Meshes of like material, drawn in one call. Each instance has its own geometry, matrix and colour. */
export class DrawBatch {
  readonly mesh: MovingBatch;
  private readonly geometries = new Map<BufferGeometry, { id: number; users: number }>();
  private readonly room = { ...ROOM };

  constructor(like: Mesh) {
    const look = like.material as Material;
    const material = look.clone() as MeshBasicMaterial;
    material.color.set(0xffffff);
    // `clone` doesn't copy it.
    material.onBeforeCompile = look.onBeforeCompile;
    this.mesh = new MovingBatch(ROOM.instances, ROOM.vertices, ROOM.indices, material);
    this.mesh.renderOrder = like.renderOrder;
    // The instances are culled one by one; sorting them is worth less than it costs.
    this.mesh.frustumCulled = false;
    this.mesh.sortObjects = false;
    // The meshes it draws can be hit themselves.
    this.mesh.raycast = () => {};
  }

  /** Answers the new instance's number. */
  add(geometry: BufferGeometry): number {
    let known = this.geometries.get(geometry);
    if (!known) {
      known = { id: this.addGeometry(geometry), users: 0 };
      this.geometries.set(geometry, known);
    }
    known.users++;
    if (this.mesh.instanceCount >= this.room.instances) {
      this.room.instances *= 2;
      this.mesh.setInstanceCount(this.room.instances);
    }
    return this.mesh.addInstance(known.id);
  }

  remove(geometry: BufferGeometry, instance: number): void {
    this.mesh.deleteInstance(instance);
    this.geometries.get(geometry)!.users--;
  }

  forgetUnused(): void {
    for (const [geometry, { id, users }] of this.geometries) {
      if (users > 0) continue;
      this.mesh.deleteGeometry(id);
      this.geometries.delete(geometry);
    }
  }

  dispose(): void {
    this.mesh.removeFromParent();
    (this.mesh.material as Material).dispose();
    this.mesh.dispose();
  }

  private addGeometry(geometry: BufferGeometry): number {
    const drawn = new BufferGeometry().setIndex(geometry.index);
    for (const name of ATTRIBUTES) {
      if (geometry.hasAttribute(name)) drawn.setAttribute(name, geometry.getAttribute(name));
    }
    const vertices = drawn.getAttribute('position').count;
    const indices = drawn.index?.count ?? 0;
    if (!this.hasRoom(vertices, indices)) this.mesh.optimize();
    if (!this.hasRoom(vertices, indices)) {
      this.room.vertices = 2 * (this.room.vertices + vertices);
      this.room.indices = 2 * (this.room.indices + indices);
      this.mesh.setGeometrySize(this.room.vertices, this.room.indices);
    }
    return this.mesh.addGeometry(drawn);
  }

  private hasRoom(vertices: number, indices: number): boolean {
    return this.mesh.unusedVertexCount >= vertices && this.mesh.unusedIndexCount >= indices;
  }
}

/** Meshes of one kind can share a batch; null for what must be drawn by itself. */
export function kindOf(mesh: Mesh): string | null {
  const { geometry, renderOrder } = mesh;
  const look = mesh.material as MeshPhysicalMaterial;
  if (mesh instanceof SkinnedMesh || !look.color || look.map || look.transparent) return null;
  return [
    renderOrder,
    look.colorWrite,
    look.depthWrite,
    look.type,
    look.side,
    look.flatShading,
    look.vertexColors,
    look.roughness,
    look.metalness,
    look.clearcoat,
    look.clearcoatRoughness,
    look.emissive?.getHex(),
    look.emissiveIntensity,
    look.customProgramCacheKey(),
    geometry.index !== null,
    ...ATTRIBUTES.map((name) => layoutOf(geometry, name)),
  ].join(' ');
}

function layoutOf(geometry: BufferGeometry, name: string): string {
  if (!geometry.hasAttribute(name)) return '-';
  const { array, itemSize, normalized } = geometry.getAttribute(name);
  return `${array.constructor.name}${itemSize}${normalized}`;
}
