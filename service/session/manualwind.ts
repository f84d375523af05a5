/*
 * Keeps a list of wind and current values, each holding from its `from_ms` until a later entry
 * replaces it, with null standing for the beginning. A change builds a new list from the old one
 * and puts the old one on a stack, from which undo takes it back. Wind and current share the list
 * but are set and cleared apart, so one entry may carry either or both.
 */
import { momentOrNull, number, onlyFields } from '../fields';
import { Refusal } from '../http';
import type { Routes } from '../router';
import type { Sessions } from '../sessionstore/sessions';
import type { Edits, ManualWind } from '../state';

const UNDO_STEPS = 20;

/** The wind and the current that editors set by hand. */
export function manualWindRoutes(sessions: Sessions): Routes {
  return {
    'GET /sessions/:session/wind-manual': async (call) => answerOf((await sessions.open(call)).edits),

    /** Sets values, or takes them back with `clear`. */
    'POST /sessions/:session/wind-manual': async (call) => {
      const session = await sessions.openForEditor(call);
      const body = await call.body();
      const edits = await sessions.change(session, (kept) => {
        // Comes first because it throws on a bad body; the list and the undo steps are then still
        // untouched.
        const next = changedWind(kept.wind, body);
        // The 21st change drops the oldest step. Old lists can be kept without copying, since the
        // functions below make new arrays and entries.
        kept.wind_before = [...kept.wind_before, kept.wind].slice(-UNDO_STEPS);
        kept.wind = next;
      });
      return { ok: true, ...answerOf(edits) };
    },

    'POST /sessions/:session/wind-manual/undo': async (call) => {
      const session = await sessions.openForEditor(call);
      let ok = false;
      const edits = await sessions.change(session, (kept) => {
        const before = kept.wind_before.pop();
        ok = before !== undefined;
        // The first step back leads to an empty list, which is truthy, so it is restored like the
        // others.
        if (before) kept.wind = before;
      });
      return { ok, ...answerOf(edits) };
    },
  };
}

function answerOf({ wind, wind_before }: Edits) {
  return { entries: wind, can_undo: wind_before.length > 0 };
}

const windFields = ['twd', 'mps'] as const;
const currentFields = ['cur_dir', 'cur_mps'] as const;

/** The list after a change that holds from its `from_ms` on, whatever was set for later. */
function changedWind(wind: ManualWind[], body: Record<string, unknown>): ManualWind[] {
  onlyFields(body, ['from_ms', 'clear', ...windFields, ...currentFields]);
  const from_ms = momentOrNull(body, 'from_ms');
  if ('clear' in body) return cleared(wind, body.clear, from_ms);

  const entry: ManualWind = { from_ms };
  // 360 is accepted and stored as 0, so north has one value.
  if ('twd' in body) entry.twd = number(body, 'twd', 0, 360) % 360;
  // A speed counts only beside its direction: `{ mps: 5 }` by itself ends in the refusal below.
  if ('twd' in body && 'mps' in body) entry.mps = number(body, 'mps', 0, 60);
  if ('cur_dir' in body) entry.cur_dir = number(body, 'cur_dir', 0, 360) % 360;
  if ('cur_dir' in body && 'cur_mps' in body) entry.cur_mps = number(body, 'cur_mps', 0, 20);
  if (!('twd' in entry) && !('cur_dir' in entry)) throw new Refusal(422, 'A direction is missing.');

  const since = from_ms ?? 0;
  // Direction and speed go together: a new `twd` without `mps` also removes the speeds set for
  // later.
  const replaced = [...('twd' in entry ? windFields : []), ...('cur_dir' in entry ? currentFields : [])];
  // An entry at the very same moment gives way too. With 210 set from 9000, setting 220 from 5000
  // leaves the later entry with only its `from_ms`, and `inOrder` drops it.
  const earlier = wind.map((one) => ((one.from_ms ?? 0) >= since ? without(one, replaced) : one));
  return inOrder([...earlier, entry]);
}

/** Takes values back from a moment on. An entry holds until the next one, so the one in force there goes too. */
function cleared(wind: ManualWind[], clear: unknown, from_ms: number | null): ManualWind[] {
  const parts = Array.isArray(clear) ? clear : [];
  if (!parts.length || parts.some((part) => part !== 'wind' && part !== 'current')) {
    throw new Refusal(422, 'clear must list wind, current or both.');
  }
  let left = wind;
  for (const fields of [parts.includes('wind') && windFields, parts.includes('current') && currentFields]) {
    if (!fields) continue;
    // The list is in order of time, so the last match is the one in force.
    const inForce = left.filter((one) => fields[0] in one && (one.from_ms ?? 0) <= (from_ms ?? 0)).at(-1);
    // With an entry from 5000 and a clear from 7000, `since` is 5000. If nothing is in force,
    // infinity leaves `from_ms` as the smaller.
    const since = Math.min(from_ms ?? 0, inForce?.from_ms ?? (inForce ? 0 : Number.POSITIVE_INFINITY));
    left = left.map((one) => ((one.from_ms ?? 0) >= since ? without(one, fields) : one));
  }
  return inOrder(left);
}

function without(entry: ManualWind, fields: readonly string[]): ManualWind {
  const rest = Object.entries(entry).filter(([field]) => !fields.includes(field));
  return Object.fromEntries(rest) as unknown as ManualWind;
}

/**
 * Drops entries that have lost both directions. The sort is stable, so of two entries for one
 * moment the newer stays last.
 */
function inOrder(wind: ManualWind[]): ManualWind[] {
  return wind
    .filter((one) => 'twd' in one || 'cur_dir' in one)
    .sort((a, b) => (a.from_ms ?? 0) - (b.from_ms ?? 0));
}
