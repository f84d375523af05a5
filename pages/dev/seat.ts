import { Cameras, SEATS } from '#views/seats';
import type { Subject } from './subjects';

declare global {
  interface Window {
    cameras?: Cameras;
  }
}

/** seat=helm: watches the fleet's first boat from a seat of the replay, with its gestures and keys. */
export const seat: Subject = (name, { view }) => {
  const first = SEATS.find(({ id }) => id === name)?.id;
  return (_timeS, dt) => {
    const { fleet } = window;
    if (!fleet) return;
    if (!window.cameras) {
      window.cameras = new Cameras(view.camera, view.renderer.domElement, fleet, () => {});
      window.cameras.set(first, fleet.myId);
    }
    window.cameras.update(Math.min(dt, 0.25));
  };
};
