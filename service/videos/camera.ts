import { angDiff, makeProjector, wrap360 } from '#base/geo';
import { FIX_TIME, type Fix } from '../recording';
import { firstAtOrAfter, type Session, shownBoats } from '../session/session';
import type { Clip } from '../state';

/** Farther boats are too small to be told apart, metres. */
const SIGHT = 120;
/** Whoever films holds the phone a little downward, degrees. */
const DOWN = 1.5;

/** Where the clip's camera was, a row as the pages read it; nothing where its boat has no track. */
export function cameraOf(session: Session, id: string, clip: Clip): number[][] {
  const filmed = session.recording.clips?.find(({ name, boat }) => name === id && boat === clip.boat);
  if (filmed) return filmed.samples;
  const fixes = fixesOf(session, clip.boat);
  if (clip.t0_ms === null || !fixes.length) return [];
  // Whoever films looks where the boat goes.
  const samples: number[][] = [];
  for (let second = 0; second <= Math.ceil(clip.dur_s); second++) {
    const at = placeAt(fixes, clip.t0_ms - session.start + second * 1000);
    const next = placeAt(fixes, clip.t0_ms - session.start + second * 1000 + 3000);
    if (!at || !next) continue;
    const [x, z] = makeProjector(...at).toXZ(...next);
    samples.push([second, ...at, wrap360((Math.atan2(x, -z) * 180) / Math.PI), -DOWN, 0, 0.5]);
  }
  return samples;
}

/** The boats that the clip shows, and from when to when. */
export function inView(session: Session, id: string, clip: Clip) {
  if (clip.t0_ms === null) return [];
  const start = clip.t0_ms - session.start;
  const spans: { boat: string; from: number; to: number }[] = [];
  const samples = cameraOf(session, id, clip);
  for (const boat of shownBoats(session)) {
    if (boat.id === clip.boat || boat.recorded.role === 'buoy') continue;
    let open: (typeof spans)[number] | null = null;
    for (const [second, lat, lon, bearing] of samples as [number, number, number, number][]) {
      const there = placeAt(boat.fixes, start + second * 1000);
      const [x, z] = there ? makeProjector(lat, lon).toXZ(...there) : [SIGHT, SIGHT];
      const off = angDiff(bearing, (Math.atan2(x, -z) * 180) / Math.PI);
      if (Math.hypot(x, z) > SIGHT || Math.abs(off) > clip.hfov_deg / 2) open = null;
      else if (open) open.to = second;
      else {
        open = { boat: boat.id, from: second, to: second };
        spans.push(open);
      }
    }
  }
  return spans.filter(({ from, to }) => to > from);
}

export function fixesOf(session: Session, boat: string): Fix[] {
  return session.boats.find(({ id }) => id === boat)?.fixes ?? [];
}

/** [lat, lon] at a moment from the recording's start; null away from the track. */
export function placeAt(fixes: Fix[], t: number): [number, number] | null {
  const after = firstAtOrAfter(fixes, t);
  const b = fixes[after];
  const a = b && b[FIX_TIME] === t ? b : fixes[after - 1];
  if (!a || !b) return null;
  const share = a === b ? 0 : (t - a[FIX_TIME]) / (b[FIX_TIME] - a[FIX_TIME]);
  return [a[2] + (b[2] - a[2]) * share, a[1] + (b[1] - a[1]) * share];
}
