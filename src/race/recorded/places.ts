import { makeProjector } from '#base/geo';
import { median } from '#base/numbers';
import { WHILE_WAITING } from '#base/tryagain';
import { readVenues, type VenueEntry, venueAt } from '#world/venue/files';

/** Where a session was sailed. */
export interface Place {
  /** The venue that the game sails it at; null where the game knows no shore. */
  venue: VenueEntry | null;
  /** The venue nearest to a place that is not sailable, and how far away it is. */
  near: VenueEntry | null;
  km: number | null;
}

/** What the lists of sessions read of a boat's row. */
export interface BerthRow {
  lat?: unknown;
  lon?: unknown;
  hidden?: unknown;
  state?: unknown;
  role?: unknown;
}

export interface Bounds {
  geo?: Partial<Record<'min_lat' | 'max_lat' | 'min_lon' | 'max_lon', unknown>> | null;
}

/** Fewer sailors, or boats that never left so small a box, are no session to sail in. */
export const WORTH = { sailors: 3, metres: 300 };

/** The oldest pack format that has land to sail round. */
const LEAST_FORMAT = 2;
const NOT_SAILING: readonly unknown[] = ['coach', 'station', 'committee', 'buoy'];

let reading: Promise<VenueEntry[]> | null = null;

/** Every venue there is, read once; never fails, and an empty answer is asked for again. */
export async function knownVenues(): Promise<VenueEntry[]> {
  reading ??= readVenues(WHILE_WAITING);
  const rows = await reading;
  if (!rows.length) reading = null;
  return rows;
}

/** Null without a centre. */
export function placeOf(
  rows: readonly VenueEntry[],
  centre: [lat: number, lon: number] | null,
): Place | null {
  if (!centre) return null;
  const venue = venueAt(rows, centre);
  if (venue && (venue.v ?? 1) >= LEAST_FORMAT) return { venue, near: null, km: 0 };
  const { toXZ } = makeProjector(...centre);
  let near: VenueEntry | null = null;
  let metres = Number.POSITIVE_INFINITY;
  for (const row of rows) {
    const away = Math.hypot(...toXZ(...row.center));
    if (away < metres) [near, metres] = [row, away];
  }
  return { venue: null, near, km: near && Math.round(metres / 1000) };
}

/** The middle of a session's fleet, [lat, lon], from the boats' last positions. */
export function centreFromBoats(rows: readonly BerthRow[]): [lat: number, lon: number] | null {
  const berths = rows.filter(isOnWater);
  const sailors = berths.filter(isSailor);
  const counted = sailors.length ? sailors : berths.filter(({ role }) => role !== 'station');
  if (!counted.length) return null;
  return [median(counted.map(({ lat }) => lat)), median(counted.map(({ lon }) => lon))];
}

export function worthSailing(
  rows: readonly BerthRow[],
  bounds: Bounds | null,
): { ok: boolean; sailors: number; metres: number | null } {
  const sailors = rows.filter(isOnWater).filter(isSailor).length;
  const metres = diagonal(bounds);
  return { ok: sailors >= WORTH.sailors && (metres ?? WORTH.metres) >= WORTH.metres, sailors, metres };
}

type Berth = BerthRow & { lat: number; lon: number };

function isOnWater(row: BerthRow): row is Berth {
  return (
    Number.isFinite(row.lat) &&
    Number.isFinite(row.lon) &&
    !row.hidden &&
    row.state !== 'removed' &&
    row.state !== 'purged'
  );
}

function isSailor({ role }: BerthRow): boolean {
  return !NOT_SAILING.includes(role);
}

/** Metres across the box that the boats sailed in; older sessions have none. */
function diagonal(bounds: Bounds | null): number | null {
  const { min_lat, max_lat, min_lon, max_lon } = bounds?.geo ?? {};
  const box = [min_lat, max_lat, min_lon, max_lon].filter((degrees) => typeof degrees === 'number');
  if (box.length < 4 || !box.every(Number.isFinite)) return null;
  const [south, north, west, east] = box as [number, number, number, number];
  const { toXZ } = makeProjector((south + north) / 2, west);
  const [x0, z0] = toXZ(south, west);
  const [x1, z1] = toXZ(north, east);
  return Math.round(Math.hypot(x1 - x0, z1 - z0));
}
