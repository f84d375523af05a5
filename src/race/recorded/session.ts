import type { Span } from '#base/span';
import { tryAgain, WHILE_WAITING } from '#base/tryagain';
import type { ClassId } from '#race/sim/types';
import { type CourseRecord, type Gates, loadActivity, type RaceLine } from '#session/activity';
import { Api, ApiError, apiBase, setReplayClient } from '#session/api';
import { loadSessionMeta } from '#session/meta';
import { loadRoster } from '#session/roster';
import { Tracks } from '#session/tracks';
import { fleetCentre } from '#session/tracks/samples';
import type { Activity, Roster, SessionMeta, TrackWindow } from '#session/types';
import { t } from '#texts/strings';
import type { VenueEntry } from '#world/venue/files';
import { gunOf, type RaceRecord, type RaceSetup } from './course/setup';
import { KeyedError } from './failure';
import { fleetClass, publicName, type RosterSplit, splitRoster } from './fleet/roster';
import { knownVenues, placeOf } from './places';

/** A recorded session as the game knows it, good for any number of sails. */
export interface SessionData {
  id: string;
  api: Api;
  meta: SessionMeta;
  /** The fleet's names are those that may be shown. */
  roster: Roster;
  split: RosterSplit;
  overview: TrackWindow;
  activity: Activity | null;
  /** [lat, lon] of the fleet. */
  center: [number, number];
  entry: VenueEntry;
  setup: RaceSetup;
  /** What most of the fleet sails. */
  cls: ClassId;
}

const SESSION_ID = /^[\w-]{6,64}$/;

/**
 * A race is offered if its gun came at most `beforeStart` before the session, and is within `aboutGun` of the
 * moment asked for, ms.
 */
const RACE = { beforeStart: 600_000, aboutGun: 1_800_000 };

// The service gives whoever is not of the club made-up names when the game asks.
setReplayClient('race');

/** Fails with a `KeyedError`. `only`: the sailors wanted, by boat id; all of them for none. */
export async function loadSession(
  id: string,
  { only }: { only?: readonly string[] } = {},
): Promise<SessionData> {
  if (!SESSION_ID.test(id)) throw new KeyedError('sessNotFound');
  const api = new Api(apiBase(), id);
  const who = () => Promise.all([loadSessionMeta(api), loadRoster(api)]);
  const [meta, roster] = await tryAgain(who, WHILE_WAITING).catch(refuse);
  const split = splitRoster(roster, only);
  const { fleet } = split;
  if (!fleet.length) throw new KeyedError('sessNoBoats');
  fleet.forEach((row, i) => {
    row.name = publicName(row, i + 1, (n) => t('sessBoatN', { n }));
  });
  if (meta.end <= meta.start) throw new KeyedError('sessNoPos');

  const overview = await readOverview(api, meta);
  const center = fleetCentre(overview, new Set(fleet.map((row) => row.id)));
  if (!center) throw new KeyedError('sessNoPos');
  globalThis.TF?.setAutoHint(globalThis.TF.is12Place(...center));
  const venues = await knownVenues();
  if (!venues.length) throw new KeyedError('sessFail');
  const entry = placeOf(venues, center)?.venue;
  if (!entry) throw new KeyedError('sessFar');
  const [setup, activity] = await Promise.all([readSetup(api), loadActivity(api)]);
  return { id, api, meta, roster, split, overview, activity, center, entry, setup, cls: fleetClass(fleet) };
}

/** Whether the session's race can be sailed; `at`: a moment that the player asked for. */
export function raceable({ meta, setup }: Pick<SessionData, 'meta' | 'setup'>, at?: number | null): boolean {
  const { gunMs, course, line, gates } = setup;
  const [from, to]: Span = [meta.start - RACE.beforeStart, meta.end];
  if (gunMs === null || gunMs < from || gunMs > to) return false;
  if (at != null && Math.abs(at - gunMs) > RACE.aboutGun) return false;
  return Boolean((line || gates) && course?.marks?.length);
}

function refuse(error: unknown): never {
  const isUnknown = error instanceof ApiError && (error.status === 404 || error.status === 422);
  throw new KeyedError(isUnknown ? 'sessNotFound' : 'sessFail', error);
}

async function readOverview(api: Api, meta: SessionMeta): Promise<TrackWindow> {
  const overview = await tryAgain(() => Tracks.fetchOverview(api, meta), WHILE_WAITING).catch(refuse);
  // Without this field the store doesn't read again what the service still improves: boats would jump in mid-race.
  return { ...overview, lane_plan_why: undefined };
}

/** What cannot be read was not set up. */
async function readSetup(api: Api): Promise<RaceSetup> {
  const read = <Answer>(path: string) =>
    tryAgain(() => api.json<Answer | null>(path), WHILE_WAITING).catch(() => null);
  const [race, course, line, gates] = await Promise.all([
    read<{ race?: RaceRecord | null }>('/race'),
    read<{ course?: CourseRecord | null }>('/course'),
    read<{ line?: RaceLine | null }>('/race-line'),
    read<{ gates?: Gates | null; implicit?: boolean }>('/gates'),
  ]);
  return {
    gunMs: gunOf(race),
    course: course?.course ?? null,
    line: line?.line ?? null,
    gates: gates?.implicit ? null : (gates?.gates ?? null),
  };
}
