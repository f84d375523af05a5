const LONG_AGO = -1e9;

export type Side = 1 | -1;

/** What the guide remembers between two answers. Times are race seconds; +1 is the starboard tack or gybe. */
export interface GuideState {
  leg: number;
  /** The tack chosen for a beat and the gybe for broad reaching; 0 for none yet. */
  side: Side | 0;
  gside: Side | 0;
  /** The last target could be sailed to directly. */
  fetch: boolean;
  /** When `side` or `gside` last changed. */
  flipT: number;
  /** Until when the guide calls for the tack or gybe. */
  tackUntil: number;
  gybeUntil: number;
  /** Since when the boat sails on the other side than the chosen one. */
  offSince: number | null;
  /** Before the start: on the way to the line, to this place across the course. */
  goLine: boolean;
  lineAc: number | null;
  /** Before the start: told to slow down. */
  slow: boolean;
  /** Before the start: there is time to reach the free end of the line; null while nobody has looked. */
  toFreeEnd: boolean | null;
  /** The last heading, to change as little as needed when keeping clear. */
  said: number | null;
}

export function makeGuide(): GuideState {
  return {
    leg: -1,
    side: 0,
    gside: 0,
    fetch: false,
    flipT: LONG_AGO,
    tackUntil: LONG_AGO,
    gybeUntil: LONG_AGO,
    offSince: null,
    goLine: false,
    lineAc: null,
    slow: false,
    toFreeEnd: null,
    said: null,
  };
}

/** Begins afresh for another leg, or when the clock has gone back to a new start. */
export function followRace(state: GuideState, leg: number, t: number): void {
  if (state.leg === leg && state.flipT <= t) return;
  // The tack that crosses the start line goes on.
  const side = leg === 1 ? state.side : 0;
  Object.assign(state, makeGuide(), { leg, side });
}
