import { finiteNumber } from '#base/numbers';
import type { BoardMark, BoardOther } from './board';
import type { ScenePoint } from './types';

/** What is on the water without racing: never ranked, drawn smaller, with a label of its own. */
export type ObjectKind = 'coach' | 'committee' | 'buoy';

/** A phone left on a pier counts as a buoy. */
const KINDS: Readonly<Record<string, ObjectKind>> = {
  coach: 'coach',
  committee: 'committee',
  buoy: 'buoy',
  station: 'buoy',
};

/** A buoy this near to a course mark is that mark, metres. */
export const SAME_MARK_M = 10;
const LONGEST_NAME = 16;
const RAW_ID = /^b[0-9a-f]{8}$/i;
const GENERIC = /^(coach|coach boat|committee|committee boat|rib|trainer|mark|buoy|station)$/i;
const METRES_PER_DEGREE = 111_320;

export function kindOf(role: string | null | undefined): ObjectKind | null {
  return role && Object.hasOwn(KINDS, role) ? KINDS[role]! : null;
}

export function isCompetitor(role: string | null | undefined): boolean {
  return !kindOf(role);
}

/** Its own name where that says more than what it is. */
export function labelOf(
  kind: ObjectKind,
  name: string | null | undefined,
  T: (en: string) => string = (en) => en,
): string {
  const own = String(name ?? '').trim();
  const saysNothing = RAW_ID.test(own) || (kind !== 'buoy' && GENERIC.test(own));
  if (own && own.length <= LONGEST_NAME && !saysNothing) return own;
  if (kind === 'coach') return T('Coach');
  return kind === 'committee' ? T('Committee') : T('Buoy');
}

interface Place {
  lat: number;
  lon: number;
}

export function metres(a: Place, b: Place): number {
  const narrowing = Math.cos((((a.lat + b.lat) / 2) * Math.PI) / 180);
  return Math.hypot(a.lat - b.lat, (a.lon - b.lon) * narrowing) * METRES_PER_DEGREE;
}

/** Those of a session that don't race, by id. */
export type ObjectRoster = ReadonlyMap<string, { role: string; name: string }>;

export interface MapObject extends Place {
  id: string;
  kind: ObjectKind;
  name: string;
  /** Degrees. */
  cog: number | null;
}

interface ObjectSources {
  others?: readonly BoardOther[];
  roster?: ObjectRoster | null;
  marks?: readonly BoardMark[];
  posAt?(id: string): { lat: number; lon: number; cog?: number | null } | null | undefined;
}

/** What a flat map shows beside the competitors and the course. */
export function objectsOf({ others = [], roster, marks = [], posAt }: ObjectSources): MapObject[] {
  const offers: BoardOther[] = [...others];
  for (const [boat_id, { role, name }] of roster ?? []) offers.push({ boat_id, role, name });
  const done = new Set<string>();
  const found: MapObject[] = [];
  for (const { boat_id: id, role, name, lat, lon } of offers) {
    const kind = kindOf(role);
    if (done.has(id) || !kind) continue;
    const shown = posAt?.(id);
    const place = placeOf(shown) ?? placeOf({ lat, lon });
    if (!place) continue;
    done.add(id);
    const isMark = kind === 'buoy' && marks.some((mark) => isNear(placeOf(mark), place));
    if (!isMark) found.push({ id, kind, name: name || '', ...place, cog: finiteNumber(shown?.cog) });
  }
  return found;
}

function placeOf(record: { lat?: number | null; lon?: number | null } | null | undefined): Place | null {
  const lat = finiteNumber(record?.lat);
  const lon = finiteNumber(record?.lon);
  return lat === null || lon === null ? null : { lat, lon };
}

function isNear(mark: Place | null, place: Place): boolean {
  return !!mark && metres(mark, place) < SAME_MARK_M;
}

/** A row of the session's boats, as the service sends it. */
interface BoatRow {
  boat_id?: string;
  role?: string;
  state?: string;
  hidden?: unknown;
  display_name?: string | null;
}

export function rosterOf(
  rows: readonly (BoatRow | null | undefined)[],
  nameOf = (row: BoatRow) => row.display_name || row.boat_id!,
): Map<string, { role: string; name: string }> {
  const roster = new Map<string, { role: string; name: string }>();
  for (const row of rows) {
    if (!row?.boat_id || row.hidden || row.state === 'removed' || row.state === 'purged') continue;
    if (kindOf(row.role) && row.role !== 'station') {
      roster.set(row.boat_id, { role: row.role!, name: nameOf(row) });
    }
  }
  return roster;
}

interface ShownSources {
  roster?: readonly { id: string; role?: string }[];
  boatIds?: readonly string[];
  otherIds?: readonly string[];
  markPts?: readonly ScenePoint[];
  posOf?(id: string): ScenePoint | null | undefined;
}

/** What the 3D picture shows: the competitors of the board, and all that doesn't race, each mark once. */
export function shownIds({
  roster = [],
  boatIds = [],
  otherIds = [],
  markPts = [],
  posOf,
}: ShownSources): Set<string> {
  const shown = new Set([...boatIds, ...otherIds]);
  for (const { id, role } of roster) {
    const kind = kindOf(role);
    if (kind && role !== 'station') shown.add(id);
    const place = kind === 'buoy' && shown.has(id) && posOf?.(id);
    if (place && markPts.some(([x, z]) => Math.hypot(x - place[0], z - place[1]) < SAME_MARK_M)) {
      shown.delete(id);
    }
  }
  return shown;
}
