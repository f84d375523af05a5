import { decodeRing, type Point, type StepRing } from '#base/outlines';
import { ringBox } from '../shapes/rings';
import type {
  BuildingRecord,
  HeightGrid,
  LandmarkEntry,
  LandmarksFile,
  VenueEntry,
  VenuePack,
} from './format';

/** What a venue's files hold that can be built. Whatever is malformed or absurdly far off is left out here,
 *  record by record, so that it costs itself and not the town. */

/** Nothing of a venue lies farther than this from its centre: 100 km in decimetres, and somewhat more in degrees. */
const REACH = { decimetres: 1e6, degrees: 2 };
/** Decimetres. */
const LARGEST_BUILDING = 5e4;
const HIGHEST = 9e4;
/** The height grid is carried on over the venue's whole box, which must not ask for more nodes than this. */
const MOST_NODES = 4e6;
const DECIMETRES_PER_DEGREE = 1.112e6;

export function isEntry(row: VenueEntry): boolean {
  return (
    typeof row?.id === 'string' &&
    typeof row.file === 'string' &&
    isPlace(row.center) &&
    [row.name, row.water, row.place, ...Object.values(row.names ?? {})].every(isTextOrNone) &&
    (row.bbox === undefined || isBoxAround(row.center, row.bbox))
  );
}

/** Throws when not even the place is known. */
export function soundPack(file: VenuePack): VenuePack {
  if (!isPlace(file?.center)) throw new Error('venue pack: no centre');
  const groups = listOf(file.groups);
  const hasBox = isBoxAround(file.center, file.bbox);
  return {
    ...file,
    kinds: listOf(file.kinds),
    roofs: listOf(file.roofs),
    colours: listOf(file.colours),
    groups,
    b: listOf(file.b).filter((record) => isBuilding(record, groups)),
    land: hasBox ? soundLand(file.land) : undefined,
    height: hasBox ? soundGrid(file.height, file.bbox) : undefined,
  };
}

/** Null for a file of another kind. */
export function soundLandmarks(file: LandmarksFile): LandmarksFile | null {
  if (file?.v !== 1 || !isPlace(file.center) || !Array.isArray(file.landmarks)) return null;
  const landmarks = file.landmarks
    .filter((landmark) => isSpot(landmark?.at))
    .map(
      (landmark): LandmarkEntry => ({
        ...landmark,
        clip: listOf(landmark.clip).filter(isRing),
        solid: listOf(landmark.solid).filter(isRing),
        bridges: listOf(landmark.bridges)
          .filter((bridge) => isPair(bridge?.line) && bridge.line.every(isSpot))
          .map((bridge) => ({ ...bridge, piers: listOf(bridge.piers).filter(isRing) })),
      }),
    );
  return { ...file, palette: listOf(file.palette), landmarks };
}

function isBuilding(record: BuildingRecord, groups: readonly Point[]): boolean {
  if (!Array.isArray(record)) return false;
  const [, h, mh, , rh, , , group, rings] = record;
  if (![h, mh, rh].every((height) => isWithin(height, HIGHEST))) return false;
  if (group >= 0 && !isSpot(groups[group])) return false;
  if (!Array.isArray(rings) || !rings.length || !rings.every(isRing)) return false;
  const [x0, y0, x1, y1] = ringBox(decodeRing(rings[0]!));
  return Math.max(x1 - x0, y1 - y0) <= LARGEST_BUILDING;
}

/** Polygons with a broken outline go, and so do broken holes. */
function soundLand(land: VenuePack['land']): VenuePack['land'] {
  if (!Array.isArray(land)) return undefined;
  const polygons = land.filter((rings) => isRing(listOf(rings)[0])).map((rings) => rings.filter(isRing));
  // Where no polygon can be read, the land is unknown: an empty list would make the whole venue water.
  return polygons.length || !land.length ? polygons : undefined;
}

function isRing(coded: StepRing | undefined): boolean {
  return Array.isArray(coded) && coded.length >= 6 && decodeRing(coded).every(isSpot);
}

/** A point in decimetres from the file's centre. */
function isSpot(point: unknown): boolean {
  return isPair(point) && point.every((value) => isWithin(value, REACH.decimetres));
}

/** Degrees north and east. */
function isPlace(place: unknown): boolean {
  return isPair(place) && isWithin(place[0], 89) && isWithin(place[1], 180);
}

function isBoxAround([lat, lon]: Point, box: unknown): boolean {
  if (!Array.isArray(box) || box.length !== 4) return false;
  const [west, south, east, north] = box;
  const isNear = [west - lon, south - lat, east - lon, north - lat].every((off) =>
    isWithin(off, REACH.degrees),
  );
  return isNear && west < east && south < north;
}

function soundGrid(grid: HeightGrid | undefined, box: VenuePack['bbox']): HeightGrid | undefined {
  if (!grid || !Array.isArray(grid.h) || !isSpot([grid.x0, grid.y0]) || !(grid.step > 0)) return undefined;
  if (!(Number.isInteger(grid.nx) && Number.isInteger(grid.ny) && Math.min(grid.nx, grid.ny) > 1))
    return undefined;
  const [west, south, east, north] = box.map((degrees) => (degrees * DECIMETRES_PER_DEGREE) / grid.step);
  if ((east! - west!) * (north! - south!) > MOST_NODES) return undefined;
  let height = 0;
  for (const rise of grid.h) {
    height += rise;
    if (!isWithin(height, HIGHEST)) return undefined;
  }
  return isCover(grid.cover) ? grid : { ...grid, cover: undefined };
}

function isCover(cover: HeightGrid['cover']): boolean {
  return (
    Array.isArray(cover?.classes) &&
    Array.isArray(cover.rle) &&
    cover.rle.every(
      (run) => isPair(run) && run.every((value) => Number.isInteger(value) && Number(value) >= 0),
    )
  );
}

function isPair(value: unknown): value is [unknown, unknown] {
  return Array.isArray(value) && value.length === 2;
}

function isTextOrNone(value: unknown): boolean {
  return value == null || typeof value === 'string';
}

function isWithin(value: unknown, limit: number): boolean {
  return typeof value === 'number' && Math.abs(value) <= limit;
}

function listOf<Item>(value: readonly Item[] | undefined): Item[] {
  return Array.isArray(value) ? value : [];
}
