import { finiteNumber } from '#base/numbers';
import { t } from '#texts/lang';
import { recordsIn, type ServerRow, textOf, timeOf } from '../answers';

/** One session of a list. Times are epoch ms; what is not known is null or empty. */
export interface SessionRow {
  id: string;
  /** Its own, else its join code. */
  name: string;
  start: number | null;
  /** When it was stopped, or last heard of. */
  end: number | null;
  boats: number | null;
  status: string;
  /** Listed although nobody sailed in it. */
  pinned: boolean;
  /** Phones join by it. */
  code: string;
  club: string;
  /** Who or what started it, and why. */
  origin: string;
  reason: string;
  /** An editor took it out of the lists. */
  hidden: boolean;
  /** A phone's test run. */
  sail: boolean;
}

export interface SessionGroups {
  /** On the water now. */
  live: SessionRow[];
  past: SessionRow[];
  /** Nobody sailed in them. */
  empty: SessionRow[];
}

/** Newest first; without those that were deleted or went into another one. */
export function cleanList(rows: readonly ServerRow[] | null | undefined): SessionGroups {
  const sorted = recordsIn(rows)
    .filter((row) => row.id && !row.merged_into && !row.deleted_at)
    .map(toRow)
    .sort((a, b) => (b.start ?? 0) - (a.start ?? 0));
  const ashore = sorted.filter((row) => !isOnWater(row));
  const isSailed = ({ boats, pinned }: SessionRow) => (boats ?? 0) > 0 || pinned;
  return {
    live: sorted.filter(isOnWater),
    past: ashore.filter(isSailed),
    empty: ashore.filter((row) => !isSailed(row)),
  };
}

export interface Hiding {
  /** Leaves test runs out. */
  hideSail?: boolean;
  /** Keeps what editors hid. */
  showHidden?: boolean;
  /** The session with this id always stays, and is not counted. */
  keepId?: string;
}

/** What is left to show, and how many there are of either kind. */
export function applyHiding(
  groups: SessionGroups,
  { hideSail = true, showHidden = false, keepId = '' }: Hiding = {},
): SessionGroups & { nSail: number; nHidden: number } {
  const isFolded = ({ id, hidden, sail }: SessionRow) => id !== keepId && (hidden || sail);
  const stays = (row: SessionRow) => !isFolded(row) || (row.hidden ? showHidden : !hideSail);
  const folded = Object.values(groups).flat().filter(isFolded);
  const nHidden = folded.filter(({ hidden }) => hidden).length;
  return {
    live: groups.live.filter(stays),
    past: groups.past.filter(stays),
    empty: groups.empty.filter(stays),
    nSail: folded.length - nHidden,
    nHidden,
  };
}

export function isOnWater({ status }: Pick<SessionRow, 'status'>): boolean {
  return status === 'active' || status === 'paused';
}

/** Whether a session is a phone's test run: phones name them “Sail with…”. */
export function isSailWith(name: unknown): boolean {
  return typeof name === 'string' && /^\s*sail with\b/i.test(name);
}

/** One of the sessions that a boat sailed in. */
export interface BoatSession {
  id: string;
  name: string;
  start: number | null;
}

export function boatList(rows: readonly ServerRow[] | null | undefined): BoatSession[] {
  return recordsIn(rows)
    .filter(({ session_id }) => session_id)
    .map(({ session_id, name, start_ms }) => ({
      id: String(session_id),
      name: textOf(name) || t('session'),
      start: finiteNumber(start_ms),
    }))
    .sort((a, b) => (b.start ?? 0) - (a.start ?? 0));
}

/** Marks a session that a phone started: it is easily mistaken for the coach's. */
export function phoneTag({ origin, reason }: Pick<SessionRow, 'origin' | 'reason'>): string {
  if (reason === 'start_sailing') return t('⛵ started from a phone');
  return origin === 'phone' || origin === 'mesh' ? t('📱 started by a phone') : '';
}

function toRow(row: ServerRow): SessionRow {
  const code = textOf(row.join_code);
  return {
    id: String(row.id),
    name: textOf(row.name) || code || t('session'),
    start: timeOf(row.started_at),
    end: timeOf(row.stopped_at) ?? timeOf(row.last_activity),
    boats: finiteNumber(row.boats),
    status: textOf(row.status),
    pinned: row.pinned === true,
    code,
    club: textOf(row.club_code),
    origin: textOf(row.origin),
    reason: textOf(row.origin_reason),
    hidden: row.hidden === true,
    sail: isSailWith(row.name),
  };
}
