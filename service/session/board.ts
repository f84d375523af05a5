/*
 * Builds one snapshot of a session for a moment the caller picks, from the recording alone and
 * with nothing kept between calls. The moment is turned into a time of the recording, and the wind
 * at that time decides how the course is laid out. A training or a phones-only session gets the
 * common part and its crews. A race has its fleet ranked once, and that one ranking feeds the
 * rows, the crossings, the ladder and the events, so they agree with each other.
 */
import { queryNumber } from '../fields';
import type { Call } from '../router';
import { awayFromLine, type LaidCourse, layOut } from './board/course';
import { eventsOf } from './board/events';
import { rowsOf } from './board/row';
import { lastFix, nameOf, type Standing, standings } from './board/standing';
import { overEarly, startLadder } from './board/start';
import { type Session, shownBoats } from './session';
import { stationWind } from './weather';

/** From the gun on the race is starting for so long, ms. */
const STARTING_MS = 30_000;
/** A boat on its last leg comes in so long before its finish, seconds; one that hardly moves, m/s, doesn't. */
const APPROACH = { seconds: 12, least: 0.3 };

/** GET /board: the race as it stands at a moment; of a training, who is on the water. */
export function board(session: Session, { query }: Call): unknown {
  const { entry, recording, start, first, end, now } = session;
  // A moment past the end is cut to the end and one before the first is raised to it, so no reader
  // can look ahead of the session.
  const at = Math.max(first, Math.min(queryNumber(query, 'at', { fallback: now }), end));
  // The gun, the fixes and the roundings are all counted from the session's start, so the work
  // below is done in t, and start is added back to whatever is sent.
  const t = at - start;
  const wind = stationWind(session, t, ...recording.center);
  const common = {
    t_ms: at,
    twd: wind?.twd ?? null,
    wind: wind && { twd: wind.twd, mps: wind.mps },
    session: { name: entry.name ?? '' },
    others: othersOf(session, t),
  };
  // An empty object rather than nulls: for phones the keys lines and course are missing from the
  // answer altogether, while a training with marks still has them.
  const course = entry.phones ? {} : courseOf(session);
  const training = Boolean(entry.training || entry.phones);
  if (training)
    return { training, board: { ...common, ...course, phase: 'idle', boats: crewsOf(session, t) } };
  const laid = layOut(recording, wind?.twd ?? null);
  return { training, board: { ...common, ...course, ...raceOf(session, laid, t) } };
}

function raceOf(session: Session, laid: LaidCourse, t: number) {
  const { start, live, recording } = session;
  const { gun_ms, seq_min } = recording.race;
  const fleet = standings(session, laid, t);
  const finished = fleet.filter(({ status }) => status === 'finished');
  // At least one finisher is needed, as every() is true of an empty fleet and no boat is racing
  // before the gun either. Boats that retired or never started don't hold the end up.
  const isOver = finished.length > 0 && fleet.every(({ status }) => status !== 'racing');
  return {
    phase: phaseOf(t, isOver, recording.race),
    all_finished: isOver,
    confirmed: isOver && !live,
    gun_ms: start + gun_ms,
    race: {
      state: t >= gun_ms ? 'started' : t >= gun_ms - seq_min * 60_000 ? 'sequence' : 'planned',
      start_at_ms: start + gun_ms,
    },
    boats: rowsOf(session, laid, fleet),
    finish: {
      crossings: finished.map(({ race }) => ({ t_ms: start + race.finish!.at_ms })),
      approach: fleet.filter((one) => isComingIn(one, laid)).map(({ boat }) => boat.id),
    },
    ladder: startLadder(session, laid, fleet, t),
    start: { ocs: overEarly(fleet) },
    events: eventsOf(session, laid, fleet),
  };
}

function phaseOf(t: number, isOver: boolean, { gun_ms, seq_min }: Session['recording']['race']): string {
  // With the gun at 600 000 and a sequence of 5 minutes it is idle until 300 000, prestart until
  // 600 000 and start until 630 000. The order matters: those first 30 seconds are called start
  // even if the race is already over.
  if (t < gun_ms - seq_min * 60_000) return 'idle';
  if (t < gun_ms) return 'prestart';
  if (t < gun_ms + STARTING_MS) return 'start';
  return isOver ? 'finished' : 'racing';
}

function isComingIn({ status, done, at, speed }: Standing, laid: LaidCourse): boolean {
  if (status !== 'racing' || done !== laid.legs.length - 1 || !at) return false;
  // At 3 m/s a boat is coming in from 36 m off the line. One drifting at 0.2 m/s is left out even
  // when it is 2 m away.
  return speed > APPROACH.least && awayFromLine(laid, at) < APPROACH.seconds * speed;
}

/** Where the marks and the line lay at the gun. */
function courseOf({ recording }: Session) {
  const { line, course } = recording;
  return {
    lines: {
      start: { aLat: line.a.lat, aLon: line.a.lon, bLat: line.b.lat, bLon: line.b.lon },
      finish_same: true,
    },
    course: {
      marks: course.marks.map(({ id, name, lat, lon }) => ({ id, name, lat, lon })),
      entries: course.sequence.slice(0, -1).map((id) => ({ id })),
    },
  };
}

/** Phones that are on the water for the race without being in it. */
function othersOf(session: Session, t: number) {
  return shownBoats(session).flatMap((boat) => {
    const { role } = boat.recorded;
    // Before the first fix the index is -1, which gives undefined, and the phone is skipped below.
    // The position is that of the newest fix, without the glide that ranked boats get.
    const fix = boat.fixes[lastFix(boat, t)];
    if (!fix || (role !== 'committee' && role !== 'buoy')) return [];
    return [{ boat_id: boat.id, name: nameOf(session, boat), role, lat: fix[2], lon: fix[1] }];
  });
}

function crewsOf(session: Session, t: number) {
  return shownBoats(session)
    .filter((boat) => boat.recorded.role === 'sailor' && lastFix(boat, t) >= 0)
    .map((boat) => ({ boat_id: boat.id, name: nameOf(session, boat), status: 'sailing' }));
}
