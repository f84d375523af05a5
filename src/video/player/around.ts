import { byStart } from '../clips/numbers';
import type { Clip, PlayableClip } from '../types';

/** Whether the replay's moment is in the clip. */
export function isDuring({ t0_ms, dur_s }: PlayableClip, t: number): boolean {
  return t >= t0_ms && t <= t0_ms + dur_s * 1000;
}

/** The clip at a moment; of several, the one that began last. `clips` are in the order of their starts. */
export function clipPlaying(clips: readonly PlayableClip[], t: number): PlayableClip | null {
  for (let i = clips.length - 1; i >= 0; i--) if (isDuring(clips[i]!, t)) return clips[i]!;
  return null;
}

/** The clip before or after one, in time. */
export function neighbourClip(
  clips: readonly PlayableClip[],
  { id }: Clip,
  direction: 1 | -1,
): PlayableClip | null {
  const sorted = [...clips].sort(byStart);
  const place = sorted.findIndex((clip) => clip.id === id);
  return place < 0 ? null : (sorted[place + direction] ?? null);
}

/** The boats that a clip shows, in the order in which they come into view. */
export function boatsInView({ in_view }: Clip): string[] {
  return [...new Set(in_view.map(({ boat }) => boat))];
}
