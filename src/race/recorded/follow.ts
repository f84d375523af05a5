import type { Race } from '#race/sim/race';
import type { RaceBoat } from '#race/sim/types';
import type { RecordedResult } from './results';
import type { SessionRun } from './run';

/**
 * Keeps a race in step with its recording; called once a frame, after the race has stepped. Marks go where
 * they were then, and a boat that passed one in a hole of its recording goes on to its next leg.
 */
export function followRecording({ t0Ms, marks, results }: SessionRun, race: Race): void {
  marks.place(t0Ms + race.t * 1000);
  if (!results) return;
  for (const result of results) {
    for (const boat of race.boats) if (boat.rec?.boatId === result.id) passOn(race, boat, result);
  }
}

function passOn(race: Race, boat: RaceBoat, { splits, started, finished }: RecordedResult): void {
  const { p } = boat;
  let leg = p.leg;
  while (leg < splits.length && splits[leg]! <= race.t) leg++;
  if (leg === p.leg) return;
  Object.assign(p, { leg, started, gunSeen: true, ocs: false, sweep: 0, wrong: false });
  p.splits = splits.slice(0, leg);
  if (finished === null || finished > race.t) return;
  p.finished = finished;
  boat.finishTime = finished;
  race.emit('finished', boat);
}
