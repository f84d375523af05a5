import { screenBoxes } from '#world/fleet/boats';
import type { ScreenBox } from '#world/fleet/types';
import type { Reserve } from './types';

/** Reading boxes makes the browser lay out the page. */
const EVERY_MS = 250;

/** Where the page's own boxes lie over a canvas, as last read. */
export class PageBoxes {
  all: readonly ScreenBox[] = [];
  /** What the bars at the page's head and foot cover. */
  readonly bars: Reserve = { top: 40, bottom: 150, left: 0, right: 0 };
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
    const above = document.getElementById('top')?.getBoundingClientRect();
    const below = document.getElementById('bottom')?.getBoundingClientRect();
    if (above) this.bars.top = Math.max(0, above.bottom - y);
    if (below?.height) this.bars.bottom = Math.max(0, y + (canvas.clientHeight || innerHeight) - below.top);
  }
}
