import type { Clip, PlayableClip } from '../types';

/** The clips' places in time, from 1: the same on the timeline, in the player and in the editor's list. */
export function clipNumbers(rows: readonly Clip[]): Map<string, number> {
  const placed = rows.filter(({ t0_ms, status }) => t0_ms !== null && status !== 'deleted').sort(byStart);
  return new Map(placed.map(({ id }, index) => [id, index + 1]));
}

/** In time order; those that start together, by their ids. */
export function byStart(a: Clip, b: Clip): number {
  return (a.t0_ms ?? 0) - (b.t0_ms ?? 0) || (a.id < b.id ? -1 : Number(a.id > b.id));
}

/** Whether the replay's moment is in the clip, or up to `lead` ms before it. */
export function isDuring({ t0_ms, dur_s }: PlayableClip, t: number, lead = 0): boolean {
  return t >= t0_ms - lead && t <= t0_ms + dur_s * 1000;
}

/** The clip at a moment that isn't among the `dismissed`; of several, the one that began last. `clips` are in the order
 *  of their starts. */
export function clipPlaying(
  clips: readonly PlayableClip[],
  t: number,
  dismissed: ReadonlySet<string>,
): PlayableClip | null {
  for (let i = clips.length - 1; i >= 0; i--) {
    const clip = clips[i]!;
    if (isDuring(clip, t) && !dismissed.has(clip.id)) return clip;
  }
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
