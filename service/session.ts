import { type CatalogEntry, catalog } from './catalog';
import { Refusal } from './http';
import { admit, type Reader, seesMadeUpNames } from './reader';
import { FIX_TIME, type Fix, type RecordedBoat, type Recording } from './recording';
import { type BoatEdit, type Edits, noEdits, type State } from './state';

/** One session as one reader may see it at one moment. Times are epoch ms. */
export interface Session {
  entry: CatalogEntry;
  recording: Recording;
  edits: Edits;
  /** Where its edits are kept. */
  key: string;
  /** The recording's first moment, and its last one so far. */
  start: number;
  end: number;
  live: boolean;
  now: number;
  /** Every boat of the roster, hidden and removed ones too. */
  boats: Boat[];
}

export interface Boat {
  /** The id that this reader knows the boat by. */
  id: string;
  recorded: RecordedBoat;
  edit: BoatEdit;
  role: string;
  /** Its place on the roster. */
  index: number;
  madeUpName: boolean;
  /** On the water for everybody: neither hidden nor removed. */
  shown: boolean;
  /** The cuts in force. */
  from: number | null;
  to: number | null;
  /** The end was found automatically, and no editor has changed it. */
  trimmed: boolean;
  /** Its fixes inside the cuts that have arrived by now, in time order. */
  fixes: Fix[];
}

/** A recording that is on the water is at least this far along, so that there is always a race to see. */
const LIVE_HEAD_MS = 10 * 60_000;

export function findEntry(id: string): CatalogEntry {
  const entry = catalog.find((one) => one.id === id);
  if (!entry) throw new Refusal(404, 'There is no such session.');
  return entry;
}

/** Opens a session for a reader, or refuses. */
export function openSession(
  id: string,
  reader: Reader,
  now: number,
  recording: Recording,
  state: Readonly<State>,
): Session {
  const entry = findEntry(id);
  admit(reader, entry);
  return viewOf(entry, seesMadeUpNames(reader, entry), now, recording, state);
}

export function viewOf(
  entry: CatalogEntry,
  madeUpNames: boolean,
  now: number,
  recording: Recording,
  state: Readonly<State>,
): Session {
  const { start, key } = timesOf(entry, now, recording, state);
  const edits = state.edits[key] ?? noEdits;
  const live = entry.start === 'live';
  const session: Session = {
    entry,
    recording,
    edits,
    key,
    start,
    end: Math.min(now, start + recording.length_ms),
    live,
    now,
    boats: [],
  };
  session.boats = recording.boats
    .map((recorded, index) => boatOf(session, recorded, index, madeUpNames))
    .filter(({ index, recorded }) => !live || hasJoined(session, recorded.boat_id, index));
  return session;
}

/** A live recording starts over when it has ended; each run is a session of its own to whoever edits it. */
function timesOf(
  entry: CatalogEntry,
  now: number,
  recording: Recording,
  state: Readonly<State>,
): { start: number; key: string } {
  if (entry.start !== 'live') return { start: entry.start, key: entry.id };
  const since = state.live_since_ms ?? now;
  const round = recording.length_ms - LIVE_HEAD_MS;
  const run = Math.floor((now - since) / round);
  return { start: since + run * round - LIVE_HEAD_MS, key: `${entry.id}.${run}` };
}

function boatOf(session: Session, recorded: RecordedBoat, index: number, madeUpName: boolean): Boat {
  const { edits, start, end, live, recording } = session;
  const edit = edits.boats[recorded.boat_id] ?? {};
  const { from, to, trimmed } = cutsOf(session, edits, recorded);
  const arrived = live ? end - uploadLag(index) : end;
  const fixes = recording.fixes[recorded.boat_id] ?? [];
  const removed = recorded.row.state === 'removed';
  return {
    id: madeUpName ? `boat-${index + 1}` : recorded.boat_id,
    recorded,
    edit,
    role: edit.role ?? recorded.role,
    index,
    madeUpName,
    shown: !removed && !(edit.hidden ?? recorded.row.hidden),
    from,
    to,
    trimmed,
    fixes: between(fixes, (from ?? 0) - start, Math.min(to ?? arrived, arrived) - start),
  };
}

/** A boat whose phone has sent nothing yet is not on the roster of a live session. */
function hasJoined({ recording, start, end }: Session, boat: string, index: number): boolean {
  const first = recording.fixes[boat]?.[0];
  return !first || start + first[FIX_TIME] <= end - uploadLag(index);
}

/** The cuts in force for a boat: its own, else the session's. */
export function cutsOf({ start, now }: Session, edits: Edits, recorded: RecordedBoat) {
  const edit = edits.boats[recorded.boat_id];
  const found = recorded.trimmed && start + recorded.trimmed.at_ms;
  const past = found !== null && found < Math.min(now, edits.sail_end_ms ?? now);
  const trimmed = past && edit?.sail_end_ms === undefined;
  return {
    from: edit?.sail_start_ms ?? edits.sail_start_ms,
    to: (trimmed ? found : edit?.sail_end_ms) ?? edits.sail_end_ms,
    trimmed,
  };
}

/** The seconds that each phone's newest fixes take to arrive. */
function uploadLag(index: number): number {
  return 1000 + ((index * 7) % 4) * 700;
}

/** The fixes from one moment to another, both included; times from the recording's start. */
export function between(fixes: Fix[], from: number, to: number): Fix[] {
  return fixes.slice(firstAtOrAfter(fixes, from), firstAtOrAfter(fixes, to + 1));
}

export function firstAtOrAfter(fixes: Fix[], t: number): number {
  let [low, high] = [0, fixes.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (fixes[middle]![FIX_TIME] < t) low = middle + 1;
    else high = middle;
  }
  return low;
}

export function shownBoats(session: Session): Boat[] {
  return session.boats.filter((boat) => boat.shown);
}

/** The id by which this reader knows a boat of the recording. */
export function idFor(session: Session, boat: string): string | null {
  return session.boats.find(({ recorded }) => recorded.boat_id === boat)?.id ?? null;
}
