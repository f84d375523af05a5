/*
 * Turns a clip's state into what an editor sees of it: one function picks the text and colour, the
 * other orders two clips for a sort. Both read only the clips they are given.
 */
import { clamp } from '#base/numbers';
import { t } from '#texts/lang';
import type { Clip, ClipStatus } from '../types';

interface StatusLine {
  text: string;
  /** Its colour. */
  kind: 'busy' | 'warn' | 'bad' | 'ok' | 'gone';
}

/** What an editor reads of a clip's state. */
export function statusLine({ hidden, status, progress, error }: Clip): StatusLine {
  if (hidden) return { text: t('hidden — nobody sees it'), kind: 'gone' };
  switch (status) {
    case 'queued':
      return { text: t('queued'), kind: 'busy' };
    case 'processing':
      // Never shows 100 while the clip is still processing: 42.9 reads 42, and 100 reads 99.
      return { text: t('processing {n} %', { n: clamp(Math.trunc(progress), 0, 99) }), kind: 'busy' };
    case 'needs_time':
      return { text: t('needs a start time'), kind: 'warn' };
    case 'failed':
      return { text: t('failed: {why}', { why: error || t('unknown reason') }), kind: 'bad' };
    case 'review':
      return {
        text: t('Not placed: no boat seen — an admin will review it (kept 7 days)'),
        kind: 'warn',
      };
    default:
      return { text: t('ready'), kind: 'ok' };
  }
}

/** Above the others stands what is on its way, then what needs the editor. */
const RANKS: Partial<Record<ClipStatus, number>> = {
  processing: 0,
  queued: 1,
  needs_time: 2,
  review: 2,
  failed: 3,
};
const LAST = 4;

export function byUrgency(a: Clip, b: Clip): number {
  // A rank difference of 0 falls through to the start times, earlier first, and a missing start
  // counts as 0. A queued clip (1) comes before a failed one (3), whatever their starts.
  return (RANKS[a.status] ?? LAST) - (RANKS[b.status] ?? LAST) || (a.t0_ms ?? 0) - (b.t0_ms ?? 0);
}
