import type { LineEnd } from '../recording';
import { idFor, type Session } from './session';

/** GET /course: the marks and the order in which they are rounded; none where phones just went sailing. */
export function course(session: Session): unknown {
  if (session.entry.phones) return { course: null };
  const { marks, ...rest } = session.recording.course;
  return {
    course: { ...rest, marks: marks.map((mark) => ({ ...mark, boat_id: idFor(session, mark.boat_id) })) },
  };
}

/** GET /race-line: where the start line lay at the gun. */
export function raceLine({ entry, recording: { line } }: Session): unknown {
  if (entry.phones) return { line: null };
  return { line: { aLat: line.a.lat, aLon: line.a.lon, bLat: line.b.lat, bLon: line.b.lon } };
}

/** GET /gates: the same line, held by the boats at its ends; it is the finish too. */
export function gates(session: Session): unknown {
  if (session.entry.phones) return { gates: null, implicit: false };
  const end = ({ boat, ...place }: LineEnd) => ({ boat: idFor(session, boat), ...place });
  const { a, b } = session.recording.line;
  return { gates: { start: { a: end(a), b: end(b) }, finish: 'same' }, implicit: false };
}

/** GET /race: the start sequence and its gun, once it has gone. */
export function race({ entry, recording, start, now }: Session): unknown {
  if (entry.phones) return { race: null };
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
