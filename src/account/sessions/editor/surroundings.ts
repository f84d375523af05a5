import { finiteNumber } from '#base/numbers';
import { t } from '#texts/lang';
import { recordsIn, type ServerRow, textOf, timeOf } from '../../answers';
import { ask } from '../../service';

/** A session of the club's phones that sailed beside the one on show. */
export interface StrayRow {
  id: string;
  name: string;
  start: number | null;
  end: number | null;
  boats: number;
}

/** What was merged into the session on show. */
export interface MergedRow {
  id: string;
  name: string;
  boats: number | null;
  mergedAt: number | null;
  /** How it came in, in words. */
  by: string;
  canUndo: boolean;
}

/** Another session of the club that is on the water. */
export interface LiveRow {
  id: string;
  name: string;
  /** Boats sailing now. */
  boats: number;
  idle: boolean;
}

/** What there is to merge around the session on show. Each list is empty where it cannot be read. */
export async function readStrays(session: string, token: string): Promise<StrayRow[]> {
  const rows = await readRows(`/v1/sessions/${encodeURIComponent(session)}/strays`, 'strays', token);
  return rows.map(({ id, name, started_at, ended_at, boats }) => ({
    id: String(id),
    name: textOf(name) || t('session'),
    start: timeOf(started_at),
    end: timeOf(ended_at),
    boats: finiteNumber(boats) ?? 0,
  }));
}

export async function readMerges(session: string, token: string): Promise<MergedRow[]> {
  const rows = await readRows(`/v1/sessions/${encodeURIComponent(session)}/merges`, 'merges', token);
  return rows.map((row) => ({
    id: String(row.id),
    name: textOf(row.name) || t('session'),
    boats: finiteNumber(row.boats),
    mergedAt: timeOf(row.merged_at),
    by: mergedBy(row),
    canUndo: row.can_unmerge === true,
  }));
}

export async function readLive(club: string): Promise<LiveRow[]> {
  const rows = await readRows(`/v1/club/${encodeURIComponent(club)}/live`, 'sessions');
  return rows.map(({ id, name, join_code, idle, boats_sailing }) => ({
    id: String(id),
    name: textOf(name) || textOf(join_code) || t('session'),
    boats: finiteNumber(boats_sailing) ?? 0,
    idle: idle === true,
  }));
}

/** Another live session to tell the viewer of: boats sail in it, and its notice was not dismissed. */
export function otherLive(
  rows: readonly LiveRow[],
  shown: string,
  dismissed: ReadonlySet<string> = new Set(),
): LiveRow | null {
  return (
    rows.find(({ id, idle, boats }) => id !== shown && !dismissed.has(id) && (!idle || boats > 0)) ?? null
  );
}

function mergedBy({ how, by }: ServerRow): string {
  if (how === 'auto') return t('automatically');
  return textOf(by) && t('by {name}', { name: by });
}

async function readRows(path: string, what: string, token = ''): Promise<ServerRow[]> {
  const answer = await ask<ServerRow | null>(path, { token }).catch(() => null);
  return recordsIn(answer?.[what]).filter(({ id }) => id);
}
