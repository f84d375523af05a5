import { wrap360 } from '#base/geo';
import type { RecordedPose } from '#race/sim/types';
import type { Tracks } from '#session/tracks';
import { lastIndexAt, sampleIn } from '#session/tracks/poses';
import type { TrackSample } from '#session/types';

/** A boat is not shown inside a longer hole of its recording, ms. */
export const HOLE_MS = 30_000;
/** Where nobody has a position, the fleet is looked for at later moments, ms. */
const LOOK = { stepMs: 15_000, furthestMs: 120_000 };

/** Where the recording has a boat, from its 1 s track; nothing where it has none. Written into `result` when one is
 *  given. */
export function poseAt(
  series: readonly TrackSample[] | undefined,
  ms: number,
  result: RecordedPose = { x: 0, z: 0, hdg: null, heel: 0, pitch: 0, sog: 0 },
): RecordedPose | null {
  const pose = sampleIn(series, ms, HOLE_MS);
  if (!pose) return null;
  result.x = pose.x;
  result.z = pose.z;
  result.hdg = pose.hdg === null ? null : wrap360(pose.hdg);
  result.heel = pose.heel;
  result.pitch = pose.pitch;
  result.sog = pose.sog ?? 0;
  return result;
}

/**
 * Like `poseAt`, for counting what a boat sailed: null in a hole of the recording, where `poseAt` still shows
 * the boat at its last place for a while.
 */
export function seenAt(series: readonly TrackSample[] | undefined, ms: number): RecordedPose | null {
  if (!series) return null;
  const i = lastIndexAt(series, ms);
  const [before, after] = [series[i], series[i + 1]];
  if (!before || (before.t < ms && !(after && after.t - before.t <= HOLE_MS))) return null;
  return poseAt(series, ms);
}

/** The fleet at a moment, or a little later where nobody has a position then. */
export function fleetPoses(tracks: Pick<Tracks, 'fine'>, ids: Iterable<string>, ms: number): RecordedPose[] {
  const fleet = [...ids];
  for (let later = 0; later <= LOOK.furthestMs; later += LOOK.stepMs) {
    const poses = fleet.flatMap((id) => poseAt(tracks.fine.get(id), ms + later) ?? []);
    if (poses.length) return poses;
  }
  return [];
}
