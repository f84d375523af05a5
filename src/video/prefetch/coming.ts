import { clamp } from '#base/numbers';
import { byStart } from '../clips/order';
import { MAX_RATE } from '../player/instep/decision';
import type { PlayableClip } from '../types';

/** What a browser tells of its connection, if anything. */
export interface Link {
  saveData?: boolean;
  effectiveType?: string;
  /** Mbit/s */
  downlink?: number;
}

/** The clip in the player. */
export interface Shown {
  id: string;
  isLoading: boolean;
  /** All of its file is there. */
  isComplete: boolean;
}

const FAST_DOWNLINK = 5;
const SLOW = ['slow-2g', '2g', '3g'];

/** How many clips a connection can load ahead. */
export function clipsAhead({ saveData, effectiveType = '', downlink = FAST_DOWNLINK }: Link = {}): number {
  if (saveData || SLOW.includes(effectiveType)) return 1;
  return effectiveType === '4g' && downlink >= FAST_DOWNLINK ? 3 : 2;
}

/** How many of them may load now: never at the cost of the clip on show. */
export function clipsBeside(shown: Shown | null, most: number): number {
  if (!shown) return most;
  return shown.isLoading || (most === 1 && !shown.isComplete) ? 0 : most;
}

/** The next clips that begin within `lead` ms of watching, `most` of them. */
export function comingClips(
  clips: readonly PlayableClip[],
  { t, speed }: { t: number; speed: number },
  lead: number,
  most: number,
): PlayableClip[] {
  const until = t + lead * clamp(speed, 1, MAX_RATE);
  return clips
    .filter(({ t0_ms }) => t0_ms > t && t0_ms <= until)
    .sort(byStart)
    .slice(0, most);
}
