import { type CalibrationInfo, calibrateBoat } from '#session/jolts';
import type { JoltMap } from '#session/types';
import type { Splash } from './splash';
import { boatSplashes, eventsBetween, type SplashEvent } from './splash/events';
import type { FleetBoat, TrackSource } from './types';

export type SplashMap = Map<string, SplashEvent[]>;

/** Splashes fire only while playback is at most about `mostSpeed` times as fast as life, at most `lateMs` late, and at
 *  least `apartMs` apart. */
const FIRING = { mostSpeed: 5, spareMs: 30, lateMs: 1500, apartMs: 400 };

/** The jolts that agree with the heel drawn from the tracks, and what was found about each boat's. */
export function calibrateFleet(
  map: JoltMap | null,
  has: (id: string) => boolean,
  tracks: TrackSource,
): { jolts: JoltMap | null; info: Record<string, CalibrationInfo> } {
  const jolts: JoltMap = new Map();
  const info: Record<string, CalibrationInfo> = {};
  for (const [id, jumps] of map ?? []) {
    if (!has(id)) continue;
    const result = calibrateBoat(jumps, (t) => {
      const pose = tracks.sampleSource?.(id, t, false);
      return pose?.att ? pose.heel : null;
    });
    info[id] = result.info;
    if (result.list.length) jolts.set(id, result.list);
  }
  return { jolts: jolts.size ? jolts : null, info };
}

export function fleetSplashes(jolts: JoltMap): SplashMap {
  const splashes: SplashMap = new Map();
  for (const [id, jumps] of jolts) {
    const events = boatSplashes(jumps);
    if (events.length) splashes.set(id, events);
  }
  return splashes;
}

/** Fires what the playhead passed between a boat's last two poses, while it plays near life's own speed. */
export function fireSplashes(
  splash: Splash,
  events: readonly SplashEvent[] | undefined,
  b: FleetBoat,
  from: number,
  to: number,
  dt: number,
): void {
  if (!events || to - from > FIRING.mostSpeed * dt * 1000 + FIRING.spareMs) return;
  for (const event of eventsBetween(events, from, to)) {
    const isLate = to - event.t_ms > FIRING.lateMs;
    if (isLate || Math.abs(event.t_ms - b.splashAt) < FIRING.apartMs) continue;
    splash.burst(b, event);
    b.splashAt = event.t_ms;
  }
}
