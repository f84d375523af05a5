import { t } from '#texts/lang';

type DateFormat = Intl.DateTimeFormatOptions;

const DAY_MS = 86_400_000;
const FULL_DATE: DateFormat = { weekday: 'short', day: 'numeric', month: 'short', year: 'numeric' };

/** Moments as the viewer likes them; in UTC where the time display is missing. */
export function clockText(ms: number): string {
  return globalThis.TF?.time(ms, { bare: true }) ?? new Date(ms).toISOString().slice(11, 16);
}

export function dateText(ms: number, format = FULL_DATE): string {
  return globalThis.TF?.date(ms, format) ?? new Date(ms).toISOString().slice(0, 10);
}

/** The heading that a session of a list stands under. */
export function dayLabel(start: number | null): string {
  if (start === null) return t('Undated');
  const display = globalThis.TF;
  if (!display) return dateText(start);
  const midnight = (ms: number) => Date.parse(display.dayKey(ms));
  const daysAgo = Math.round((midnight(Date.now()) - midnight(start)) / DAY_MS);
  if (daysAgo === 0) return t('Today');
  return daysAgo === 1 ? t('Yesterday') : dateText(start);
}
