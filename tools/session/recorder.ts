/*
 * Reduces the exact state of every craft to stored recording data: one degraded position fix per
 * second, a timeline of activity, race times in milliseconds, and the course and line. Each track
 * is first paired with a phone profile, whose error, gaps, attitude and role then decide what
 * survives of the truth. Truth arrays are indexed by second, except heel, which holds HEEL_HZ
 * samples per second. All noise comes from sines of time and a seed derived from the boat id, so
 * the same truth gives the same fixes again.
 */
import { makeProjector, wrap360 } from '#base/geo';
import { subSeed } from '#base/rng';
import { sin } from '#race/sim/exactmath';
import type { CourseMark, Fix, Piece, RecordedBoat, Recording, SailedRace } from '../../service/recording';
import { overGround } from './ground';
import { joltRows } from './jolts';
import { leftAshore, type Phone, phones, plainPhone } from './phones';
import { round } from './round';
import { HEEL_HZ, type Truth, type TruthRace, type TruthTrack } from './truth';
import { fleetWind, waveField, windStations } from './weather';

/** Turns what truly happened into what phones, stations and the service keep of it. */
export function record(truth: Truth): Recording {
  const projector = makeProjector(...truth.origin);
  const recorded = truth.tracks.map((track) => ({ track, phone: phones[track.boat] ?? plainPhone }));
  // Reads the true position at the gun, without phone error. The gun must be a whole second
  // because it serves as an array index, and the boat must have a track.
  const placeOf = (boat: string) => {
    const track = truth.tracks.find((one) => one.boat === boat)!;
    const [lat, lon] = projector.toLatLon(track.x[truth.gun]!, track.z[truth.gun]!);
    return { lat: round(lat, 7), lon: round(lon, 7) };
  };
  const { course } = truth;
  // The last sample is taken at seconds - 1, hence the length. The sequence spells out every lap
  // and drops the final leeward mark before the finish: two laps give start, w, l, w, finish, with
  // laps left at 1.
  return {
    length_ms: (truth.seconds - 1) * 1000,
    venue: 'Trakai',
    center: truth.origin,
    boats: [...recorded.map(({ track, phone }) => boatOf(track.boat, phone)), ...leftAshore],
    course: {
      marks: [
        { ...markOf('w', 'Windward', course.windward), ...placeOf(course.windward) },
        { ...markOf('l', 'Leeward', course.leeward), ...placeOf(course.leeward) },
      ],
      sequence: [
        'start',
        ...Array.from({ length: truth.laps }, () => ['w', 'l'])
          .flat()
          .slice(0, -1),
        'finish',
      ],
      laps: 1,
    },
    line: {
      a: { boat: course.pin, ...placeOf(course.pin) },
      b: { boat: course.committee, ...placeOf(course.committee) },
    },
    race: {
      gun_ms: truth.gun * 1000,
      seq_min: 5,
      boats: Object.fromEntries(truth.races.map((race) => [race.boat, sailedRace(race)])),
    },
    rules,
    timelines: Object.fromEntries(
      recorded.map(({ track, phone }) => [track.boat, timeline(truth, track.boat, phone)]),
    ),
    stations: windStations(truth),
    waves: waveField(truth),
    fleet_wind: fleetWind(truth),
    fixes: Object.fromEntries(recorded.map(({ track, phone }) => [track.boat, fixes(truth, track, phone)])),
    jolts: joltRows(
      truth,
      recorded.filter(({ phone }) => phone.attitude === 'full').map(({ track }) => track),
    ),
  };
}

function boatOf(boat: string, phone: Phone): RecordedBoat {
  return {
    boat_id: boat,
    role: phone.role,
    row: phone.row,
    mounted: phone.attitude === 'full',
    algo: phone.algo,
    trimmed: phone.trimmed ? { at_ms: phone.trimmed.at * 1000, why: phone.trimmed.why } : null,
  };
}

/**
 * A null start or return passes through unchanged. A finish needs both its moment and its elapsed
 * time; if either is null or zero, the boat has none.
 */
function sailedRace({ wasOver, back, started, rounded, finished, elapsed }: TruthRace): SailedRace {
  return {
    ocs: wasOver ? { back_ms: back && millis(back) } : null,
    started_ms: started && millis(started),
    rounded_ms: rounded.map(millis),
    finish: finished && elapsed ? { at_ms: millis(finished), elapsed_ms: millis(elapsed) } : null,
  };
}

function millis(seconds: number): number {
  return Math.round(seconds * 1000);
}

/**
 * Keyed by the kind of a timeline piece. There is no entry for capsized, which timeline() leaves
 * out.
 */
const rules: Recording['rules'] = {
  sailing: { distance: 'counted' },
  race: { distance: 'counted' },
  transit: { distance: 'counted' },
  towing: { distance: 'excluded' },
  carried: { distance: 'excluded' },
  buoy: { distance: 'excluded' },
  shore: { distance: 'excluded' },
  handling: { distance: 'excluded' },
};

function markOf(id: string, name: string, boat: string): Omit<CourseMark, 'lat' | 'lon'> {
  return { id, name, kind: 'buoy', boat_id: boat, rounding: 'port' };
}

/**
 * Phases must come in order of time, since the first one ends the opening sailing piece: a race
 * from second 600 gives sailing from 0 to 600000 ms. Without phases that piece fills the whole
 * recording.
 */
function timeline(truth: Truth, boat: string, phone: Phone): Piece[] {
  const last = (truth.seconds - 1) * 1000;
  if (phone.role === 'buoy') return [{ t0_ms: 0, t1_ms: last, kind: 'buoy', source: 'role' }];
  const phases = truth.phases.filter((phase) => phase.boat === boat && phase.kind !== 'capsized');
  const pieces = phases.map((phase) => ({
    t0_ms: Math.round(phase.from) * 1000,
    t1_ms: Math.min(last, Math.round(phase.to) * 1000),
    kind: phase.kind,
    source: phase.kind === 'race' ? 'course' : 'motion',
  }));
  const before = pieces[0]?.t0_ms ?? last;
  const source = phone.role === 'sailor' ? 'motion' : 'default';
  return [{ t0_ms: 0, t1_ms: before, kind: 'sailing', source }, ...pieces];
}

/** The course of a craft that lies still is nothing but noise. */
const STILL_MPS = 0.15;
/** On a boat that lies on its side the phone is awash: it takes the slap of the waves for way. Degrees, m/s. */
const AWASH = { heel: 60, slap: 0.3 };

/**
 * Builds one row per second outside the gaps. The order of the columns is fixed, with longitude
 * ahead of latitude.
 */
function fixes(truth: Truth, track: TruthTrack, phone: Phone): Fix[] {
  const projector = makeProjector(...truth.origin);
  const seed = subSeed(1, track.boat) % 1000;
  const kept: Fix[] = [];
  for (let t = 0; t < truth.seconds; t++) {
    // The end of a gap is exclusive: [300, 303] loses seconds 300, 301 and 302.
    if (phone.gaps.some(([from, to]) => t >= from && t < to)) continue;
    // The error swells and shrinks by 35% over about ten minutes, so 1.7 m ranges from about 1.1
    // to 2.3 m. The same value scales the offset and is stored in the row.
    const error = phone.error * (1 + 0.35 * sin(t / 97 + seed));
    const [lat, lon] = projector.toLatLon(
      track.x[t]! + error * drift(t, seed),
      track.z[t]! + error * drift(t, seed + 31),
    );
    const { speed, course } = overGround(track, t);
    // Judged by true speed, before slap and noise are added, so a capsized boat that hardly moves
    // still gets a wandering course.
    const lies = speed < STILL_MPS;
    const heel = round(track.heel[t * HEEL_HZ]!, 1);
    const slap = Math.abs(heel) > AWASH.heel ? AWASH.slap : 0;
    const known = phone.attitude !== 'none';
    // Rounding can turn 359.96 into 360, so the remainder is taken afterwards to keep angles below
    // 360. Heading is withheld only from sailors with no known attitude; a coach or buoy keeps it.
    kept.push([
      t * 1000,
      round(lon, 7),
      round(lat, 7),
      round(Math.max(0, speed + slap + 0.04 * sin(t * 1.7 + seed)), 2),
      round(lies ? wrap360(track.heading[t]! + 70 * sin(t * 2.9)) : course, 1) % 360,
      known ? heel : null,
      phone.attitude === 'full' ? round(track.pitch[t]!, 1) : null,
      known ? heel : null,
      known || phone.role !== 'sailor' ? round(track.heading[t]!, 1) % 360 : null,
      round(error, 2),
    ]);
  }
  return kept;
}

/** A position's error wanders over minutes; it does not jump from second to second. */
function drift(t: number, seed: number): number {
  // The sum stays within 0.95 either way and changes by less than 0.03 a second. Callers shift the
  // seed by 31 for the second axis, so that the two do not move together.
  return 0.6 * sin(t / 53 + seed) + 0.35 * sin(t / 19.7 + seed * 2.3);
}
