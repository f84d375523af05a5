/** A part of the way, and where it leads, CSS px right and down. */
class Share {
  x = 0;
  y = 0;
  toX = 0;
  toY = 0;

  /** False when it was already there. */
  slide(part: number): boolean {
    const { x, y, toX, toY } = this;
    if (x === toX && y === toY) return false;
    this.x += (toX - x) * part;
    this.y += (toY - y) * part;
    if (Math.abs(toX - this.x) < ARRIVED_PX && Math.abs(toY - this.y) < ARRIVED_PX) {
      this.x = toX;
      this.y = toY;
    }
    return true;
  }
}

const EASE_S = 0.12;
/** Closer than this the picture is there, px. */
const ARRIVED_PX = 0.5;

/** How far the picture's middle stands from the canvas's, CSS px right and down: it slides to the middle of what
 *  sheets, panes and bars leave free. */
export class PictureShift {
  x = 0;
  y = 0;
  readonly sheet = new Share();
  readonly pane = new Share();
  readonly mast = new Share();

  setShare(name: 'sheet' | 'pane' | 'mast', x: number, y: number): void {
    this[name].toX = x;
    this[name].toY = y;
  }

  /** Moves on by a frame; false when the picture was already in place. */
  slide(dt: number): boolean {
    const { sheet, pane, mast } = this;
    const part = 1 - Math.exp(-dt / EASE_S);
    let slides = sheet.slide(part);
    slides = pane.slide(part) || slides;
    slides = mast.slide(part) || slides;
    this.x = sheet.x + pane.x + mast.x;
    this.y = sheet.y + pane.y + mast.y;
    return slides;
  }
}
