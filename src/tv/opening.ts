/*
 * Reads the page's address, loads what the show needs and hands it over as one object. The loading
 * takes two rounds, because the overview needs the session's record and the objects need the
 * roster. Failures of the API, an address without a session and an empty roster become a
 * `NothingToShow`, with a sentence for the viewer and a link to the replay; other errors pass
 * through unchanged.
 */
import { finiteNumber } from '#base/numbers';
import { readStored } from '#base/storage';
import { kindOf, type ObjectRoster, rosterOf } from '#broadcast/objects';
import { Api, ApiError, apiBase, memberHeaders, setReplayAuth } from '#session/api';
import { isLiveNow } from '#session/live/rules';
import { loadSessionMeta } from '#session/meta';
import { loadRoster } from '#session/roster';
import { Tracks } from '#session/tracks';
import type { Roster, SessionMeta, TrackWindow } from '#session/types';
import { t } from '#texts/lang';

export interface OpenedSession {
  /** A sign-in token, or nothing. */
  token: string;
  api: Api;
  meta: SessionMeta;
  roster: Roster;
  objects: ObjectRoster;
  overview: TrackWindow;
  isLive: boolean;
  /** The moment that the address asks for. */
  moment: number | null;
  /** It asks for the 3D picture, however slow. */
  wants3d: boolean;
}

/** Why there is nothing to show; `replay` is where the viewer can do something about it. */
export class NothingToShow extends Error {
  override name = 'NothingToShow';

  constructor(
    line: string,
    readonly replay = '',
  ) {
    super(line);
  }
}

/** From the address to a session that can be shown. */
export async function openSession(): Promise<OpenedSession> {
  const query = new URLSearchParams(location.search);
  const id = query.get('session') ?? '';
  // Without an id the inner `&&` yields the empty string, leaving plain `/3dnew/`.
  const replay = `/3dnew/${id && `?session=${encodeURIComponent(id)}`}`;
  if (!id) throw new NothingToShow(t('Pick a session'), replay);
  const token = readStored('brisvane.utok') ?? '';
  // Has to come before the first request below.
  setReplayAuth(() => memberHeaders(token, id));
  const api = new Api(apiBase(), id);
  try {
    const [meta, roster] = await Promise.all([loadSessionMeta(api), loadRoster(api)]);
    // Thrown inside the `try`, yet it keeps its own sentence: `reasonOf` returns whatever isn't an
    // `ApiError` as it is.
    if (!roster.length) throw new NothingToShow(t('No boats in this session.'), replay);
    const [overview, objects] = await Promise.all([
      Tracks.fetchOverview(api, meta),
      readObjects(api, roster),
    ]);
    const { status, idle, lastFix, skew } = meta;
    // The skew moves this device's clock to the server's time before the two are compared.
    const isLive = isLiveNow({ status, idle, lastFixMs: lastFix, serverNowMs: Date.now() + skew });
    // `t` wins over `at`, which counts only if `t` gives no number.
    const moment = finiteNumber(query.get('t')) ?? finiteNumber(query.get('at'));
    const wants3d = query.get('view') === '3d';
    return { token, api, meta, roster, objects, overview, isLive, moment, wants3d };
  } catch (error) {
    throw reasonOf(error, replay);
  }
}

async function readObjects(api: Api, roster: Roster): Promise<ObjectRoster> {
  const { boats } = await api.json<{ boats: Parameters<typeof rosterOf>[0] }>('/boats');
  // The name is empty for a role that has no kind, and for a boat that isn't in the roster.
  return rosterOf(boats, ({ boat_id, role }) =>
    kindOf(role) ? (roster.find(({ id }) => id === boat_id)?.name ?? '') : '',
  );
}

function reasonOf(error: unknown, replay: string): unknown {
  if (!(error instanceof ApiError)) return error;
  if (error.membersOnly) {
    const line = t('This replay is for club members. Sign in, or ask the coach for a share link.');
    return new NothingToShow(line, replay);
  }
  const line = error.status === 404 ? t('Session not found.') : t('Could not load the session.');
  return new NothingToShow(line, replay);
}
