import { clamp } from '#base/numbers';
import type { Clip, ClipWhistle, PlayableClip } from '../types';

/** A whistle with the clip in which it is heard best. */
export interface WhistleMark extends ClipWhistle {
  clip: PlayableClip;
}

/** Whistles nearer to each other than this are one blast that several cameras heard, ms. */
const MERGE_MS = 700;
/** The next whistle is at least so far ahead, as a nearer one is being heard already; the one before is at least so far
 *  back, so that a second press doesn't find the same one again. */
const NEXT_MS = 400;
const BACK_MS = 1500;

/** The whistles of all clips, in time. */
export function whistleMarks(clips: readonly PlayableClip[]): WhistleMark[] {
  const heard = clips.flatMap((clip) => whistlesOf(clip).map((whistle) => ({ ...whistle, clip })));
  const marks: WhistleMark[] = [];
  for (const mark of heard.sort((a, b) => a.t_ms - b.t_ms)) {
    const last = marks.at(-1);
    if (!last || mark.t_ms - last.t_ms >= MERGE_MS) marks.push(mark);
    else if (mark.conf > last.conf) marks[marks.length - 1] = mark;
  }
  return marks;
}

export function nextWhistle(marks: readonly WhistleMark[], t: number, direction: 1 | -1): WhistleMark | null {
  if (direction > 0) return marks.find(({ t_ms }) => t_ms > t + NEXT_MS) ?? null;
  return marks.filter(({ t_ms }) => t_ms < t - BACK_MS).at(-1) ?? null;
}

/** Without sound there is nothing to hear, whatever the service lists. */
export function whistlesOf({ has_audio, audio_removing, whistles }: Clip): readonly ClipWhistle[] {
  return has_audio && !audio_removing ? whistles : [];
}

/** Where in its clip a whistle is, 0 to 1. */
export function whistleShare({ t0_ms, dur_s }: PlayableClip, { t_ms }: ClipWhistle): number {
  return clamp((t_ms - t0_ms) / Math.max(1, dur_s * 1000), 0, 1);
}
