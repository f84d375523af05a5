/*
 * Flattens meshes into geometry whose vertices carry the material colours, so that one
 * vertex-coloured material can draw them together. Each mesh is copied into the target frame,
 * coloured, indexed and, if mirrored, rewound before any merging. The source geometries are cloned
 * from and stay as they were.
 */
import {
  BufferAttribute,
  BufferGeometry,
  Color,
  type Material,
  Matrix4,
  type Mesh,
  type MeshStandardMaterial,
  type Object3D,
} from 'three';
import { mergeGeometries, mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';

const scratchColor = new Color();

/** One triangle list of many meshes in the reference's frame, their materials' colours on its vertices. */
export function bake(meshes: readonly Mesh[], reference: Object3D): BufferGeometry {
  // Refreshes the reference's ancestors and descendants; a mesh outside that subtree must already
  // have a current world matrix.
  reference.updateWorldMatrix(true, true);
  const toReference = reference.matrixWorld.clone().invert();
  const parts = meshes.map((mesh) =>
    paintedPart(mesh, new Matrix4().multiplyMatrices(toReference, mesh.matrixWorld)),
  );
  // Merging needs parts that are all indexed or all not, hence the index that `paintedPart`
  // guarantees.
  const geometry = mergeGeometries(parts).toNonIndexed();
  geometry.computeBoundingSphere();
  return geometry;
}

/** A mesh's shape in another frame, with its material's colour on its vertices. */
export function paintedPart({ geometry, material }: Mesh, toFrame: Matrix4): BufferGeometry {
  const part = new BufferGeometry();
  const { position, normal, color } = geometry.attributes;
  part.setIndex(geometry.index?.clone() ?? null);
  part.setAttribute('position', position!.clone());
  if (normal) part.setAttribute('normal', normal.clone());
  else part.computeVertexNormals();
  const look = material as Material as MeshStandardMaterial;
  const colors = new Float32Array(3 * position!.count);
  for (let i = 0; i < position!.count; i++) {
    scratchColor.copy(look.color);
    // A mesh's own vertex colours count only where its material has them switched on, and then
    // tint the material's colour.
    if (color && look.vertexColors) scratchColor.multiply(new Color().fromBufferAttribute(color, i));
    scratchColor.toArray(colors, 3 * i);
  }
  part.setAttribute('color', new BufferAttribute(colors, 3));
  part.applyMatrix4(toFrame);
  const indexed = part.index ? part : mergeVertices(part);
  // A scale of −1 on one axis gives a negative determinant, and triangle 0, 1, 2 becomes 0, 2, 1.
  if (toFrame.determinant() < 0) turnInsideOut(indexed);
  return indexed;
}

/** Mirrored triangles would face inward. */
function turnInsideOut({ index }: BufferGeometry): void {
  for (let i = 0; i < index!.count; i += 3) {
    const second = index!.getX(i + 1);
    index!.setX(i + 1, index!.getX(i + 2));
    index!.setX(i + 2, second);
  }
}
