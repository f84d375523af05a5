import { type CatalogEntry, catalog } from '../catalog';
import { Refusal } from '../http';
import { FIX_TIME, type Fix, type RecordedBoat, type Recording } from '../recording';
import { type BoatEdit, type Edits, editsOf, type State } from '../state';
import { edited, recordingOf, withGuests } from './recordings';

/** One session as one reader may see it at one moment. Times are epoch ms. */
export interface Session {
  entry: CatalogEntry;
  /** With what was merged into the session. */
  recording: Recording;
  edits: Edits;
  /** Where its edits are kept. */
  key: string;
  /** The moment that the recording's times count from. */
  start: number;
  /** Its first moment and its last one so far. */
  first: number;
  end: number;
  live: boolean;
  now: number;
  /** The reader may not know who sailed. */
  madeUpNames: boolean;
  /** Every boat of the roster, hidden and removed ones too. */
  boats: Boat[];
}

export interface Boat {
  /** The id that this reader knows the boat by. */
  id: string;
  /** Named and sorted as editors left it. */
  recorded: RecordedBoat;
  edit: BoatEdit;
  /** Its place on the roster. */
  index: number;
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

/** What sessions are made of. */
interface Stock {
  sample: Recording;
  state: Readonly<State>;
  now: number;
}

/** A live recording starts over when it has ended; each run is a session of its own to whoever edits it. */
export function keyOf({ id, start }: CatalogEntry, { sample, state, now }: Stock): string {
  if (start !== 'live') return id;
  return `${id}.${Math.floor((now - state.live_since_ms) / (sample.length_ms - LIVE_HEAD_MS))}`;
}

function entryOf(key: string): CatalogEntry {
  return findEntry(key.split('.')[0]!);
}

function startOf(key: string, { sample, state }: Stock): number {
  const { start } = entryOf(key);
  if (start !== 'live') return start;
  const run = Number(key.split('.')[1]);
  return state.live_since_ms + run * (sample.length_ms - LIVE_HEAD_MS) - LIVE_HEAD_MS;
}

/** A session's recording with all that was merged into it; sessions in `without` are already in there. */
function mergedRecording(key: string, stock: Stock, without: string[] = []): Recording {
  const { state, sample } = stock;
  const start = startOf(key, stock);
  const seen = [...without, key];
  return state.merges
    .filter(({ into, source }) => into === key && !seen.includes(source))
    .reduce(
      (host, { source, undone_ms }) =>
        withGuests(host, {
          recording: mergedRecording(source, stock, seen),
          edits: editsOf(state, source).boats,
          shift: startOf(source, stock) - start,
          until: undone_ms === null ? Number.POSITIVE_INFINITY : undone_ms - start,
        }),
      recordingOf(entryOf(key), sample),
    );
}

/** Merged recordings, good for as long as nothing new is written. */
const merged = new WeakMap<object, Map<string, Recording>>();

function recordingNow(key: string, stock: Stock): Recording {
  const known = merged.get(stock.state) ?? new Map<string, Recording>();
  merged.set(stock.state, known);
  const recording = known.get(key) ?? mergedRecording(key, stock);
  known.set(key, recording);
  return recording;
}

export function viewOf(key: string, stock: Stock, mask: (edits: Edits) => boolean = () => false): Session {
  const { now, state } = stock;
  const entry = entryOf(key);
  const edits = editsOf(state, key);
  const recording = recordingNow(key, stock);
  const start = startOf(key, stock);
  const session: Session = {
    entry,
    recording,
    edits,
    key,
    start,
    first: start + (recording.from_ms ?? 0),
    end: Math.min(now, start + recording.length_ms, edits.stopped_ms ?? now),
    live: entry.start === 'live' && edits.stopped_ms === null,
    now,
    madeUpNames: mask(edits),
    boats: [],
  };
  session.boats = recording.boats
    .map((recorded, index) => boatOf(session, recorded, index))
    .filter(({ index, recorded }) => entry.start !== 'live' || hasJoined(session, recorded.boat_id, index));
  return session;
}

function boatOf(session: Session, original: RecordedBoat, index: number): Boat {
  const { edits, start, end, live, madeUpNames } = session;
  const edit = edits.boats[original.boat_id] ?? {};
  const recorded = edited(original, edit);
  const { from, to, trimmed } = cutsOf(session, edits, recorded);
  const arrived = live ? end - uploadLag(index) : end;
  const fixes = session.recording.fixes[recorded.boat_id] ?? [];
  return {
    id: madeUpNames ? `boat-${index + 1}` : recorded.boat_id,
    recorded,
    edit,
    index,
    shown: recorded.row.state !== 'removed' && !recorded.row.hidden,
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

/** Boats that were sailed, for the lists. */
export function sailorsOf(session: Session): number {
  return shownBoats(session).filter(({ recorded, fixes }) => recorded.role === 'sailor' && fixes.length > 0)
    .length;
}

/** The id by which this reader knows a boat of the recording. */
export function idFor(session: Session, boat: string): string | null {
  return session.boats.find(({ recorded }) => recorded.boat_id === boat)?.id ?? null;
}
