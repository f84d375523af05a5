/*
 * Answers the routes that list sessions: those that a reader may see, a club's live ones and those
 * that a boat sailed in. Each picks catalog entries first, has `views` join them with the
 * recording and the current state, and shapes the result into rows. No list is kept between calls.
 */
import { type CatalogEntry, catalog } from './catalog';
import { queryNumber } from './fields';
import { statusOf } from './frame';
import { Refusal } from './http';
import { isMember } from './reader';
import type { Recording } from './recording';
import type { Call } from './router';
import { type Session, shownBoats, viewOf } from './session';
import type { State } from './state';

/** The lists of sessions, made from what is known of each at the moment of asking. */
export function listRoutes(recording: () => Promise<Recording>, state: () => Readonly<State>) {
  // Both sources are functions, so that each request asks for them afresh; all entries of one call
  // share one `now`.
  const views = async ({ now }: Call, entries: CatalogEntry[]) => {
    const recorded = await recording();
    return entries.map((entry) => viewOf(entry, false, now, recorded, state()));
  };

  /** Newest first; a reader who is not a member sees the open sessions, the game no codes. */
  const sessions = async (call: Call) => {
    const { reader, query } = call;
    // `mine` counts by its presence, whatever its value; signed out, it gives an empty list rather
    // than a refusal.
    if (query.has('mine') && !reader.user) return { sessions: [] };
    const readable = catalog.filter(
      (entry) => isMember(reader, entry) || (entry.public && !query.has('mine')),
    );
    // Sorting and filtering wait for the views, as start and venue come from them. The page is cut
    // last, so `offset` counts matching sessions.
    const rows = (await views(call, readable))
      .sort((a, b) => b.start - a.start)
      .filter((session) => matches(session, query))
      .map((session) => listRow(session, reader.client === 'race' && !isMember(reader, session.entry)));
    // With offset=120 and limit=50 this gives rows 120 to 169, counted from 0; an offset past the
    // end gives an empty list.
    const offset = queryNumber(query, 'offset', { fallback: 0 });
    const limit = queryNumber(query, 'limit', { low: 1, high: 200, fallback: 120 });
    return { sessions: rows.slice(offset, offset + limit) };
  };

  return {
    'GET /sessions': sessions,

    'GET /my/sessions': (call: Call) => {
      if (!call.reader.user) throw new Refusal(401, 'Sign in to see your sessions.');
      return sessions(call);
    },

    'GET /club/:club/live': async (call: Call) => {
      const live = catalog.filter(({ club, start }) => club === call.params.club && start === 'live');
      return {
        sessions: (await views(call, live)).map((session) => ({
          id: session.entry.id,
          name: session.entry.name,
          join_code: session.entry.join_code,
          idle: false,
          boats_sailing: sailors(session),
        })),
      };
    },

    'GET /boats/:boat/sessions': async (call: Call) => {
      // Only public sessions are searched, whoever asks, so a boat seen just in closed ones gets
      // the same 404 as an unknown one.
      const open = await views(
        call,
        catalog.filter((entry) => entry.public),
      );
      const sailed = open.flatMap((session) => {
        const boat = shownBoats(session).find(({ id }) => id === call.params.boat);
        if (!boat?.fixes.length) return [];
        const { id, name } = session.entry;
        return [{ session_id: id, name, start_ms: session.start, fixes: boat.fixes.length }];
      });
      if (!sailed.length) throw new Refusal(404, 'There is no such boat.');
      return { sessions: sailed };
    },
  };
}

/**
 * A masked row keeps its place, id, times and boat count; name, codes and venue become null.
 */
function listRow(session: Session, masked: boolean): Record<string, unknown> {
  const { entry, live, start, end, recording } = session;
  const time = (ms: number) => new Date(ms).toISOString();
  return {
    id: entry.id,
    name: masked ? null : entry.name,
    join_code: masked ? null : entry.join_code,
    club_code: masked ? null : entry.club,
    venue: masked ? null : recording.venue,
    public: entry.public,
    status: statusOf(session),
    started_at: time(start),
    stopped_at: live ? null : time(end),
    last_activity: time(end),
    boats: sailors(session),
    pinned: false,
    hidden: false,
    origin: 'coach',
  };
}

/**
 * A boat counts once it has a fix, and only in the role of sailor.
 */
function sailors(session: Session): number {
  return shownBoats(session).filter(({ role, fixes }) => role === 'sailor' && fixes.length > 0).length;
}

const dayForm = /^\d{4}-\d{2}-\d{2}$/;

/** By the words in name, venue or code, by days [from, to), and by the admin's club. */
function matches({ entry, recording, start }: Session, query: URLSearchParams): boolean {
  const words = (query.get('q') ?? '').trim().toLowerCase();
  const texts = [entry.name, entry.join_code, recording.venue].map((one) => one.toLowerCase());
  // Days begin at midnight UTC: from=2026-07-04 with to=2026-07-05 finds the starts of 4 July
  // alone. The form is tested first because Date.parse takes other spellings too.
  const day = (name: string, otherwise: number) => {
    const given = query.get(name);
    if (given === null) return otherwise;
    const at = dayForm.test(given) ? Date.parse(given) : Number.NaN;
    if (Number.isNaN(at)) throw new Refusal(422, `${name} must be a day such as 2026-07-04.`);
    return at;
  };
  // What is not given lets everything pass: empty words are in any text, the days fall back to
  // infinities, and the club is compared with itself.
  return (
    texts.some((one) => one.includes(words)) &&
    start >= day('from', Number.NEGATIVE_INFINITY) &&
    start < day('to', Number.POSITIVE_INFINITY) &&
    (query.get('club') ?? entry.club) === entry.club
  );
}
