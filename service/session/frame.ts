/*
 * Shapes a session into the answers for its bounds, its status and its roster. Fixes are arrays of
 * time, longitude and latitude, with times counted from the session's start, so `start` is added
 * wherever a moment leaves the service. `boatRow` serves both the roster and the answer to an
 * edit, and it is the place where names are withheld from a reader who may not know them.
 */
import { FIX_TIME, type Photo } from '../recording';
import { type Boat, type Session, shownBoats } from './session';

const FUN_NAMES = 100;

/** GET /bounds: when and where. */
export function bounds(session: Session): unknown {
  const { start, end, live, recording, edits } = session;
  const sailed = shownBoats(session).filter(({ fixes }) => fixes.length > 0);
  // The first and last fix are enough because a boat's fixes lie in order of time.
  const times = sailed.flatMap(({ fixes }) => [fixes[0]![FIX_TIME], fixes.at(-1)![FIX_TIME]]);
  // Every tenth fix is enough for the box. Index 0 is among them, so a boat with even one fix
  // counts, and `places` is empty only when `times` is.
  const places = sailed.flatMap(({ fixes }) => fixes.filter((_, i) => i % 10 === 0));
  const lons = places.map(([, lon]) => lon);
  const lats = places.map(([, , lat]) => lat);
  // The recording keeps its centre as latitude, longitude; the answer gives longitude first, like
  // the fixes.
  const [lat, lon] = recording.center;
  return {
    status: statusOf(session),
    first_fix_ms: times.length ? start + Math.min(...times) : null,
    last_fix_ms: times.length ? start + Math.max(...times) : null,
    started_at_ms: start,
    stopped_at_ms: live ? null : end,
    server_time_ms: session.now,
    center: [lon, lat],
    geo: places.length
      ? {
          min_lat: Math.min(...lats),
          max_lat: Math.max(...lats),
          min_lon: Math.min(...lons),
          max_lon: Math.max(...lons),
        }
      : null,
    sail_start_ms: edits.sail_start_ms,
    sail_end_ms: edits.sail_end_ms,
  };
}

/** GET /status: its name, and whether it is still on the water. */
export function status(session: Session): unknown {
  const { id, name } = session.entry;
  return { id, name, status: statusOf(session), idle: false };
}

export function statusOf({ live }: Pick<Session, 'live'>): 'active' | 'stopped' {
  return live ? 'active' : 'stopped';
}

/** GET /boats: the roster. */
export function boats(session: Session): unknown {
  return { boats: session.boats.map((boat) => boatRow(session, boat)) };
}

export function boatRow(session: Session, boat: Boat): Record<string, unknown> {
  const { recorded, fixes } = boat;
  // Undefined for a boat without fixes, which then has null for its place and its last time.
  const last = fixes.at(-1);
  const common = {
    boat_id: boat.id,
    role: recorded.role,
    boat_type: recorded.row.boat_type,
    state: recorded.row.state ?? 'ok',
    hidden: recorded.row.hidden ?? false,
    lon: last?.[1] ?? null,
    lat: last?.[2] ?? null,
    ...cutFields(boat),
  };
  // Neither names, sail numbers nor phones reach a reader who may not know who sailed.
  if (session.madeUpNames) return { ...common, ...funSlot(boat.index) };
  // `common` comes second so that its id and its defaults win over the recorded row. Photos are
  // looked up by the recorded id, which may differ from `boat.id`.
  return {
    ...recorded.row,
    ...common,
    vision_n: photosOf(session, recorded.boat_id).length,
    last_t: last ? new Date(session.start + last[FIX_TIME]).toISOString() : null,
  };
}

/**
 * Takes the recorded id and keeps the order of the list, which need not be that of time.
 */
export function photosOf({ recording }: Session, boat: string): Photo[] {
  return (recording.photos ?? []).filter((photo) => photo.boat === boat);
}

/** Chooses a boat's made-up name, which the page has in every language: all differ, and none tells who sailed. */
function funSlot(index: number): { fun_i: number; fun_n: number | null } {
  // 37 and 100 share no factor, so the first hundred boats get different slots: 0 gives 11, 1
  // gives 48, 2 gives 85, 3 gives 22. Boat 100 comes back to 11 and is told apart by `fun_n` 101.
  return { fun_i: (index * 37 + 11) % FUN_NAMES, fun_n: index < FUN_NAMES ? null : index + 1 };
}

function cutFields(boat: Boat): Record<string, unknown> {
  const { edit, recorded, from, to, trimmed } = boat;
  // `sail_end_eff_ms` is the end that holds, wherever it came from. `sail_end_ms` is the boat's
  // own edit, unless the end was found automatically; then both show it, along with the reason.
  return {
    sail_end_ms: trimmed ? to : (edit.sail_end_ms ?? null),
    sail_end_eff_ms: to,
    ...(trimmed ? { sail_end_source: 'auto', sail_end_why: recorded.trimmed?.why } : {}),
    sail_start_ms: from,
    sail_start_own: edit.sail_start_ms != null,
  };
}
