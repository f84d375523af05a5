import { Color, Group, type Material, Matrix4, Mesh, type MeshStandardMaterial, type Object3D } from 'three';
import { DrawBatch, kindOf } from './drawbatch';

interface Member {
  mesh: Mesh;
  /** Its material, whether that is see-through and whether the mesh is mirrored, as of when its batch was chosen. */
  material: Material;
  isClear: boolean;
  isMirrored: boolean;
  /** Null: it is drawn by itself. */
  batch: DrawBatch | null;
  instance: number;
  /** As the batch draws it. */
  color: Color;
}

interface Part {
  root: Object3D;
  members: Member[];
  isShown: boolean;
}

const MIRROR = new Matrix4().makeScale(-1, 1, 1);
const scratchMatrix = new Matrix4();
const neverInSight = () => false;

/** Draws the small meshes of many boats in a few calls. Every mesh keeps its place in the scene, where it can be
 *  moved, hidden, recoloured and picked as ever; only its drawing is left to a batch of meshes of like material.
 *  One that turns see-through is drawn by itself again. */
export class DrawPool extends Group {
  private readonly parts = new Map<Object3D, Part>();
  private readonly batches = new Map<string, DrawBatch>();

  /** Takes over the drawing of the meshes that a part of a boat has now. */
  take(part: Object3D): void {
    const members: Member[] = [];
    part.traverse((node) => {
      if (!(node instanceof Mesh) || Array.isArray(node.material)) return;
      const member: Member = {
        mesh: node,
        material: node.material,
        isClear: node.material.transparent,
        isMirrored: false,
        batch: null,
        instance: -1,
        color: new Color(),
      };
      this.seat(member);
      members.push(member);
    });
    this.parts.set(part, { root: part, members, isShown: true });
  }

  release(part: Object3D): void {
    for (const member of this.parts.get(part)?.members ?? []) unseat(member);
    this.parts.delete(part);
    for (const batch of this.batches.values()) batch.forgetUnused();
  }

  /** Brings the batches to where the meshes are; their world matrices must be up to date. */
  follow(): void {
    for (const part of this.parts.values()) {
      const { root } = part;
      const isShown = isShownUnder(root, null);
      if (!isShown && !part.isShown) continue;
      part.isShown = isShown;
      for (const member of part.members) this.followMesh(member, isShown && isShownUnder(member.mesh, root));
    }
  }

  override dispose(): void {
    super.dispose();
    for (const part of this.parts.values()) part.members.forEach(unseat);
    for (const batch of this.batches.values()) batch.dispose();
    this.parts.clear();
    this.batches.clear();
    this.clear();
  }

  private followMesh(member: Member, isShown: boolean): void {
    const { mesh } = member;
    if (isShown) {
      const isMirrored = mesh.matrixWorld.determinantAffine() < 0;
      const material = mesh.material as Material;
      const isClear = material.transparent;
      if (isMirrored !== member.isMirrored || material !== member.material || isClear !== member.isClear) {
        Object.assign(member, { isMirrored, material, isClear });
        this.seat(member);
      }
    }
    const { batch, instance } = member;
    if (!batch) return;
    batch.mesh.setVisibleAt(instance, isShown);
    if (!isShown) return;
    batch.mesh.setMatrixAt(
      instance,
      member.isMirrored ? scratchMatrix.multiplyMatrices(MIRROR, mesh.matrixWorld) : mesh.matrixWorld,
    );
    const { color } = member.material as MeshStandardMaterial;
    if (!member.color.equals(color)) batch.mesh.setColorAt(instance, member.color.copy(color));
  }

  private seat(member: Member): void {
    unseat(member);
    const { mesh, material, isMirrored } = member;
    const kind = kindOf(mesh);
    if (!kind) return;
    const key = `${kind} ${isMirrored}`;
    let batch = this.batches.get(key);
    if (!batch) {
      batch = new DrawBatch(mesh);
      // The renderer turns mirrored triangles the right way round only if the whole object is mirrored. So the batch
      // is, and `followMesh` mirrors each mesh in it back.
      if (isMirrored) batch.mesh.applyMatrix4(MIRROR);
      this.batches.set(key, batch);
      this.add(batch.mesh);
      // It may be drawn before the scene's matrices are next brought up to date.
      batch.mesh.updateMatrixWorld();
    }
    member.batch = batch;
    member.instance = batch.add(mesh.geometry);
    batch.mesh.setColorAt(member.instance, member.color.copy((material as MeshStandardMaterial).color));
    // The renderer then skips the mesh itself.
    mesh.frustumCulled = true;
    mesh.intersectsFrustum = neverInSight;
  }
}

function unseat(member: Member): void {
  if (!member.batch) return;
  member.batch.remove(member.mesh.geometry, member.instance);
  member.batch = null;
  Reflect.deleteProperty(member.mesh, 'intersectsFrustum');
}

function isShownUnder(node: Object3D, top: Object3D | null): boolean {
  for (let at: Object3D | null = node; at && at !== top; at = at.parent) {
    if (!at.visible) return false;
  }
  return true;
}
