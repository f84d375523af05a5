/*
 * Flattens many meshes into one geometry without an index. For each mesh, addMesh moves the
 * corners into the reference's frame and appends them to three plain lists that all the meshes
 * share; bake then wraps the lists as attributes. The source geometries stay as they are.
 */
import {
  BufferGeometry,
  Color,
  Float32BufferAttribute,
  Matrix3,
  Matrix4,
  type Mesh,
  type Object3D,
  Vector3,
} from 'three';

const WHITE = new Color(1, 1, 1);
const scratchColor = new Color();

/** One triangle list of many meshes in the reference's frame, their materials' colours on its vertices. */
export function bake(meshes: readonly Mesh[], reference: Object3D): BufferGeometry {
  // World matrices may be stale, so the parents and children of the reference are brought up to
  // date first; meshes elsewhere count with the matrix they have.
  reference.updateWorldMatrix(true, true);
  const toReference = reference.matrixWorld.clone().invert();
  const lists: Lists = { position: [], normal: [], color: [] };
  for (const mesh of meshes) addMesh(lists, mesh, toReference);
  const geometry = new BufferGeometry();
  for (const [name, values] of Object.entries(lists)) {
    geometry.setAttribute(name, new Float32BufferAttribute(values, 3));
  }
  geometry.computeBoundingSphere();
  return geometry;
}

type Lists = Record<'position' | 'normal' | 'color', number[]>;

function addMesh(lists: Lists, mesh: Mesh, toReference: Matrix4): void {
  const matrix = new Matrix4().multiplyMatrices(toReference, mesh.matrixWorld);
  const normalMatrix = new Matrix3().getNormalMatrix(matrix);
  // Mirrored triangles would face inward.
  const order = matrix.determinant() < 0 ? [0, 2, 1] : [0, 1, 2];
  // A copy in both cases, so normals can be added and dispose called without touching the mesh's
  // own geometry.
  const flat = mesh.geometry.index ? mesh.geometry.toNonIndexed() : mesh.geometry.clone();
  if (!flat.getAttribute('normal')) flat.computeVertexNormals();
  const positions = flat.getAttribute('position');
  const normals = flat.getAttribute('normal');
  const colors = flat.getAttribute('color');
  const base = colorOf(mesh);
  const color = new Color();
  const vector = new Vector3();
  for (let corner = 0; corner < positions.count; corner++) {
    // In a mirrored mesh corner 4 reads vertex 4 - 1 + 2 = 5, which swaps two corners and restores
    // the winding.
    const vertex = corner - (corner % 3) + order[corner % 3]!;
    lists.position.push(...vector.fromBufferAttribute(positions, vertex).applyMatrix4(matrix).toArray());
    lists.normal.push(
      ...vector.fromBufferAttribute(normals, vertex).applyMatrix3(normalMatrix).normalize().toArray(),
    );
    color.copy(base);
    if (colors) color.multiply(scratchColor.fromBufferAttribute(colors, vertex));
    lists.color.push(color.r, color.g, color.b);
  }
  flat.dispose();
}

function colorOf(mesh: Mesh): Color {
  // Of a list of materials only the first one's colour counts.
  const material = Array.isArray(mesh.material) ? mesh.material[0] : mesh.material;
  return (material as { color?: Color } | undefined)?.color ?? WHITE;
}
