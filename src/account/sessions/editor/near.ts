import { finiteNumber } from '#base/numbers';
import { t } from '#texts/lang';
import type { ServerRow } from '../../answers';
import type { SignedInUser } from '../../signin';
import type { SessionRow } from '../rows';

const HOUR_MS = 3_600_000;
/** Sessions further apart are hardly one outing. */
const MERGE_NEAR_MS = 2 * HOUR_MS;
const MERGE_FAR_KM = 5;
/** From here on days say more than hours. */
const DAYS_FROM_H = 48;
const EARTH_RADIUS_KM = 6371;

/** When and where a session was sailed: epoch ms and degrees, null where not known. */
export interface SessionSpan {
  t0: number | null;
  t1: number | null;
  lat: number | null;
  lon: number | null;
}

/** Whether this viewer may fold the two into one another, as far as the page can tell. */
export function mergeable(
  row: Pick<SessionRow, 'id' | 'club'>,
  shown: { id: string; club: string },
  user: Pick<SignedInUser, 'role'> | null | undefined,
): boolean {
  if (!shown.id || row.id === shown.id) return false;
  if (user?.role === 'admin') return true;
  return user?.role === 'coach' && (!row.club || !shown.club || row.club === shown.club);
}

/** Whether two sessions were sailed at about the same time. */
export function isNear(
  a: Pick<SessionRow, 'start' | 'end'>,
  b: { start: number | null; end: number | null },
): boolean {
  if (a.start === null || b.start === null) return false;
  return a.start <= (b.end ?? b.start) + MERGE_NEAR_MS && (a.end ?? a.start) >= b.start - MERGE_NEAR_MS;
}

/** From what the service says of a session's bounds. */
export function spanOf(bounds: ServerRow): SessionSpan {
  const t0 = finiteNumber(bounds.first_fix_ms) ?? finiteNumber(bounds.started_at_ms);
  const t1 = finiteNumber(bounds.last_fix_ms) ?? finiteNumber(bounds.stopped_at_ms) ?? t0;
  const box = (bounds.geo ?? {}) as ServerRow;
  const lat = middle(box.min_lat, box.max_lat);
  const lon = middle(box.min_lon, box.max_lon);
  if (lat !== null && lon !== null) return { t0, t1, lat, lon };
  const center = Array.isArray(bounds.center) ? bounds.center.map(finiteNumber) : [];
  return { t0, t1, lat: center[1] ?? null, lon: center[0] ?? null };
}

/** What speaks against merging two sessions, in sentences. */
export function mergeWarn(a: SessionSpan, b: SessionSpan): string[] {
  const warnings: string[] = [];
  if (a.t0 !== null && b.t0 !== null) {
    const apart = Math.max(a.t0, b.t0) - Math.min(a.t1 ?? a.t0, b.t1 ?? b.t0);
    if (apart > MERGE_NEAR_MS) {
      const gap = gapText(apart / HOUR_MS);
      warnings.push(
        t('These two sessions are {gap} apart in time. Check that they are the same outing.', { gap }),
      );
    }
  }
  const km = kmBetween(a, b);
  if (km > MERGE_FAR_KM) {
    warnings.push(
      t('They sailed {km} km apart. Check that they are the same outing.', { km: Math.round(km) }),
    );
  }
  return warnings;
}

function gapText(hours: number): string {
  return hours < DAYS_FROM_H
    ? t('{n} h', { n: Math.round(hours) })
    : t('{n} days', { n: Math.round(hours / 24) });
}

/** Along the great circle; NaN where one of the places is not known. */
function kmBetween(a: SessionSpan, b: SessionSpan): number {
  const [latA, lonA, latB, lonB] = [a.lat, a.lon, b.lat, b.lon].map(
    (one) => ((one ?? Number.NaN) * Math.PI) / 180,
  ) as [number, number, number, number];
  const h =
    Math.sin((latB - latA) / 2) ** 2 + Math.cos(latA) * Math.cos(latB) * Math.sin((lonB - lonA) / 2) ** 2;
  return 2 * EARTH_RADIUS_KM * Math.asin(Math.min(1, Math.sqrt(h)));
}

function middle(low: unknown, high: unknown): number | null {
  const from = finiteNumber(low);
  const to = finiteNumber(high);
  return from === null || to === null ? null : (from + to) / 2;
}
