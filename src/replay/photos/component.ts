/*
 * Ties the photos of the viewer's boat to the page's frames, taps, seeks, and changes of boat or
 * language.
 */
import { byId } from '#base/elements';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { Photos } from './photos';

declare module '../page' {
  interface ReplayPage {
    photos?: Photos;
  }
}

export function makePhotos(page: ReplayPage): Component {
  const { api, my, timeline, fleet, view, clock } = page;
  const photos = new Photos({
    api,
    boat: my,
    meta: timeline,
    fleet,
    scene: view.scene,
    strip: byId('strip'),
    onJump: (t) => timeline.seekTo(t),
  });
  page.photos = photos;
  return {
    draw: ({ isMap, camera, now }) => photos.update(clock.t, isMap ? null : camera, now),
    // In map mode `draw` passes no camera, so floating photos would otherwise stay where they last
    // stood.
    modeChanged: () => photos.hide(),
    // Read from `page` again, since `my` above is the boat at the start.
    myBoatChanged: () => photos.setBoat(page.my),
    relang: () => photos.relang(),
    pickTargets: () => photos.pickTargets(),
    pickObject(object) {
      const photo = photos.photoOf(object);
      if (photo) photos.open(photo);
      return !!photo;
    },
  };
}
