import { clamp } from '#base/numbers';

/** Pause between two live polls. All times in ms. */
export const POLL_MS = 3000;
export const STATUS_MS = 30_000;
export const ROSTER_MS = 30_000;
export const BINS_MS = 60_000;
/** Pause between two checks of a running session that is not live. */
export const QUIET_POLL_MS = 60_000;
/** The server may still change its newest seconds: each tail read covers them again. */
export const TAIL_REVISE_MS = 30_000;
/** While following, the playhead stays this far behind the newest data, even just before more arrives. */
export const LIVE_DELAY_MS = 2500;
/** A running session with a fix this recent is live. */
export const LIVE_FRESH_MS = 5 * 60_000;
/** Without a fix for longer than this it has ended. */
export const LIVE_STALE_MS = 15 * 60_000;
/** After a seek to no more than this before the live edge, the playhead follows again. */
export const SNAP_MS = 4000;
/** A playhead that plays on from an earlier moment follows again once it is this close to the live edge. */
const REACH_MS = 500;
/** The service corrects positions after the fact. A boat corrected by more than this jumps instead of gliding, m. */
export const REVISE_MAX_M = 25;
/** A smaller correction is not worth a glide, m. */
const REVISE_MIN_M = 0.05;

export interface Liveness {
  status?: string | null;
  idle?: boolean;
  lastFixMs: number | null;
  serverNowMs: number;
}

export type EndReason = 'stopped' | 'idle' | 'silent';

export function isRunning(status: string | null | undefined): boolean {
  return status === 'active' || status === 'paused';
}

export function isLiveNow(state: Liveness | null | undefined, freshMs = LIVE_FRESH_MS): boolean {
  return !!state && isRunning(state.status) && !state.idle && silence(state) <= freshMs;
}

export function endReason(state: Liveness | null | undefined, staleMs = LIVE_STALE_MS): EndReason | null {
  if (!state) return null;
  if (state.status && !isRunning(state.status)) return 'stopped';
  if (state.idle) return 'idle';
  return silence(state) > staleMs ? 'silent' : null;
}

/** No end: the server answers up to its own now. */
export function tailQuery(edge: number, reviseMs = TAIL_REVISE_MS): string {
  return `/window?from=${Math.floor(edge - reviseMs)}&step=1`;
}

const LAG_FILTER = {
  /** Share of the way that a shorter lag moves the held one. */
  down: 0.2,
  /** More than this is silence or a hidden page, not lag. */
  maxMs: 60_000,
};

/** Up at once, down slowly: one fast answer must not drag the playhead ahead of the data. */
export function lagUpdate(
  lag: number | null,
  observed: number,
  { down, maxMs }: typeof LAG_FILTER = LAG_FILTER,
): number | null {
  if (!(observed >= 0 && observed <= maxMs)) return lag;
  if (lag === null || observed >= lag) return observed;
  return lag + (observed - lag) * down;
}

/** The moment at which the following playhead aims. */
export function followTarget(
  serverNow: number,
  lagMs: number | null,
  edge: number,
  delayMs = LIVE_DELAY_MS,
): number {
  return Math.min(edge, serverNow - (lagMs ?? POLL_MS) - delayMs);
}

const FOLLOW_EASING = {
  easeMs: 2000,
  /** How far the clock's rate may leave 1. */
  maxRate: 0.5,
  /** Further off than this the clock jumps. */
  snapMs: 10_000,
};

/** The following clock's next time, never past the edge. */
export function followClock(
  t: number,
  dtMs: number,
  target: number,
  edge: number,
  { easeMs, maxRate, snapMs }: typeof FOLLOW_EASING = FOLLOW_EASING,
): number {
  if (!Number.isFinite(t) || Math.abs(target - t) > snapMs) return Math.min(edge, target);
  const rate = 1 + clamp((target - t) / easeMs, -maxRate, maxRate);
  return Math.min(edge, t + Math.max(0, dtMs) * rate);
}

/** Not live; riding the live edge; live, but watching an earlier moment. */
export type FollowMode = 'off' | 'follow' | 'free';

export type FollowEvent =
  | { type: 'live'; follow: boolean }
  | { type: 'ended' | 'tap' | 'pause' }
  | { type: 'seek' | 'reach'; t: number; target: number };

export function nextMode(mode: FollowMode, event: FollowEvent): FollowMode {
  if (event.type === 'ended') return 'off';
  if (mode === 'off') {
    if (event.type !== 'live') return 'off';
    return event.follow ? 'follow' : 'free';
  }
  switch (event.type) {
    case 'tap':
      return 'follow';
    case 'pause':
      return 'free';
    case 'seek':
      return event.t >= event.target - SNAP_MS ? 'follow' : 'free';
    case 'reach':
      return mode === 'follow' || event.t >= event.target - REACH_MS ? 'follow' : 'free';
    default:
      return mode;
  }
}

/** From the new position back to the old one, when the boat should glide between them. */
export function revisionOffset(
  old: { x: number; z: number } | null | undefined,
  revised: { x: number; z: number } | null | undefined,
  maxM = REVISE_MAX_M,
): { dx: number; dz: number } | null {
  if (!old || !revised) return null;
  const dx = old.x - revised.x;
  const dz = old.z - revised.z;
  const distance = Math.hypot(dx, dz);
  return distance >= REVISE_MIN_M && distance <= maxM ? { dx, dz } : null;
}

/** Since the newest fix; NaN, which no limit matches, when it is not known. */
function silence({ lastFixMs, serverNowMs }: Liveness): number {
  return serverNowMs - (lastFixMs ?? Number.NaN);
}
