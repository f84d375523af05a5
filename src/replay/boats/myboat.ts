import { t } from '#texts/lang';
import type { TrackHit } from '#views/tails';
import { timeText } from '../chrome/times';
import { toast } from '../chrome/toast';
import type { ReplayPage } from '../page';

const JUMPED_MS = 1500;

/** Makes a boat the viewer's own: the camera, the tracks, the top bar and the address go with it. */
export function setMyBoat(page: ReplayPage, id: string): void {
  const boat = page.fleet.get(id);
  if (!boat || id === page.my.id) return;
  if (!page.tracks.hasData(id)) {
    toast(t('{name} has no positions in this session', { name: boat.info.name }));
    return;
  }
  page.my = boat.info;
  page.fleet.myId = id;
  page.tails.setMine(id);
  if (page.mode === '3d') page.cameras.moveTo(id);
  else page.cameras.boatId = id;
  page.hidden.byViewer.delete(id);
  page.hidden.apply();
  for (const component of page.components.values()) component.myBoatChanged?.();
}

/** Jumps to a place on a drawn track, onto the boat that sailed it. */
export function seekTrack(page: ReplayPage, hit: TrackHit | null): void {
  if (!hit) return;
  setMyBoat(page, hit.id);
  page.timeline.seekTo(hit.t);
  const name = page.fleet.get(hit.id)?.info.name ?? hit.id;
  toast(t('Jumped to {time} · {name}', { time: timeText(hit.t, { sec: true }), name }), JUMPED_MS);
  page.addressAt = 0;
}
