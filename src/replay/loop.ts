import { status } from './chrome/status';
import { drawFrame } from './frame';
import type { ReplayPage } from './page';

/** Paused and untouched for this long, the page draws only now and then: the water still moves, in steps. */
const IDLE_AFTER_MS = 2000;
const IDLE_FRAME_MS = 100;

const INPUTS = ['pointerdown', 'pointermove', 'wheel', 'keydown', 'touchstart', 'resize', 'focus'];

/** Draws the page for as long as it lives. `firstDrawn` is told of the first picture. */
export function startLoop(page: ReplayPage, firstDrawn: () => void): void {
  const { clock, stats } = page;
  let last = performance.now();
  let activeAt = last;
  let idleWait: ReturnType<typeof setTimeout> | undefined;
  let seenT = clock.t;
  let seenPlaying = clock.playing;

  function frame(now: number): void {
    const elapsed = now - last;
    last = now;
    drawFrame(page, now, elapsed);
    if (stats.frames === 1) {
      status('');
      firstDrawn();
    }
    schedule(now);
  }

  function schedule(now: number): void {
    if (clock.playing !== seenPlaying || clock.t !== seenT) activeAt = now;
    seenPlaying = clock.playing;
    seenT = clock.t;
    stats.idle = !clock.playing && !document.hidden && now - activeAt > IDLE_AFTER_MS;
    if (stats.idle) idleWait = setTimeout(drawNext, IDLE_FRAME_MS);
    else drawNext();
  }

  function drawNext(): void {
    idleWait = undefined;
    requestAnimationFrame(frame);
  }

  page.wake = () => {
    activeAt = performance.now();
    if (idleWait === undefined) return;
    clearTimeout(idleWait);
    drawNext();
  };

  for (const input of INPUTS) window.addEventListener(input, page.wake, { capture: true, passive: true });
  drawNext();
}
