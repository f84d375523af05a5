/*
 * Reads and writes what editors lay over a recorded session: boat details, cuts of the sailing
 * time, and wind and current set by hand. Writing handlers ask for an editor first, then read the
 * body and change the session's edits inside a single store change. Boat edits are merged field by
 * field, and the cuts are checked for order. Wind is a list of entries, each holding from its
 * moment on; every change puts the former list on a stack from which undo takes it back.
 */
import { flag, momentOrNull, number, oneOf, onlyFields, text } from './fields';
import { boatRow } from './frame';
import { Refusal } from './http';
import { mayEdit, requireEditor } from './reader';
import type { Call } from './router';
import { cutsOf, type Session } from './session';
import { type BoatEdit, type Edits, type ManualWind, noEdits, type State } from './state';
import type { Store } from './store';

const LONGEST_NAME = 60;
const roles = ['sailor', 'coach', 'committee', 'buoy', 'station'] as const;
const boatTypes = ['optimist', 'ilca', 'keelboat', 'motorboat', 'buoy'] as const;

/** What editors write about a session; `reopen` shows it again as it is after a change. */
export class EditRoutes {
  private readonly store: Store<State>;
  private readonly reopen: (call: Call) => Promise<Session>;

  constructor(store: Store<State>, reopen: (call: Call) => Promise<Session>) {
    this.store = store;
    this.reopen = reopen;
  }

  /** GET /access */
  access = (session: Session, { reader }: Call): unknown => {
    return { can_edit: mayEdit(reader, session.entry) };
  };

  /** PATCH /boats/:boat */
  boat = async (session: Session, call: Call): Promise<unknown> => {
    requireEditor(call.reader, session.entry);
    const boat = session.boats.find(({ id }) => id === call.params.boat);
    if (!boat) throw new Refusal(404, 'There is no such boat.');
    const change = boatEditOf(await call.body());
    await this.change(session, (edits) => {
      const { boat_id } = boat.recorded;
      // Merged, so fields that were not sent keep their earlier edits.
      edits.boats[boat_id] = { ...edits.boats[boat_id], ...change };
      // Checked after the merge, as `cutsOf` works from the edits it is given and has to see the
      // new values.
      if ('sail_end_ms' in change || 'sail_start_ms' in change) {
        requireOrder(cutsOf(session, edits, boat.recorded));
      }
    });
    // The session at hand was opened before the change, so the row comes from a fresh one, with
    // the boat matched by its index.
    const after = await this.reopen(call);
    return boatRow(after, after.boats.find(({ index }) => index === boat.index)!);
  };

  /** PUT /sail-end and PUT /sail-start: the whole session's cuts. */
  cut = (field: 'sail_end_ms' | 'sail_start_ms') => async (session: Session, call: Call) => {
    requireEditor(call.reader, session.entry);
    const body = await call.body();
    onlyFields(body, [field]);
    // Null lifts the cut on this side, and the order check then has nothing to compare.
    const at = momentOrNull(body, field);
    await this.change(session, (edits) => {
      edits[field] = at;
      requireOrder({ from: edits.sail_start_ms, to: edits.sail_end_ms });
    });
    return { [field]: at };
  };

  /** GET /wind-manual */
  wind = (session: Session): unknown => windAnswer(session.edits);

  /** POST /wind-manual: sets values, or takes them back with `clear`. */
  setWind = async (session: Session, call: Call): Promise<unknown> => {
    requireEditor(call.reader, session.entry);
    const body = await call.body();
    const edits = await this.change(session, (kept) => {
      // Worked out before anything is assigned, so a refused body touches neither the list nor the
      // undo steps.
      const next = changedWind(kept.wind, body);
      // Former lists can be kept as they are, because `changedWind` builds new lists and entries
      // and leaves the old ones alone. After 20 steps the oldest drops out.
      kept.wind_before = [...kept.wind_before, kept.wind].slice(-UNDO_STEPS);
      kept.wind = next;
    });
    return { ok: true, ...windAnswer(edits) };
  };

  /** POST /wind-manual/undo */
  undoWind = async (session: Session, call: Call): Promise<unknown> => {
    requireEditor(call.reader, session.entry);
    let ok = false;
    const edits = await this.change(session, (kept) => {
      // With no step left this is undefined: the wind stays and `ok` is false. An empty list is a
      // real step and is put back.
      const before = kept.wind_before.pop();
      ok = before !== undefined;
      if (before) kept.wind = before;
    });
    return { ok, ...windAnswer(edits) };
  };

  /**
   * Runs an edit on the session's own record, made on its first change. The defaults are cloned
   * because edits write into the record, which would otherwise alter `noEdits` for every session.
   */
  private change(session: Session, edit: (edits: Edits) => void): Promise<Edits> {
    return this.store.change((state) => {
      const edits = state.edits[session.key] ?? structuredClone(noEdits);
      state.edits[session.key] = edits;
      edit(edits);
      return edits;
    });
  }
}

const UNDO_STEPS = 20;

function boatEditOf(body: Record<string, unknown>): BoatEdit {
  // One reader per field, and the type demands that none is missing. The keys double as the list
  // of allowed fields. Only readers of fields that were sent are run, so absent ones stay out of
  // the result and the merge.
  const read: { [Field in keyof Required<BoatEdit>]: () => BoatEdit[Field] } = {
    display_name: () => text(body, 'display_name', LONGEST_NAME).trim(),
    role: () => oneOf(body, 'role', roles),
    boat_type: () => (body.boat_type === null ? null : oneOf(body, 'boat_type', boatTypes)),
    hidden: () => flag(body, 'hidden'),
    sail_end_ms: () => momentOrNull(body, 'sail_end_ms'),
    sail_start_ms: () => momentOrNull(body, 'sail_start_ms'),
  };
  onlyFields(body, Object.keys(read));
  const fields = Object.keys(body) as (keyof BoatEdit)[];
  if (!fields.length) throw new Refusal(422, 'There is nothing to change.');
  return Object.fromEntries(fields.map((field) => [field, read[field]()]));
}

function requireOrder({ from, to }: { from: number | null; to: number | null }): void {
  // Equal moments are refused too; an open side passes.
  if (from !== null && to !== null && from >= to) {
    throw new Refusal(422, 'Sailing has to start before it ends.');
  }
}

function windAnswer({ wind, wind_before }: Edits) {
  return { entries: wind, can_undo: wind_before.length > 0 };
}

/**
 * The direction comes first in both lists: `cleared` looks for it to tell whether an entry sets
 * that kind.
 */
const windFields = ['twd', 'mps'] as const;
const currentFields = ['cur_dir', 'cur_mps'] as const;

/** The list after a change that holds from its `from_ms` on, whatever was set for later. */
function changedWind(wind: ManualWind[], body: Record<string, unknown>): ManualWind[] {
  onlyFields(body, ['from_ms', 'clear', ...windFields, ...currentFields]);
  const from_ms = momentOrNull(body, 'from_ms');
  if ('clear' in body) return cleared(wind, body.clear, from_ms);

  const entry: ManualWind = { from_ms };
  // Both ends are accepted, but 360 is stored as 0.
  if ('twd' in body) entry.twd = number(body, 'twd', 0, 360) % 360;
  // A speed is read only beside its direction, so `mps` alone ends in the refusal below.
  if ('twd' in body && 'mps' in body) entry.mps = number(body, 'mps', 0, 60);
  if ('cur_dir' in body) entry.cur_dir = number(body, 'cur_dir', 0, 360) % 360;
  if ('cur_dir' in body && 'cur_mps' in body) entry.cur_mps = number(body, 'cur_mps', 0, 20);
  if (!('twd' in entry) && !('cur_dir' in entry)) throw new Refusal(422, 'A direction is missing.');

  const since = from_ms ?? 0;
  // A new direction replaces the whole pair from its moment on, even when no speed came with it.
  // With wind at 0 and wind plus current at 1000, setting wind from 500 leaves the entry at 0
  // alone and strips the one at 1000 down to its current.
  const replaced = [...('twd' in entry ? windFields : []), ...('cur_dir' in entry ? currentFields : [])];
  const earlier = wind.map((one) => ((one.from_ms ?? 0) >= since ? without(one, replaced) : one));
  return inOrder([...earlier, entry]);
}

/** Takes values back from a moment on. An entry holds until the next one, so the one in force there goes too. */
function cleared(wind: ManualWind[], clear: unknown, from_ms: number | null): ManualWind[] {
  // Anything but a list counts as empty and is refused.
  const parts = Array.isArray(clear) ? clear : [];
  if (!parts.length || parts.some((part) => part !== 'wind' && part !== 'current')) {
    throw new Refusal(422, 'clear must list wind, current or both.');
  }
  let left = wind;
  for (const fields of [parts.includes('wind') && windFields, parts.includes('current') && currentFields]) {
    if (!fields) continue;
    // The last match is the one in force only because `inOrder` keeps the list sorted by time.
    const inForce = left.findLast((one) => fields[0] in one && (one.from_ms ?? 0) <= (from_ms ?? 0));
    // With wind set at 1000 and 5000, clearing from 3000 finds the entry at 1000 in force, so
    // `since` becomes 1000 and both lose their wind. With none in force, infinity leaves `from_ms`
    // to decide.
    const since = Math.min(from_ms ?? 0, inForce?.from_ms ?? (inForce ? 0 : Number.POSITIVE_INFINITY));
    left = left.map((one) => ((one.from_ms ?? 0) >= since ? without(one, fields) : one));
  }
  return inOrder(left);
}

/**
 * Leaves the fields out instead of setting them to undefined, since other steps test for them with
 * `in`.
 */
function without(entry: ManualWind, fields: readonly string[]): ManualWind {
  const rest = Object.entries(entry).filter(([field]) => !fields.includes(field));
  return Object.fromEntries(rest) as unknown as ManualWind;
}

/**
 * Entries left without any direction are dropped. Filtering makes a new array, so sorting doesn't
 * reorder the list passed in, and entries of the same moment keep their order.
 */
function inOrder(wind: ManualWind[]): ManualWind[] {
  return wind
    .filter((one) => 'twd' in one || 'cur_dir' in one)
    .sort((a, b) => (a.from_ms ?? 0) - (b.from_ms ?? 0));
}
