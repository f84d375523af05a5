/*
 * Tells what each shown boat of a session did, how far and fast boats went per slice of time, and
 * how exactly their positions are known near a moment. Recorded times count from `session.start`
 * while requests and answers use epoch ms, so it is taken off on the way in and added on the way
 * out. For bins, `legs` makes one entry per fix and `sumUp` turns a slice's entries into a row.
 */
import { queryNumber } from '../fields';
import { Refusal } from '../http';
import { FIX_ERROR, FIX_SPEED, FIX_TIME, type Fix } from '../recording';
import type { Call } from '../router';
import { type Boat, between, firstAtOrAfter, type Session, shownBoats } from './session';

/**
 * A fix's speed is carried on for at most this long: over a gap of 40 s at 5 m/s, 50 m count, not
 * 200.
 */
const LONGEST_STEP_MS = 10_000;

/** GET /activity: what each boat did when; with `bins`, how far and how fast the fleet or one boat went. */
export function activity(session: Session, call: Call): unknown {
  return call.query.has('bins') ? binned(session, call) : timelines(session);
}

function timelines(session: Session): unknown {
  const { recording, start, first } = session;
  const lists = shownBoats(session).map((boat) => {
    const from = (boat.from ?? first) - start;
    const to = Math.min(boat.to ?? session.end, session.end) - start;
    // Pieces are cut to fit: with `from` 40 and `to` 80, one of 0 to 100 becomes 40 to 80, and one
    // that ends at 40 is left out.
    const pieces = (recording.timelines[boat.recorded.boat_id] ?? [])
      .filter((piece) => piece.t0_ms < to && piece.t1_ms > from)
      .map((piece) => ({
        ...piece,
        t0_ms: start + Math.max(piece.t0_ms, from),
        t1_ms: start + Math.min(piece.t1_ms, to),
      }));
    return [boat.id, pieces];
  });
  return { timelines: Object.fromEntries(lists), rules: recording.rules };
}

function binned(session: Session, { query }: Call): unknown {
  const bins = Math.round(queryNumber(query, 'bins', { low: 1, high: 600 }));
  const fleet = shownBoats(session);
  const asked = query.get('boat');
  // The fleet goes by the recorded role, not an edited one; a boat that is asked for may have any
  // role.
  const counted =
    asked === null
      ? fleet.filter(({ recorded }) => recorded.role === 'sailor')
      : fleet.filter(({ id }) => id === asked);
  if (asked !== null && !counted.length) throw new Refusal(404, 'There is no such boat.');

  const from = session.edits.sail_start_ms ?? session.first;
  // Leaves each slice at least 1 ms, even if the end lies before the start.
  const to = Math.max(from + bins, Math.min(session.edits.sail_end_ms ?? session.end, session.end));
  const step = (to - from) / bins;
  const rows = Array.from({ length: bins }, (_, i) => {
    const first = from + i * step - session.start;
    return sumUp(
      i + 1,
      counted.flatMap((boat) => legs(session, boat, first, first + step)),
    );
  });
  // Slices without fixes have no row, so only `b` tells which slice a row is.
  return { from_ms: from, to_ms: to, step_ms: step, bins, rows: rows.filter((row) => row !== null) };
}

interface Leg {
  metres: number;
  speed: number;
  /** Unknown for positions that nobody has measured the error of. */
  error: number | null;
}

/** The steps from fix to fix that begin in a slice of time. */
function legs(session: Session, boat: Boat, from: number, to: number): Leg[] {
  // A slice's end belongs to the next slice, so that no fix counts twice: 0 to 2.5 takes times 0,
  // 1 and 2; 2.5 to 5 takes 3 and 4.
  const fixes = between(boat.fixes, Math.ceil(from), Math.ceil(to) - 1);
  // The last fix of the slice steps to this one; that way counts wholly where it begins.
  const next = boat.fixes[firstAtOrAfter(boat.fixes, Math.ceil(to))];
  const pieces = session.recording.timelines[boat.recorded.boat_id] ?? [];
  return fixes.map((fix, i) => {
    const t = fix[FIX_TIME];
    const after = fixes[i + 1] ?? next;
    const kind = pieces.find((piece) => piece.t0_ms <= t && t <= piece.t1_ms)?.kind ?? '';
    const counts = session.recording.rules[kind]?.distance !== 'excluded';
    // Without metres, a fix still counts in the averages of speed and error.
    const seconds = after && counts ? Math.min(LONGEST_STEP_MS, after[FIX_TIME] - t) / 1000 : 0;
    const speed = fix[FIX_SPEED] ?? 0;
    return { metres: speed * seconds, speed, error: errorOf(boat, fix) };
  });
}

function sumUp(b: number, all: Leg[]) {
  if (!all.length) return null;
  const errors = all.flatMap(({ error }) => (error === null ? [] : [error]));
  const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
  return {
    b,
    dist_m: Math.round(all.reduce((sum, { metres }) => sum + metres, 0) * 10) / 10,
    sog_avg: Math.round(mean(all.map(({ speed }) => speed)) * 100) / 100,
    acc_avg: errors.length ? Math.round(mean(errors) * 100) / 100 : null,
    acc_worst: errors.length ? Math.max(...errors) : null,
  };
}

const NEAREST_FIX_MS = 60_000;

/** GET /accuracy-at: how well each boat's position is known near a moment. */
export function accuracyAt(session: Session, { query }: Call): unknown {
  const at = queryNumber(query, 'at') - session.start;
  const entries = shownBoats(session).flatMap((boat) => {
    const next = firstAtOrAfter(boat.fixes, at);
    // Of two fixes equally near, the earlier wins, as the sort is stable.
    const fix = [boat.fixes[next - 1], boat.fixes[next]]
      .filter((one) => one !== undefined)
      .sort((a, b) => Math.abs(a[FIX_TIME] - at) - Math.abs(b[FIX_TIME] - at))[0];
    if (!fix || Math.abs(fix[FIX_TIME] - at) > NEAREST_FIX_MS) return [];
    const error = errorOf(boat, fix);
    const entry = {
      ...(error === null ? {} : { sigma_m: error }),
      algo: boat.recorded.algo,
      t_ms: session.start + fix[FIX_TIME],
    };
    return [[boat.id, entry]];
  });
  return { accuracy: Object.fromEntries(entries) };
}

function errorOf(boat: Boat, fix: Fix): number | null {
  // For `phone-raw` even an error that the fix carries is ignored.
  return boat.recorded.algo === 'phone-raw' ? null : (fix[FIX_ERROR] ?? null);
}
