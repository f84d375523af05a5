/*
 * Turns one described venue into plain records ready to be written out: a short list entry, a pack
 * with buildings, land and heights, and a landmarks object when the venue has heroes. The pack is
 * built first and the entry copies most of its fields from it. A hero goes out twice, its blocks
 * among the pack's buildings and its model in the landmarks. Building and ring measures become
 * whole tenths of a metre, while repeated texts such as colours become indexes into tables that
 * fill up as records are encoded.
 */
import type {
  BridgeEntry,
  BuildingRecord,
  LandmarkEntry,
  LandmarksFile,
  StepRing,
  VenueEntry,
  VenuePack,
} from '#world/venue/files';
import { type Ground, heightAt, heightGrid } from './ground';
import type { Model } from './model';
import { counterClockwise, grow, hull, type Plane, type Point, type Ring } from './plane';
import type { Shore } from './shore';
import type { Building } from './town';

/** A prominent building: its model, and the plain blocks that stand for it from afar. */
export interface Hero {
  id: string;
  name: string;
  at: Point;
  model: Model;
  /**
   * They also shape the landmark's clip outline, so changing them alters both the pack and the
   * landmarks.
   */
  blocks: Building[];
  /** Metres up to which the model shows. */
  lod: number;
  /** The model stands on the relief instead of the shore's level. */
  onHill?: boolean;
  solid?: Ring[];
  bridges?: HeroBridge[];
}

interface HeroBridge {
  name: string;
  style: string;
  deck: number;
  clearance: number;
  width: number;
  line: [Point, Point];
  piers?: Ring[];
}

/** Everything drawn of one venue. */
export interface Venue {
  id: string;
  plane: Plane;
  water: string;
  place: string;
  region: string;
  country: { code: string; name: string };
  names: Record<string, string>;
  /** Where the game prefers the middle of its course, if the place has bridges; else that is the plane's middle. */
  focus?: Point;
  shore: Shore;
  ground: Ground;
  /** Distance between the height grid's nodes, metres. */
  gridStep: number;
  buildings: Building[];
  heroes: Hero[];
}

export interface VenueFiles {
  entry: VenueEntry;
  pack: VenuePack;
  landmarks: LandmarksFile | null;
}

/** When the places were last redrawn. */
export const DRAWN = '2026-12-24';
export const CREDIT = 'drawn by hand, not a map';
/**
 * Records hold positions in this list and the next, and the pack carries both lists along, so a
 * reader can look the names up.
 */
const KINDS = ['ordinary', 'castle', 'church'] as const;
const ROOFS = ['flat', 'gabled', 'hipped', 'pyramidal', 'cone'] as const;
/** Finer than the usual decimetre, for openings and ridges. */
const MODEL_UNIT = 0.05;

export function venueFiles(venue: Venue): VenueFiles {
  const pack = venuePack(venue);
  const entry: VenueEntry = {
    id: pack.id,
    name: pack.name,
    water: pack.water,
    place: pack.place,
    region: pack.region,
    country: pack.country,
    names: pack.names,
    naming: 2,
    center: pack.center,
    bbox: pack.bbox,
    file: `${venue.id}.json`,
    data_date: DRAWN,
    buildings: pack.b.length,
    v: pack.v,
    builder: 4,
  };
  // Hangs on the same test as the landmarks object below, so the entry names that file exactly
  // when there is one.
  if (venue.heroes.length) entry.landmarks = `${venue.id}-landmarks.json`;
  if (venue.focus) entry.focus = degrees(venue.plane, venue.focus);
  return { entry, pack, landmarks: venue.heroes.length ? landmarksFile(venue) : null };
}

function venuePack(venue: Venue): VenuePack {
  const [x0, y0, x1, y1] = venue.shore.area;
  // Degrees come latitude first, while the pack's bbox starts with the longitude, hence the
  // swapped order there.
  const [south, west] = degrees(venue.plane, [x0, y0]);
  const [north, east] = degrees(venue.plane, [x1, y1]);
  const colours = new Numbered();
  const groups = new Numbered();
  const buildings = [...venue.buildings, ...venue.heroes.flatMap((hero) => hero.blocks)];
  // Has to run before the tables are read below: encoding the records is what fills them, and the
  // group list is copied at that moment.
  const records = buildings.map((building) => record(building, colours, groups));
  return {
    id: venue.id,
    name: `${venue.water} — ${venue.place}`,
    water: venue.water,
    place: venue.place,
    region: venue.region,
    country: venue.country,
    names: venue.names,
    naming: 1,
    v: 4,
    center: venue.plane.center,
    bbox: [west, south, east, north],
    data_date: DRAWN,
    attribution: CREDIT,
    source: 'drawn by hand from common knowledge of the place',
    kinds: [...KINDS],
    roofs: [...ROOFS],
    colours: colours.list,
    groups: groups.list.map((key) => JSON.parse(key) as Point),
    b: records,
    land: venue.shore.land.map(({ outer, holes }) => [outer, ...holes].map(stepRing)),
    height: heightGrid(venue.ground, venue.shore, venue.gridStep),
  };
}

/**
 * The order of the values is the format. A missing colour or anchor becomes -1, since 0 is a valid
 * index. Anchors are rounded before they become keys, so buildings whose anchors agree to the
 * decimetre share a group. The first ring runs counter-clockwise and later ones clockwise; the
 * copy before reversing leaves the caller's ring untouched.
 */
function record(building: Building, colours: Numbered, groups: Numbered): BuildingRecord {
  const { kind, h, mh = 0, roof, rh = 0, wall, top, anchor, rings } = building;
  return [
    KINDS.indexOf(kind),
    tenths(h),
    tenths(mh),
    ROOFS.indexOf(roof),
    tenths(rh),
    wall ? colours.of(wall) : -1,
    top ? colours.of(top) : -1,
    anchor ? groups.of(JSON.stringify(anchor.map(tenths))) : -1,
    rings.map((ring, k) =>
      stepRing(k === 0 ? counterClockwise(ring) : [...counterClockwise(ring)].reverse()),
    ),
  ];
}

function landmarksFile(venue: Venue): LandmarksFile {
  // Shared by all heroes of the venue. Colour indexes are stored as single bytes, so it has room
  // for 256 colours.
  const palette = new Numbered();
  const landmarks = venue.heroes.map((hero) => landmarkEntry(hero, venue, palette));
  return {
    v: 1,
    venue: venue.id,
    center: venue.plane.center,
    built: DRAWN,
    builder: 1,
    land_y: 0.35,
    attribution: CREDIT,
    source: 'described by hand',
    palette: palette.list,
    landmarks,
  };
}

function landmarkEntry(hero: Hero, venue: Venue, palette: Numbered): LandmarkEntry {
  const { model } = hero;
  // One height, taken at the anchor, raises the whole model; it does not follow the relief under
  // each corner.
  const lift = hero.onHill ? heightAt(venue.ground, venue.shore, hero.at[0], hero.at[1]) : 0;
  const [lat, lon] = degrees(venue.plane, hero.at);
  // With 65535 spots the highest index is 65534, which still fits 16 bits.
  const wide = model.spots.length > 65535;
  // Height moves to the second place, and 1.23 m becomes 25 units. Sixteen signed bits reach about
  // 1638 m from the anchor, beyond which values would wrap.
  const positions = Int16Array.from(model.spots.flatMap(([e, n, u]) => [e, u + lift, n].map(toUnit)));
  const indices = model.triangles.flat();
  // Measured level from the anchor, ignoring height. The model needs at least one spot, as the
  // maximum of none is -Infinity.
  const reach = Math.max(...model.spots.map(([e, n]) => Math.hypot(e, n)));
  const entry: LandmarkEntry = {
    id: hero.id,
    name: hero.name,
    lat,
    lon,
    at: [tenths(hero.at[0]), tenths(hero.at[1])],
    top: tenths(model.top + lift),
    r: Math.round(reach),
    lod: hero.lod,
    tris: model.triangles.length,
    verts: model.spots.length,
    source: 'hand',
    credit: CREDIT,
    clip: clipRings(hero.blocks).map(stepRing),
    q: MODEL_UNIT,
    pos: base64(positions),
    col: base64(Uint8Array.from(model.colours, (colour) => palette.of(colour))),
    idx: base64(wide ? Uint32Array.from(indices) : Uint16Array.from(indices)),
  };
  if (wide) entry.i32 = true;
  if (hero.solid) entry.solid = hero.solid.map(stepRing);
  if (hero.bridges) entry.bridges = hero.bridges.map(bridgeEntry);
  return entry;
}

/** One outline round the anchors of a hero's blocks. */
function clipRings(blocks: Building[]): Ring[] {
  const outlines = new Map<string, Ring>();
  for (const { anchor, rings } of blocks) {
    // Blocks without an anchor go by their own outer ring and so get an outline of their own.
    const key = JSON.stringify(anchor ?? rings[0]);
    outlines.set(key, [...(outlines.get(key) ?? []), ...rings[0]!]);
  }
  // The metre is added along the line from the middle, so sides move less than corners: a 10 m
  // square's sides shift by about 0.7 m.
  return [...outlines.values()].map((points) => grow(hull(points), 1));
}

/**
 * The line and piers go out in tenths, but deck, clearance and width stay in metres.
 */
function bridgeEntry(bridge: HeroBridge): BridgeEntry {
  const flat = ([x, y]: Point): Point => [tenths(x), tenths(y)];
  return {
    name: bridge.name,
    style: bridge.style,
    deck_m: bridge.deck,
    clearance_m: bridge.clearance,
    width_m: bridge.width,
    line: [flat(bridge.line[0]), flat(bridge.line[1])],
    piers: (bridge.piers ?? []).map(stepRing),
    estimated: true,
  };
}

/**
 * Codes a ring as its first point followed by steps from point to point. Steps are taken between
 * rounded points, so rounding errors never add up: (1, 2), (1.04, 2), (3, 2) gives 10, 20, 20, 0,
 * the second point having merged with the first.
 */
function stepRing(ring: Ring): StepRing {
  const coded: number[] = [];
  let last: Point = [0, 0];
  for (const [x, y] of ring) {
    const point: Point = [tenths(x), tenths(y)];
    // The length check keeps a first point at the origin, which would otherwise equal the starting
    // value and be lost.
    if (coded.length && point[0] === last[0] && point[1] === last[1]) continue;
    coded.push(point[0] - last[0], point[1] - last[1]);
    last = point;
  }
  return coded;
}

/** Texts by number, in the order they first came up. */
class Numbered {
  readonly list: string[] = [];

  of(text: string): number {
    const known = this.list.indexOf(text);
    // push returns the new length, so one less is the index of the text just added.
    return known >= 0 ? known : this.list.push(text) - 1;
  }
}

function degrees(plane: Plane, [x, y]: Point): Point {
  const [lat, lon] = plane.degrees(x, y);
  return [Math.round(lat * 1e7) / 1e7, Math.round(lon * 1e7) / 1e7];
}

function tenths(metres: number): number {
  // Adding 0 turns -0 into 0.
  return Math.round(metres * 10) + 0;
}

function toUnit(metres: number): number {
  return Math.round(metres / MODEL_UNIT);
}

/**
 * Offset and length are passed on so that a view of part of a larger buffer yields its own bytes
 * only. Wider numbers keep the byte order of the machine that runs this.
 */
function base64(values: Int16Array | Uint8Array | Uint16Array | Uint32Array): string {
  return Buffer.from(values.buffer, values.byteOffset, values.byteLength).toString('base64');
}
