import { finiteNumber } from '#base/numbers';
import type { Api } from './api';
import { sessionCutOf, sessionStartOf } from './cuts';
import type { SessionMeta } from './types';

type Answer = Record<string, unknown>;

/** Reads when and where a session is; fails as its bounds fail, while a missing status only leaves the name empty. */
export async function loadSessionMeta(api: Api): Promise<SessionMeta> {
  const readBounds = api.json<Answer | null>('/bounds').then((answer) => {
    const bounds = answer ?? {};
    const serverTime = finiteNumber(bounds.server_time_ms);
    // The clocks are compared as this answer arrives: the status may take longer.
    return { bounds, serverTime, skew: serverTime === null ? 0 : serverTime - Date.now() };
  });
  const readStatus = api.json<Answer | null>('/status').catch(() => null);
  const [{ bounds, serverTime, skew }, status] = await Promise.all([readBounds, readStatus]);

  const lastFix = finiteNumber(bounds.last_fix_ms);
  const start = finiteNumber(bounds.first_fix_ms) ?? finiteNumber(bounds.started_at_ms);
  const end = lastFix ?? finiteNumber(bounds.stopped_at_ms) ?? serverTime;
  const [from, to] = [start ?? end, end ?? start];
  if (from === null || to === null) throw new SyntaxError('The session has no times.');
  return {
    start: from,
    end: to,
    center: centerOf(bounds),
    name: String(status?.name ?? ''),
    status: String(status?.status ?? bounds.status ?? ''),
    idle: !!status?.idle,
    lastFix,
    skew,
    cut: sessionCutOf(bounds),
    startCut: sessionStartOf(bounds),
  };
}

/** [lat, lon]; the server writes its centre the other way round. */
function centerOf(bounds: Answer): [number, number] | null {
  const [lon, lat] = Array.isArray(bounds.center) ? bounds.center.map(finiteNumber) : [];
  if (lat != null && lon != null) return [lat, lon];
  const box = (bounds.geo ?? {}) as Answer;
  const middleLat = middle(box.min_lat, box.max_lat);
  const middleLon = middle(box.min_lon, box.max_lon);
  return middleLat === null || middleLon === null ? null : [middleLat, middleLon];
}

function middle(low: unknown, high: unknown): number | null {
  const from = finiteNumber(low);
  const to = finiteNumber(high);
  return from === null || to === null ? null : (from + to) / 2;
}
