import { queryNumber } from '../fields';
import { FIX_ERROR, FIX_TIME, type Fix } from '../recording';
import type { Call } from '../router';
import { type Boat, between, type Session, shownBoats } from './session';

/** The whole-session answer has at most this many buckets a boat; the step grows with the session. */
const MOST_BUCKETS = 900;
const LARGEST_STEP_S = 600;

/** The first read of a finished session starts the making of its final tracks, which takes this long. */
const PLAN_MS = 5000;

/** GET /window: every boat's positions between two moments, one in each step. */
export function makeTrackWindow(): (session: Session, call: Call) => unknown {
  const readyAt = new Map<string, number>();
  return (session, call) => {
    const answer = trackWindow(session, call);
    if (session.live) return answer;
    const ready = readyAt.get(session.key) ?? call.now + PLAN_MS;
    readyAt.set(session.key, ready);
    const plan = call.now < ready ? { lane_plan_why: 'building' } : { lane_plan: { ready_ms: ready } };
    return { ...answer, ...plan };
  };
}

function trackWindow(session: Session, { query, now }: Call) {
  const from = Math.max(queryNumber(query, 'from', { fallback: session.first }), session.first);
  const open = !query.has('to');
  const to = Math.min(queryNumber(query, 'to', { fallback: now }), now);
  const adaptive = Math.max(1, Math.ceil((to - from) / 1000 / MOST_BUCKETS));
  const step = Math.round(queryNumber(query, 'step', { low: 1, high: LARGEST_STEP_S, fallback: adaptive }));

  const boats: Record<string, (number | null)[][]> = {};
  const mounted: string[] = [];
  for (const boat of shownBoats(session)) {
    const fixes = between(boat.fixes, from - session.start, to - session.start);
    if (!fixes.length) continue;
    const points =
      step === 1 ? fixes : lastOfEach(fixes, Math.floor(from / 1000) * 1000 - session.start, step);
    boats[boat.id] = points.map((fix) => pointOf(session, boat, fix));
    if (boat.recorded.mounted) mounted.push(boat.id);
  }
  return {
    boats,
    step_s: step,
    mount_corrected: mounted,
    to_ms: open ? now : to,
  };
}

/** The last fix of each bucket, under the bucket's start time. */
function lastOfEach(fixes: Fix[], from: number, step: number): Fix[] {
  const buckets: Fix[] = [];
  for (const fix of fixes) {
    const start = from + Math.floor((fix[FIX_TIME] - from) / (step * 1000)) * step * 1000;
    const last = buckets.at(-1)?.[FIX_TIME] === start ? buckets.length - 1 : buckets.length;
    buckets[last] = [start, ...(fix.slice(1) as [number, number])];
  }
  return buckets;
}

/** A point as it is sent: without its position error, and cut after the last thing known. */
function pointOf(session: Session, boat: Boat, fix: Fix): (number | null)[] {
  const [t, lon, lat, ...rest] = fix.slice(0, FIX_ERROR) as Fix;
  while (rest.length > 0 && rest.at(-1) === null) rest.pop();
  const point = [session.start + t, lon, lat, ...rest];
  if (session.live) revise(point as Fix, session.now, boat.index);
  return point;
}

/** The newest seconds of a live track still move a little from one read to the next. */
const SETTLED_MS = 20_000;
const REVISED_DEGREES = 0.000012;

function revise(point: Fix, now: number, seed: number): void {
  const fresh = 1 - (now - point[FIX_TIME]) / SETTLED_MS;
  if (fresh <= 0) return;
  const sway = Math.sin(point[FIX_TIME] / 9000 + seed) * REVISED_DEGREES * fresh;
  point[1] = Math.round((point[1] + sway * 1.7) * 1e7) / 1e7;
  point[2] = Math.round((point[2] - sway) * 1e7) / 1e7;
}
