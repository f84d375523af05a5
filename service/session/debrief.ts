import { speedFactor } from '#base/units';
import { Refusal } from '../http';
import { FIX_SPEED, FIX_TIME, type Jump } from '../recording';
import { type Boat, between, type Session, shownBoats } from './session';

const KNOTS = speedFactor('kn');
/** The speed before a manoeuvre is the mean of these seconds ahead of it. */
const APPROACH_FROM_MS = 6000;
const APPROACH_TO_MS = 1000;
/** A boat has recovered at this part of that speed; who hasn't by then is given up on. */
const RECOVERED = 0.9;
const LONGEST_MS = 30_000;

/** GET /debrief: what each tack and gybe cost, from the crews' crossings. Made once the session is over. */
export function debrief(session: Session): unknown {
  if (session.live) throw new Refusal(404, 'The debrief is made when the session is over.');
  const boats = shownBoats(session).map((boat) => {
    const rows = session.recording.jolts.filter((row) => row.boat === boat.recorded.boat_id);
    const turns = rows
      .flatMap(({ jumps }) => jumps)
      .filter(({ kind }) => kind !== 'roll')
      .sort((a, b) => a.t0_ms - b.t0_ms);
    const list = turns.flatMap((turn, i) => costOf(session, boat, turn, turns[i + 1]) ?? []);
    return [boat.id, { tacks: { list } }];
  });
  return { boats: Object.fromEntries(boats) };
}

function costOf({ start }: Session, { fixes }: Boat, { t0_ms, kind }: Jump, next: Jump | undefined) {
  const before = between(fixes, t0_ms - APPROACH_FROM_MS, t0_ms - APPROACH_TO_MS).map(speedOf);
  const after = between(fixes, t0_ms, Math.min(t0_ms + LONGEST_MS, next?.t0_ms ?? Number.POSITIVE_INFINITY));
  const approach = before.reduce((sum, speed) => sum + speed, 0) / before.length;
  if (!after.length || !(approach > 0)) return null;

  const slowest = after.reduce((least, fix) => (speedOf(fix) < speedOf(least) ? fix : least));
  const recovered = after.find(
    (fix) => fix[FIX_TIME] >= slowest[FIX_TIME] && speedOf(fix) >= RECOVERED * approach,
  );
  const end = (recovered ?? after.at(-1)!)[FIX_TIME];
  const lost = after.reduce((metres, fix, i) => {
    const seconds = ((after[i + 1] ?? fix)[FIX_TIME] - fix[FIX_TIME]) / 1000;
    return fix[FIX_TIME] < end ? metres + (approach - speedOf(fix)) * seconds : metres;
  }, 0);
  return {
    t_ms: start + t0_ms,
    kind,
    loss_m: rounded(Math.max(0, lost), 1),
    metrics: {
      censored: !recovered,
      recovery_s: rounded((end - t0_ms) / 1000, 1),
      retention: rounded(Math.min(1, speedOf(slowest) / approach), 3),
      pre_kn: rounded(approach * KNOTS, 2),
    },
  };
}

function speedOf(fix: Boat['fixes'][number]): number {
  return fix[FIX_SPEED] ?? 0;
}

function rounded(value: number, places: number): number {
  return Number(value.toFixed(places));
}
