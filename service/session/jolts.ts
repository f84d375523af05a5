import { queryNumber } from '../fields';
import { Refusal } from '../http';
import type { JoltRow, Jump } from '../recording';
import type { Call } from '../router';
import { type Boat, type Session, shownBoats } from './session';

const STEP_MS = 50;
const HEEL_UNIT = 0.1;
/** A phone sends a crossing this long after it, with the heel that followed. */
const SENT_AFTER_MS = 8000;

/** GET /imu-jolts/<session>.json: made some time after the sailing, so empty while the session is on the water. */
export function joltFile(session: Session, { params }: Call): unknown {
  if (params.file !== `${session.entry.id}.json`) throw new Refusal(404, 'There is no such file.');
  const boats = session.live ? [] : rows(session, (jump) => jump);
  return { src: 'hourly', step_ms: STEP_MS, scale: HEEL_UNIT, boats };
}

/** GET /jolts/live: the crossings that phones have sent since a revision, while the session is on the water. */
export function liveJolts(session: Session, { query, now }: Call): unknown {
  const since = queryNumber(query, 'since', { fallback: 0 });
  const sent = session.live ? now - SENT_AFTER_MS : 0;
  const boats = rows(session, (jump, boat) => {
    const at = session.start + jump.t1_ms;
    if (at > sent || revision(at) <= since) return null;
    const { boom_from, boom_to, kind, ...measured } = jump;
    return {
      ...measured,
      kind: kind === 'roll' ? kind : 'jump',
      id: `${boat.id}:${jump.t0_ms}`,
      state: 'phone',
    };
  });
  return { rev: Math.max(since, revision(sent)), cover: {}, step_ms: STEP_MS, scale: HEEL_UNIT, boats };
}

/** Counts up with the clock, so that it never falls when a recording starts over. */
function revision(t: number): number {
  return Math.floor(t / 1000);
}

/** The boats' crossings with their heel, in epoch times; `keep` may change a jump or leave it out. */
function rows(session: Session, keep: (jump: Jump, boat: Boat) => object | null): object[] {
  return shownBoats(session).flatMap((boat) => {
    const own = session.recording.jolts.filter((row) => row.boat === boat.recorded.boat_id);
    const kept = own.flatMap((row) => pairs(session, boat, row, keep));
    if (!kept.length) return [];
    return [{ boat: boat.id, jumps: kept.map(({ jump }) => jump), heel20: kept.map(({ heel }) => heel) }];
  });
}

function pairs(session: Session, boat: Boat, row: JoltRow, keep: (jump: Jump, boat: Boat) => object | null) {
  const { start, first } = session;
  return row.jumps.flatMap((jump, i) => {
    const heel = row.heel20[i]!;
    const outside =
      start + heel.t0_ms < (boat.from ?? first) || start + jump.t1_ms > (boat.to ?? session.end);
    const kept = outside ? null : keep(jump, boat);
    if (!kept) return [];
    return [
      {
        jump: { ...kept, t0_ms: start + jump.t0_ms, t1_ms: start + jump.t1_ms },
        heel: { ...heel, t0_ms: start + heel.t0_ms },
      },
    ];
  });
}
