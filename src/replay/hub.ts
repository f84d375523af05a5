import { setMyBoat } from './boats/myboat';
import type { ReplayPage } from './page';

/** The page's handle for consoles and tests; the fleet's detail reads `stats.idle` there. */
export function publishHub(page: ReplayPage) {
  const { cameras, tails, live, tracks } = page;
  const hub = {
    ...page,
    cams: cameras,
    feed: live.feed,
    setMyBoat: (id: string) => setMyBoat(page, id),
    setTail: (mode: string) => tails.setMode(mode),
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
