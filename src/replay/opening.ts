import { Api, ApiError, apiBase, memberHeaders, setReplayAuth, signInToken } from '#session/api';
import { loadSessionMeta } from '#session/meta';
import { jsonOf, request } from '#session/request';
import { loadRoster } from '#session/roster';
import { Tracks } from '#session/tracks';
import type { Roster, SessionMeta, TrackWindow } from '#session/types';
import { t } from '#texts/lang';
import { readUrlState, type UrlState } from './address';
import { status } from './chrome/status';
import { EarlyEnd, membersOnly, noConnection, pickSession } from './opening/earlyend';
import { coachOnlyRedirect, homeSession } from './opening/frontdoor';
import { showLeftNote } from './opening/leftnote';
import { type ViewMode, viewMode } from './opening/viewmode';

/** A session whose boats and tracks are read: there is something to show. */
export interface OpenedSession {
  url: UrlState;
  viewMode: ViewMode;
  api: Api;
  meta: SessionMeta;
  roster: Roster;
  /** Every boat's track over the whole session, at a coarse step. */
  overview: TrackWindow;
  /** The front door found it on the water. */
  liveNow: boolean;
  /** The replay starts where most is going on. */
  busiest: boolean;
}

/** From the address to a session that can be shown. Whatever ends the way early is thrown as an `EarlyEnd`. */
export async function openSession(): Promise<OpenedSession> {
  const url = readUrlState();
  showLeftNote();
  readAs(url);
  document.documentElement.classList.toggle('app', url.app);
  document.documentElement.classList.toggle('shared', url.share !== '');

  if (url.share) await followShareLink(url);
  if (url.home) leaveToCoachPage();
  const mode = viewMode(url);
  const found = url.session || mode.readOnly ? NOTHING_FOUND : await findSession(url);
  if (!url.session) throw new EarlyEnd(() => t('Open a replay with ?session=<session id>'));

  const api = new Api(apiBase(), url.session);
  const [meta, roster] = await readSession(api);
  if (!roster.length) throw new EarlyEnd(() => t('No boats in this session.'));
  status(() => t('Loading the tracks…'));
  const overview = await readOverview(api, meta);
  return { url, viewMode: mode, api, meta, roster, overview, ...found };
}

/** Chooses who reads, for every request from now on. A share link's reader is nobody else, signed in or not. */
function readAs(url: UrlState): void {
  setReplayAuth(() =>
    url.share ? { 'X-Share-Token': url.share } : memberHeaders(signInToken(), url.session),
  );
}

interface ShareLink {
  session_id?: unknown;
  reveal_names?: unknown;
  contact?: UrlState['contact'];
}

async function followShareLink(url: UrlState): Promise<void> {
  const address = `${apiBase()}/v1/share/${encodeURIComponent(url.share)}`;
  const link = await request(address, jsonOf<ShareLink>).catch(() => undefined);
  if (link === undefined) throw noConnection();
  if (!link?.session_id) throw membersOnly('share_gone');
  url.session = String(link.session_id);
  url.reveal = link.reveal_names === true;
  url.contact = link.contact ?? null;
}

function leaveToCoachPage(): void {
  const address = coachOnlyRedirect(location.search);
  if (!address) return;
  location.replace(address + location.hash);
  throw new EarlyEnd(() => t('Loading…'));
}

type Found = Pick<OpenedSession, 'liveNow' | 'busiest'>;
const NOTHING_FOUND: Found = { liveNow: false, busiest: false };

/** The front door's own choice, written into the address so that a reload opens the same session. */
async function findSession(url: UrlState): Promise<Found> {
  status(() => t('Looking for a session…'));
  const hadMoment = url.t !== 0;
  const pick = await homeSession();
  if (!pick) throw pickSession();

  const query = new URLSearchParams(location.search);
  query.set('session', pick.id);
  if (pick.at !== null) query.set('at', String(Math.round(pick.at)));
  history.replaceState(history.state, '', `${location.pathname}?${query}${location.hash}`);
  Object.assign(url, readUrlState());
  if (pick.live) url.t = Date.now();
  const busiest = url.home && !hadMoment && !pick.signedIn && !pick.live && pick.at === null;
  return { liveNow: pick.live, busiest };
}

async function readSession(api: Api): Promise<[SessionMeta, Roster]> {
  try {
    return await Promise.all([loadSessionMeta(api), loadRoster(api)]);
  } catch (error) {
    const code = statusOf(error);
    if (code === 401 || code === 403) throw membersOnly((error as ApiError).reason);
    if (code === 404) throw new EarlyEnd(() => t('Session not found.'));
    throw code === null ? noConnection() : new EarlyEnd(() => t('Could not load the session.'));
  }
}

async function readOverview(api: Api, meta: SessionMeta): Promise<TrackWindow> {
  try {
    return await Tracks.fetchOverview(api, meta);
  } catch (error) {
    throw statusOf(error) === null ? noConnection() : new EarlyEnd(() => t('Could not load the tracks.'));
  }
}

/** The HTTP status of a failed read; null when no answer came. An answer that cannot be read counts as 200. */
function statusOf(error: unknown): number | null {
  if (error instanceof ApiError) return error.status;
  return error instanceof SyntaxError ? 200 : null;
}
