import type { Span } from '#base/span';
import { bearing } from '#race/sim/angles';
import { classOf } from '#race/sim/classes';
import { dailySeed, dayKey } from '#race/sim/daily';
import { KN } from '#race/sim/physics';
import type { BoatClass, Course, RaceOptions, RecordedPose, Spawn, WaterMap } from '#race/sim/types';
import { classWater } from '#race/sim/watermap';
import { makeWind } from '#race/sim/wind';
import type { Tracks } from '#session/tracks';
import { t } from '#texts/strings';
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
  /** The recorded race, from its own gun; else a free sail. */
  race: boolean;
  /** When a free sail starts, epoch ms; for none, when most boats were sailing. */
  at?: number | null;
  /** The venue's water. */
  map: WaterMap;
  /** The player's boat; for none, what the fleet sails. */
  clsId?: string | null;
}

/** One sail among a session's boats. Race time t shows the recording at `t0Ms` + 1000 t. */
export interface SessionRun extends RecordingClock {
  /** What to make the race from; the player's own choices come on top. */
  options: RaceOptions & Required<Pick<RaceOptions, 'mode' | 'course' | 'recorded' | 'spawn' | 'wind'>>;
  tracks: Tracks;
  /** The comparison counts from this moment of the recording. */
  startMs: number;
  /** The race time at which the recording ends. */
  endT: number;
  /** Null where nothing was recorded: the race sails in the game's own. */
  wind: RecordedWind | null;
  /** The course's marks that recorded boats carry; `followRecording` moves them. */
  marks: CarriedMarks;
  /** The recorded boats on this course, best first; null in a free sail. */
  results: RecordedResult[] | null;
  /** To be told to the player: what wind it is, and why there is no race though one was wanted. */
  windText: string;
  note: string;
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
  const { id, api, meta, setup, split, center, entry } = session;
  const gunMs = race ? setup.gunMs : null;
  const startMs = gunMs === null ? sailableMoment(at ?? busiest ?? meta.start, meta) : gunMs - SEQ * 1000;
  const span = gunMs === null ? sailSpan(startMs, meta) : raceSpan(gunMs, meta);
  if (span[1] - span[0] <= SHORTEST_MS) throw new KeyedError('sessNoPos');
  const [readings] = await Promise.all([readWind(api, center, span), readDetail(api, tracks, span)]);
  const { series } = readings;

  const cls = classOf(clsId ?? session.cls);
  const fleet = split.fleet.map((row) => row.id);
  const poses = fleetPoses(tracks, fleet, startMs);
  const laid =
    gunMs === null ? null : layRace(session, cls, placesAt(tracks, gunMs), windAtMs(series, gunMs)?.twd);
  const t0Ms = laid && gunMs !== null ? gunMs : startMs;
  const twd = windAtMs(series, t0Ms)?.twd ?? laid?.twd ?? (poses[0]?.hdg ?? USUAL_TWA) - USUAL_TWA;
  const spawn = spawnFor(poses, laid, { twd, length: cls.length, isWater: classWater(map, cls) });
  const course = laid ?? freeCourse(spawn, placeMarks(setup.course, placesAt(tracks, startMs)), { twd, cls });
  const marks = new CarriedMarks(course, tracks, laid ? t0Ms : Number.NEGATIVE_INFINITY);
  const results = laid && recordedResults(laid, tracks, { ids: fleet, gunMs: t0Ms, toMs: span[1], marks });
  if (results) marks.stayAfter(results);
  marks.place(t0Ms);

  const seed = dailySeed(dayKey(new Date(meta.start)), id);
  const wind = series.length ? makeRecordedWind(series, { seed, t0Ms }) : null;
  const options: SessionRun['options'] = {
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
  };
  const run: SessionRun = {
    options,
    tracks,
    t0Ms,
    startMs,
    endT: endOf(span, t0Ms),
    wind,
    marks,
    results,
    windText: windText(readings, wind),
    note: race && !laid ? t('sessRaceNoCourse') : '',
  };
  options.recorded = recordedBoats(split, tracks, run, buoysOf(course));
  return run;
}

/** The race time at which the data ends. */
export function endOf([, to]: Span, t0Ms: number): number {
  return (to - t0Ms) / 1000;
}

function placesAt({ proj, fine }: Tracks, ms: number): Places {
  return { toXZ: proj.toXZ, boatAt: (boat) => poseAt(fine.get(boat), ms) };
}

/**
 * Where no wind was recorded, it is taken to blow square to the start line, from the first mark's side: most
 * first legs are beats.
 */
function layRace({ setup }: SessionData, cls: BoatClass, places: Places, twd?: number): Course | null {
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

/**
 * The recorded buoys that the race draws as marks; a committee boat at its end of the line is still drawn as a
 * boat.
 */
function buoysOf({ marks }: Course): Set<string> {
  return new Set(
    Object.values<HeldMark>(marks).flatMap(({ id, boat }) => (boat && id !== 'boat' ? boat : [])),
  );
}

function windText({ note, source }: WindReadings, wind: RecordedWind | null): string {
  if (!wind || note !== 'sessWindRec') return t(note);
  const told = t(note, { kn: Math.round(wind.tws0 / KN), dir: Math.round(wind.twd0) % 360 });
  return source ? `${told} · ${source}` : told;
}
