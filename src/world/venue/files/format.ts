import type { Point, StepRing } from '#base/outlines';

/** What a venue's files hold. Rings are open; an outline runs counter-clockwise seen from above and a hole
 *  clockwise. */

export type VenueBase = './venues/' | './venues-auto/';

/** What a venue is called, in the list and in its own file. */
interface VenueNames {
  id: string;
  name: string;
  water: string;
  place: string;
  region?: string;
  country?: { code: string; name: string };
  /** Title per language id. */
  names?: Record<string, string>;
  naming?: number;
}

export interface VenueEntry extends VenueNames {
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
  /** Made up by hand, so that no elevation model wants to be credited for it. */
  drawn?: boolean;
  cover?: { classes: string[]; rle: [number, number][] };
}

export interface VenuePack extends VenueNames {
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
  /** The detailed model, as base64: its points, a palette colour for each, and the points of its triangles. */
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
