/*
 * Answers the questions that span many sessions: the lists for a reader, a club's live sessions,
 * the sessions of one boat and the counts that admins filter by. Each handler takes all sessions
 * as they stand at the call's moment and narrows them in memory, so nothing is kept between calls.
 * The two session lists share one path: choose by membership, match the query, sort, make rows,
 * cut the page.
 */
import { type Accounts, userIdOf } from '../account/accounts';
import { queryNumber } from '../fields';
import { Refusal } from '../http';
import { isMember, type Reader } from '../reader';
import type { Call, Routes } from '../router';
import { statusOf } from '../session/frame';
import { type Session, sailorsOf, shownBoats } from '../session/session';
import type { Sessions } from './sessions';

const DAY_MS = 86_400_000;

/** The lists of sessions, made from what is known of each at the moment of asking. */
export function listRoutes(sessions: Sessions, accounts: Accounts): Routes {
  /** Newest first. `isMine` leaves out sessions that are merely open to everybody. */
  const list = async ({ reader, query, now }: Call, isMine: boolean) => {
    const all = await sessions.all(now);
    // Members see their sessions whether public or not. The first `filter` makes a new array, so
    // the sort further down cannot reorder the one that `sessions.all` gave.
    const rows = all
      .filter(({ entry }) => isMember(reader, entry) || (entry.public && !isMine))
      .filter((session) => matches(session, query) && isChosenByAdmin(session, reader, query))
      .sort((a, b) => b.first - a.first)
      .map((session) => listRow(session, reader, accounts.names));
    // The page is cut after filtering and sorting, so the offset counts only rows that this reader
    // may see: offset 120 with limit 120 gives the 121st to the 240th.
    const offset = queryNumber(query, 'offset', { fallback: 0 });
    const limit = queryNumber(query, 'limit', { low: 1, high: 200, fallback: 120 });
    return { sessions: rows.slice(offset, offset + limit) };
  };

  // The mere presence of `mine` narrows the list, whatever its value.
  return {
    'GET /sessions': (call) => list(call, call.query.has('mine')),

    'GET /my/sessions': (call) => {
      if (!call.reader.user) throw new Refusal(401, 'Sign in to see your sessions.');
      return list(call, true);
    },

    'GET /club/:club/live': async ({ params, now }) => {
      const live = (await sessions.all(now)).filter(({ live, entry }) => live && entry.club === params.club);
      return {
        sessions: live.map((session) => ({
          id: session.entry.id,
          name: session.entry.name,
          join_code: session.entry.join_code,
          idle: false,
          boats_sailing: sailorsOf(session),
        })),
      };
    },

    'GET /boats/:boat/sessions': async ({ params, query, now }) => {
      const since = now - queryNumber(query, 'days', { low: 1, high: 36_500, fallback: 36_500 }) * DAY_MS;
      const limit = queryNumber(query, 'limit', { low: 1, high: 200, fallback: 200 });
      const sailed = (await sessions.all(now)).flatMap((session) => {
        const { id, name, public: isOpen } = session.entry;
        const boat = shownBoats(session).find((one) => one.id === params.boat);
        // Sessions that are not public are left out here even for their members, and a boat
        // without fixes has not sailed. With `days=7`, sessions that began over 604,800,000 ms ago
        // drop out too.
        if (!isOpen || !boat?.fixes.length || session.first < since) return [];
        return [{ session_id: id, name, start_ms: session.first, fixes: boat.fixes.length }];
      });
      if (!sailed.length) throw new Refusal(404, 'There is no such boat.');
      return { sessions: sailed.slice(0, limit) };
    },

    'GET /admin/session-filters': async ({ reader, now }) => {
      if (reader.user?.role !== 'admin') throw new Refusal(403, 'This is for admins.');
      const all = await sessions.all(now);
      // Pairs each distinct value with how often it occurs, in order of first appearance: a, b, a
      // gives a with 2 and b with 1.
      const count = (values: string[]) =>
        [...new Set(values)].map((value) => [value, values.filter((one) => one === value).length] as const);
      return {
        clubs: count(all.map(({ entry }) => entry.club)).map(([code, n]) => ({ code, sessions: n })),
        owners: count(all.map(({ entry }) => entry.owner)).map(([email, n]) => {
          const user_id = userIdOf(email);
          return { user_id, display_name: accounts.user(user_id)?.display_name, email, sessions: n };
        }),
      };
    },
  };
}

/** The game tells strangers what a session is called, but neither the people that its name names nor how to join. */
function listRow(session: Session, reader: Reader, people: readonly string[]): Record<string, unknown> {
  const { entry, live, first, end, recording, edits } = session;
  // Both must hold: the same reader sees the full row for a session they belong to, and other
  // clients get it for whatever session is listed.
  const isMasked = reader.client === 'race' && !isMember(reader, entry);
  const time = (ms: number) => new Date(ms).toISOString();
  return {
    id: entry.id,
    name: isMasked && entry.name ? withoutPeople(entry.name, people) : entry.name,
    join_code: isMasked ? null : entry.join_code,
    club_code: isMasked ? null : entry.club,
    venue: recording.venue,
    public: entry.public,
    status: statusOf(session),
    started_at: time(first),
    stopped_at: live ? null : time(end),
    last_activity: time(end),
    boats: sailorsOf(session),
    pinned: false,
    hidden: edits.hidden,
    origin: entry.phones ? 'phone' : 'coach',
    origin_reason: entry.phones ? 'start_sailing' : null,
  };
}

function withoutPeople(title: string, people: readonly string[]): string {
  // The names are taken out one after another, each from what the one before has left.
  return people.reduce((text, name) => text.replaceAll(name, '…'), title);
}

const dayForm = /^\d{4}-\d{2}-\d{2}$/;

/** By the words in name, venue or code, and by days [from, to). */
function matches({ entry, recording, first }: Session, query: URLSearchParams): boolean {
  // Without `q` this is the empty string, which every text includes, so all sessions pass.
  const words = (query.get('q') ?? '').trim().toLowerCase();
  const texts = [entry.name ?? '', entry.join_code, recording.venue].map((one) => one.toLowerCase());
  const day = (name: string, otherwise: number) => {
    const given = query.get(name);
    if (given === null) return otherwise;
    // The form is checked first because `Date.parse` takes many others. A bare day is read as
    // midnight UTC, so `from=2026-07-04&to=2026-07-05` keeps the sessions that began on 4 July in
    // UTC. A month 13 has the right form but gives NaN, and is refused as well.
    const at = dayForm.test(given) ? Date.parse(given) : Number.NaN;
    if (Number.isNaN(at)) throw new Refusal(422, `${name} must be a day such as 2026-07-04.`);
    return at;
  };
  return (
    texts.some((one) => one.includes(words)) &&
    first >= day('from', Number.NEGATIVE_INFINITY) &&
    first < day('to', Number.POSITIVE_INFINITY)
  );
}

function isChosenByAdmin({ entry }: Session, { user }: Reader, query: URLSearchParams): boolean {
  // For everybody else `club` and `owner` are ignored, not refused. The owner is given as a user
  // id, the `user_id` that the session filters list, and not as an email; an empty value chooses
  // all.
  if (user?.role !== 'admin') return true;
  const [club, owner] = [query.get('club'), query.get('owner')];
  return (!club || club === entry.club) && (!owner || owner === userIdOf(entry.owner));
}
