import { expect, test } from 'vitest';
import { mulberry32, type Rng } from '#base/rng';
import { DT } from '#race/sim/constants';
import { Race } from '#race/sim/race';
import type { ClassId, RaceBoat } from '#race/sim/types';
import { openWater } from '#race/sim/watermap';
import { pack } from '#race/wire/boatstate';
import { courseMsg } from '#race/wire/course';
import { Committee } from './committee';

/** With RACES=50, a thousand boats are told to the committee. */
const RACES = Number(process.env.RACES) || 2;

/** In the race of this seed two boats start while their pages draw no frame. */
const FIRST_SEED = 4;

const GUN = 1_790_000_000_000;
const STATE_S = 0.096;
/** Phones draw no frame for a while now and then, and above all when everything happens at once. */
const HALT = { least: 0.3, most: 1.4, chance: 1 / 300 };

/** What the relay hears of one boat's page. */
class Page {
  private nextFrame = Number.NEGATIVE_INFINITY;
  private lastState = Number.NEGATIVE_INFINITY;
  private hasClaimed = false;
  /** Race seconds at which the page halts for so long that it misses the gun; null for pages that never halt, or have. */
  private halt: number | null;

  constructor(
    private readonly id: number,
    private readonly boat: RaceBoat,
    private readonly draw: Rng,
    private readonly halts: boolean,
  ) {
    this.halt = halts ? -HALT.most * draw() : null;
  }

  tell(committee: Committee, t: number): void {
    if (t < this.nextFrame) return;
    const { id, boat } = this;
    const now = GUN + 1000 * t;
    this.nextFrame = t + this.frame(t);
    if (t - this.lastState >= STATE_S) {
      this.lastState = t;
      committee.see(id, pack(boat, t), now);
    }
    if (boat.p.finished === null || this.hasClaimed) return;
    this.hasClaimed = true;
    committee.claim(id, Math.round(1000 * boat.p.finished), boat.unserved, now);
  }

  private frame(t: number): number {
    const { draw } = this;
    if (this.halt !== null && t >= this.halt) {
      this.halt = null;
      return HALT.most;
    }
    const isHalt = this.halts && draw() < HALT.chance;
    return isHalt ? HALT.least + draw() * (HALT.most - HALT.least) : (0.5 + draw()) * DT;
  }
}

/** Sails a race, and gives every boat's finish on its screen and by the relay. Boats that the race itself helped are left out. */
function sail(cls: ClassId, seed: number) {
  const fleet = { nAI: 9, autopilot: 'medium', live: {} } as const;
  const race = new Race({ venue: 'garda', map: openWater(2500), cls, seed, fmt: 'quick', ...fleet });
  const official = new Map<number, number | string>();
  const plan = { cls, seq: 30, gun: GUN, ai: 0, host: 1, courseHost: 1 } as const;
  const committee = new Committee(plan, {
    tell: (said, only) => {
      if (said.t === 'fin') official.set(said.id, said.rt / 1000);
      if (said.t === 'nf') official.set(only!, said.why);
    },
    expel: () => {},
  });
  const draw = mulberry32(seed);
  const pages = race.boats.map((boat, i) => new Page(i + 1, boat, draw, i % 2 > 0));
  for (const [i, { sail }] of race.boats.entries()) committee.enter(i + 1, sail);
  committee.takeCourse(1, courseMsg(race.course), GUN - 30_000);

  const helped = new Set<string | null>();
  while (race.t < 900 && official.size < race.boats.length) {
    race.step();
    for (const { kind, id, lvl } of race.drain()) if (kind === 'watchdog' && lvl! > 1) helped.add(id);
    for (const page of pages) page.tell(committee, race.t);
    if (race.n % 6 === 0) committee.tick(GUN + 1000 * race.t);
  }
  return race.boats.flatMap(({ id, p }, i) =>
    helped.has(id) || p.finished === null ? [] : [{ id, screen: p.finished, relay: official.get(i + 1) }],
  );
}

test.each(['optimist', 'platu'] as const)('every finish on a screen counts: %s', (cls) => {
  let boats = 0;
  const wrong = [];
  for (let seed = FIRST_SEED; seed < FIRST_SEED + RACES; seed++) {
    for (const finish of sail(cls, seed)) {
      boats++;
      const { screen, relay } = finish;
      if (typeof relay !== 'number' || Math.abs(relay - screen) > 0.3) wrong.push({ seed, ...finish });
    }
  }
  expect(wrong).toEqual([]);
  expect(boats).toBeGreaterThan(8 * RACES);
});
