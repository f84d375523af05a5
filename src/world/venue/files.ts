import type { Point } from '#base/outlines';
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

export async function readIndex(base: VenueBase): Promise<VenueEntry[]> {
  try {
    const answer = await fetch(fileAddress(`${base}index.json`), { credentials: 'omit' });
    if (!answer.ok) return [];
    const index = (await answer.json()) as { venues?: VenueEntry[] };
    return (index.venues ?? []).filter(isEntry).map((row) => ({ ...row, base }));
  } catch {
    return [];
  }
}

export async function findVenue(center: Point): Promise<VenueEntry | null> {
  return venueAt(await readVenues(), center);
}

/** Every venue there is, those made by hand first. */
export async function readVenues(): Promise<VenueEntry[]> {
  return (await Promise.all([readIndex('./venues/'), readIndex('./venues-auto/')])).flat();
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

export async function loadPack(entry: VenueEntry): Promise<VenuePack> {
  const answer = await fetch(fileAddress((entry.base ?? './venues/') + entry.file), { credentials: 'omit' });
  if (!answer.ok) throw new Error(`venue pack: HTTP ${answer.status}`);
  return soundPack((await answer.json()) as VenuePack);
}

export async function loadLandmarks(entry: VenueEntry | null): Promise<LandmarksFile | null> {
  if (!entry?.landmarks) return null;
  try {
    const address = fileAddress((entry.base ?? './venues/') + entry.landmarks);
    const answer = await fetch(address, { credentials: 'omit' });
    if (!answer.ok) return null;
    return soundLandmarks((await answer.json()) as LandmarksFile);
  } catch (error) {
    console.warn('landmarks', error);
    return null;
  }
}

/** Venue files lie in the replay's folder, which has the game's for a neighbour. */
function fileAddress(file: string): string {
  if (typeof document === 'undefined') return file;
  const root = /^.*?\/(?=(3dnew|race)\/)/.exec(document.baseURI)?.[0] ?? new URL('/', document.baseURI).href;
  return new URL(`${root}3dnew/${file}`).href;
}
