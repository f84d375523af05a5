import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { NavControl } from './navcontrol';

export function makeCompass(page: ReplayPage): Component {
  const { cameras, map2d, url } = page;
  const el = document.createElement('div');
  el.id = 'nav';
  el.dataset.covers = 'little';
  document.body.append(el);
  const control = new NavControl({
    el,
    pinned: url.nav,
    zoom(direction) {
      if (page.mode === '2d') map2d.zoomStep(direction);
      else cameras.zoomStep(direction);
      page.wake();
    },
    north() {
      if (page.mode === '2d') map2d.flyTo();
      else cameras.faceNorth();
      page.wake();
    },
  });
  return {
    relang: () => control.relang(),
    show: ({ isMap }) => control.setBearing(isMap ? 0 : cameras.bearing()),
  };
}
