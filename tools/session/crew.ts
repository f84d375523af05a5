/*
 * Turns the cast into boats that sail and moves each of them on by one fixed step per call. In a
 * step the skipper's order passes through the traffic rules to the helm, which changes the hull in
 * place; the watch then looks at the new heading for a finished tack or gybe. A capsized boat
 * skips all this and drifts. Every call moves a hull by STEP_S, so the caller's `t` has to advance
 * by the same amount.
 */
import { clamp } from '#base/geo';
import { mulberry32, subSeed } from '#base/rng';
import { type Cast, craftOf } from './cast';
import { type Handling, type Hull, handlings, hullAt, STEP_S, steer } from './helm';
import { area, type Briefing, ManoeuvreWatch, Skipper } from './skipper';
import { keepClear, type Neighbour } from './traffic';
import { spot } from './way';
import { gustAt, windAt } from './wind';

const CAPSIZED_DEG = 86;
/**
 * Counted back from `downUntil`: a boat that is down for a shorter time starts already partly
 * raised.
 */
const RIGHTING_S = 7;
const DRIFT_MPS = 0.22;

/** One boat that sails: its hull, who steers it, and whether it is upright. */
export class Sailor implements Neighbour {
  readonly hull: Hull;
  readonly length: number;
  readonly skipper: Skipper;
  /** The moment a capsized boat is upright again; 0: it never went over. */
  downUntil = 0;
  private readonly watch = new ManoeuvreWatch();
  /** Where its own small unrest starts. */
  private readonly unrest: number;

  constructor(
    readonly id: string,
    private readonly handling: Handling,
    briefing: Briefing,
    seed: number,
  ) {
    // One random stream serves the position, the skipper and the unrest in turn, so another draw
    // in between changes all that follow for the same seed.
    const random = mulberry32(seed);
    const { up, right } = briefing.waiting;
    this.hull = hullAt(spot(up[0] + random() * (up[1] - up[0]), right[0] + random() * (right[1] - right[0])));
    this.length = handling.length;
    this.skipper = new Skipper(handling, briefing, random);
    this.unrest = random() * 100;
  }

  get tack(): 1 | -1 {
    return this.watch.side;
  }

  /** Sails one step and gives the tack or gybe that it completed, if any. */
  sail(fleet: Neighbour[], t: number): { kind: 'tack' | 'gybe'; t: number } | null {
    // The watch sees nothing while the boat is down, so `tack` keeps its last side and the heel in
    // `drift` does not flip.
    if (this.downUntil > t) {
      this.drift(t);
      return null;
    }
    const { hull, unrest } = this;
    const whole = windAt(t);
    // A gust changes only the strength; the direction is the same for the whole fleet.
    const wind = { from: whole.from, mps: whole.mps * gustAt(t, hull.x, hull.z) };
    const order = keepClear(this, fleet, this.skipper.order(hull, wind, t, STEP_S));
    const sway = Math.sin(t * 2.1 + unrest) * Math.sin(t * 0.37 + unrest * 2);
    steer(hull, this.handling, order, wind, sway, STEP_S);
    return this.watch.see(hull, wind.from, t);
  }

  /** On its side with the mast in the water; the last seconds bring it up again. */
  private drift(t: number): void {
    const { hull } = this;
    // 0 until the last 7 s, then rising to 1: 3.5 s before `downUntil` it is 0.5, and the heel
    // aimed at is 43°.
    const up = clamp((t - this.downUntil + RIGHTING_S) / RIGHTING_S, 0, 1);
    const side = -this.tack * CAPSIZED_DEG * (1 - up);
    // At most 75° a second, so 15° a step, however far the boat has to roll.
    hull.heel += clamp((side - hull.heel) * 1.6, -75, 75) * STEP_S;
    hull.pitch *= 0.95;
    hull.turning = 0.8;
    hull.heading = (hull.heading + hull.turning * STEP_S) % 360;
    hull.speed += (DRIFT_MPS - hull.speed) * STEP_S * 0.7;
    const toward = ((windAt(t).from + 180) * Math.PI) / 180;
    hull.x += Math.sin(toward) * hull.speed * STEP_S;
    hull.z -= Math.cos(toward) * hull.speed * STEP_S;
  }
}

/** The race as every boat is told it. */
export interface RaceDay {
  seed: number;
  gun: number;
  laps: number;
  halfLine: number;
}

export function crewOf(cast: Cast, { seed, gun, laps, halfLine }: RaceDay): Sailor[] {
  // With 12 Optimists, places 0 to 11 become about −0.92 to 0.92, evenly spaced and never shared.
  const places = shuffled(cast.optimists.length, subSeed(seed, 'places'));
  const optimists = cast.optimists.map((id, i) => ({
    id,
    gun,
    place: (places[i]! + 0.5) * (2 / cast.optimists.length) - 1,
    waiting: waitingOf(area.line - 68, area.line - 14, -halfLine - 45, halfLine + 45),
    home: spot(area.line - 8 - (i % 4) * 11, -95 - Math.floor(i / 4) * 10),
  }));
  const guests = cast.guests.map((guest, i) => ({
    id: guest.id,
    gun: gun + guest.after,
    place: 0.3 - i * 0.6,
    waiting: waitingOf(-340 - i * 45, -312 - i * 45, -255 + i * 55, -110),
    home: spot(area.line + 10 - i * 30, -190 - i * 14),
  }));
  return [...optimists, ...guests].map(({ id, ...briefing }) => {
    const handling = handlings[craftOf(cast, id) as keyof typeof handlings];
    return new Sailor(id, handling, { ...briefing, laps, halfLine }, subSeed(seed, id));
  });
}

function waitingOf(down: number, up: number, left: number, right: number): Briefing['waiting'] {
  return { up: [down, up], right: [left, right] };
}

function shuffled(count: number, seed: number): number[] {
  const random = mulberry32(seed);
  const places = Array.from({ length: count }, (_, i) => i);
  // Fisher–Yates from the end; `j` may equal `i`, which leaves that place as it is.
  for (let i = count - 1; i > 0; i--) {
    const j = Math.floor(random() * (i + 1));
    [places[i], places[j]] = [places[j]!, places[i]!];
  }
  return places;
}
