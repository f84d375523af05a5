import { screenBoxes } from '#world/fleet/boats';
import type { ScreenBox } from '#world/fleet/types';

/** Reading boxes makes the browser lay out the page. */
const EVERY_MS = 250;

/** Where the page's own boxes lie over a canvas, as last read. */
export class PageBoxes {
  all: readonly ScreenBox[] = [];
  /** The upper edge of the bars at the page's foot; null where there are none. */
  footTop: number | null = null;
  private readAt = Number.NEGATIVE_INFINITY;

  read(canvas: HTMLCanvasElement): void {
    const now = performance.now();
    if (now - this.readAt < EVERY_MS) return;
    this.readAt = now;
    // A map beside a video does not begin in the page's corner.
    const { left: x, top: y } = canvas.getBoundingClientRect();
    this.all = screenBoxes('nav').map(([left, top, right, bottom]) => [
      left - x,
      top - y,
      right - x,
      bottom - y,
    ]);
    const foot = document.getElementById('bottom');
    this.footTop = foot && foot.getBoundingClientRect().top - y;
  }
}
