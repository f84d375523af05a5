/*
 * Reads the sessions open to everyone and draws them as a table. `readPublicSessions` fetches the
 * answer, `publicRows` filters, converts and sorts it, and `publicTable` turns the rows into
 * elements. A failed request and an answer without a list both end as no rows. Reading and drawing
 * are apart, so the same rows can be drawn again after a change of language.
 */
import './publictable.css';

import { make } from '#base/elements';
import { finiteNumber } from '#base/numbers';
import { apiBase } from '#session/api';
import { jsonOf, request } from '#session/request';
import { t } from '#texts/lang';
import { recordsIn, type ServerRow, textOf, timeOf } from '../answers';
import { insteadUrl } from './address';
import { isSailWith } from './rows';
import { dateText } from './times';

/**
 * Used twice: as the number asked of the service and as the cap on the rows kept. Filtering comes
 * after the request, so fewer may be left.
 */
const LIMIT = 50;
const DATE: Intl.DateTimeFormatOptions = { day: 'numeric', month: 'short', year: 'numeric' };

/** A session that anybody may watch. */
export interface PublicRow {
  id: string;
  name: string;
  venue: string;
  /**
   * Above 0, since `publicRows` drops sessions with no boats or an unreadable count.
   */
  boats: number;
  start: number | null;
  /** Null when it is not known. */
  minutes: number | null;
}

/** As the service lists them for strangers; none when they cannot be read. */
export async function readPublicSessions(): Promise<PublicRow[]> {
  // The service tells this client no names of people.
  const options = { headers: { 'X-Client': 'race' } };
  const address = `${apiBase()}/v1/sessions?limit=${LIMIT}`;
  const answer = await request(address, jsonOf<ServerRow>, options).catch(() => null);
  return publicRows(answer?.sessions);
}

/** Those worth showing, newest first. */
export function publicRows(sessions: unknown): PublicRow[] {
  // A row without `public` is kept; only an explicit false hides it. The boats filter runs before
  // the mapping, which is why `boats` can be asserted as a number there. An unknown start sorts as
  // 0, behind the dated ones, and the cut comes after the sort so that the newest stay.
  return recordsIn(sessions)
    .filter((row) => row.id && row.public !== false && !row.merged_into && !row.hidden && !row.deleted_at)
    .filter(({ boats, name }) => (finiteNumber(boats) ?? 0) > 0 && !isSailWith(name))
    .map((row) => {
      const start = timeOf(row.started_at);
      return {
        id: String(row.id),
        name: textOf(row.name),
        venue: textOf(row.venue),
        boats: finiteNumber(row.boats)!,
        start,
        minutes: minutesOf(start, timeOf(row.stopped_at) ?? timeOf(row.last_activity)),
      };
    })
    .sort((a, b) => (b.start ?? 0) - (a.start ?? 0))
    .slice(0, LIMIT);
}

/** Their table, in the page's language as of now. */
export function publicTable(rows: readonly PublicRow[]): HTMLElement {
  // The headings and the cells below must keep the same order, as they are matched by position
  // alone.
  const heads = [t('Session'), t('Date'), t('Place'), t('Boats'), t('Duration')];
  const lines = rows.map(({ id, name, venue, boats, start, minutes }) => [
    make('a', { href: insteadUrl(id) }, name || t('session')),
    start === null ? '–' : dateText(start, DATE),
    venue || '–',
    String(boats),
    minutes === null ? '–' : durationText(minutes),
  ]);
  const head = make('thead', {}, tableRow('th', heads));
  const body = make('tbody', {}, ...lines.map((line) => tableRow('td', line)));
  const title = make('h2', {}, t('Open sessions'));
  return make('div', { className: 'opensessions' }, title, make('table', {}, head, body));
}

function tableRow(tag: 'th' | 'td', cells: readonly (string | Node)[]): HTMLElement {
  // Counted from 0: the column of the venue, in the heading as well as in the body.
  const place = 2;
  return make(
    'tr',
    {},
    ...cells.map((cell, i) => make(tag, { className: i === place ? 'place' : '' }, cell)),
  );
}

/**
 * Null unless the end is later than the start, so mixed-up times never give a negative duration.
 * 10:00 to 11:25 is 5,100,000 ms, or 85 minutes; 20 seconds round to 0.
 */
function minutesOf(start: number | null, end: number | null): number | null {
  return start !== null && end !== null && end > start ? Math.round((end - start) / 60_000) : null;
}

/**
 * 59 stays “59 min”, 60 becomes “1 h 0 min” and 85 becomes “1 h 25 min”.
 */
function durationText(minutes: number): string {
  return minutes < 60
    ? t('{m} min', { m: minutes })
    : t('{h} h {m} min', { h: Math.floor(minutes / 60), m: minutes % 60 });
}
