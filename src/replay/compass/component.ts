import type { Box } from '#base/freeroom';
import { PLACING } from '../camera/freeroom';
import type { Component } from '../component';
import type { ReplayPage } from '../page';
import { NavControl } from './navcontrol';

/** px */
const GAP = 8;
/** Half its height, with some air below. */
const HALF = 30;
/** In the middle of a narrower picture's edge, it would lie over the boat. */
const NARROW = 200;
/** What is narrower shows nothing to turn or to zoom. */
const LEAST = 120;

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
  page.room.follow({
    order: PLACING.compass,
    elements: () => [el],
    place: (boxes, free) => placeCompass(el, boxes, free),
  });
  return {
    relang: () => control.relang(),
    show: ({ isMap }) => control.setBearing(isMap ? 0 : cameras.bearing()),
  };
}

/** In the middle of the right edge of what is free of the picture, or at its foot; nowhere if not even it has room. */
function placeCompass(el: HTMLElement, boxes: readonly Readonly<Box>[], free: Readonly<Box>): void {
  const { left, top, right, bottom } = free;
  const middle = (top + bottom) / 2;
  const y = right - left < NARROW ? Math.max(middle, bottom - HALF) : middle;
  el.style.top = `${Math.round(y)}px`;
  el.style.right = `${Math.round(innerWidth - right + GAP)}px`;
  // What unfolds beside it for a moment may lie over other things.
  const own = el.querySelector('.compass')!.getBoundingClientRect();
  const isUnder = (box: Box) =>
    box.left < own.right && box.right > own.left && box.top < own.bottom && box.bottom > own.top;
  el.classList.toggle('crowded', right - left < LEAST || boxes.some(isUnder));
}
