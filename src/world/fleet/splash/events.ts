import { lastAtOrBefore } from '#base/search';
import type { JumpRecord } from '#session/types';

/** One splash of one boat. */
export interface SplashEvent {
  /** When the spray shows, whole epoch ms. */
  t_ms: number;
  /** Strength: 1 small, 2 a bit more. */
  i: 1 | 2;
  /** The side that was down before the boat came back: +1 starboard, -1 port. */
  side: 1 | -1;
  /** The fastest return toward upright, whole degrees per second. */
  slap: number;
}

/** The least return toward upright that splashes, and the one that splashes more. Degrees per second. */
export const SLAP_MIN = 50;
export const SLAP_BIG = 90;
/** Degrees of heel the boat must have reached, and must have come back from it. */
export const HEELED_MIN = 20;
export const DROP_MIN = 5;
/** Heel samples (20 Hz) searched for that peak, the present one included. */
export const LOOK_BACK = 30;
export const SPRAY_DELAY_MS = 300;
/** Overlapping windows can find one return twice: closer events count as one. */
export const DEDUPE_MS = 600;

const LEAST_SAMPLES = 10;
/** How far around the jump itself its window is searched, ms. */
const SEARCH = { before: 1000, after: 2000 };
const NO_EVENTS: SplashEvent[] = [];

/** The splash in one crew jolt's heel: none or one. */
export function windowSplash(j: Pick<JumpRecord, 'h' | 'w0' | 'step' | 't0' | 't1'> | null): SplashEvent[] {
  if (!j || j.h.length < LEAST_SAMPLES || !(j.step > 0)) return [];
  let slap = 0;
  let slapAt = 0;
  let side: 1 | -1 = 1;
  for (let k = 0; k < j.h.length; k++) {
    const t = j.w0 + k * j.step;
    if (t < j.t0 - SEARCH.before || t > j.t1 + SEARCH.after) continue;
    const peak = peakBefore(j.h, k);
    const peakSize = Math.abs(peak);
    if (peakSize < HEELED_MIN || Math.abs(j.h[k]!) >= peakSize - DROP_MIN) continue;
    const rollBack = -Math.sign(j.h[k]!) * heelRate(j.h, k, j.step / 1000);
    if (rollBack <= slap) continue;
    slap = rollBack;
    slapAt = t;
    side = peak < 0 ? -1 : 1;
  }
  if (slap < SLAP_MIN) return [];
  return [
    {
      t_ms: Math.round(slapAt + SPRAY_DELAY_MS),
      i: slap >= SLAP_BIG ? 2 : 1,
      side,
      slap: Math.round(slap),
    },
  ];
}

/** A boat's splashes in order of time, each told once. */
export function boatSplashes(list: readonly JumpRecord[] | null): SplashEvent[] {
  const kept: SplashEvent[] = [];
  const found = (list ?? []).flatMap(windowSplash).sort((a, b) => a.t_ms - b.t_ms);
  for (const event of found) {
    const last = kept.at(-1);
    if (!last || event.t_ms - last.t_ms >= DEDUPE_MS) kept.push(event);
    else if (event.slap > last.slap) kept[kept.length - 1] = event;
  }
  return kept;
}

/** The events after `from` up to and with `to`; none after a seek (`from` null) or in a pause. */
export function eventsBetween(
  ev: readonly SplashEvent[] | null | undefined,
  from: number | null,
  to: number,
): readonly SplashEvent[] {
  if (!ev?.length || from === null || !(to > from)) return NO_EVENTS;
  const first = lastAtOrBefore(ev, from, momentOf) + 1;
  const end = lastAtOrBefore(ev, to, momentOf) + 1;
  return end > first ? ev.slice(first, end) : NO_EVENTS;
}

function momentOf({ t_ms }: SplashEvent): number {
  return t_ms;
}

/** The greatest heel of the look-back that ends at sample `k`, with its sign; the latest of equals. */
function peakBefore(heel: Float32Array, k: number): number {
  let peak = 0;
  for (let i = Math.max(0, k - LOOK_BACK + 1); i <= k; i++) {
    if (Math.abs(heel[i]!) >= Math.abs(peak)) peak = heel[i]!;
  }
  return peak;
}

/** Degrees per second; at either end the missing neighbour is the sample itself, as if the heel stood still. */
function heelRate(heel: Float32Array, k: number, stepS: number): number {
  return ((heel[k + 1] ?? heel[k]!) - (heel[k - 1] ?? heel[k]!)) / (2 * stepS);
}
