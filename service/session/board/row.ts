/*
 * Turns ranked standings into the plain rows that are sent, with the numbers rounded on the way
 * out. The order of the standings is taken as given: it makes the ranks, the leader and the
 * winner. The splits made here also feed the events, and the rounding helpers the start ladder.
 */
import { speedFactor } from '#base/units';
import type { Session } from '../session';
import type { LaidCourse } from './course';
import type { Standing } from './standing';

const KNOTS = speedFactor('kn');

/** The ranked boats as they are sent. */
export function rowsOf(session: Session, laid: LaidCourse, standings: readonly Standing[]): unknown[] {
  // The first racing boat leads and the first finished one has won, because the list is sorted.
  // Racing boats get a gap in metres to the one, finished boats a gap in seconds to the other.
  const leader = standings.find(({ status }) => status === 'racing');
  const winner = standings.find(({ status }) => status === 'finished');
  return standings.map((standing, i) => {
    const { boat, name, status, done, speed, progress, toNext, race, isBack } = standing;
    const isRacing = status === 'racing';
    return {
      boat_id: boat.id,
      name,
      rank: i + 1,
      status,
      leg: Math.min(done + 1, laid.legs.length),
      legs: laid.legs.length,
      next: status === 'finished' ? null : nextOf(laid, done),
      dist_next_m: toNext === null ? null : Math.round(toNext),
      progress_m: isRacing ? Math.round(progress) : null,
      gap_m: isRacing && leader ? Math.round(leader.progress - progress) : null,
      sog_kn: knots(speed),
      ...(race.ocs && status !== 'prestart' ? { ocs: true, ocs_cleared: isBack } : {}),
      ...(status === 'finished' && winner
        ? {
            finish: { t_ms: session.start + race.finish!.at_ms, elapsed_s: race.finish!.elapsed_ms / 1000 },
            gap_s: tenths((race.finish!.elapsed_ms - winner.race.finish!.elapsed_ms) / 1000),
          }
        : {}),
      splits: splitsOf(session, laid, standing),
    };
  });
}

/** One for each mark that the boat has rounded. */
export function splitsOf({ start }: Session, { legs }: LaidCourse, { race, done }: Standing) {
  // Roundings and legs share an index. Cutting at done keeps out roundings later than the board's
  // moment, and a leg to the line has no mark and so no split.
  return race.rounded_ms.slice(0, done).flatMap((at, leg) => {
    const mark = legs[leg]!.to;
    if (!mark) return [];
    return [{ mark: mark.id, lap: lapOf(legs, leg), t_ms: start + at }];
  });
}

function lapOf(legs: LaidCourse['legs'], leg: number): number {
  // Counts the legs so far that lead to this same mark object. For legs to A, B, A, B and the
  // line, index 2 finds A twice, so it is lap 2.
  return legs.slice(0, leg + 1).filter(({ to }) => to === legs[leg]!.to).length;
}

function nextOf({ legs }: LaidCourse, done: number) {
  const mark = legs[done]?.to;
  return mark ? { id: mark.id, name: mark.name } : { id: 'finish', name: 'Finish' };
}

export function knots(mps: number): number {
  return tenths(mps * KNOTS);
}

export function tenths(value: number): number {
  return Math.round(value * 10) / 10;
}
