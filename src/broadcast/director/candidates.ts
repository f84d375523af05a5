/*
 * Lists what could be shown at one moment, each with a score, best first. WIDE is in it at any
 * time, so the list is never empty; a race and a training each add their own kinds, and ONBOARD
 * joins in both. The memory is only read here: whoever changes the shot must record when WIDE and
 * ONBOARD began, or their scores and pauses go wrong.
 */
import type { Candidate, DirectedBoat, DirectorState, ShotKind } from './types';

/** The beginnings of the last such shots, epoch ms. */
export interface Memory {
  lastWide: number | null;
  lastOnboard: number | null;
}

export const RACE_KINDS: readonly ShotKind[] = [
  'WIDE',
  'LEADER',
  'DUEL',
  'MARK',
  'START',
  'FINISH',
  'ONBOARD',
];
export const TRAINING_KINDS: readonly ShotKind[] = ['WIDE', 'FASTEST', 'TACK', 'ONBOARD'];

/** An onboard shot comes no sooner after the last one, ms. */
export const ONBOARD_EVERY = 60_000;
const WIDE_EVERY = 60_000;
/** In a replay that runs faster, tacks are over at once and the view from aboard only shakes. */
const FASTEST_CLOSE_UP = 4;
/** The start is on the picture from so long before the gun to so long after it, ms. */
const BEFORE_GUN = 60_000;
const AFTER_GUN = 20_000;
const AFTER_CROSSING = 10_000;
const BEFORE_TACK = 3000;
const IN_TACK = 500;
const AFTER_TACK = 3000;
const MARK_RADIUS_M = 120;
const DUEL_LENGTHS = 4;
const USUAL_LENGTH_M = 4;
const UNRANKED = 99;

/** All that there is to show at this moment, best first. */
export function candidates(state: DirectorState, memory: Memory): Candidate[] {
  const { t, training, boats, pace = 1 } = state;
  const racing = boats.filter(({ status, sog }) => status === 'racing' || (training && sog != null));
  // The pause is scaled by the pace because t is the session's clock: at pace 4, a minute for the
  // viewer is 240 s here.
  const found: Candidate[] = [shot('WIDE', [], isOver(t, memory.lastWide, pace * WIDE_EVERY) ? 52 : 28)];
  if (training) addTrainingShots(found, state);
  else addRaceShots(found, state, racing);
  if (racing.length && pace <= FASTEST_CLOSE_UP && isOver(t, memory.lastOnboard, pace * ONBOARD_EVERY)) {
    const favourite = training ? state.fastestId : state.leaderId;
    found.push(shot('ONBOARD', [favourite ?? racing[0]!.id], 46));
  }
  // The sort is stable, so on equal scores the one added first wins: WIDE with 52 stays before a
  // DUEL with 52.
  return found.sort((a, b) => b.score - a.score);
}

function shot(kind: ShotKind, ids: string[], score: number): Candidate {
  return { kind, ids, score };
}

function isOver(t: number, since: number | null, ms: number): boolean {
  return since == null || t - since > ms;
}

function addRaceShots(found: Candidate[], state: DirectorState, racing: DirectedBoat[]): void {
  const { t, gunMs, finishNear, finishCrossedAt, nextMark } = state;
  if (gunMs !== null && t >= gunMs - BEFORE_GUN && t <= gunMs + AFTER_GUN) {
    found.push({ ...shot('START', [], 100), forced: true });
  }
  if (finishNear || (finishCrossedAt !== null && t - finishCrossedAt < AFTER_CROSSING)) {
    found.push({ ...shot('FINISH', [], 95), forced: true });
  }
  // Sorts a copy, as the caller still takes the first of racing for ONBOARD when there is no
  // favourite.
  const ranked = [...racing].sort((a, b) => rankOf(a) - rankOf(b));
  const leader = racing.find(({ id }) => id === state.leaderId) ?? ranked[0];
  if (leader) found.push(shot('LEADER', [leader.id], 40));
  if (nextMark && racing.some((boat) => distance(boat, nextMark) < MARK_RADIUS_M)) {
    found.push(shot('MARK', [], 70));
  }
  // Compares neighbours in rank only and stops at the first close pair, which is the best placed.
  // Place 0 has nobody ahead.
  const behind = ranked.findIndex((boat, place) => place > 0 && isDuel(ranked[place - 1]!, boat));
  if (behind > 0) {
    const better = ranked[behind - 1]!;
    const ids = [better.id, ranked[behind]!.id];
    // Each rank further back costs 2 points, up to 10: the pair led by rank 1 gets 62, by rank 3
    // 58, and from rank 6 on 52.
    found.push(shot('DUEL', ids, 62 - Math.min(10, 2 * (rankOf(better) - 1))));
  }
}

function rankOf({ rank }: DirectedBoat): number {
  return rank ?? UNRANKED;
}

function isDuel(a: DirectedBoat, b: DirectedBoat): boolean {
  // The longer boat sets the reach, and a length of 0 counts as 4 m.
  return distance(a, b) <= DUEL_LENGTHS * Math.max(a.len || USUAL_LENGTH_M, b.len || USUAL_LENGTH_M);
}

function distance(a: { x: number; y: number }, b: { x: number; y: number }): number {
  return Math.hypot(a.x - b.x, a.y - b.y);
}

function addTrainingShots(found: Candidate[], { t, fastestId, tacks, pace = 1 }: DirectorState): void {
  if (fastestId) found.push(shot('FASTEST', [fastestId], 42));
  if (pace > FASTEST_CLOSE_UP) return;
  // A tack is offered only around its beginning, so that nobody joins it halfway: with t0 at 7 s,
  // from 4 s to 7.5 s.
  const now = tacks.filter(({ t0 }) => t0 - BEFORE_TACK <= t && t <= t0 + IN_TACK);
  if (!now.length) return;
  const { id, t1 } = now.reduce((first, tack) => (tack.t0 < first.t0 ? tack : first));
  // The tack soon leaves this list, so the shot itself carries the time until which it should
  // stay.
  found.push({ ...shot('TACK', [id], 80), until: t1 + AFTER_TACK });
}
