/*
 * Turns the stored numbers of a venue into scene metres. Files count in tenths of a metre east and
 * north of a centre, while the scene's z grows southward, so north is subtracted from it;
 * `outlineReader` supplies the scene origin and the eastward scale. `splitPack` works earlier, on
 * the undecoded records, and its `main` is again a pack that `decodePack` can read. Land and
 * heights give null when the pack has none.
 */
import { BufferAttribute, BufferGeometry, type Color } from 'three';
import type { Projector } from '#base/geo';
import { decodeLandPolys, decodeRing, outlineReader, type Point, packBox, type Ring } from '#base/outlines';
import { areaCentroid, centroid, insidePoly, type OutlinePoly, ringBox } from '../shapes/rings';
import type { BuildingRecord, HeightGrid, LandmarkEntry, LandmarksFile, VenuePack } from './format';

/** What a venue's files hold, in scene metres. */

export interface PackLand {
  polys: OutlinePoly[];
  /** The pack's box in the scene: [x0, z0, x1, z1]. */
  box: [number, number, number, number];
}

/**
 * Nodes run west to east within a row and rows run south to north, so node (i, j) is entry `j * nx
 * + i` of both `h` and `cls`.
 */
export interface Relief {
  nx: number;
  ny: number;
  /** Metres per node. */
  h: Float32Array;
  step: number;
  /** Cover class per node, 0 for none; null without cover. */
  cls: Uint8Array | null;
  classes: string[];
  /** Cover class nearest a point; empty where there is none. */
  classAt(x: number, z: number): string;
  node(i: number, j: number): Point;
  /** Ground height above the water, 0 outside the grid. */
  at(x: number, z: number): number;
}

/** A building: the fields of a `BuildingRecord` in metres and as words. Parts of one building share their `anchor`. */
export interface Footprint {
  kind: string;
  h: number;
  mh: number;
  rh: number;
  roof: string;
  wc: string | null;
  rc: string | null;
  /**
   * The outline first, then its courtyards.
   */
  rings: Ring[];
  anchor: Point;
}

export interface PackSplit {
  main: VenuePack;
  /**
   * In the order of the file's landmarks, with an empty list for one that takes nothing.
   */
  per: BuildingRecord[][];
}

export interface HeroMesh {
  geo: BufferGeometry;
  x: number;
  /** The top. */
  y: number;
  z: number;
  /**
   * The very array behind the geometry's positions, so writing to it changes the mesh's data;
   * `idx` is separate from the geometry's index.
   */
  pos: Float32Array;
  idx: Uint16Array | Uint32Array;
}

export function decodeLand(pack: VenuePack, proj: Projector): PackLand | null {
  const land = decodeLandPolys(pack, proj);
  if (!land) return null;
  const polys = land.map(([outer = [], ...holes]) => ({ outer, holes, box: ringBox(outer) }));
  return { polys, box: packBox(pack, proj) };
}

export function decodeHeight(pack: VenuePack, proj: Projector): Relief | null {
  const grid = pack.height;
  // A grid of the wrong length is refused, since `j * nx + i` would then miss or misplace nodes.
  if (!grid || !Array.isArray(grid.h) || grid.h.length !== grid.nx * grid.ny) return null;
  const { nx, ny } = grid;
  const h = new Float32Array(nx * ny);
  let sum = 0;
  for (let k = 0; k < h.length; k++) {
    // Stored values are differences; dividing only the copy keeps the sum in whole tenths, so no
    // rounding piles up: 5, 5, -10 gives 0.5, 1, 0.
    sum += grid.h[k]!;
    h[k] = sum / 10;
  }
  const x0 = grid.x0 / 10;
  const y0 = grid.y0 / 10;
  const step = grid.step / 10;
  const { ox, oz, sx } = outlineReader(pack.center, proj);
  const cls = decodeCover(grid);
  const classes = grid.cover?.classes ?? [];
  const column = (x: number) => ((x - ox) / sx - x0) / step;
  const row = (z: number) => (-(z - oz) - y0) / step;

  return {
    nx,
    ny,
    h,
    step,
    cls,
    classes,
    node: (i, j) => [ox + (x0 + i * step) * sx, oz - (y0 + j * step)],
    at(x, z) {
      const gx = column(x);
      const gy = row(z);
      // Written as a negation so that NaN also counts as outside.
      if (!(gx >= 0 && gx <= nx - 1 && gy >= 0 && gy <= ny - 1)) return 0;
      // On the last column the cell is the one before it, with fx = 1, so `k + 1` stays in the
      // row; rows do the same.
      const i = Math.min(nx - 2, Math.floor(gx));
      const j = Math.min(ny - 2, Math.floor(gy));
      const fx = gx - i;
      const fy = gy - j;
      const k = j * nx + i;
      const south = h[k]! * (1 - fx) + h[k + 1]! * fx;
      const north = h[k + nx]! * (1 - fx) + h[k + nx + 1]! * fx;
      return south * (1 - fy) + north * fy;
    },
    classAt(x, z) {
      if (!cls) return '';
      const gi = Math.round(column(x));
      const gj = Math.round(row(z));
      // The node itself, then its sides, then its diagonals: a shore point takes a class from
      // close by. A point just off the grid can still find one, unlike in `at`.
      for (const [di, dj] of NODE_AND_NEIGHBOURS) {
        const i = gi + di;
        const j = gj + dj;
        if (!(i >= 0 && i < nx && j >= 0 && j < ny)) continue;
        const found = cls[j * nx + i]!;
        if (found !== 0) return classes[found - 1] ?? '';
      }
      return '';
    },
  };
}

export function decodePack(pack: VenuePack, proj: Projector): Footprint[] {
  const place = outlineReader(pack.center, proj);
  // Converted once, so that parts of a group share one point object as anchor.
  const groups = (pack.groups ?? []).map(([x, y]) => place.point(x, y));
  return (pack.b ?? []).map(([kind, h, mh, roof, rh, wc, rc, group, coded]) => {
    const rings = coded.map(place.ring);
    const outline = rings[0] ?? [];
    return {
      kind: pack.kinds[kind]!,
      h: h / 10,
      mh: mh / 10,
      rh: rh / 10,
      roof: pack.roofs[roof]!,
      wc: wc < 0 ? null : pack.colours[wc]!,
      rc: rc < 0 ? null : pack.colours[rc]!,
      rings,
      anchor: group >= 0 ? groups[group]! : centroid(outline),
    };
  });
}

/** Takes out the building records that stand under a landmark's clip outlines, per landmark. */
export function splitPack(pack: VenuePack, file: LandmarksFile): PackSplit {
  // Clips stay in file units like the anchors they are tested against, which needs both files to
  // have the same centre.
  const clips = file.landmarks.map((landmark) =>
    (landmark.clip ?? []).map((coded) => {
      const outer = decodeRing(coded);
      return { outer, holes: [], box: ringBox(outer) };
    }),
  );
  const per: BuildingRecord[][] = clips.map(() => []);
  const main = (pack.b ?? []).filter((record) => {
    const [x, y] = recordAnchor(pack, record);
    // The first landmark wins, and the anchor decides, so parts of one group go together.
    const owner = clips.findIndex((rings) => rings.some((ring) => insidePoly(x, y, ring)));
    if (owner >= 0) per[owner]!.push(record);
    return owner < 0;
  });
  return { main: { ...pack, b: main }, per };
}

/** Throws for a model with bad base64, or with a point that is far off. */
export function heroGeometry(
  landmark: LandmarkEntry,
  file: LandmarksFile,
  proj: Projector,
  landY: number,
  palette: readonly Color[],
): HeroMesh {
  const place = outlineReader(file.center, proj);
  const [x, z] = place.point(landmark.at[0], landmark.at[1]);
  const stored = base64View(landmark.pos);
  const colours = base64View(landmark.col);
  const unit = landmark.q || 0.1;
  const vertices = Math.floor(stored.byteLength / 6);
  const pos = new Float32Array(vertices * 3);
  const tint = new Float32Array(vertices * 3);
  // A colour list shorter than the vertices makes `getUint8` throw a RangeError.
  for (let k = 0; k < vertices; k++) {
    pos[k * 3] = x + stored.getInt16(k * 6, true) * unit * place.sx;
    pos[k * 3 + 1] = landY + stored.getInt16(k * 6 + 2, true) * unit;
    pos[k * 3 + 2] = z - stored.getInt16(k * 6 + 4, true) * unit;
    (palette[colours.getUint8(k)] ?? palette[0]!).toArray(tint, k * 3);
  }
  // Measured from the landmark's place, with height counted from 0; NaN fails the test as well.
  if (!pos.every((value, i) => Math.abs(value - [x, 0, z][i % 3]!) < HERO_REACH))
    throw new Error('a point far off');
  const idx = readIndices(base64View(landmark.idx), landmark.i32 === true);
  const geo = new BufferGeometry();
  geo.setAttribute('position', new BufferAttribute(pos, 3));
  geo.setAttribute('color', new BufferAttribute(tint, 3));
  geo.setIndex(new BufferAttribute(idx.slice(), 1));
  geo.computeVertexNormals();
  return { geo, x, y: landY + landmark.top / 10, z, pos, idx };
}

/** No landmark's model is larger, not even the longest mole, metres. */
const HERO_REACH = 5000;

const NODE_AND_NEIGHBOURS = [
  [0, 0],
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
  [1, 1],
  [-1, -1],
  [1, -1],
  [-1, 1],
] as const;

function decodeCover(grid: HeightGrid): Uint8Array | null {
  if (!Array.isArray(grid.cover?.rle)) return null;
  const cls = new Uint8Array(grid.nx * grid.ny);
  let at = 0;
  for (const [value, count] of grid.cover.rle) {
    // `fill` stops at the array's end, and nodes after the last run stay 0.
    cls.fill(value, at, at + count);
    at += count;
  }
  return cls;
}

function recordAnchor(pack: VenuePack, record: BuildingRecord): Point {
  // A missing group falls back to the building's own outline.
  const group = record[7] >= 0 ? pack.groups?.[record[7]] : undefined;
  if (group) return group;
  const outline = decodeRing(record[8][0] ?? []);
  return areaCentroid(outline) ?? outline[0] ?? [NaN, NaN];
}

function base64View(text: string): DataView {
  const bytes = Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));
  return new DataView(bytes.buffer);
}

function readIndices(view: DataView, wide: boolean): Uint16Array | Uint32Array {
  const size = wide ? 4 : 2;
  const count = Math.floor(view.byteLength / size);
  const idx = wide ? new Uint32Array(count) : new Uint16Array(count);
  for (let k = 0; k < count; k++) {
    // Read as little-endian whatever the machine's own byte order.
    idx[k] = wide ? view.getUint32(k * size, true) : view.getUint16(k * size, true);
  }
  return idx;
}
