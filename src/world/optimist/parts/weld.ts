import {
  Bone,
  BufferAttribute,
  type BufferGeometry,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
  Skeleton,
  SkinnedMesh,
  Sphere,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { paintedPart } from './bake';
import { geo } from './cache';
import { vertexColours } from './materials';

interface Weld {
  /** Names the shape: things of one key have the same joints and meshes. */
  key: string;
  /** A material that keeps its own colour, and so a mesh of its own. */
  own?: Material;
  /** Everything stays this near to the thing's origin, metres. */
  reach: number;
}

/**
 * Draws all meshes on the joints (bones) below `top` in one call, or two with the `own` material. The joints stay and
 * carry their parts as before; the separate meshes are gone. Answers the skeleton, which its owner releases.
 */
export function weld(top: Object3D, { key, own, reach }: Weld): Skeleton {
  const bones: Bone[] = [];
  top.traverse((node) => {
    if (node instanceof Bone) bones.push(node);
  });
  const meshes = bones.flatMap((bone) => bone.children.filter((child) => child instanceof Mesh));
  // Parts are shaped in their joints' own frames.
  const skeleton = new Skeleton(
    bones,
    bones.map(() => new Matrix4()),
  );
  const add = (parts: Mesh[], name: string, material: Material): void => {
    const geometry = geo(name, () => joinParts(parts, bones));
    const mesh = new SkinnedMesh(geometry, material);
    mesh.boundingSphere = new Sphere(new Vector3(), reach);
    mesh.bind(skeleton, new Matrix4());
    top.add(mesh);
  };
  add(
    meshes.filter(({ material }) => material !== own),
    key,
    vertexColours(),
  );
  if (own) {
    add(
      meshes.filter(({ material }) => material === own),
      `${key}, own colour`,
      own,
    );
  }
  for (const mesh of meshes) mesh.removeFromParent();
  return skeleton;
}

function joinParts(meshes: Mesh[], bones: Bone[]): BufferGeometry {
  const parts = meshes.map((mesh) => {
    mesh.updateMatrix();
    const part = paintedPart(mesh, mesh.matrix);
    const { count } = part.getAttribute('position');
    const bone = bones.indexOf(mesh.parent as Bone);
    const onlyFirst = (value: number) =>
      Uint8Array.from({ length: 4 * count }, (_, i) => (i % 4 ? 0 : value));
    part.setAttribute('skinIndex', new BufferAttribute(onlyFirst(bone), 4));
    part.setAttribute('skinWeight', new BufferAttribute(onlyFirst(255), 4, true));
    return part;
  });
  return mergeGeometries(parts);
}
