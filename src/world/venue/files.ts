import { BufferAttribute, BufferGeometry, type Color } from 'three';
import type { Projector } from '#base/geo';

/** A venue's files: how they are read, and their decoders into scene metres.
 *
 *  Files hold positions as whole decimetres east and north of their own centre. Rings are step-coded:
 *  the first pair is a point, every further pair the step from the point before; rings are open, an
 *  outline runs counter-clockwise seen from above and a hole clockwise. */

export type Point = [number, number];
export type Ring = Point[];
export type StepRing = number[];
export type VenueBase = './venues/' | './venues-auto/';

export interface VenueEntry {
  id: string;
  name: string;
  water: string;
  place: string;
  region?: string;
  country?: { code: string; name: string };
  /** Title per language id. */
  names?: Record<string, string>;
  naming?: number;
  /** [lat, lon] degrees, the origin of the pack's decimetres. */
  center: Point;
  /** [west, south, east, north] degrees. */
  bbox?: [number, number, number, number];
  file: string;
  data_date?: string;
  buildings?: number;
  /** Pack format; missing counts as 1. */
  v?: number;
  builder?: number;
  capped?: { max: number; dropped: number };
  landmarks?: string;
  /** [lat, lon]: where the game prefers the middle of its course. */
  focus?: Point;
  /** The folder the row came from; set by the reader. */
  base?: VenueBase;
}

/** kind, wall top, wall foot, roof, roof height, wall colour, roof colour, group, rings. */
export type BuildingRecord = [
  kind: number,
  h: number,
  mh: number,
  roof: number,
  rh: number,
  wc: number,
  rc: number,
  group: number,
  rings: StepRing[],
];

export interface HeightGrid {
  nx: number;
  ny: number;
  x0: number;
  y0: number;
  step: number;
  /** One running sum of decimetres over the whole array. */
  h: number[];
  cover?: { classes: string[]; rle: [number, number][] };
}

export interface VenuePack {
  id: string;
  name: string;
  water: string;
  place: string;
  region?: string;
  country?: { code: string; name: string };
  names?: Record<string, string>;
  naming?: number;
  v: number;
  center: Point;
  bbox: [number, number, number, number];
  data_date?: string;
  attribution?: string;
  source?: string;
  kinds: string[];
  roofs: string[];
  colours: string[];
  groups: Point[];
  b: BuildingRecord[];
  /** Since format 2. */
  land?: StepRing[][];
  /** Since format 3; with cover since format 4. */
  height?: HeightGrid;
}

export interface BridgeEntry {
  name: string;
  style: string;
  deck_m: number;
  clearance_m: number;
  width_m: number;
  /** The deck's axis: two plain points, not step-coded. */
  line: [Point, Point];
  piers?: StepRing[];
  estimated?: boolean;
}

export interface LandmarkEntry {
  id: string;
  name: string;
  lat: number;
  lon: number;
  at: Point;
  /** Decimetres above the land level. */
  top: number;
  r?: number;
  /** The hero shows while the camera is nearer than this many metres. */
  lod: number;
  tris: number;
  verts?: number;
  source?: string;
  credit?: string;
  osm_ids?: (string | number)[];
  clip: StepRing[];
  pos: string;
  col: string;
  idx: string;
  /** Metres per position unit; missing means 0.1. */
  q?: number;
  i32?: boolean;
  solid?: StepRing[];
  bridges?: BridgeEntry[];
}

export interface LandmarksFile {
  v: number;
  venue: string;
  center: Point;
  built?: string;
  builder?: number;
  pack_height_crc?: number;
  land_y?: number;
  attribution?: string;
  source?: string;
  palette: string[];
  landmarks: LandmarkEntry[];
}

export interface OutlinePoly {
  outer: Ring;
  holes: Ring[];
  /** [min x, min z, max x, max z] of the outer ring. */
  box: [number, number, number, number];
}

export interface PackLand {
  polys: OutlinePoly[];
  /** The pack's box in the scene: [x0, z0, x1, z1]. */
  box: [number, number, number, number];
}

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

export interface Footprint {
  kind: string;
  h: number;
  mh: number;
  rh: number;
  roof: string;
  wc: string | null;
  rc: string | null;
  rings: Ring[];
  anchor: Point;
}

export interface PackSplit {
  main: VenuePack;
  per: BuildingRecord[][];
}

export interface Bridge {
  id: string;
  name: string;
  style: string;
  deck: number;
  clearance: number;
  width: number;
  line: [Point, Point];
  piers: Ring[];
  estimated: boolean;
}

export interface Obstacles {
  solid: Ring[];
  bridges: Bridge[];
}

export interface HeroMesh {
  geo: BufferGeometry;
  x: number;
  /** The top. */
  y: number;
  z: number;
  pos: Float32Array;
  idx: Uint16Array | Uint32Array;
}

/** How far outside its box a venue still answers for a place, metres. */
const NEAR_MARGIN = 3000;
const METRES_PER_DEGREE = (6371008.8 * Math.PI) / 180;

export async function readIndex(base: VenueBase): Promise<VenueEntry[]> {
  try {
    const answer = await fetch(fileAddress(`${base}index.json`), { credentials: 'omit' });
    if (!answer.ok) return [];
    const index = (await answer.json()) as { venues?: VenueEntry[] };
    return (index.venues ?? []).map((row) => ({ ...row, base }));
  } catch {
    return [];
  }
}

/** The venue around a place: first by the boxes as they are, then by the boxes grown by 3 km. */
export async function findVenue(center: Point): Promise<VenueEntry | null> {
  const [lat, lon] = center;
  const rows = (await Promise.all([readIndex('./venues/'), readIndex('./venues-auto/')])).flat();
  const growLat = NEAR_MARGIN / METRES_PER_DEGREE;
  const growLon = growLat / Math.cos((lat * Math.PI) / 180);
  const holding = (dLat: number, dLon: number) =>
    rows.find(({ bbox }) => {
      if (!bbox) return false;
      const [west, south, east, north] = bbox;
      return lat >= south - dLat && lat <= north + dLat && lon >= west - dLon && lon <= east + dLon;
    });
  return holding(0, 0) ?? holding(growLat, growLon) ?? null;
}

export async function loadPack(entry: VenueEntry): Promise<VenuePack> {
  const answer = await fetch(fileAddress((entry.base ?? './venues/') + entry.file), { credentials: 'omit' });
  if (!answer.ok) throw new Error(`venue pack: HTTP ${answer.status}`);
  return (await answer.json()) as VenuePack;
}

export async function loadLandmarks(entry: VenueEntry | null): Promise<LandmarksFile | null> {
  if (!entry?.landmarks) return null;
  try {
    const address = fileAddress((entry.base ?? './venues/') + entry.landmarks);
    const answer = await fetch(address, { credentials: 'omit' });
    if (!answer.ok) return null;
    const file = (await answer.json()) as LandmarksFile;
    return file.v === 1 && Array.isArray(file.landmarks) ? file : null;
  } catch (error) {
    console.warn('landmarks', error);
    return null;
  }
}

export function decodeLand(pack: VenuePack, proj: Projector): PackLand | null {
  if (!pack.land) return null;
  const place = placer(pack.center, proj);
  const polys = pack.land.map((rings) => {
    const [outer = [], ...holes] = rings.map((ring) => place.ring(ring));
    return { outer, holes, box: ringBox(outer) };
  });
  const [west, south, east, north] = pack.bbox;
  const [x0, z1] = proj.toXZ(south, west);
  const [x1, z0] = proj.toXZ(north, east);
  return { polys, box: [x0, z0, x1, z1] };
}

export function decodeHeight(pack: VenuePack, proj: Projector): Relief | null {
  const grid = pack.height;
  if (!grid || !Array.isArray(grid.h) || grid.h.length !== grid.nx * grid.ny) return null;
  const { nx, ny } = grid;
  const h = new Float32Array(nx * ny);
  let sum = 0;
  for (let k = 0; k < h.length; k++) {
    sum += grid.h[k]!;
    h[k] = sum / 10;
  }
  const x0 = grid.x0 / 10;
  const y0 = grid.y0 / 10;
  const step = grid.step / 10;
  const { ox, oz, sx } = placer(pack.center, proj);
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
      if (!(gx >= 0 && gx <= nx - 1 && gy >= 0 && gy <= ny - 1)) return 0;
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
  const place = placer(pack.center, proj);
  const groups = (pack.groups ?? []).map(([x, y]) => place.point(x, y));
  return (pack.b ?? []).map(([kind, h, mh, roof, rh, wc, rc, group, coded]) => {
    const rings = coded.map((ring) => place.ring(ring));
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
      anchor: group >= 0 ? groups[group]! : (areaCentroid(outline) ?? meanPoint(outline)),
    };
  });
}

/** Takes out the building records that stand under a landmark's clip outlines, per landmark. */
export function splitPack(pack: VenuePack, file: LandmarksFile): PackSplit {
  const clips = file.landmarks.map((landmark) =>
    (landmark.clip ?? []).map((coded) => {
      const outer = decodeRing(coded);
      return { outer, holes: [], box: ringBox(outer) };
    }),
  );
  const per: BuildingRecord[][] = clips.map(() => []);
  const main = (pack.b ?? []).filter((record) => {
    const [x, y] = recordAnchor(pack, record);
    const owner = clips.findIndex((rings) => rings.some((ring) => insidePoly(x, y, ring)));
    if (owner >= 0) per[owner]!.push(record);
    return owner < 0;
  });
  return { main: { ...pack, b: main }, per };
}

export function decodeObstacles(file: LandmarksFile | null, proj: Projector): Obstacles {
  const result: Obstacles = { solid: [], bridges: [] };
  if (!Array.isArray(file?.landmarks)) return result;
  const place = placer(file.center, proj);
  for (const landmark of file.landmarks) {
    for (const ring of landmark.solid ?? []) result.solid.push(place.ring(ring));
    for (const bridge of landmark.bridges ?? []) {
      const [from, to] = bridge.line;
      result.bridges.push({
        id: landmark.id,
        name: bridge.name,
        style: bridge.style,
        deck: bridge.deck_m,
        clearance: bridge.clearance_m,
        width: bridge.width_m,
        line: [place.point(from[0], from[1]), place.point(to[0], to[1])],
        piers: (bridge.piers ?? []).map((ring) => place.ring(ring)),
        estimated: bridge.estimated ?? false,
      });
    }
  }
  return result;
}

export function heroGeometry(
  landmark: LandmarkEntry,
  file: LandmarksFile,
  proj: Projector,
  landY: number,
  palette: readonly Color[],
): HeroMesh {
  const place = placer(file.center, proj);
  const [x, z] = place.point(landmark.at[0], landmark.at[1]);
  const stored = base64View(landmark.pos);
  const colours = base64View(landmark.col);
  const unit = landmark.q || 0.1;
  const vertices = Math.floor(stored.byteLength / 6);
  const pos = new Float32Array(vertices * 3);
  const tint = new Float32Array(vertices * 3);
  for (let k = 0; k < vertices; k++) {
    pos[k * 3] = x + stored.getInt16(k * 6, true) * unit * place.sx;
    pos[k * 3 + 1] = landY + stored.getInt16(k * 6 + 2, true) * unit;
    pos[k * 3 + 2] = z - stored.getInt16(k * 6 + 4, true) * unit;
    (palette[colours.getUint8(k)] ?? palette[0]!).toArray(tint, k * 3);
  }
  const idx = readIndices(base64View(landmark.idx), landmark.i32 === true);
  const geo = new BufferGeometry();
  geo.setAttribute('position', new BufferAttribute(pos, 3));
  geo.setAttribute('color', new BufferAttribute(tint, 3));
  geo.setIndex(new BufferAttribute(idx.slice(), 1));
  geo.computeVertexNormals();
  return { geo, x, y: landY + landmark.top / 10, z, pos, idx };
}

/** Even-odd rule: whether an odd number of edges cross the ray from the point toward +x. */
export function insideRing(x: number, y: number, ring: Ring): boolean {
  let inside = false;
  let previous = ring[ring.length - 1];
  for (const point of ring) {
    const [xi, yi] = point;
    const [xp, yp] = previous!;
    if (yi > y !== yp > y && x < ((xp - xi) * (y - yi)) / (yp - yi) + xi) inside = !inside;
    previous = point;
  }
  return inside;
}

export function insidePoly(x: number, y: number, { outer, holes, box }: OutlinePoly): boolean {
  if (!(x >= box[0] && y >= box[1] && x <= box[2] && y <= box[3])) return false;
  return insideRing(x, y, outer) && !holes.some((hole) => insideRing(x, y, hole));
}

/** Null for a ring without area. */
export function areaCentroid(ring: Ring): Point | null {
  let total = 0;
  let sumX = 0;
  let sumY = 0;
  let previous = ring[ring.length - 1];
  for (const point of ring) {
    const [xp, yp] = previous!;
    const cross = xp * point[1] - point[0] * yp;
    total += cross;
    sumX += (xp + point[0]) * cross;
    sumY += (yp + point[1]) * cross;
    previous = point;
  }
  return Math.abs(total) < 1e-9 ? null : [sumX / (3 * total), sumY / (3 * total)];
}

export function decodeRing(coded: StepRing): Ring {
  const ring: Ring = [];
  let x = 0;
  let y = 0;
  for (let k = 0; k + 1 < coded.length; k += 2) {
    x += coded[k]!;
    y += coded[k + 1]!;
    ring.push([x, y]);
  }
  return ring;
}

export function ringBox(ring: Ring): [number, number, number, number] {
  const box: [number, number, number, number] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const [x, y] of ring) {
    box[0] = Math.min(box[0], x);
    box[1] = Math.min(box[1], y);
    box[2] = Math.max(box[2], x);
    box[3] = Math.max(box[3], y);
  }
  return box;
}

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

/** Turns a file's decimetres into the scene's metres. */
function placer(center: Point, proj: Projector) {
  const [ox, oz] = proj.toXZ(center[0], center[1]);
  const sx = Math.cos((proj.lat0 * Math.PI) / 180) / Math.cos((center[0] * Math.PI) / 180);
  const point = (x: number, y: number): Point => [ox + (x / 10) * sx, oz - y / 10];
  return { ox, oz, sx, point, ring: (coded: StepRing) => decodeRing(coded).map(([x, y]) => point(x, y)) };
}

function decodeCover(grid: HeightGrid): Uint8Array | null {
  if (!Array.isArray(grid.cover?.rle)) return null;
  const cls = new Uint8Array(grid.nx * grid.ny);
  let at = 0;
  for (const [value, count] of grid.cover.rle) {
    cls.fill(value, at, at + count);
    at += count;
  }
  return cls;
}

function recordAnchor(pack: VenuePack, record: BuildingRecord): Point {
  const group = record[7] >= 0 ? pack.groups?.[record[7]] : undefined;
  if (group) return group;
  const outline = decodeRing(record[8][0] ?? []);
  return areaCentroid(outline) ?? outline[0] ?? [NaN, NaN];
}

function meanPoint(ring: Ring): Point {
  let x = 0;
  let y = 0;
  for (const point of ring) {
    x += point[0];
    y += point[1];
  }
  return [x / ring.length, y / ring.length];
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
    idx[k] = wide ? view.getUint32(k * size, true) : view.getUint16(k * size, true);
  }
  return idx;
}

/** Venue files lie in the replay's folder, which has the game's for a neighbour. */
function fileAddress(file: string): string {
  if (typeof document === 'undefined') return file;
  const root = /^.*?\/(?=(3dnew|race)\/)/.exec(document.baseURI)?.[0] ?? new URL('/', document.baseURI).href;
  return new URL(`${root}3dnew/${file}`).href;
}
