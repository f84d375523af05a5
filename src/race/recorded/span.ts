import { clamp } from '#base/numbers';
import type { Span } from '#base/span';

type Session = { start: number; end: number };

const MINUTE_MS = 60_000;

const RACE = { before: 2 * MINUTE_MS, after: 45 * MINUTE_MS };
const SAIL = { before: MINUTE_MS / 2, after: 30 * MINUTE_MS };

/** What a race from its gun takes of the recording. */
export function raceSpan(gunMs: number, session: Session): Span {
  return within([gunMs - RACE.before, gunMs + RACE.after], session);
}

/** What a sail from a moment takes of it. */
export function sailSpan(ms: number, session: Session): Span {
  return within([ms - SAIL.before, ms + SAIL.after], session);
}

/** A moment with some sailing after it: at the latest a minute before the end. */
export function sailableMoment(ms: number, { start, end }: Session): number {
  return clamp(Math.round(ms), start, Math.max(start, end - MINUTE_MS));
}

function within([from, to]: Span, { start, end }: Session): Span {
  return [Math.floor(Math.max(start, from)), Math.ceil(Math.min(end, to))];
}
