/*
 * Derives the race's events afresh from the ranked standings instead of logging them. The
 * standings hold only what had happened by the board's moment, so an earlier moment gives a
 * shorter list. Finishers take their place from their index, so the standings must come in ranked
 * order.
 */
import type { Session } from '../session';
import type { LaidCourse } from './course';
import { splitsOf } from './row';
import type { Standing } from './standing';
import { overEarly } from './start';

/** What has happened in the race so far, in time order. */
export function eventsOf(session: Session, laid: LaidCourse, standings: readonly Standing[]) {
  return [
    ...start(session, standings),
    ...firstRoundings(session, laid, standings),
    ...standings.flatMap(({ boat, name, status, race }, i) =>
      status === 'finished'
        ? [{ kind: 'finish', t_ms: session.start + race.finish!.at_ms, boat: boat.id, name, place: i + 1 }]
        : [],
    ),
  ].sort((a, b) => a.t_ms - b.t_ms);
}

function start({ start, recording }: Session, standings: readonly Standing[]) {
  const boats = overEarly(standings);
  const gun = start + recording.race.gun_ms;
  const ocs = boats.length ? [{ kind: 'ocs', t_ms: gun, boats }] : [];
  // The filter makes a new array, so this sort leaves the order of the standings alone. A boat
  // that was early at the gun can't have the best start, even if it went back.
  const best = standings
    .filter(({ status, race }) => !race.ocs && (status === 'racing' || status === 'finished'))
    .sort((a, b) => a.race.started_ms! - b.race.started_ms!)[0];
  if (!best) return ocs;
  const { boat, name, race } = best;
  return [...ocs, { kind: 'best_start', t_ms: start + race.started_ms!, boat: boat.id, name }];
}

function firstRoundings(session: Session, laid: LaidCourse, standings: readonly Standing[]) {
  const firsts = new Map<string, { standing: Standing; split: ReturnType<typeof splitsOf>[number] }>();
  for (const standing of standings) {
    for (const split of splitsOf(session, laid, standing)) {
      // The lap is part of the key, so a mark that is rounded twice gives two events. On equal
      // times the better placed boat keeps it.
      const key = `${split.mark} ${split.lap}`;
      const first = firsts.get(key);
      if (!first || split.t_ms < first.split.t_ms) firsts.set(key, { standing, split });
    }
  }
  const { marks } = session.recording.course;
  return [...firsts.values()].map(({ standing: { boat, name }, split }) => ({
    kind: 'round_first',
    ...split,
    mark_name: marks.find(({ id }) => id === split.mark)!.name,
    boat: boat.id,
    name,
  }));
}
