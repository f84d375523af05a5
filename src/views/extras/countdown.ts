import { t } from '#texts/lang';

const LONGEST_COUNTDOWN_MS = 3_600_000;

/** What the start line's label says: the time to the gun within the last hour before it. */
export function countdownText(gunMs: number | null | undefined, now: number): string {
  const left = (gunMs ?? Number.NaN) - now;
  if (!(left > 0 && left <= LONGEST_COUNTDOWN_MS)) return t('start');
  const seconds = Math.ceil(left / 1000);
  const time = `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
  return t('start {time}', { time });
}
