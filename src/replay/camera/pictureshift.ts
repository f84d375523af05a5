import type { Box } from '#base/freeroom';
import { mastShiftY } from '#views/seats';

const EASE_S = 0.12;
/** Closer than this the picture is there, px. */
const ARRIVED_PX = 0.5;

/** How far the picture's middle stands from the canvas's, CSS px right and down: it slides to where it is wanted. */
export class PictureShift {
  x = 0;
  y = 0;
  private toX = 0;
  private toY = 0;

  /** Wants the middle of the picture, or the horizon seen from a mast, in the middle of what is free of it. Page px. */
  aim(free: Readonly<Box>, picture: Readonly<Box>, fromMast: boolean): void {
    const { left, top, right, bottom } = free;
    this.toX = (left + right - picture.left - picture.right) / 2;
    this.toY = fromMast
      ? mastShiftY(picture.bottom - picture.top, top - picture.top, bottom - picture.top)
      : (top + bottom - picture.top - picture.bottom) / 2;
  }

  /** Moves on by a frame; false when the picture was already in place. */
  slide(dt: number): boolean {
    const { x, y, toX, toY } = this;
    if (x === toX && y === toY) return false;
    const share = 1 - Math.exp(-dt / EASE_S);
    this.x += (toX - x) * share;
    this.y += (toY - y) * share;
    if (Math.abs(toX - this.x) < ARRIVED_PX && Math.abs(toY - this.y) < ARRIVED_PX) {
      this.x = toX;
      this.y = toY;
    }
    return true;
  }
}
