import { clamp, smooth } from '#base/numbers';
import type { CrossKind, CrossState, CrossWindow, Side } from '../types';
import { HIP_MIN, SEAT_X, SEAT_Y } from './clearance';

/** Seconds a crossing takes when only time drives it. */
export const TACK_S = 1.2;
export const GYBE_S = 0.8;
/** Seconds between the start of the sailor's duck and the boom's swing, for whoever swings the boom. */
export const LEAD_TACK_S = 0.4;
export const LEAD_GYBE_S = 0.3;

const RULE = {
  longestStep: 0.1,
  /** A boom further out than this (radians) gybes; so does a measured jump shorter than this (ms). */
  gybeBoom: 0.8,
  gybeJumpMs: 900,
  /** A wish must hold this long before the sailor goes, or turns back halfway; seconds. */
  resolve: 0.1,
  coolAfterCrossing: 1,
  coolAfterJump: 0.6,
  /** Boom angles, radians: over on the other side before the sailor has begun to cross; still on the old side of a
   *  crossing. */
  crossedBoom: 0.04,
  oldSideBoom: 0.02,
  leastStartBoom: 0.1,
  leastNewBoom: 0.12,
  usualNewBoom: 0.3,
  leastHelmSide: 0.05,
  /** Share of a crossing per second, at most. */
  fastest: 2.5,
  /** Until this phase a crossing can simply be dropped. */
  droppable: 0.3,
};

/** A measured crossing is drawn out on both sides, by a share of its length and ms on top. */
const LEAD = { share: 0.25, ms: 150 };
const TAIL = { share: 0.35, ms: 250 };

const DUCK = { fold: 1.2, tuck: 0.3, hips: SEAT_Y - HIP_MIN };
/** How much of a crossing the way down (and the way up) takes. */
const DUCK_SHARE: Record<CrossKind, number> = { tack: 0.36, gybe: 0.3 };

export interface CrossHints {
  /** The boom angle aimed at, radians. */
  want?: number | null;
  /** −1..1, asked only without `want`: the side to sit for, wherever the boom is. */
  helmSide?: number | null;
  win?: CrossWindow | null;
}

export interface CrossKey {
  /** The hips' x in the boat's frame. */
  lat: number;
  /** 0 hiked, 1 at the lowest. */
  d: number;
  /** The side the figure is mirrored to. */
  sgn: Side;
  hipY: number;
  fold: number;
  tuck: number;
  /** The head's turn to the bow, 0..1. */
  look: number;
  /** The hands' spread away from the body, 0..1: none where they change over. */
  hand: number;
}

export function newCross(side: Side = 1): CrossState {
  return {
    side,
    active: false,
    p: 0,
    from: side,
    to: side,
    kind: 'tack',
    t: 0,
    th0: RULE.leastStartBoom,
    pend: 0,
    cool: 0,
    wantNew: RULE.usualNewBoom,
  };
}

/** The side that `helmSide` alone asks for; null when the boom decides. */
export function askedSide({ want, helmSide }: CrossHints): Side | null {
  const isAsked = want == null && !!helmSide && Math.abs(helmSide) > RULE.leastHelmSide;
  return isAsked ? sideOf(helmSide) : null;
}

/** Moves the sailor on by `dt` seconds, for a boom angle and what is known of where it is going. */
export function stepCross(state: CrossState, boom: number, dt: number, hints: CrossHints = {}): CrossState {
  const step = clamp(dt || 0, 0, RULE.longestStep);
  if (followJump(state, boom, hints.win)) return state;
  const asked = askedSide(hints);
  if (asked) goTo(state, boom, step, asked);
  else if (state.active) runCrossing(state, boom, step, hints.want);
  else rest(state, boom, step, hints.want);
  return state;
}

/** Where the body is at a phase of the crossing. */
export function crossKeys(
  phase: number,
  from: Side,
  to: Side,
  kind: CrossKind = 'tack',
  result: CrossKey = { lat: 0, d: 0, sgn: 1, hipY: 0, fold: 0, tuck: 0, look: 0, hand: 0 },
): CrossKey {
  const p = clamp(phase, 0, 1);
  const duck = DUCK_SHARE[kind];
  const depth = smooth(0, duck, p) * (1 - smooth(1 - duck, 1, p));
  const isOver = p >= 0.5;
  result.lat = SEAT_X * (isOver ? to * smooth(0.5, 0.94, p) : from * (1 - smooth(0.06, 0.5, p)));
  result.d = depth;
  result.sgn = isOver ? to : from;
  result.hipY = SEAT_Y - DUCK.hips * depth;
  result.fold = DUCK.fold * depth;
  result.tuck = DUCK.tuck * depth;
  result.look = depth;
  result.hand = Math.abs(1 - 2 * smooth(0.36, 0.64, p));
  return result;
}

/** True while a measured jump sets the phase. */
function followJump(state: CrossState, boom: number, win: CrossWindow | null | undefined): boolean {
  const isUsable = !!win && Number.isFinite(win.t) && win.c1 > win.c0;
  if (isUsable) {
    const length = win.c1 - win.c0;
    const span = length * (1 + LEAD.share + TAIL.share) + LEAD.ms + TAIL.ms;
    const p = 0.5 + (win.t - win.mid) / span;
    if (p > 0 && p < 1) {
      if (!state.win) {
        state.from = win.from;
        state.to = win.to;
        state.kind = Math.abs(boom) > RULE.gybeBoom || length < RULE.gybeJumpMs ? 'gybe' : 'tack';
      }
      state.active = true;
      state.win = true;
      state.p = p;
      state.t = 0;
      return true;
    }
  }
  if (state.win) {
    // Without a window the playhead has left the jump's time: the boom says where the sailor sits now.
    const side = isUsable ? (win.t >= win.mid ? win.to : win.from) : sideOf(boom);
    state.win = false;
    settle(state, side, RULE.coolAfterJump);
  }
  return false;
}

/** Only time drives a crossing that was asked for: the boom may never follow. */
function goTo(state: CrossState, boom: number, dt: number, side: Side): void {
  if (!state.active) {
    if (side === state.side) return;
    start(state, boom, side, 0);
  }
  if (side !== state.to) turnBack(state);
  state.t += dt;
  state.p = Math.min(Math.max(state.p, state.t / durationOf(state.kind)), state.p + RULE.fastest * dt);
  if (state.p >= 1) settle(state, side, 0);
}

function rest(state: CrossState, boom: number, dt: number, want: number | null | undefined): void {
  state.cool = Math.max(0, state.cool - dt);
  const wish = wishedSide(state.side, want);
  const isBoomOver = -boom * state.side > RULE.crossedBoom;
  state.pend = wish !== state.side && state.cool === 0 ? state.pend + dt : 0;
  if (!isBoomOver && state.pend < RULE.resolve) return;
  start(state, boom, isBoomOver ? sideOf(boom) : wish, isBoomOver ? 0.5 : 0);
  state.wantNew = Math.max(RULE.leastNewBoom, Math.abs(want || RULE.usualNewBoom));
}

function start(state: CrossState, boom: number, to: Side, phase: number): void {
  state.active = true;
  state.win = false;
  state.t = 0;
  state.pend = 0;
  state.from = state.side;
  state.to = to;
  state.kind = Math.abs(boom) > RULE.gybeBoom ? 'gybe' : 'tack';
  state.th0 = Math.max(RULE.leastStartBoom, Math.abs(boom));
  state.p = phase;
}

/** Time alone carries the sailor to the middle; only the boom's own crossing lets the sailor up again. */
function runCrossing(state: CrossState, boom: number, dt: number, want: number | null | undefined): void {
  state.t += dt;
  const onOldSide = boom * state.from;
  const isBoomOld = onOldSide > RULE.oldSideBoom;
  const byBoom = isBoomOld
    ? 0.5 * clamp(1 - onOldSide / state.th0, 0, 1)
    : 0.5 + 0.5 * clamp(-onOldSide / state.wantNew, 0, 1);
  const byTime = Math.min(isBoomOld ? 0.5 : 1, state.t / durationOf(state.kind));
  state.p = Math.min(Math.max(state.p, byTime, byBoom), state.p + RULE.fastest * dt);

  const isCalledOff = isBoomOld && wishedSide(state.to, want) === state.from;
  state.pend = isCalledOff ? state.pend + dt : 0;
  if (isCalledOff && state.p < RULE.droppable) {
    settle(state, state.from, RULE.coolAfterCrossing);
  } else if (state.pend >= RULE.resolve) {
    turnBack(state);
  } else if (state.p >= 1 && boom * state.to > 0) {
    settle(state, state.to, RULE.coolAfterCrossing);
  }
}

/** A tack that failed halfway: without this the sailor would wait under the boom until the next one. */
function turnBack(state: CrossState): void {
  const oldSide = state.from;
  state.from = state.to;
  state.to = oldSide;
  // Crossings are symmetric, so the body stays where it is.
  state.p = 1 - state.p;
  state.t = state.p * durationOf(state.kind);
  state.pend = 0;
}

function durationOf(kind: CrossKind): number {
  return kind === 'gybe' ? GYBE_S : TACK_S;
}

function settle(state: CrossState, side: Side, cool: number): void {
  state.active = false;
  state.side = side;
  state.p = 0;
  state.cool = cool;
}

function wishedSide(present: Side, want: number | null | undefined): Side {
  return want == null ? present : sideOf(want);
}

function sideOf(angle: number): Side {
  return angle >= 0 ? 1 : -1;
}
