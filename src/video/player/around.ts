import { byStart } from '../clips/numbers';
import type { Clip, PlayableClip } from '../types';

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

/** The boats that a clip shows, in the order in which they come into view. */
export function boatsInView({ in_view }: Clip): string[] {
  return [...new Set(in_view.map(({ boat }) => boat))];
}

/** Whether a boat is in view at a second of the clip. */
export function showsBoat({ in_view }: Clip, id: string, second: number): boolean {
  for (const { boat, from, to } of in_view) if (boat === id && second >= from && second <= to) return true;
  return false;
}

/** The boat that a clip is about: the one it was filmed from, or what a coach filmed. */
export function mainBoat(
  clip: Clip,
  second: number,
  roleOf: (id: string) => string | undefined,
): string | null {
  const { boat: own, in_view } = clip;
  if (own && roleOf(own) !== 'coach') return own;
  const others = in_view.filter(({ boat }) => boat !== own);
  const now = others.find(({ from, to }) => second >= from && second <= to);
  return (now ?? others[0])?.boat ?? own;
}
