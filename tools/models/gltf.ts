/*
 * Packs a tree of nodes into one binary glTF file. `addNode` walks the tree, `addMesh` turns a
 * shape's arrays into accessors, and their bytes gather in `chunks`. Nodes, meshes, materials,
 * accessors and views refer to each other by position in the shared arrays, so entries may only be
 * appended, never moved or removed. `write` comes last, because it states the sizes of all that
 * was gathered.
 */
import type { Shape, Vec3 } from './shape';

/** A colour as three reads it: linear red, green and blue, 0 to 1. */
export interface Material {
  name: string;
  color: Vec3;
  roughness: number;
  emissive?: Vec3;
  bothSides?: boolean;
}

export interface Node {
  name: string;
  at?: Vec3;
  scale?: Vec3;
  shape?: Shape;
  material?: Material;
  children?: Node[];
}

const GLB = { magic: 0x46546c67, version: 2, json: 0x4e4f534a, binary: 0x004e4942 };
const FLOAT = 5126;
const UNSIGNED_BYTE = 5121;
const UNSIGNED_SHORT = 5123;
const VERTICES = 34962;
const INDICES = 34963;

type Numbers = Float32Array | Uint16Array | Uint8Array;

/** One model as a binary glTF file. Every mesh has the same attributes (position, normal, colour) and an
 *  index, so that whoever draws many boats can merge or batch them. */
export function writeGlb(name: string, roots: Node[]): Uint8Array {
  const file = new GlbFile();
  const nodes = roots.map((root) => file.addNode(root));
  return file.write(name, nodes);
}

class GlbFile {
  private readonly nodes: object[] = [];
  private readonly meshes: object[] = [];
  private readonly materials: Material[] = [];
  private readonly accessors: object[] = [];
  private readonly views: object[] = [];
  private readonly chunks: Uint8Array[] = [];
  /**
   * Bytes in `chunks` so far, padding included, and therefore also the offset at which the next
   * view starts.
   */
  private length = 0;

  addNode({ name, at, scale, shape, material, children }: Node): number {
    // Children go in first, because the parent's entry needs their indices. The index returned is
    // the node's own.
    const childIds = children?.map((child) => this.addNode(child));
    // A shape without a material, or a material without a shape, gives a node without a mesh.
    // Fields left undefined vanish in `JSON.stringify`.
    const mesh = shape && material ? this.addMesh(name, shape, material) : undefined;
    this.nodes.push({ name, translation: at, scale, mesh, children: childIds });
    return this.nodes.length - 1;
  }

  write(name: string, roots: number[]): Uint8Array {
    const document = {
      asset: { version: '2.0', generator: 'Ventrello boat models' },
      scene: 0,
      scenes: [{ name, nodes: roots }],
      nodes: this.nodes,
      meshes: this.meshes,
      materials: this.materials.map(describeMaterial),
      accessors: this.accessors,
      bufferViews: this.views,
      buffers: [{ byteLength: this.length }],
    };
    // Filled up with spaces, which JSON allows at its end; zero bytes would make it unreadable.
    const json = padded(new TextEncoder().encode(JSON.stringify(document)), 0x20);
    // The file's header takes 12 bytes, and each of the two chunks has 8 more for its length and
    // type. With 1000 bytes of JSON and 500 of numbers that is 12 + 8 + 1000 + 8 + 500 = 1528.
    const length = 12 + 8 + json.length + 8 + this.length;
    const words = (...values: number[]) => new Uint8Array(Uint32Array.from(values).buffer);
    return joined([
      words(GLB.magic, GLB.version, length, json.length, GLB.json),
      json,
      words(this.length, GLB.binary),
      ...this.chunks,
    ]);
  }

  private addMesh(name: string, shape: Shape, material: Material): number {
    const { positions, normals, colors, indices } = shape.toArrays();
    // At most 65535 vertices, so the highest index is 65534. glTF keeps 65535 itself out of short
    // indices.
    if (positions.length / 3 > 0xffff) throw new Error(`${name} has too many vertices for short indices.`);
    // Compared by identity: nodes that share a material object share its entry, while a spread
    // copy gets one of its own.
    if (!this.materials.includes(material)) this.materials.push(material);
    const attributes = {
      POSITION: this.addAccessor(positions, 'VEC3', FLOAT, VERTICES, boundsOf(positions)),
      NORMAL: this.addAccessor(normals, 'VEC3', FLOAT, VERTICES),
      COLOR_0: this.addAccessor(colors, 'VEC4', UNSIGNED_BYTE, VERTICES, { normalized: true }),
    };
    this.meshes.push({
      name,
      primitives: [
        {
          attributes,
          indices: this.addAccessor(indices, 'SCALAR', UNSIGNED_SHORT, INDICES),
          material: this.materials.indexOf(material),
        },
      ],
    });
    return this.meshes.length - 1;
  }

  private addAccessor(
    numbers: Numbers,
    type: 'SCALAR' | 'VEC3' | 'VEC4',
    componentType: number,
    target: number,
    more: object = {},
  ): number {
    const size = { SCALAR: 1, VEC3: 3, VEC4: 4 }[type];
    // The view tells the true length, while `length` grows by the padded one. Nine short indices
    // make a view of 18 bytes, and the next view starts 20 bytes further on.
    this.views.push({ buffer: 0, byteOffset: this.length, byteLength: numbers.byteLength, target });
    // Offset and length are passed on because the numbers may be a window onto a larger buffer.
    const bytes = padded(new Uint8Array(numbers.buffer, numbers.byteOffset, numbers.byteLength), 0);
    this.chunks.push(bytes);
    this.length += bytes.length;
    this.accessors.push({
      bufferView: this.views.length - 1,
      componentType,
      count: numbers.length / size,
      type,
      ...more,
    });
    return this.accessors.length - 1;
  }
}

function describeMaterial({ name, color, roughness, emissive, bothSides }: Material): object {
  return {
    name,
    pbrMetallicRoughness: {
      baseColorFactor: [...color, 1],
      roughnessFactor: roughness,
      metallicFactor: 0,
    },
    emissiveFactor: emissive,
    doubleSided: bothSides,
  };
}

/**
 * The positions are one flat row of x, y, z, so the index modulo 3 picks the axis: value 7 is the
 * y of the third vertex.
 */
function boundsOf(positions: Float32Array): { min: number[]; max: number[] } {
  const min = [Infinity, Infinity, Infinity];
  const max = [-Infinity, -Infinity, -Infinity];
  positions.forEach((value, i) => {
    min[i % 3] = Math.min(min[i % 3]!, value);
    max[i % 3] = Math.max(max[i % 3]!, value);
  });
  return { min, max };
}

/** Lengthened to a multiple of four bytes, as every part of the file must be. */
function padded(bytes: Uint8Array, filler: number): Uint8Array {
  // 18 bytes become 20, and a length that is already a multiple of four stays as it is.
  const result = new Uint8Array(Math.ceil(bytes.length / 4) * 4).fill(filler);
  result.set(bytes);
  return result;
}

function joined(parts: Uint8Array[]): Uint8Array {
  // The size is summed beforehand because a typed array cannot grow.
  const result = new Uint8Array(parts.reduce((sum, part) => sum + part.length, 0));
  let offset = 0;
  for (const part of parts) {
    result.set(part, offset);
    offset += part.length;
  }
  return result;
}
