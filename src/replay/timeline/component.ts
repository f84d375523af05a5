import { byId } from '#base/elements';
import { validSpan } from '#base/span';
import type { Component } from '../component';
import type { ReplayPage } from '../page';

import { Timeline } from './timeline';
import { TimeTip } from './timetip';

declare module '../page' {
  interface ReplayPage {
    timeline: Timeline;
  }
}

/** How near the map opens on a stretch that is played over and over, metres a px. */
const SPAN_MPP = 0.15;

export function makeTimeline(page: ReplayPage): Component {
  const { clock, meta, url, fleet, components } = page;
  const timeline = new Timeline(clock, meta.start, meta.end, () => timeline.render());
  page.timeline = timeline;
  fleet.seeking = () => timeline.scrubbing;
  timeline.onZoom = () => {
    page.addressAt = 0;
  };
  // A dragged slider keeps the focus, and with it the keys that choose seats.
  const slider = byId('scrub');
  slider.addEventListener('pointerup', () => slider.blur());
  new TimeTip({
    track: byId('track'),
    scrub: slider,
    histo: timeline,
    markLabel: (id, isWhistle) => components.tell('markLabel', id, isWhistle).find(Boolean) ?? '',
  });
  if (url.zoom && url.zoom !== 'all') timeline.setZoom(url.zoom);
  return { relang: () => timeline.relang() };
}

/** The replay plays by itself; a stretch of time that the address names plays over and over. */
export function startPlaying(page: ReplayPage): void {
  const { url, meta, clock, tails, timeline } = page;
  const span = validSpan(url.t0, url.t1, meta.start, meta.end);
  if (span) {
    clock.t = span[0];
    url.span = span;
    tails.span = span;
    timeline.setSpan(span, () => {
      url.span = null;
      tails.span = null;
    });
    if (page.first.asked) page.map2d.zoomClose(SPAN_MPP);
  }
  timeline.apply('load');
}
