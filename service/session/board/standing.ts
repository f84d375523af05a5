import { FIX_SPEED, FIX_TIME, type SailedRace } from '../../recording';
import { type Boat, firstAtOrAfter, type Session, shownBoats } from '../session';
import { apart, type LaidCourse, legsSailed, type Point, progressOf } from './course';

/** One boat at the moment of the board. Times are ms of the recording. */
export interface Standing {
  boat: Boat;
  name: string;
  race: SailedRace;
  /** Over the line at the gun, and back behind it since. */
  isBack: boolean;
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

/** Where a boat is: across a silence of its phone it glides to the next fix, as it does in the picture. */
function placeAt(boat: Boat, t: number, { projector }: LaidCourse): Point | null {
  const last = lastFix(boat, t);
  const from = boat.fixes[last];
  if (!from) return null;
  const to = boat.fixes[last + 1] ?? from;
  const share = to === from ? 0 : (t - from[FIX_TIME]) / (to[FIX_TIME] - from[FIX_TIME]);
  return projector.toXZ(from[2] + share * (to[2] - from[2]), from[1] + share * (to[1] - from[1]));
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
  const at = placeAt(boat, t, laid);
  const recent = Array.from({ length: CALM_S }, (_, s) => placeAt(boat, t - 1000 * s, laid))
    .filter((place) => place !== null)
    .map((place) => progressOf(laid, done, place));
  const next = laid.legs[done];
  return {
    boat,
    name: nameOf(session, boat),
    race,
    isBack: known(race.ocs?.back_ms),
    status: statusOf(),
    done,
    at,
    speed: boat.fixes[lastFix(boat, t)]?.[FIX_SPEED] ?? 0,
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
  if (one.status !== 'racing') return one.boat.index - other.boat.index;
  return other.done - one.done || other.progress - one.progress || roundedAt(one) - roundedAt(other);
}

function roundedAt({ race, done }: Standing): number {
  return race.rounded_ms[done - 1] ?? 0;
}
