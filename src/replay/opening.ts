import { pagePath } from '#base/pagepath';
import { AnswerError } from '#base/readwhole';
import { webgl2 } from '#base/webgl';
import { Api, ApiError, apiBase, memberHeaders, setReplayAuth, signInToken } from '#session/api';
import { loadSessionMeta } from '#session/meta';
import { request } from '#session/request';
import { loadRoster } from '#session/roster';
import { Tracks } from '#session/tracks';
import type { Roster, SessionMeta, TrackWindow } from '#session/types';
import { t } from '#texts/lang';
import { loadModel } from '#world/fleet/models';
import { readUrlState, type UrlState } from './address';
import { status } from './chrome/status';
import {
  couldNotLoad,
  EarlyEnd,
  membersOnly,
  noConnection,
  noPicture,
  pickSession,
} from './opening/earlyend';
import { coachOnlyRedirect, homeSession } from './opening/frontdoor';
import { insist } from './opening/insist';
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
  // To be told now rather than after all the tracks.
  if (!webgl2()) throw noPicture();
  // On their way while the tracks are read.
  for (const { model } of roster) void loadModel(model);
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
  const take = (answer: Response): Promise<ShareLink | null> => {
    if (!answer.ok) throw new AnswerError(address, answer.status);
    return answer.json();
  };
  const link = await insist(
    () => request(address, take),
    (error) => {
      const code = statusOf(error);
      if (code === null) return noConnection();
      return code >= 400 && code < 500 ? membersOnly('share_gone') : couldNotLoad();
    },
  );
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
  const pick = await insist(homeSession, (error) => (error instanceof EarlyEnd ? error : couldNotLoad()));
  if (!pick) throw pickSession();

  const query = new URLSearchParams(location.search);
  query.set('session', pick.id);
  if (pick.at !== null) query.set('at', String(Math.round(pick.at)));
  history.replaceState(history.state, '', `${pagePath()}?${query}${location.hash}`);
  Object.assign(url, readUrlState());
  if (pick.live) url.t = Date.now();
  const busiest = url.home && !hadMoment && !pick.signedIn && !pick.live && pick.at === null;
  return { liveNow: pick.live, busiest };
}

function readSession(api: Api): Promise<[SessionMeta, Roster]> {
  return insist(
    () => afresh(api, () => Promise.all([loadSessionMeta(api), loadRoster(api)])),
    (error) => {
      const code = statusOf(error);
      if (code === 401 || code === 403) return membersOnly((error as ApiError).reason);
      if (code === 404) return new EarlyEnd(() => t('Session not found.'));
      return code === null ? noConnection() : couldNotLoad();
    },
  );
}

function readOverview(api: Api, meta: SessionMeta): Promise<TrackWindow> {
  return insist(
    () => afresh(api, () => Tracks.fetchOverview(api, meta)),
    (error) =>
      statusOf(error) === null ? noConnection() : couldNotLoad(() => t('Could not load the tracks.')),
  );
}

/** The client keeps every answer, also one that turned out to be nonsense. */
async function afresh<Answer>(api: Api, read: () => Promise<Answer>): Promise<Answer> {
  try {
    return await read();
  } catch (error) {
    api.cache.clear();
    throw error;
  }
}

/** The HTTP status of a failed read; null when no answer came. An answer that cannot be read counts as 200. */
function statusOf(error: unknown): number | null {
  if (error instanceof ApiError || error instanceof AnswerError) return error.status;
  return error instanceof SyntaxError ? 200 : null;
}
