/*
 * Puts the element with the clip marks before the timeline's slider and keeps it lined up with the
 * window on show. The observer, build and show share the width and the isPlaced flag: the first
 * two clear the flag, and show then places the marks once more.
 */
import { byId } from '#base/elements';
import { ClipMarks, type ClipMarksOptions } from '#video/marks/marks';
import { passDrags } from '#views/bars/passdrags';
import { sliderX } from '#views/bars/slidermap';
import type { Component } from '../component';
import type { ReplayPage } from '../page';

/** The clips and whistles on the timeline. */
export function makeMarks(page: ReplayPage, options: ClipMarksOptions) {
  const { timeline } = page;
  const marks = new ClipMarks(options);
  const slider = byId<HTMLInputElement>('scrub');
  passDrags(marks.element, slider);
  slider.before(marks.element);

  let width = 0;
  let isPlaced = false;
  let from = 0;
  let to = 0;
  // A size asked for in a frame would cost it a layout.
  new ResizeObserver(() => {
    width = slider.offsetWidth;
    isPlaced = false;
  }).observe(slider);

  const build = () => {
    if (marks.build(page.my.id)) isPlaced = false;
  };
  options.clips.onRead(build);

  return {
    show() {
      const { win } = timeline;
      // Until the observer has given a width, nothing is placed.
      if (!width || (isPlaced && win[0] === from && win[1] === to)) return;
      // Copies the two numbers, so a window changed in place is noticed too.
      [from, to] = win;
      isPlaced = true;
      marks.place(width, win, (t) => sliderX(t, width, win));
    },
    markLabel: (id, isWhistle) => marks.words(id, isWhistle),
    myBoatChanged: build,
    relang() {
      marks.forget();
      build();
    },
  } satisfies Component;
}
