import type { LineEnd } from './recording';
import { idFor, type Session } from './session';

/** GET /course: the marks and the order in which they are rounded. */
export function course(session: Session): unknown {
  const { marks, ...rest } = session.recording.course;
  return {
    course: { ...rest, marks: marks.map((mark) => ({ ...mark, boat_id: idFor(session, mark.boat_id) })) },
  };
}

/** GET /race-line: where the start line lay at the gun. */
export function raceLine({ recording: { line } }: Session): unknown {
  return { line: { aLat: line.a.lat, aLon: line.a.lon, bLat: line.b.lat, bLon: line.b.lon } };
}

/** GET /gates: the same line, held by the boats at its ends; it is the finish too. */
export function gates(session: Session): unknown {
  const end = ({ boat, ...place }: LineEnd) => ({ boat: idFor(session, boat), ...place });
  const { a, b } = session.recording.line;
  return { gates: { start: { a: end(a), b: end(b) }, finish: 'same' }, implicit: false };
}

/** GET /race: the start sequence and its gun, once it has gone. */
export function race({ recording, start, now }: Session): unknown {
  const { gun_ms, seq_min } = recording.race;
  const gun = start + gun_ms;
  return {
    race: {
      state: now < gun ? 'sequence' : 'started',
      start_at_ms: gun,
      ...(now < gun ? {} : { gun_ms: gun }),
      seq_min,
      horns: [],
      signals: [],
    },
  };
}
