import { clamp } from '#base/numbers';
import type { ClassId, Course } from '#race/sim/types';
import type { CourseMessage } from '#race/wire/course';
import type { FromRelay } from '#race/wire/messages';
import { Ballot } from './ballot';
import { courseFrom } from './course';
import { type Entry, type Outcome, resultsOf } from './entry';
import { type Pace, Umpire } from './umpire';
import { LATE_S, Wake } from './wake';

/** Well above what the best do in the strongest wind. */
const PACES: Readonly<Record<ClassId, Pace>> = {
  optimist: { top: 6, upwind: 1.8 },
  ilca: { top: 11, upwind: 3 },
  platu: { top: 11, upwind: 4 },
};
/** How far apart the relay's and the screen's word on a finish may come, seconds. */
const PATIENCE_S = 3;
/** Nobody's finish is waited for longer than this after the first, nor after the gun, seconds. */
const WAIT_S = { first: 240, gun: 1500 };

export interface RacePlan {
  cls: ClassId;
  /** Seconds of the start sequence. */
  seq: number;
  /** On the relay's clock, ms. */
  gun: number;
  /** How many computer sailors there are. */
  ai: number;
  /** The player whose screen sails them. */
  host: number;
  /** The player whose course holds when screens have laid different ones; without it the majority decides. */
  courseHost: number | null;
}

export interface Voice {
  /** To one player, or to all of the race. */
  tell(message: FromRelay, only?: number): void;
  /** Throws a player out whose screen has laid another course. */
  expel(id: number, now: number): void;
}

/** Runs one race: sees that all sail the same course, times the finishes and makes the results. */
export class Committee {
  private readonly entries = new Map<number, Entry>();
  private readonly ballot = new Ballot();
  private course: Course | null = null;
  private firstIn = Number.POSITIVE_INFINITY;
  private results: FromRelay | null = null;

  constructor(
    private readonly plan: RacePlan,
    private readonly voice: Voice,
  ) {
    for (let slot = 1; slot <= plan.ai; slot++) this.enter(-slot, '');
  }

  enter(id: number, sail: string): void {
    const wake = new Wake(this.pace.top, this.plan.seq);
    const nothingYet = { umpire: null, claim: null, seenAt: null, outcome: null, hasLeft: false };
    this.entries.set(id, { id, sail, wake, ...nothingYet });
  }

  takeCourse(id: number, message: CourseMessage, now: number): void {
    if (!courseFrom(message, this.plan.cls)) {
      this.expel(id, now);
      return;
    }
    this.ballot.add(id, message);
    if (id === this.plan.courseHost || this.raceTime(now) >= 0) this.agree(now);
  }

  /** Takes a boat's state; false for an impossible one, which is not to be passed on. */
  see(id: number, state: readonly number[], now: number): boolean {
    const entry = this.entries.get(id);
    const from = entry?.wake.last;
    const to = entry?.wake.follow(state, this.raceTime(now));
    if (!entry || !to) return false;
    if (this.course && from && id > 0) {
      entry.umpire ??= new Umpire(this.course, this.pace);
      entry.umpire.watch(from, to);
    }
    return true;
  }

  /** A screen says that a boat has finished, at race time `rt` (ms) and with `pen` penalty turns not done. */
  claim(id: number, rt: number, pen: number, now: number): void {
    const entry = this.entries.get(id);
    const at = this.raceTime(now);
    if (!entry || entry.claim || at < 0) return;
    entry.claim = { rt, pen, at };
    // Only the host's screen sails the computer sailors, so its word on their finish is taken as it is.
    if (id < 0) this.decide(entry, { t: 'fin', id, rt: clamp(rt, 0, Math.round(1000 * at)), pen });
  }

  leave(id: number, now: number): void {
    const gone = [...this.entries.values()].filter(
      (one) => one.id === id || (one.id < 0 && id === this.plan.host),
    );
    for (const entry of gone) {
      entry.hasLeft = true;
      if (this.raceTime(now) < 0) this.entries.delete(entry.id);
    }
    this.voice.tell({ t: 'left', id });
  }

  tick(now: number): void {
    const at = this.raceTime(now);
    if (at < 0) return;
    if (!this.course) this.agree(now);
    for (const entry of this.entries.values()) {
      const outcome = entry.id > 0 && !entry.outcome && this.judge(entry, at);
      if (outcome) this.decide(entry, outcome);
    }
    this.publish(at);
  }

  /** Tells a player all that was said while its line was down. */
  brief(id: number): void {
    for (const { id: other, outcome, hasLeft } of this.entries.values()) {
      if (outcome?.t === 'fin' || (outcome && other === id)) this.voice.tell(outcome, id);
      if (hasLeft && other > 0) this.voice.tell({ t: 'left', id: other }, id);
    }
    if (this.results) this.voice.tell(this.results, id);
  }

  private get pace(): Pace {
    return PACES[this.plan.cls];
  }

  private raceTime(now: number): number {
    return (now - this.plan.gun) / 1000;
  }

  private agree(now: number): void {
    const message = this.ballot.choose(this.plan.courseHost);
    if (!message) return;
    this.course ??= courseFrom(message, this.plan.cls);
    for (const id of this.ballot.takeStrays()) this.expel(id, now);
  }

  private expel(id: number, now: number): void {
    this.entries.delete(id);
    this.voice.expel(id, now);
  }

  private judge(entry: Entry, at: number): Outcome | null {
    const { id, umpire, claim } = entry;
    if (umpire?.hasFinished) {
      entry.seenAt ??= at;
      if (!claim && at - entry.seenAt < PATIENCE_S) return null;
      const pen = claim?.pen ?? (umpire.owesTurn ? 1 : 0);
      const seconds = umpire.finishTime(claim && claim.rt / 1000);
      return { t: 'fin', id, rt: Math.round(1000 * seconds), pen, sv: 1 };
    }
    if (!claim || at - claim.at < PATIENCE_S) return null;
    if (this.course) return { t: 'nf', why: umpire?.missing ?? 'start' };
    const rt = clamp(claim.rt, 1000 * (claim.at - LATE_S), 1000 * claim.at);
    return { t: 'fin', id, rt: Math.max(0, Math.round(rt)), pen: claim.pen };
  }

  private decide(entry: Entry, outcome: Outcome): void {
    entry.outcome = outcome;
    if (outcome.t === 'nf') this.voice.tell(outcome, entry.id);
    else {
      this.voice.tell(outcome);
      this.firstIn = Math.min(this.firstIn, outcome.rt / 1000);
    }
  }

  /** Tells everybody the results once the race is over, and again when a late boat comes in. */
  private publish(at: number): void {
    const entries = [...this.entries.values()];
    const isOver =
      at > Math.min(this.firstIn + WAIT_S.first, WAIT_S.gun) ||
      entries.every(({ outcome, hasLeft }) => outcome || hasLeft);
    if (!isOver) return;
    const results: FromRelay = { t: 'results', rows: resultsOf(entries) };
    if (JSON.stringify(results) === JSON.stringify(this.results)) return;
    this.results = results;
    this.voice.tell(results);
  }
}
