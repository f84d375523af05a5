import { t } from '#texts/lang';
import { timeText } from '#texts/timetext';
import type { TrackHit } from '#views/tails';
import { toast } from '../chrome/toast';
import type { ReplayPage } from '../page';

const JUMPED_MS = 1500;

/** Makes a boat the viewer's own: the camera, the tracks, the top bar and the address go with it. */
export function setMyBoat(page: ReplayPage, id: string): void {
  const { fleet, tracks, tails, cameras, map2d, hidden, components } = page;
  const boat = fleet.get(id);
  if (!boat) return;
  components.tell('boatPicked', id);
  if (id === page.my.id) return;
  if (!tracks.hasData(id)) {
    toast(t('{name} has no positions in this session', { name: boat.info.name }));
    return;
  }
  page.my = boat.info;
  fleet.myId = id;
  map2d.myId = id;
  tails.setMine(id);
  if (page.mode === '3d') {
    cameras.moveTo(id);
  } else {
    cameras.boatId = id;
    map2d.flyTo();
  }
  hidden.byViewer.delete(id);
  hidden.apply();
  components.tell('myBoatChanged');
}

/** Jumps to a place on a drawn track, onto the boat that sailed it. */
export function seekTrack(page: ReplayPage, hit: TrackHit | null): void {
  if (!hit) return;
  if (hit.id !== page.my.id) setMyBoat(page, hit.id);
  page.timeline.seekTo(hit.t);
  const name = page.fleet.get(hit.id)?.info.name ?? hit.id;
  toast(t('Jumped to {time} · {name}', { time: timeText(hit.t, { sec: true }), name }), JUMPED_MS);
  page.addressAt = 0;
}
