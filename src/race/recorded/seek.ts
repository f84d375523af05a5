import type { Span } from '#base/span';
import { classOf } from '#race/sim/classes';
import type { Race } from '#race/sim/race';
import type { Spawn } from '#race/sim/types';
import { classWater } from '#race/sim/watermap';
import { spawnBeside } from './course/spawn';
import { KeyedError } from './failure';
import { readDetail } from './fleet/detail';
import { fleetPoses } from './fleet/poses';
import { endOf, type SessionRun } from './run';
import type { SessionData } from './session';
import { sailableMoment, sailSpan } from './span';
import { seekWind } from './wind/field';
import { readWind } from './wind/read';
import { addReadings, type RecordedWindPoint, windAtMs } from './wind/series';

/** Everything that a free sail needs to go on at another moment of the recording. */
export interface Jump {
  /** The moment itself, epoch ms. */
  ms: number;
  /** What is read around it. */
  span: Span;
  /** Beside the fleet there; null where there is no open water: the player stays. */
  spawn: Spawn | null;
  readings: RecordedWindPoint[];
}

/** Reads a moment of the recording; the sail goes on as it is until it lands there. Fails with a `KeyedError`. */
export async function seekRun(session: SessionData, run: SessionRun, wanted: number): Promise<Jump> {
  const { meta, api, center, split } = session;
  const { tracks, wind, options } = run;
  const ms = sailableMoment(wanted, meta);
  const span = sailSpan(ms, meta);
  const [readings] = await Promise.all([
    wind ? readWind(api, center, span).then(({ series }) => series) : [],
    readDetail(api, tracks, span),
  ]);
  const ids = split.fleet.map(({ id }) => id);
  const poses = fleetPoses(tracks, ids, ms);
  if (!poses.length) throw new KeyedError('sessNoPos');
  const cls = classOf(options.cls);
  const known = windAtMs(readings.length || !wind ? readings : wind.series, ms);
  const spawn = spawnBeside(poses, {
    twd: known?.twd ?? options.wind.twd0,
    length: cls.length,
    isWater: classWater(options.map, cls),
  });
  return { ms, span, spawn, readings };
}

/** Puts the race there at once: its clock goes on, and shows the recording at the jump's very moment. */
export function land(run: SessionRun, { ms, span, spawn, readings }: Jump, race: Race): void {
  run.t0Ms = ms - race.t * 1000;
  run.startMs = ms;
  run.endT = endOf(span, run.t0Ms);
  run.marks.place(ms);
  if (run.wind) {
    addReadings(run.wind.series, readings);
    seekWind(run.wind, run.t0Ms, ms);
  }
  if (spawn) race.reseat(spawn);
  for (const boat of race.boats) if (boat.kind === 'rec') race.poseRec(boat);
}
