/** Rows asked for at once; a full page may have another one behind it. */
export const PAGE = 120;
const ROWS_OF_DAY = 200;
const MONTHS = ['jan', 'feb', 'mar', 'apr', 'may', 'jun', 'jul', 'aug', 'sep', 'oct', 'nov', 'dec'];

export interface ListQuery {
  /** "YYYY-MM-DD"; it beats the text. */
  day?: string;
  text?: string;
  offset?: number;
  /** An admin's choices. */
  club?: string;
  owner?: string;
}

/** The query of one read of a list. A text that reads as a day asks for that day. */
export function listQuery({ day = '', text = '', offset = 0, club = '', owner = '' }: ListQuery): string {
  const asked = day || parseDayToken(text);
  const words = text.trim();
  const parts = asked
    ? [`limit=${ROWS_OF_DAY}`, `from=${asked}`, `to=${nextDay(asked)}`]
    : [`limit=${PAGE}`, words && `q=${encodeURIComponent(words)}`, offset && `offset=${offset}`];
  parts.push(club && `club=${encodeURIComponent(club)}`, owner && `owner=${encodeURIComponent(owner)}`);
  return `?${parts.filter(Boolean).join('&')}`;
}

/** "2026-7-4", "today", "yesterday", "Jul 4" or "4 July, 2026" as "2026-07-04"; null for anything else. */
export function parseDayToken(text: string, now = new Date()): string | null {
  const typed = text.trim().toLowerCase();
  const iso = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(typed);
  if (iso) return dayText(iso[1]!, iso[2]!, iso[3]!);
  if (typed === 'today') return localDay(now, 0);
  if (typed === 'yesterday') return localDay(now, -1);

  const named = /^(?:([a-z]{3,9})\s+(\d{1,2})|(\d{1,2})\s+([a-z]{3,9}))(?:[\s,]+(\d{4}))?$/.exec(typed);
  const month = MONTHS.indexOf((named?.[1] ?? named?.[4] ?? '').slice(0, 3)) + 1;
  if (!named || !month) return null;
  return dayText(named[5] ?? now.getFullYear(), month, named[2] ?? named[3]!);
}

/** Fails for a day that no calendar has. */
export function nextDay(day: string): string {
  const next = new Date(`${day}T00:00:00Z`);
  next.setUTCDate(next.getUTCDate() + 1);
  return next.toISOString().slice(0, 10);
}

/** One word may be a boat's id. */
export function looksLikeBoat(text: string): boolean {
  return /^[\w.-]{3,64}$/.test(text.trim()) && parseDayToken(text) === null;
}

/** By the calendar: days are not all 24 hours long. */
function localDay(now: Date, later: number): string {
  const day = new Date(now.getFullYear(), now.getMonth(), now.getDate() + later);
  return dayText(day.getFullYear(), day.getMonth() + 1, day.getDate());
}

function dayText(year: string | number, month: string | number, day: string | number): string {
  return [year, String(month).padStart(2, '0'), String(day).padStart(2, '0')].join('-');
}
