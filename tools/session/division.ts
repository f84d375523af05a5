import { mulberry32, type Rng, subSeed } from '#base/rng';
import { classOf } from '#race/sim/classes';
import { across, makeProgress } from '#race/sim/course';
import { makeBoat } from '#race/sim/physics';
import { makeWatch, Race } from '#race/sim/race';
import { makeAI } from '#race/sim/sailor';
import type { AiLevel, ClassId, RaceBoat, RaceEvent, WindField } from '#race/sim/types';
import type { Lake } from './lake';
import { courseFor, placeOn, type Rounds } from './rounds';

/** What a class that starts together is told. Times are seconds of the recording. */
interface Briefing {
  cls: ClassId;
  crews: { id: string; level: AiLevel }[];
  gun: number;
  /** Nobody comes back to the line before: another class is starting there. */
  lineFree: number;
  /** Where they sail about at first: metres below the line and to the right of its middle. */
  from: { below: number; right: number };
}

/** What all classes share. */
export interface Day {
  seed: number;
  lake: Lake;
  wind: WindField;
  rounds: Rounds;
}

const PRACTICE = {
  /** Seconds to the gun that are worth sailing about in, and those kept for the line itself. */
  worth: 95,
  line: 70,
  /** Shares of the rest that are sailed upwind; it takes longer than the way back. */
  least: 0.25,
  most: 0.55,
  /** Seconds of rest after a finish, and those sailed upwind once everybody's race is over. */
  rest: 25,
  after: 300,
};
/** Metres between boats as they first lie, and how many lie side by side. */
const SPACE = { across: 13, along: 14, abreast: 4 };
/** Places on the line that the sailors of a class want, from its pin end to the committee boat. */
const SLOTS = 0.95;

/** Radians about a mark, just short of what counts as round. */
const NEARLY_ROUND = 2.79;

/** One class on the water: its sailors try the course, come to the line, race, and sail on for the fun of it. */
export class Division {
  readonly boats: readonly RaceBoat[];
  private readonly race: Race;
  private isOver = false;
  private readonly backAt = new Map<string, number>();
  private readonly random: Rng;
  private readonly gun: number;
  private readonly lineFree: number;

  constructor({ seed, lake, wind, rounds }: Day, briefing: Briefing) {
    const { cls, crews } = briefing;
    this.gun = briefing.gun;
    this.lineFree = briefing.lineFree;
    this.random = mulberry32(subSeed(seed, `practice:${cls}`));
    this.race = new Race({
      venue: 'trakai',
      map: lake.map,
      course: courseFor(rounds, classOf(cls)),
      // The race counts from its own gun, the wind from the start of the day.
      wind: { ...wind, at: (x, z, t, result) => wind.at(x, z, t + this.gun, result) },
      mode: 'race',
      cls,
      seed,
      nAI: 0,
    });
    // Nobody sails the player's boat.
    this.race.boats.length = 0;
    this.race.autoIds = ['W', 'L', 'pin'];
    this.race.t = -this.gun;
    this.boats = crews.map(({ id, level }, i) => this.launch(briefing, id, level, i));
  }

  /** Sails one step and gives what happened in it. */
  step(): RaceEvent[] {
    const { race, boats } = this;
    race.step();
    const events = race.events.length ? race.drain().filter((event) => this.isTrue(event)) : [];
    if (race.t < 0) for (const boat of boats) this.tryCourse(boat);
    else if (this.isOver) for (const boat of boats) this.sailOn(boat);
    else this.isOver = boats.every(({ p }) => p.finished !== null);
    return events;
  }

  /**
   * The race takes a boat for round that has swept far enough about a mark, even when it came from the far side
   * and has yet to pass the mark's end. Such a boat is sent on.
   */
  private isTrue({ kind, id }: RaceEvent): boolean {
    const boat = kind === 'rounded' && this.boats.find((one) => one.id === id);
    if (!boat) return true;
    const { p, st } = boat;
    const { course, cls } = this.race;
    const { mark, dir } = course.legs[p.leg - 1]!;
    const { x, z } = course.marks[mark!]!;
    const right = across(course, st.x, st.z) - across(course, x, z);
    if ((dir === 'up' ? -right : right) > cls.length / 2) return true;
    p.leg--;
    p.splits.pop();
    p.sweep = NEARLY_ROUND;
    return false;
  }

  /** Lets these sailors see a boat of another division, as it sails there, and keep clear of it. */
  watch({ id, st }: RaceBoat): void {
    this.race.add({ id, kind: 'remote', sail: id, color: '', hull: '', st }).net!.seen = true;
  }

  /** A boat sails no more: it is taken in tow. */
  release(boat: RaceBoat): void {
    const { boats } = this.race;
    boats.splice(boats.indexOf(boat), 1);
  }

  private launch({ from, crews }: Briefing, id: string, level: AiLevel, place: number): RaceBoat {
    const { race, random } = this;
    const { across, along, abreast } = SPACE;
    const column = (place % abreast) - (abreast - 1) / 2;
    const row = Math.floor(place / abreast);
    const { x, z } = placeOn(
      race.course,
      -from.below - (row + 0.2 * random()) * along,
      from.right + (column + 0.2 * random()) * across,
    );
    const slot = crews.length > 1 ? SLOTS * ((2 * place) / (crews.length - 1) - 1) : 0;
    return race.add({
      id,
      kind: 'ai',
      sail: id,
      color: '',
      hull: '',
      st: makeBoat(x, z, race.wind.twd0 - 60 - 20 * random(), 0.8),
      ai: makeAI(id, level, race.seed, slot),
    });
  }

  /** Sails up the course for a while, then back to the line; again if there is time. */
  private tryCourse(boat: RaceBoat): void {
    const { race, lineFree, backAt, random } = this;
    if (boat.p.leg > 0) {
      if (race.t >= backAt.get(boat.id)!) boat.p = makeProgress();
    } else if (-race.t > PRACTICE.worth && (boat.ai?.mode === 'wait' || !backAt.has(boat.id))) {
      const { line, least, most } = PRACTICE;
      const seconds = (-race.t - line) * (least + (most - least) * random());
      this.goUp(boat, Math.max(lineFree - this.gun, race.t + seconds));
    }
  }

  /** After the race: up the course and back through the line, with a rest between. */
  private sailOn(boat: RaceBoat): void {
    const { race, backAt, random } = this;
    const { finished, leg } = boat.p;
    if (finished !== null) {
      if (race.t > finished + PRACTICE.rest)
        this.goUp(boat, race.t + PRACTICE.after * (0.2 + 0.8 * random()));
    } else if (leg === 1 && race.t >= backAt.get(boat.id)!) boat.p.leg = race.course.legs.length - 1;
  }

  private goUp(boat: RaceBoat, until: number): void {
    this.backAt.set(boat.id, until);
    boat.p = { ...makeProgress(), leg: 1 };
    boat.wd = makeWatch(until);
  }
}
