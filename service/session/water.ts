import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { makeProjector } from '#base/geo';
import { decodeLandPolys, type Ring, type ShorePack } from '#base/outlines';
import type { Session } from './session';

/** GET /water-area: the lakes about the session as GeoJSON, each with its islands as holes. */
export async function waterArea({ recording }: Session, venuesDir: string): Promise<unknown> {
  const [lat, lon] = recording.center;
  const index = await readJson<{ venues: (ShorePack & { file: string })[] }>(join(venuesDir, 'index.json'));
  const venue = index?.venues.find(
    ({ bbox: [west, south, east, north] }) => lon > west && lon < east && lat > south && lat < north,
  );
  const pack = venue && (await readJson<ShorePack>(join(venuesDir, venue.file)));
  return { type: 'FeatureCollection', features: pack ? lakesOf(pack) : [] };
}

/** A venue's file knows its land: a lake is a hole in it, and an island is land in such a hole. */
function lakesOf(pack: ShorePack): unknown[] {
  const projector = makeProjector(...pack.center);
  const land = decodeLandPolys(pack, projector) ?? [];
  const onMap = (ring: Ring) =>
    [...ring, ring[0]!].map(([x, z]) => projector.toLatLon(x, z).reverse().map(rounded));
  return land
    .flatMap(([, ...lakes]) => lakes)
    .map((lake) => {
      const islands = land.flatMap(([shore]) => (isInside(shore![0]!, lake) ? [shore!] : []));
      return {
        type: 'Feature',
        properties: {},
        geometry: { type: 'Polygon', coordinates: [lake, ...islands].map(onMap) },
      };
    });
}

function isInside([x, z]: readonly [number, number], ring: Ring): boolean {
  let inside = false;
  for (const [i, [x1, z1]] of ring.entries()) {
    const [x2, z2] = ring.at(i - 1)!;
    if (z1 > z !== z2 > z && x < x1 + ((z - z1) / (z2 - z1)) * (x2 - x1)) inside = !inside;
  }
  return inside;
}

/** To about a centimetre. */
function rounded(degrees: number): number {
  return Math.round(degrees * 1e7) / 1e7;
}

async function readJson<Content>(file: string): Promise<Content | null> {
  try {
    return JSON.parse(await readFile(file, 'utf8'));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return null;
    throw error;
  }
}
