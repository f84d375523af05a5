import type { Session } from '../session';
import { behindLine, type LaidCourse } from './course';
import { knots, tenths } from './row';
import { type Standing, standings } from './standing';

/** Metres from the line on which a boat is on it. */
const ON_LINE = 1;
/** The ladder stands from the sequence's beginning to so long after the gun, ms. */
const AFTER_GUN_MS = 60_000;

/** How the boats lie to the start line, or lay to it at the gun once that has gone; null when there is no start. */
export function startLadder(session: Session, laid: LaidCourse, now: readonly Standing[], t: number) {
  const { gun_ms, seq_min } = session.recording.race;
  if (t < gun_ms - seq_min * 60_000 || t > gun_ms + AFTER_GUN_MS) return null;
  const early = overEarly(now);
  const places = t > gun_ms ? standings(session, laid, gun_ms) : now;
  return {
    gun_ms: session.start + gun_ms,
    rows: places.flatMap(({ boat, name, at, speed }) => {
      if (!at) return [];
      const metres = behindLine(laid, at);
      return [
        {
          boat_id: boat.id,
          name,
          dist_m: tenths(metres),
          over: t < gun_ms ? metres < 0 : early.includes(boat.id),
          on_line: Math.abs(metres) < ON_LINE,
          sog_kn: knots(speed),
        },
      ];
    }),
  };
}

/** Ids of the boats over the line at the gun, once it has gone. */
export function overEarly(now: readonly Standing[]): string[] {
  return now.filter(({ race, status }) => race.ocs && status !== 'prestart').map(({ boat }) => boat.id);
}
