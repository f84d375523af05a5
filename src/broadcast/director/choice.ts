import type { Candidate, DirectorState, Shot } from './types';

/** Nobody takes in a shorter shot, ms; only the start can't wait for its end. */
export const LEAST_HOLD = 4000;
/** A shot stays so long before a better one may replace it, ms. */
export const MIN_HOLD = 10_000;
/** From this age on it makes way for whatever else is best, ms. */
export const MAX_HOLD = 20_000;
/** Between the two a rival must be this much better. */
export const HYST = 15;
export const ONBOARD_MS = 6000;
/** A tack in a training may replace a shot that has stood this long, ms. */
export const TACK_CUT_AFTER = 5000;
/** A change waits so much longer for the end of a manoeuvre, ms. */
export const MANOEUVRE_GRACE = 8000;
const SHORTEST_TACK = 0.6 * MIN_HOLD;
/** Boats further apart than this aren't glided between, metres. */
const CUT_FROM_M = 400;

/** The candidate that replaces a shot which the viewer has seen for `held` ms; null keeps it. The list is in order, best first. */
export function nextShot(
  list: readonly Candidate[],
  current: Shot | null,
  held: number,
  state: DirectorState,
): Shot | null {
  if (!current) return list[0] ?? { kind: 'WIDE', ids: [] };
  const ofOtherKind = () => list.find(({ kind }) => kind !== current.kind) ?? null;
  const forced = list.find((candidate) => candidate.forced);
  if (forced?.kind === current.kind) return null;
  if (held < LEAST_HOLD && forced?.kind !== 'START') return null;
  if (forced) return forced;
  if (current.forced) {
    // The next boat for the finish is near its line already: the shot would be back at once.
    const isAwaited =
      current.kind === 'FINISH' && state.nextMark?.isFinish && list.some(({ kind }) => kind === 'MARK');
    return isAwaited ? null : ofOtherKind();
  }

  const isBusy = !!state.boats.find(({ id }) => current.ids.includes(id))?.manoeuvre;
  if (current.kind === 'ONBOARD') return held >= ONBOARD_MS ? ofOtherKind() : null;
  if (current.kind === 'TACK') {
    const isSeen = held >= SHORTEST_TACK && state.t >= (current.until ?? 0);
    return isSeen && !isBusy ? ofOtherKind() : null;
  }
  const tack = list.find(({ kind }) => kind === 'TACK');
  if (tack && held >= TACK_CUT_AFTER && !isBusy) return tack;
  if (held < MIN_HOLD || (isBusy && held < MAX_HOLD + MANOEUVRE_GRACE)) return null;

  const others = list.filter((candidate) => !sameTarget(candidate, current));
  if (held >= MAX_HOLD) return others.find(({ kind }) => kind !== current.kind) ?? others[0] ?? null;
  const same = list.find((candidate) => sameTarget(candidate, current));
  const alike = same ?? list.find(({ kind }) => kind === current.kind);
  return others.find(({ score }) => score >= (alike?.score ?? 0) + HYST) ?? null;
}

export function sameTarget(a: Shot | null, b: Shot | null): boolean {
  return (
    !!a &&
    !!b &&
    a.kind === b.kind &&
    a.ids.length === b.ids.length &&
    a.ids.every((id, place) => id === b.ids[place])
  );
}

/** Whether the camera can glide from one shot to the next, or the picture must cut. */
export function transition(a: Shot | null, b: Shot | null, { posOf }: DirectorState): 'cut' | 'ease' {
  if (!a || !b) return 'cut';
  if ([a.kind, b.kind].some((kind) => kind === 'ONBOARD' || kind === 'START')) return 'cut';
  const from = a.ids[0] && posOf?.(a.ids[0]);
  const to = b.ids[0] && posOf?.(b.ids[0]);
  return from && to && Math.hypot(from.x - to.x, from.y - to.y) > CUT_FROM_M ? 'cut' : 'ease';
}
