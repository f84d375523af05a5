/*
 * Opens a session for the cast: sets the member's headers, reads its data and settles each boat's
 * colour. A failed read and an empty roster both end in a CastFailure of the kind 'load', so the
 * caller gets either a session with boats or an error.
 */
import { Api, apiBase, memberHeaders, setReplayAuth } from '#session/api';
import { loadSessionMeta } from '#session/meta';
import { loadRoster } from '#session/roster';
import { Tracks } from '#session/tracks';
import type { Roster, SessionMeta, TrackWindow } from '#session/types';
import type { TvPage } from '../tvs';
import { CastFailure } from './failure';

export interface CastSession {
  api: Api;
  meta: SessionMeta;
  roster: Roster;
  overview: TrackWindow;
}

/** Coaches and committee all have one quiet colour, whatever the page says. */
const WATCHERS = { roles: ['coach', 'committee'], color: '#aeb8c0' };

export async function openSession(tvs: TvPage): Promise<CastSession> {
  setReplayAuth(() => memberHeaders(tvs.UTOK, tvs.SID));
  const api = new Api(apiBase(), tvs.SID);
  const session = await read(api).catch((error) => {
    throw new CastFailure('load', error);
  });
  if (!session.roster.length) throw new CastFailure('load');
  for (const boat of session.roster) {
    // Written into the roster's own records; where the page has no colour for a boat, it keeps the
    // one it came with.
    boat.color = WATCHERS.roles.includes(boat.role) ? WATCHERS.color : tvs.colorOfId(boat.id) || boat.color;
  }
  return session;
}

async function read(api: Api): Promise<CastSession> {
  // These two don't need each other and load together; the overview needs the meta, so it waits.
  const [meta, roster] = await Promise.all([loadSessionMeta(api), loadRoster(api)]);
  return { api, meta, roster, overview: await Tracks.fetchOverview(api, meta) };
}
