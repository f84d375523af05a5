/*
 * Reads the race and changes nothing in it: one function turns the fleet into ordered rows by the
 * way each boat has left, the other finds where the player must sail next.
 */
import { clamp } from '#base/numbers';
import { legTarget, ranking, remaining } from '../course';
import type { Race } from '../race';
import type { NextTarget, PositionRow, RaceBoat } from '../types';

/** Best first, with the metres behind the leader until that one has finished. */
export function positions({ boats, course }: Race): PositionRow[] {
  const rows = boats.filter(isRanked).map(
    (b): PositionRow => ({
      b,
      id: b.id,
      rem: remaining(b.p, course, b.st.x, b.st.z),
      finished: b.finishTime ?? null,
      gap: null,
    }),
  );
  const ranked = ranking(rows);
  const leader = ranked[0];
  // With no ranked boats `leader` is undefined and the loop is skipped. Leader 400.2 m from home,
  // another 431.9 m: the gap is 32.
  if (leader?.finished === null) {
    for (const row of ranked) row.gap = Math.round(row.rem - leader.rem);
  }
  return ranked;
}

/**
 * A recorded boat inside a hole of its recording drops out, but keeps its row once it has
 * finished.
 */
function isRanked({ scenery, recOff, finishTime }: RaceBoat): boolean {
  return !scenery && !(recOff && finishTime === undefined);
}

/** Before the start it is the windward mark already. */
export function nextTarget({ course, me }: Race): NextTarget | null {
  if (me.p.finished !== null) return null;
  const target = legTarget(course, Math.max(1, me.p.leg));
  const leg = course.legs[clamp(me.p.leg, 1, course.legs.length - 1)];
  if (!target || !leg) return null;
  // A 'reach' leg is told as 'up'.
  return { kind: leg.dir === 'down' ? 'down' : 'up', x: target.x, z: target.z, what: leg.target };
}
