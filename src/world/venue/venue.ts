import { Group, Mesh, type Object3D, type Scene } from 'three';
import type { Projector } from '#base/geo';
import type { Point } from '#base/outlines';
import { within } from '#base/tryagain';
import type { Api } from '#session/api';
import { readSometime } from '#session/api/sometime';
import type { BuildingStats, GroundHeight } from './buildings';
import { findVenue, loadLandmarks, loadPack } from './files';
import { decodeHeight, decodeLand, type Footprint } from './files/decode';
import type { LandmarksFile, VenueEntry, VenuePack } from './files/format';
import { hazeLikeWater } from './haze';
import { type HeroLabel, type LandmarkSet, landmarkSteps } from './landmarks';
import { LANDMARKS, type Placeholder } from './placeholders';
import type { OutlinePoly } from './shapes/rings';
import { runInSlices, type Steps } from './slices';
import { terrainSteps } from './terrain';
import { Ground, LAND_Y } from './terrain/ground';
import { coarseLand, Sheet } from './terrain/land';
import { makeShore, type Shoreline, type WaterArea, waterRings } from './terrain/shore';
import { surroundingLand } from './terrain/surroundings';
import { forestPoints, treeLine } from './trees';

export { LAND_Y } from './terrain/ground';
export { isWater } from './terrain/shore';

interface VenueOptions {
  /** The page runs on a phone. */
  lite?: boolean;
  /** The venue already chosen, and its pack already read. */
  entry?: VenueEntry | null;
  pack?: VenuePack | null;
  /** Files that came late have been built in, and the summary is up to date again. */
  onChange?: () => void;
}

export interface VenueSummary {
  /** Everything built; it is in the scene. */
  group: Group;
  /** Every file that exists had been read when this was built. */
  isWhole: boolean;
  /** Ids of the placeholders placed. */
  landmarks: string[];
  /** Whether anything about the shore is known. */
  water: boolean;
  relief: boolean;
  /** The relief comes from the elevation model, which is to be credited. */
  surveyed: boolean;
  terrainTris: number;
  /** The coarse water outline. */
  rings: OutlinePoly[];
  exactShore: boolean;
  isWater(x: number, z: number): boolean;
  /** The venue's id when its buildings were built. */
  venue: string | null;
  buildings: BuildingStats | null;
  footprints: Footprint[];
  heroes: HeroLabel[];
  /** The credit to show for the venue's content; empty when there is none. */
  attribution: string;
  /** Takes the venue out of the scene and gives its GPU memory back. */
  dispose(): void;
}

/** A phone's triangle budget for the plain buildings. */
const LITE_BUILDING_TRIS = 60000;

interface Detail {
  buildingTris: number;
  shoreTrees: number;
  forestTrees: number;
  reliefStride: number;
}

const FULL: Detail = { buildingTris: Infinity, shoreTrees: 4500, forestTrees: 3500, reliefStride: 1 };
const LITE: Detail = {
  buildingTris: LITE_BUILDING_TRIS,
  shoreTrees: 2500,
  forestTrees: 1200,
  reliefStride: 2,
};

/** Placeholders farther than this from the scene's origin are left out, metres. */
const PLACEHOLDER_RANGE = 12000;
const CASTLE_RANGE = 300;
const DEFAULT_CREDIT = '© OpenStreetMap contributors';

/** So long the place waits for its files, ms; then it is drawn without them, and once more when they come. */
const PATIENCE_MS = 20_000;

/** Draws the place around a session into a scene: land, hills, buildings, trees. */
export async function buildVenue(
  api: Pick<Api, 'json'>,
  proj: Projector,
  scene: Scene,
  center: Point | null,
  { lite = false, entry, pack, onChange }: VenueOptions = {},
): Promise<VenueSummary> {
  const group = new Group();
  group.name = 'venue';
  scene.add(group);

  const files: PlaceFiles = { outline: null, row: null, pack: null, landmarks: null };
  const readOutline = async () => {
    files.outline = await readSometime<WaterArea>(api, '/water-area');
  };
  const readVenue = async () => {
    files.row = entry ?? (center && (await findVenue(center)));
    if (files.row) Object.assign(files, await readFiles(files.row, pack));
  };
  const reading = Promise.all([readOutline(), readVenue()]);
  let isWhole = (await within(PATIENCE_MS, reading)) !== null;

  const build = async (): Promise<VenueSummary> => {
    const place: Place = { ...files, proj, detail: lite ? LITE : FULL, lite };
    // Shown all at once, though it is built bit by bit.
    const parts: Object3D[] = [];
    try {
      return {
        ...(await runInSlices(assemble(place, parts))),
        group,
        isWhole,
        dispose: () => release(group),
      };
    } finally {
      empty(group);
      if (parts.length) group.add(...parts);
      hazeLikeWater(group, scene);
    }
  };
  const venue = await build();
  if (!isWhole) {
    const buildAgain = async () => {
      await reading;
      isWhole = true;
      // The venue was released meanwhile.
      if (!group.parent) return;
      Object.assign(venue, await build());
      onChange?.();
    };
    buildAgain().catch((error) => console.warn('venue', error));
  }
  return venue;
}

interface VenueFiles {
  pack: VenuePack | null;
  landmarks: LandmarksFile | null;
}

async function readFiles(row: VenueEntry, given?: VenuePack | null): Promise<VenueFiles> {
  const onFail = (error: unknown) => console.warn('venue pack', error);
  const landmarks = loadLandmarks(row);
  try {
    return { pack: given ?? (await loadPack(row, { onFail })), landmarks: await landmarks };
  } catch (error) {
    onFail(error);
    return { pack: null, landmarks: null };
  }
}

interface PlaceFiles extends VenueFiles {
  outline: WaterArea | null;
  row: VenueEntry | null;
}

interface Place extends PlaceFiles {
  proj: Projector;
  detail: Detail;
  lite: boolean;
}

function* assemble(
  place: Place,
  parts: Object3D[],
): Steps<Omit<VenueSummary, 'group' | 'isWhole' | 'dispose'>> {
  const { proj, outline, row, pack, detail } = place;
  const coarse = outline ? waterRings(outline, proj) : [];
  yield;
  const shore = makeShore(coarse, pack && decodeLand(pack, proj));
  yield;
  const relief = pack && shore.pack ? decodeHeight(pack, proj) : null;
  const hills = relief && shore.pack && (yield* Ground.steps(relief, shore.pack.box, detail.reliefStride));
  const ground = hills?.height ?? null;
  yield;

  const buildings = yield* buildingsOf(place, shore, ground);
  if (buildings) parts.push(buildings.mesh);
  const near = LANDMARKS.map((sight) => ({ sight, at: proj.toXZ(sight.lat, sight.lon) })).filter(
    ({ at }) => Math.hypot(...at) < PLACEHOLDER_RANGE,
  );

  let terrainTris = 0;
  if (shore.any) {
    const land = yield* landSteps(shore, hills);
    parts.push(...land);
    const terrain = land.find(({ name }) => name === 'relief');
    terrainTris = terrain ? terrain.geometry.index!.count / 3 : 0;
    const blocked = buildings?.blocked ?? (() => false);
    const woods = relief ? yield* forestPoints(relief, shore, blocked, detail.forestTrees) : [];
    const clearings = near.map(({ sight, at: [x, z] }) => ({ x, z, radius: sight.radius }));
    parts.push(...(yield* treeLine(shore, clearings, blocked, ground, detail.shoreTrees, woods, relief)));
  }

  const landmarks: string[] = [];
  for (const { sight, at } of near) {
    if (sight.packKind && buildings?.castleNear(...at, CASTLE_RANGE)) continue;
    const model = placeholderAt(sight, at, ground);
    if (!model) continue;
    parts.push(model);
    landmarks.push(sight.id);
  }
  return {
    landmarks,
    water: shore.any,
    relief: relief !== null,
    surveyed: relief !== null && !pack?.height?.drawn,
    terrainTris,
    rings: coarse,
    exactShore: shore.pack !== null,
    isWater: shore.isWater,
    venue: buildings && row ? row.id : null,
    buildings: buildings?.stats ?? null,
    footprints: buildings?.footprints ?? [],
    heroes: buildings?.landmarks ?? [],
    attribution: buildings ? pack?.attribution || DEFAULT_CREDIT : '',
  };
}

/** Land as far as anything is known about it. */
function* landSteps({ coarse, pack, isWater }: Shoreline, hills: Ground | null): Steps<Mesh[]> {
  const meshes: (Mesh | null)[] = [];
  if (coarse.length) meshes.push(coarseLand(coarse, pack?.box));
  else if (pack) meshes.push(surroundingLand(pack.box, isWater));
  yield;
  if (pack && hills) meshes.push(yield* terrainSteps(pack, hills, isWater));
  else if (pack?.polys.length) {
    const sheet = new Sheet();
    for (const { outer, holes } of pack.polys) sheet.add(outer, holes);
    meshes.push(sheet.mesh('land-exact'));
  }
  yield;
  return meshes.filter((mesh) => mesh !== null);
}

/** A venue whose buildings cannot be built keeps its land and its trees. */
function* buildingsOf(
  { pack, landmarks, proj, detail, lite }: Place,
  shore: Shoreline,
  ground: GroundHeight | null,
): Steps<LandmarkSet | null> {
  if (!pack) return null;
  try {
    const isWater = shore.any ? shore.isWater : null;
    return yield* landmarkSteps(pack, landmarks, proj, isWater, LAND_Y, ground, detail.buildingTris, lite);
  } catch (error) {
    console.warn('venue pack', error);
    return null;
  }
}

function placeholderAt(sight: Placeholder, [x, z]: Point, ground: GroundHeight | null): Object3D | null {
  const height = ground?.(x, z) ?? 0;
  const isOnRelief = height > 0 && sight.onRelief !== undefined;
  const build = isOnRelief ? sight.onRelief : sight.model;
  if (!build) return null;
  const model = build();
  model.name = sight.id;
  model.position.set(x, isOnRelief ? LAND_Y + height : LAND_Y, z);
  return model;
}

function release(group: Group): void {
  group.removeFromParent();
  empty(group);
}

function empty(group: Group): void {
  group.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    part.geometry.dispose();
    part.material.dispose();
    // Instanced and batched meshes hold more than their shape.
    (part as Mesh & { dispose?(): void }).dispose?.();
  });
  group.clear();
}
