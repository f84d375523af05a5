/*
 * Creates the flat map on its overlay canvas and wires its taps to the page: a plain tap closes
 * sheets, one on a boat goes to `setMyBoat`, one on empty water seeks along the track it picks.
 */
import { byId } from '#base/elements';
import { Map2D } from '#views/map2d';
import { seekTrack, setMyBoat } from '../boats/myboat';
import { Sheet } from '../chrome/sheets';
import type { ReplayPage } from '../page';

declare module '../page' {
  interface ReplayPage {
    map2d: Map2D;
  }
}

/** The same scene from straight above, north up. */
export function makeMap(page: ReplayPage): void {
  const { view, fleet, tracks, my, tails, clock, url, components } = page;
  const map = new Map2D({
    canvas: view.renderer.domElement,
    overlay: byId<HTMLCanvasElement>('map2d'),
    fleet,
    tracks,
    myId: my.id,
    tails,
  });
  page.map2d = map;
  // An address that asks for the fleet starts without following one boat.
  map.startFollow = !url.fleet;
  // Only the exact value '0' turns the labels off; an unset preference leaves them on.
  map.showLabels = url.prefs.labels !== '0';
  map.onTap = () => Sheet.closeAny();
  map.onPickBoat = (id) => setMyBoat(page, id);
  map.onDoubleBoat = (id) => components.tell('boatOpened', id);
  map.onTapEmpty = (x, y) => seekTrack(page, map.pickTrack(x, y, clock.t));
}
