import { setMyBoat } from './boats/myboat';
import { refreshRoster } from './live/roster';
import type { ReplayPage } from './page';
import { setTail } from './wiring/tails';

/** The page's handle for consoles and tests; the fleet's detail reads `stats.idle` there. */
export function publishHub(page: ReplayPage) {
  const { cameras, live, tracks } = page;
  const hub = {
    ...page,
    cams: cameras,
    proj: page.projector,
    prefs: page.url.prefs,
    feed: live.feed,
    setMyBoat: (id: string) => setMyBoat(page, id),
    setTail: (minutes: string) => setTail(page, minutes),
    rosterRefresh: (history?: boolean) => refreshRoster(page, history),
    get my() {
      return page.my;
    },
    get live() {
      const { lag, count } = live.feed;
      const target = live.mode === 'off' ? null : live.target;
      return { mode: live.mode, edge: tracks.edge, target, lag, count };
    },
  };
  Object.assign(globalThis, { __replayhub: hub });
  return hub;
}
