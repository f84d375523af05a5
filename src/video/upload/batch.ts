/*
 * Sums up a list of uploads as one line of text. Byte totals cover just the items queued or
 * active, so a file that is ready or has failed counts among the files but not in the percentage.
 */
import { t } from '#texts/lang';
import { megabytes } from './file';
import { isActive, isUnderWay, type UploadItem } from './item';

/** How far the files under way are, together: whole percent of their bytes. */
export function batchProgress(items: readonly UploadItem[]): { total: number; percent: number } {
  const underWay = items.filter(isUnderWay);
  const total = underWay.reduce((sum, { file }) => sum + file.size, 0);
  const sent = underWay.reduce((sum, item) => sum + item.sent, 0);
  // Rounded down, so 999 of 1000 bytes gives 99, and 100 appears only once nothing is missing.
  // With nothing under way it is 0 instead of NaN.
  return { total, percent: total ? Math.floor((100 * sent) / total) : 0 };
}

export function batchText(items: readonly UploadItem[]): string {
  const count = (is: (item: UploadItem) => boolean) => items.filter(is).length;
  const active = count(isActive);
  const queued = count(({ state }) => state === 'queued');
  const failed = count(({ state }) => state === 'error');
  const { total, percent } = batchProgress(items);
  // A count of zero leaves its part falsy, and the filter drops it.
  return [
    t('{n} files', { n: items.length }),
    active && t('{n} uploading', { n: active }),
    queued && t('{n} waiting their turn', { n: queued }),
    failed && t('{n} failed', { n: failed }),
    total && t('{pct} % of {total}', { pct: percent, total: megabytes(total) }),
  ]
    .filter(Boolean)
    .join(' · ');
}
