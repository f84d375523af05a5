import { FIX_SPEED, type SailedRace } from '../../recording';
import { type Boat, firstAtOrAfter, type Session, shownBoats } from '../session';
import { apart, type LaidCourse, legsSailed, type Point, progressOf } from './course';

/** One boat at the moment of the board. Times are ms of the recording. */
export interface Standing {
  boat: Boat;
  name: string;
  race: SailedRace;
  status: 'prestart' | 'not_started' | 'racing' | 'finished' | 'retired';
  /** Legs behind it. */
  done: number;
  /** Null before its phone's first fix. */
  at: Point | null;
  /** m/s */
  speed: number;
  progress: number;
  /** To the next mark; null without one. */
  toNext: number | null;
}

/** Over so many seconds a boat's progress is averaged, or neighbours would change places with every wave. */
const CALM_S = 5;

/** The boats of the race in their places: finished ones by their official times, the others by their way. */
export function standings(session: Session, laid: LaidCourse, t: number): Standing[] {
  const { boats } = session.recording.race;
  return shownBoats(session)
    .flatMap((boat) => {
      const race = boats[boat.recorded.boat_id];
      return race ? [standingOf(session, laid, boat, race, t)] : [];
    })
    .sort(byPlace);
}

/** The place of a boat's newest fix up to a moment; -1 before its first. */
export function lastFix({ fixes }: Boat, t: number): number {
  return firstAtOrAfter(fixes, t + 1) - 1;
}

/** What this reader may call a boat. */
export function nameOf({ madeUpNames }: Session, { id, recorded }: Boat): string {
  const { display_name, boat_name, sail_number } = recorded.row;
  return String((!madeUpNames && (display_name || boat_name || sail_number)) || id);
}

function standingOf(session: Session, laid: LaidCourse, boat: Boat, race: SailedRace, t: number): Standing {
  const { gun_ms } = session.recording.race;
  const left = boat.to === null ? Number.POSITIVE_INFINITY : boat.to - session.start;
  const known = (moment: number | null | undefined) => moment != null && moment <= Math.min(t, left);
  const done = known(race.finish?.at_ms) ? laid.legs.length : race.rounded_ms.filter(known).length;
  const last = lastFix(boat, t);
  const place = ([, lon, lat]: Boat['fixes'][number]) => laid.projector.toXZ(lat, lon);
  const newest = boat.fixes[last];
  const at = newest ? place(newest) : null;
  const recent = boat.fixes
    .slice(Math.max(0, last - CALM_S + 1), last + 1)
    .map((fix) => progressOf(laid, done, place(fix)));
  const next = laid.legs[done];
  return {
    boat,
    name: nameOf(session, boat),
    race,
    status: statusOf(),
    done,
    at,
    speed: newest?.[FIX_SPEED] ?? 0,
    progress: at ? recent.reduce((sum, metres) => sum + metres, 0) / recent.length : legsSailed(laid, done),
    toNext: next && at ? apart(at, next.target) : null,
  };

  function statusOf(): Standing['status'] {
    if (t < gun_ms) return 'prestart';
    if (known(race.finish?.at_ms)) return 'finished';
    if (t > left) return 'retired';
    return known(race.started_ms) ? 'racing' : 'not_started';
  }
}

const ORDER: Record<Standing['status'], number> = {
  finished: 0,
  racing: 1,
  not_started: 2,
  prestart: 2,
  retired: 3,
};

function byPlace(one: Standing, other: Standing): number {
  if (one.status !== other.status) return ORDER[one.status] - ORDER[other.status];
  if (one.status === 'finished') return one.race.finish!.elapsed_ms - other.race.finish!.elapsed_ms;
  return one.status === 'racing' ? other.progress - one.progress : one.boat.index - other.boat.index;
}
