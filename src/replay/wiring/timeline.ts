import { validSpan } from '#base/span';
import { byId } from '../chrome/elements';
import type { Component } from '../laterparts';
import type { ReplayPage } from '../page';
import { Timeline } from '../timeline/timeline';
import { TimeTip } from '../timeline/timetip';

export function makeTimeline(page: ReplayPage): Component {
  const { clock, meta, url, fleet } = page;
  const timeline = new Timeline(clock, meta.start, meta.end, () => timeline.render());
  page.timeline = timeline;
  fleet.seeking = () => timeline.scrubbing;
  timeline.onZoom = () => {
    page.addressAt = 0;
  };
  // A dragged slider keeps the focus, and with it the keys that choose seats.
  const slider = byId('scrub');
  slider.addEventListener('pointerup', () => slider.blur());
  new TimeTip({ track: byId('track'), scrub: slider, histo: timeline });
  if (url.zoom && url.zoom !== 'all') timeline.setZoom(url.zoom);
  return timeline;
}

/** The replay plays by itself; a movement that the address names plays over and over. */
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
    if (page.first.asked) page.map2d?.zoomClose();
  }
  timeline.apply('load');
}
