/*
 * Gathers the clock, the board feed and the boats into one object through which the broadcast
 * reads this page. Its functions look things up when they are called, so a caller has the current
 * moment and board without being told of changes. Poses belong to the moment last given to
 * `crews.poseAt`.
 */
import type { TvPage } from '#broadcast/tvs';
import type { CastController } from '#broadcast/types';
import type { TvClock } from './clock';
import type { Crews } from './crews';
import type { BoardFeed } from './feed';
import type { OpenedSession } from './opening';
import { writeStrip } from './strip';

declare global {
  interface Window {
    /** For whoever looks into a running TV. */
    TVS?: TvPage;
    CAST?: CastController | null;
  }
}

interface BridgeParts {
  opened: OpenedSession;
  clock: TvClock;
  feed: BoardFeed;
  crews: Crews;
  view3d: () => boolean;
  forceResults: () => boolean;
}

/** What the broadcast's picture and overlay know of this page. */
export function makeBridge({ opened, clock, feed, crews, view3d, forceResults }: BridgeParts): TvPage {
  const { api, meta, token } = opened;
  const { projector } = crews;
  const strip = { name: meta.name };
  const bounds = { sail_start_ms: meta.startCut.eff ?? meta.start };
  return {
    SID: api.sid,
    UTOK: token,
    now: () => clock.now(),
    replay: () => !clock.isLive,
    pace: () => (clock.isLive ? 1 : clock.speed),
    board: () => feed.board,
    training: () => feed.training,
    colorOfId: crews.colourOf,
    colorOf: crews.colourOf,
    // One object is brought up to date and handed out on each read, so a caller that keeps it
    // shares it with the others.
    get strip() {
      writeStrip(strip, feed.board, clock.now());
      return strip;
    },
    SB: () => bounds,
    disp: (id) => {
      const pose = crews.poseOf(id);
      if (!pose) return null;
      const [lat, lon] = projector.toLatLon(pose.x, pose.z);
      // Longitude comes first, the reverse of `toLatLon`; the flat map reads index 0 as `lon`.
      return [lon, lat];
    },
    sog: (id) => crews.poseOf(id)?.sog,
    cog: (id) => crews.poseOf(id)?.cog,
    heel: (id) => {
      const pose = crews.poseOf(id);
      // Without `att` the pose's heel is withheld and the answer is null.
      return pose?.att ? pose.heel : null;
    },
    view3d,
    forceResults,
  };
}
