import { status } from './chrome/status';
import { drawFrame } from './frame';
import type { ReplayPage } from './page';

/** Paused and untouched for this long, the page draws only now and then: the water still moves, in steps. */
const IDLE_AFTER_MS = 2000;
const IDLE_FRAME_MS = 100;

const INPUTS = ['pointerdown', 'pointermove', 'wheel', 'keydown', 'touchstart', 'resize', 'focus'];

/** Draws the page for as long as it lives. */
export function startLoop(page: ReplayPage): void {
  const { clock, stats } = page;
  let last = performance.now();
  let idleWait: ReturnType<typeof setTimeout> | undefined;
  let seenT = clock.t;
  let seenPlaying = clock.playing;
  page.activeAt = last;

  function frame(now: number): void {
    const elapsed = now - last;
    last = now;
    try {
      drawFrame(page, now, elapsed);
      if (stats.frames === 1) status('');
    } finally {
      // Whatever went wrong with one picture, the next one is drawn.
      schedule(now);
    }
  }

  function schedule(now: number): void {
    if (clock.playing !== seenPlaying || clock.t !== seenT) page.activeAt = now;
    seenPlaying = clock.playing;
    seenT = clock.t;
    stats.idle = !clock.playing && !document.hidden && now - page.activeAt > IDLE_AFTER_MS;
    if (stats.idle) idleWait = setTimeout(drawNext, IDLE_FRAME_MS);
    else drawNext();
  }

  function drawNext(): void {
    idleWait = undefined;
    requestAnimationFrame(frame);
  }

  function wake(): void {
    page.activeAt = performance.now();
    if (idleWait === undefined) return;
    clearTimeout(idleWait);
    drawNext();
  }

  for (const input of INPUTS) window.addEventListener(input, wake, { capture: true, passive: true });
  drawNext();
}
