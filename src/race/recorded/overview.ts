import type { Projector } from '#base/geo';
import { isExcluded } from '#session/activity';
import { Tracks } from '#session/tracks';
import { busiestMoment, type MinuteBar, movingPerMinute } from './fleet/busy';
import type { SessionData } from './session';

/** A session in the scene of its venue. */
export interface SessionOverview {
  /** Every boat over the whole session; the 1 s detail comes with the sails. Shared by all of them. */
  tracks: Tracks;
  /** When most boats were sailing. */
  busiest: number | null;
  /** The boats sailing in each minute of the session. */
  bars: MinuteBar[];
}

/** `proj` is the one of the venue that the world has built for the session's `entry`. */
export async function overviewFor(
  { meta, roster, split, overview, activity }: SessionData,
  proj: Projector,
): Promise<SessionOverview> {
  const tracks = new Tracks(null, proj, meta, roster);
  await tracks.loadOverview(overview);
  tracks.setActivity(activity);
  // Boats in tow move too, but don't sail.
  const sailing = new Map(
    split.fleet.map(({ id }) => [
      id,
      (tracks.coarse.get(id) ?? []).filter(({ t }) => !isExcluded(activity, id, t)),
    ]),
  );
  return { tracks, busiest: busiestMoment(sailing), bars: movingPerMinute(sailing, meta.start, meta.end) };
}
