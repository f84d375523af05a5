import type { Point } from '#base/outlines';
import { AnswerError, readWhole } from '#base/readwhole';
import { type Patience, tryAgain } from '#base/tryagain';
import type { LandmarksFile, VenueBase, VenueEntry, VenuePack } from './files/format';
import { isEntry, soundLandmarks, soundPack } from './files/sound';

export { decodeObstacles } from '#base/obstacles';
export type { Point, Ring, StepRing } from '#base/outlines';
export * from './files/decode';
export * from './files/format';
export { insidePoly, type OutlinePoly } from './shapes/rings';

/** How far outside its box a venue still answers for a place, metres. */
const NEAR_MARGIN = 3000;
const METRES_PER_DEGREE = (6371008.8 * Math.PI) / 180;

/** Never fails: a list that is not to be had is empty. This and the reads below try for as long as the line is down,
 *  unless they are given less patience. */
export async function readIndex(base: VenueBase, patience?: Patience): Promise<VenueEntry[]> {
  try {
    const index = await readFile<{ venues?: VenueEntry[] }>(`${base}index.json`, patience);
    return (index.venues ?? []).filter(isEntry).map((row) => ({ ...row, base }));
  } catch {
    return [];
  }
}

export async function findVenue(center: Point): Promise<VenueEntry | null> {
  return venueAt(await readVenues(), center);
}

/** Every venue there is, those made by hand first. */
export async function readVenues(patience?: Patience): Promise<VenueEntry[]> {
  const bases = ['./venues/', './venues-auto/'] as const;
  return (await Promise.all(bases.map((base) => readIndex(base, patience)))).flat();
}

/** The venue around a place: first by the boxes as they are, then by the boxes grown by 3 km. */
export function venueAt(rows: readonly VenueEntry[], [lat, lon]: Point): VenueEntry | null {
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

export async function loadPack(entry: VenueEntry, patience?: Patience): Promise<VenuePack> {
  try {
    return soundPack(await readFile<VenuePack>((entry.base ?? './venues/') + entry.file, patience));
  } catch (error) {
    throw error instanceof AnswerError ? new Error(`venue pack: HTTP ${error.status}`) : error;
  }
}

export async function loadLandmarks(
  entry: VenueEntry | null,
  patience?: Patience,
): Promise<LandmarksFile | null> {
  if (!entry?.landmarks) return null;
  try {
    const file = (entry.base ?? './venues/') + entry.landmarks;
    return soundLandmarks(await readFile<LandmarksFile>(file, patience));
  } catch (error) {
    if (!(error instanceof AnswerError)) console.warn('landmarks', error);
    return null;
  }
}

function readFile<File>(file: string, patience?: Patience): Promise<File> {
  return tryAgain(async () => (await readWhole(fileAddress(file))).json(), patience);
}

/** Venue files lie in the replay's folder, which has the game's for a neighbour. */
function fileAddress(file: string): string {
  if (typeof document === 'undefined') return file;
  const root = /^.*?\/(?=(3dnew|race)\/)/.exec(document.baseURI)?.[0] ?? new URL('/', document.baseURI).href;
  return new URL(`${root}3dnew/${file}`).href;
}
