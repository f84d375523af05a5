import type { Span } from '#base/span';
import { bearing } from '#race/sim/angles';
import { classOf } from '#race/sim/classes';
import { dailySeed, dayKey } from '#race/sim/daily';
import { KN } from '#race/sim/physics';
import type { BoatClass, Course, RaceOptions, RecordedPose, Spawn, WaterMap } from '#race/sim/types';
import { classWater } from '#race/sim/watermap';
import { makeWind } from '#race/sim/wind';
import type { Tracks } from '#session/tracks';
import { CarriedMarks } from './course/carried';
import { courseFromSession, freeCourse } from './course/laid';
import { type HeldMark, type Places, placeMarks } from './course/points';
import { spawnBeside } from './course/spawn';
import { KeyedError } from './failure';
import { type RecordingClock, recordedBoats } from './fleet/boats';
import { readDetail } from './fleet/detail';
import { fleetPoses, poseAt } from './fleet/poses';
import type { SessionOverview } from './overview';
import { type RecordedResult, recordedResults } from './results';
import type { SessionData } from './session';
import { raceSpan, sailableMoment, sailSpan } from './span';
import { makeRecordedWind, type RecordedWind } from './wind/field';
import { readWind, type WindReadings } from './wind/read';
import { windAtMs } from './wind/series';

export interface RunWish {
  /** Race the recorded race, from its own gun. */
  race: boolean;
  /** When a free sail starts, epoch ms; when most boats were sailing for none. */
  at?: number | null;
  /** The venue's water. */
  map: WaterMap;
  /** The player's boat; the fleet's own class for none. */
  clsId?: string | null;
}

/** One sail among a session's boats. Race time t shows the recording at `t0Ms` + 1000 t. */
export interface SessionRun extends RecordingClock {
  mode: 'race' | 'free';
  /** What the race is made from; the player's own choices come on top. */
  options: RaceOptions & Required<Pick<RaceOptions, 'course' | 'recorded' | 'spawn'>>;
  tracks: Tracks;
  /** The recorded gun; null in a free sail. */
  gunMs: number | null;
  /** The comparison counts from this moment of the recording. */
  startMs: number;
  /** The race time at which the recording ends. */
  endT: number;
  /** Why it is no race though one was wanted: a key of the game's texts. */
  note: 'sessRaceNoCourse' | null;
  /** Null where nothing was recorded: the race sails in the game's own wind. */
  wind: RecordedWind | null;
  windNote: WindReadings['note'];
  windSource: string;
  /** The wind at race time 0, in whole knots and degrees. */
  windLine: { kn: number; dir: number } | null;
  /** The recorded boats on this course, best first; null in a free sail. */
  results: RecordedResult[] | null;
  marks: CarriedMarks;
}

const SEQ = 60;
/** Less of a recording is not worth a start, ms. */
const SHORTEST_MS = 30_000;
/** A boat is taken to sail so far off the wind where nothing tells the wind, degrees. */
const USUAL_TWA = 45;

/** Reads what one sail needs and lays it out. Fails with a `KeyedError`. */
export async function prepareRun(
  session: SessionData,
  { tracks, busiest }: Pick<SessionOverview, 'tracks' | 'busiest'>,
  { race, at, map, clsId }: RunWish,
): Promise<SessionRun> {
  const { meta, setup, split, entry } = session;
  const cls = classOf(clsId ?? session.cls);
  const seed = dailySeed(dayKey(new Date(meta.start)), session.id);
  const gunMs = race ? setup.gunMs : null;
  const startMs = gunMs === null ? sailableMoment(at ?? busiest ?? meta.start, meta) : gunMs - SEQ * 1000;
  const span = gunMs === null ? sailSpan(startMs, meta) : raceSpan(gunMs, meta);
  if (span[1] - span[0] <= SHORTEST_MS) throw new KeyedError('sessNoPos');
  const [readings] = await Promise.all([
    readWind(session.api, session.center, span),
    readDetail(session.api, tracks, span),
  ]);

  const fleet = split.fleet.map(({ id }) => id);
  const poses = fleetPoses(tracks, fleet, startMs);
  const placesAt = (ms: number): Places => ({
    toXZ: tracks.proj.toXZ,
    boatAt: (id) => poseAt(tracks.fine.get(id), ms),
  });
  const laid =
    gunMs === null ? null : layRace(session, cls, placesAt(gunMs), windAtMs(readings.series, gunMs)?.twd);
  const t0Ms = laid && gunMs !== null ? gunMs : startMs;
  const twd = windAtMs(readings.series, t0Ms)?.twd ?? laid?.twd ?? (poses[0]?.hdg ?? USUAL_TWA) - USUAL_TWA;

  const spawn = spawnFor(poses, laid, { twd, length: cls.length, isWater: classWater(map, cls) });
  const course =
    laid ?? freeCourse(spawn, [...placeMarks(setup.course, placesAt(startMs)).values()], { twd, cls });
  const marks = new CarriedMarks(course, tracks, laid ? t0Ms : Number.NEGATIVE_INFINITY);
  const results = laid && raceOf(laid, tracks, fleet, span, t0Ms, marks);
  marks.place(t0Ms);

  const wind = readings.series.length ? makeRecordedWind(readings.series, { seed, t0Ms }) : null;
  const run: SessionRun = {
    mode: laid ? 'race' : 'free',
    tracks,
    t0Ms,
    gunMs: laid && gunMs,
    startMs,
    endT: (span[1] - t0Ms) / 1000,
    note: race && !laid ? 'sessRaceNoCourse' : null,
    wind,
    windNote: readings.note,
    windSource: readings.source,
    windLine: wind && { kn: Math.round(wind.tws0 / KN), dir: Math.round(wind.twd0) % 360 },
    results,
    marks,
    options: {
      venue: entry.id,
      map,
      cls: cls.id,
      seed,
      seq: SEQ,
      mode: laid ? 'race' : 'free',
      nAI: 0,
      course,
      spawn,
      wind: wind ?? makeWind(seed, { twd }),
      recorded: [],
    },
  };
  const buoys = Object.values<HeldMark>(course.marks).flatMap(
    ({ id, boat }) => (id !== 'boat' && boat) || [],
  );
  run.options.recorded = recordedBoats(split, tracks, run, new Set(buoys));
  return run;
}

/** Where no wind was recorded, the first leg is taken to be the beat that it mostly is. */
function layRace(
  { setup }: SessionData,
  cls: BoatClass,
  places: Places,
  twd: number | undefined,
): Course | null {
  const lay = (from: number) => courseFromSession(setup, { ...places, twd: from, cls });
  if (twd !== undefined) return lay(twd);
  const course = lay(0);
  return course && lay(bearing(...course.u));
}

/** Beside the fleet; at the start line of a race that nobody has a position of yet. */
function spawnFor(
  poses: RecordedPose[],
  laid: Course | null,
  wish: Parameters<typeof spawnBeside>[1],
): Spawn {
  const line = laid && { ...laid.origin, hdg: null, heel: 0, pitch: 0, sog: 0 };
  const beside = poses.length || !line ? poses : [line];
  if (!beside.length) throw new KeyedError('sessNoPos');
  const spawn = spawnBeside(beside, wish);
  if (!spawn) throw new KeyedError('sessNoWater');
  return spawn;
}

function raceOf(
  course: Course,
  tracks: Tracks,
  ids: string[],
  [fromMs, toMs]: Span,
  gunMs: number,
  marks: CarriedMarks,
): RecordedResult[] {
  const placeMarksAt = (ms: number) => marks.place(ms);
  const results = recordedResults(course, tracks, { ids, fromMs, toMs, gunMs, placeMarks: placeMarksAt });
  marks.stayAfter(results);
  return results;
}
