import { classOf } from '#race/sim/classes';
import { DT } from '#race/sim/constants';
import type { RaceBoat } from '#race/sim/types';
import { makeWind } from '#race/sim/wind';
import { type Cast, craftOf, everybody } from './cast';
import { type Day, Division } from './division';
import { lakeGalve } from './lake';
import { Logbook, type Logged } from './logbook';
import { layRounds } from './rounds';
import { Support } from './support';
import { Swimmer } from './swimmer';
import { Timekeeper } from './timekeeper';
import { HEEL_HZ, type Truth, type TruthPhase } from './truth';

/** A day on the water to be sailed. Times are seconds of the recording. */
export interface Outing {
  seed: number;
  /** The mean wind: where it comes from, and m/s. */
  wind: { twd: number; tws: number };
  seconds: number;
  gun: number;
  laps: number;
  /** Metres from the line to the windward mark. */
  leg: number;
  cast: Cast;
  /** Who falls out of the boat, how long after first rounding the windward mark, and for how long. */
  swim: { boat: string; after: number; seconds: number };
  /** The Optimist that the coach tows home, from a moment on. */
  tow: { boat: string; from: number };
}

const STEPS_PER_SECOND = Math.round(1 / DT);
const STEPS_PER_TICK = STEPS_PER_SECOND / HEEL_HZ;
/** Line for more boats than there are, so that the other classes find room on it too. */
const SPARE_PLACES = 4;
const LEVELS = ['hard', 'hard', 'medium'] as const;

/** Lets the race simulation's sailors sail the day: a race for each class, in one wind and round the same marks. */
export function sail(outing: Outing): Truth {
  const { cast, seconds, gun, laps } = outing;
  const day = prepare(outing);
  const { wind } = day;
  const divisions = sendOut(day, outing);
  const sailors = divisions.flatMap(({ boats }) => boats);
  const support = new Support(day, divisions[0]!, sailors, outing.tow);
  const timekeeper = new Timekeeper(divisions[0]!.boats);
  const swimmer = new Swimmer(sailors.find(({ id }) => id === outing.swim.boat)!, outing.swim);

  const crafts: Record<string, Logged> = support.crafts(cast);
  for (const { id, st } of sailors) crafts[id] = st;
  const books = everybody(cast).map((id) => new Logbook(id, craftOf(cast, id), crafts[id]!, seconds));
  const bookOf = new Map(books.map((book) => [book.boat, book]));

  for (let step = 0; step < seconds * STEPS_PER_SECOND; step++) {
    const t = step / STEPS_PER_SECOND;
    if (step % STEPS_PER_TICK === 0) {
      for (const book of books) book.note(step / STEPS_PER_TICK);
      support.step(t, 1 / HEEL_HZ, wind.at);
    }
    for (const division of divisions) {
      for (const event of division.step()) {
        bookOf.get(event.id ?? '')?.hear(event, t);
        timekeeper.hear(event, t);
        if (event.kind === 'rounded' && event.leg === 2 && t > gun) swimmer.rounded(event.id!, t);
      }
    }
    swimmer.step(t);
  }

  return {
    origin: day.lake.origin,
    seconds,
    gun,
    laps,
    course: { ...cast.marks, committee: cast.committee },
    tracks: books.map(({ track }) => track),
    manoeuvres: books.flatMap(({ manoeuvres }) => manoeuvres).sort((a, b) => a.t - b.t),
    phases: sailors.flatMap((boat) => phasesOf(boat, bookOf.get(boat.id)!, outing)),
    races: timekeeper.races,
    windAt: (x, z, t) => {
      const { twd, tws } = wind.at(x, z, t);
      return { from: twd, mps: tws };
    },
  };
}

function prepare({ cast, seed, wind, laps, leg }: Outing): Day {
  const lake = lakeGalve();
  const rounds = layRounds({
    map: lake.map,
    cls: classOf('optimist'),
    seed,
    twd: wind.twd,
    laps,
    leg,
    boats: cast.optimists.length + SPARE_PLACES,
  });
  return { seed, lake, rounds, wind: makeWind(seed, wind) };
}

/** The Optimists first, then each guest in a race of its own. */
function sendOut(day: Day, { cast, gun }: Outing): Division[] {
  const fleet = new Division(day, {
    cls: 'optimist',
    crews: cast.optimists.map((id, i) => ({ id, level: LEVELS[i % LEVELS.length]! })),
    gun,
    lineFree: 0,
    from: { below: 25, right: 0 },
  });
  const guests = cast.guests.map(
    ({ id, cls, after, lineFree }, i) =>
      new Division(day, {
        cls,
        crews: [{ id, level: 'hard' }],
        gun: gun + after,
        lineFree: gun + lineFree,
        from: { below: 30 * (i + 1), right: -90 },
      }),
  );
  const divisions = [fleet, ...guests];
  for (const division of divisions) {
    for (const other of divisions) if (other !== division) other.boats.forEach(division.watch, division);
  }
  return divisions;
}

function phasesOf({ id: boat }: RaceBoat, book: Logbook, { cast, gun, seconds, tow }: Outing): TruthPhase[] {
  const from = gun + (cast.guests.find(({ id }) => id === boat)?.after ?? 0);
  const left = tow.boat === boat ? tow.from : seconds;
  const done = Math.min(book.finished ?? left, left);
  const phases: TruthPhase[] = [
    { boat, kind: 'race', from, to: done },
    { boat, kind: 'transit', from: done, to: left },
    { boat, kind: 'towing', from: left, to: seconds },
  ];
  return [...book.capsizes, ...phases.filter((phase) => phase.from < phase.to)];
}
