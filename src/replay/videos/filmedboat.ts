/*
 * On the 2D map, finds the boat a clip is about at the clock's moment and makes it the page's own
 * boat.
 */
import { mainBoat } from '#video/clips/inview';
import type { PlayableClip } from '#video/types';
import { setMyBoat } from '../boats/myboat';
import type { ReplayPage } from '../page';

/** On the map, shows from nearby whom a chosen clip is about. */
export function goToFilmed(page: ReplayPage, clip: PlayableClip): void {
  const { mode, clock, roster, fleet, tracks, map2d } = page;
  if (mode !== '2d') return;
  // The clock's ms become seconds into the clip, never below 0.
  const second = Math.max(0, (clock.t - clip.t0_ms) / 1000);
  const id = mainBoat(clip, second, (boat) => roster.find((entry) => entry.id === boat)?.role) ?? page.my.id;
  if (!fleet.get(id) || !tracks.hasData(id)) return;
  setMyBoat(page, id);
  map2d.zoomClosest();
}
