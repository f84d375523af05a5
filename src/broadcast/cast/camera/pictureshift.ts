import type { ClearPicture } from '../../tvs';

const EASE_S = 0.35;
/** On a screen that stands upright the leaderboard and the news take its lower part, unless the results are above. */
const UPRIGHT = { free: 0.64, results: 0.25 };

/** How far the picture's middle stands from the canvas's, CSS px right and down: in the middle of what the overlay
 *  leaves free. */
export class PictureShift {
  x = 0;
  y = 0;
  private toX = 0;
  private toY = 0;
  private isCentred = true;

  aim(clear: ClearPicture | null | undefined, canvas: HTMLCanvasElement): void {
    const { left, top, width, height } = canvas.getBoundingClientRect();
    this.toX = this.toY = 0;
    if (!clear) return;
    const { x0, y0, x1, y1 } = clear;
    const hasNewsBelow = height > width && y0 < UPRIGHT.results * height;
    this.toX = (x0 + x1 - width) / 2 - left;
    this.toY = (y0 + y1 * (hasNewsBelow ? UPRIGHT.free : 1) - height) / 2 - top;
  }

  /** Aboard a boat the picture stays in the middle, and gets there with the cut. */
  slide(dt: number, isAboard: boolean): void {
    const share = isAboard === this.isCentred ? 1 - Math.exp(-dt / EASE_S) : 1;
    this.isCentred = isAboard;
    this.x += ((isAboard ? 0 : this.toX) - this.x) * share;
    this.y += ((isAboard ? 0 : this.toY) - this.y) * share;
  }
}
