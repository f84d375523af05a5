import { makeProjector } from '#base/geo';
import { decodeObstacles } from '#base/obstacles';
import { mulberry32, subSeed } from '#base/rng';
import { DT } from '#race/sim/constants';
import { Race } from '#race/sim/race';
import type { AiLevel, ClassId, Course, Pair, RuleKey, WaterMap } from '#race/sim/types';
import { makeWaterMap, venueFocus } from '#race/sim/watermap';
import { venueFiles } from '../venues/pack';
import { TOWNS } from '../venues/towns';

export type VenueId = keyof typeof TOWNS;

/** Everything that decides how a race goes. */
export interface Heat {
  seed: number;
  cls: ClassId;
  venue: VenueId;
  /** m/s. */
  wind: number;
  level: AiLevel;
  /** 0 for the quick course. */
  laps: number;
}

export interface BoatReport {
  id: string;
  /** Race seconds of the start and of the finish without penalty time, if it came there by itself. */
  started: number | null;
  finished: number | null;
  /** Highest level of rescue it needed. */
  rescue: number;
  rules: Partial<Record<RuleKey, number>>;
  capsizes: number;
  groundings: number;
  wrongWays: number;
  ocs: boolean;
  unserved: number;
  /** Metres sailed after the start. */
  sailed: number;
}

export interface HeatReport {
  heat: Heat;
  /** Windward leg as laid, m; nothing when the venue has no room for the course. */
  leg: number | null;
  boats: BoatReport[];
  /** Race seconds sailed, and the real ones it took. */
  raceS: number;
  realS: number;
}

/** Positions of every boat, twice a second, as [t, x, z, heading]. */
type Tracks = Record<string, [t: number, x: number, z: number, hdg: number][]>;

export interface Drawing {
  course: Course;
  tracks: Tracks;
  map: WaterMap;
}

const FLEET = 10;
/** Race seconds after which nobody is waited for. */
const TIME_LIMIT = 2400;
const KNOT = 0.514444;
const TRACK_STEPS = 30;

/** Sails one race of ten computer sailors to its end. */
export function sailHeat(heat: Heat, onTracks?: (drawing: Drawing) => void): HeatReport {
  const race = startRace(heat);
  if (!race) return { heat, leg: null, boats: [], raceS: 0, realS: 0 };
  const reports = race.boats.map(({ id }) => emptyReport(id));
  const byId = new Map(reports.map((report) => [report.id, report]));
  const places = race.boats.map(({ st }): Pair => [st.x, st.z]);
  const tracks: Tracks = Object.fromEntries(reports.map(({ id }) => [id, []]));
  const began = performance.now();
  while (race.t < TIME_LIMIT && race.boats.some(({ p }) => p.finished === null)) {
    race.step();
    if (race.events.length) for (const event of race.drain()) note(byId.get(event.id ?? ''), event);
    if (race.n % TRACK_STEPS) continue;
    race.boats.forEach(({ id, st, p }, i) => {
      const place = places[i]!;
      if (p.leg > 0 && p.finished === null)
        reports[i]!.sailed += Math.hypot(st.x - place[0], st.z - place[1]);
      place[0] = st.x;
      place[1] = st.z;
      if (onTracks) tracks[id]!.push([race.t, st.x, st.z, st.hdg]);
    });
  }
  const realS = (performance.now() - began) / 1000;
  race.boats.forEach(({ p, stats, unserved }, i) => {
    const report = reports[i]!;
    report.started = p.started;
    report.finished = report.rescue < 2 ? p.finished : null;
    report.rules = stats.rules;
    report.unserved = unserved;
  });
  onTracks?.({ course: race.course, tracks, map: race.map });
  return { heat, leg: race.course.L, boats: reports, raceS: race.n * DT, realS };
}

export function startRace({ seed, cls, venue, wind, level, laps }: Heat): Race | null {
  const { map, focus } = waters(venue);
  const direction = Math.floor(360 * mulberry32(subSeed(seed, 'regatta wind'))());
  const windParams = `${direction},${Math.round(wind / KNOT)},n,n`;
  try {
    const fmt = laps ? 'full' : 'quick';
    const nAI = FLEET - 1;
    return new Race({ venue, map, focus, cls, seed, windParams, level, fmt, laps, nAI, autopilot: level });
  } catch (error) {
    if (error instanceof Error && error.message === 'no course') return null;
    throw error;
  }
}

const mapped = new Map<VenueId, { map: WaterMap; focus: Pair }>();

function waters(venue: VenueId) {
  const known = mapped.get(venue);
  if (known) return known;
  const { entry, pack, landmarks } = venueFiles(TOWNS[venue]());
  const projector = makeProjector(...pack.center);
  const map = makeWaterMap(pack, projector, 4, decodeObstacles(landmarks, projector));
  if (!map) throw new Error(`${venue} has no shore`);
  const made = { map, focus: venueFocus(entry, projector, map) };
  mapped.set(venue, made);
  return made;
}

function emptyReport(id: string): BoatReport {
  return {
    id,
    started: null,
    finished: null,
    rescue: 0,
    rules: {},
    capsizes: 0,
    groundings: 0,
    wrongWays: 0,
    ocs: false,
    unserved: 0,
    sailed: 0,
  };
}

function note(report: BoatReport | undefined, { kind, lvl = 0 }: { kind: string; lvl?: number }): void {
  if (!report) return;
  if (kind === 'capsize') report.capsizes++;
  else if (kind === 'aground' || kind === 'bridgeLow') report.groundings++;
  else if (kind === 'wrongWay') report.wrongWays++;
  else if (kind === 'ocs') report.ocs = true;
  else if (kind === 'watchdog') report.rescue = Math.max(report.rescue, lvl);
}
