import { candidates, type Memory } from './director/candidates';
import { nextShot, sameTarget, transition } from './director/choice';
import type { Candidate, Decision, DirectorState, Shot } from './director/types';

export { candidates, ONBOARD_EVERY, RACE_KINDS, TRAINING_KINDS } from './director/candidates';
export {
  HYST,
  LEAST_HOLD,
  MANOEUVRE_GRACE,
  MAX_HOLD,
  MIN_HOLD,
  ONBOARD_MS,
  TACK_CUT_AFTER,
} from './director/choice';

type Mode = 'auto' | 'follow' | 'hold';

/** So long ago that any shot has stood long enough. */
const LONG_AGO = -1e15;
/** A clock that falls back by more was moved by hand, ms. */
const SEEK_BACK = 5000;

/** Decides what the TV shows, and when the picture changes. */
export class Director {
  shot: Shot | null = null;
  /** The session's moment from which the shot's time is counted. */
  since = 0;
  readonly mem: Memory = { lastWide: null, lastOnboard: null };
  mode: Mode = 'auto';
  followId: string | null = null;
  /** What there was to show at the last update, best first. */
  list: Candidate[] = [];
  /** Asked for by hand; the next update takes it. */
  private pending: Shot | null = null;

  follow(id: string): void {
    this.mode = 'follow';
    this.followId = id;
    this.pending = { kind: 'FOLLOW', ids: [id] };
  }

  auto(): void {
    this.mode = 'auto';
    this.followId = this.pending = null;
    this.since = LONG_AGO;
  }

  /** Keeps the shot, or gives the choice back. */
  hold(on = this.mode !== 'hold'): void {
    this.mode = on ? 'hold' : 'auto';
  }

  /** To the next best thing to show, or back, and stays there. */
  step(direction: 1 | -1): void {
    const { list, shot } = this;
    if (!list.length) return;
    const place = Math.max(
      0,
      list.findIndex((candidate) => sameTarget(candidate, shot)),
    );
    const { kind, ids } = list[(place + direction + list.length) % list.length]!;
    this.mode = 'hold';
    this.pending = { kind, ids };
  }

  update(state: DirectorState): Decision {
    const { t } = state;
    const before = this.shot;
    if (before && t < this.since - SEEK_BACK) this.since = t;
    this.list = candidates(state, this.mem);
    const next = this.next(state) ?? (before ? null : { kind: 'WIDE' as const, ids: [] });
    if (!next || sameTarget(next, before)) return { shot: before!, changed: false, transition: null };
    const shot = { ...next };
    this.shot = shot;
    this.since = t;
    if (shot.kind === 'WIDE') this.mem.lastWide = t;
    if (shot.kind === 'ONBOARD') this.mem.lastOnboard = t;
    return { shot, changed: true, transition: this.transition(before, shot, state) };
  }

  /** What of a list, best first, should replace the shot now; null keeps it. */
  choose(list: readonly Candidate[], state: DirectorState): Shot | null {
    const held = (state.t - this.since) / (state.pace ?? 1);
    return nextShot(list, this.shot, held, state);
  }

  transition(from: Shot | null, to: Shot | null, state: DirectorState): 'cut' | 'ease' {
    return transition(from, to, state);
  }

  private next(state: DirectorState): Shot | null {
    const { pending, shot, followId } = this;
    this.pending = null;
    if (pending) return pending;
    if (this.mode === 'hold') return null;
    if (this.mode === 'follow') return shot?.kind === 'FOLLOW' ? null : { kind: 'FOLLOW', ids: [followId!] };
    return this.choose(this.list, state);
  }
}
