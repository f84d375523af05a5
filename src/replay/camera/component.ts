import { Cameras, SEATS } from '#views/seats';
import { seekTrack, setMyBoat } from '../boats/myboat';
import { isNarrow } from '../chrome/narrow';
import { Sheet } from '../chrome/sheets';
import type { ReplayPage } from '../page';
import { lookAtFleet } from './firstlook';
import { setMode } from './mode';

declare module '../page' {
  interface ReplayPage {
    cameras: Cameras;
  }
}

/** After a double tap on a boat the browser reports a double click, too, which must not zoom: it comes within this
 *  time, ms. */
const AFTER_DOUBLE_TAP = 800;

/** The camera in its first seat, and what taps on the picture do. */
export function makeCameras(page: ReplayPage): void {
  const { view, fleet, tracks, clock, url, first, my, components } = page;
  const canvas = view.renderer.domElement;
  const cameras = new Cameras(view.camera, canvas, fleet, () => {});
  page.cameras = cameras;
  cameras.anchorFn = (id) => tracks.anchorAt(id, clock.t);
  cameras.onPickBoat = (id) => setMyBoat(page, id);
  cameras.onDoubleBoat = (id) => components.tell('boatOpened', id);
  cameras.onTap = () => Sheet.closeAny();
  cameras.onTapEmpty = (x, y) => {
    const { clientWidth, clientHeight } = canvas;
    seekTrack(page, page.tails.pickTrack(view.camera, clientWidth, clientHeight, x, y));
  };
  cameras.extraPick = () => components.tell('pickTargets').flat();
  cameras.onPickObject = (object) => components.tell('pickObject', object).includes(true);
  cameras.onSeatKey = (seat) => {
    setMode(page, '3d');
    cameras.set(seat);
  };

  canvas.addEventListener('dblclick', ({ clientX, clientY, shiftKey }) => {
    const isTaken = page.mode !== '3d' || cameras.boatUnder(clientX, clientY);
    if (isTaken || performance.now() - (cameras.doubleAt ?? -Infinity) <= AFTER_DOUBLE_TAP) return;
    cameras.zoomStep(shiftKey ? -1 : 1);
    page.wake();
  });

  const asked = SEATS.find(({ id }) => id === url.seat)?.id;
  cameras.set(asked ?? (isNarrow() || first.isCoach ? 'chase' : 'helm'), my.id);
  if (first.isCoach) lookAtFleet(page);
}
