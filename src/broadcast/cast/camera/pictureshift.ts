import type { ClearPicture } from '../../tvs';

const EASE_S = 0.35;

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
    this.toX = clear ? (clear.x0 + clear.x1 - width) / 2 - left : 0;
    this.toY = clear ? (clear.y0 + clear.y1 - height) / 2 - top : 0;
  }

  /** Aboard a boat the picture stays in the middle, and gets there with the cut. */
  slide(dt: number, isAboard: boolean): void {
    const share = isAboard === this.isCentred ? 1 - Math.exp(-dt / EASE_S) : 1;
    this.isCentred = isAboard;
    this.x += ((isAboard ? 0 : this.toX) - this.x) * share;
    this.y += ((isAboard ? 0 : this.toY) - this.y) * share;
  }
}
