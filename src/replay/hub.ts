import { setMyBoat } from './boats/myboat';
import { setTail } from './boats/tails';
import { refreshRoster } from './live/roster';
import type { ReplayPage } from './page';

/** The page's handle for consoles and tests; the fleet's detail reads `stats.idle` there. */
export function publishHub(page: ReplayPage) {
  const { tracks } = page;
  const more = {
    cams: page.cameras,
    proj: page.projector,
    prefs: page.url.prefs,
    get feed() {
      return page.live.feed;
    },
    setMyBoat: (id: string) => setMyBoat(page, id),
    setTail: (minutes: string) => setTail(page, minutes),
    rosterRefresh: (history?: boolean) => refreshRoster(page, history),
    get live() {
      const { live } = page;
      const { lag, count } = live.feed;
      const target = live.mode === 'off' ? null : live.target;
      return { mode: live.mode, edge: tracks.edge, target, lag, count };
    },
  };
  // All else is the page's own, as it is at the moment of asking.
  const hub: Omit<ReplayPage, 'live'> & typeof more = Object.create(
    page,
    Object.getOwnPropertyDescriptors(more),
  );
  Object.assign(globalThis, { __replayhub: hub });
  return hub;
}
