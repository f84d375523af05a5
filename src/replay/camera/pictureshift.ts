type Share = 'sheet' | 'pane' | 'mast';

const EASE_S = 0.12;
/** Closer than this the picture is there, px. */
const ARRIVED_PX = 0.5;

/** How far the picture's middle stands from the canvas's, CSS px right and down: it slides to the middle of what
 *  sheets, panes and bars leave free. */
export class PictureShift {
  x = 0;
  y = 0;
  private readonly shares: Record<Share, { x: number; y: number }> = {
    sheet: { x: 0, y: 0 },
    pane: { x: 0, y: 0 },
    mast: { x: 0, y: 0 },
  };

  setShare(share: Share, x: number, y: number): void {
    this.shares[share].x = x;
    this.shares[share].y = y;
  }

  shareOf(share: Share): Readonly<{ x: number; y: number }> {
    return this.shares[share];
  }

  /** Moves on by a frame; false when the picture was already in place. */
  slide(dt: number): boolean {
    const { sheet, pane, mast } = this.shares;
    const toX = sheet.x + pane.x + mast.x;
    const toY = sheet.y + pane.y + mast.y;
    if (this.x === toX && this.y === toY) return false;
    const share = 1 - Math.exp(-dt / EASE_S);
    this.x += (toX - this.x) * share;
    this.y += (toY - this.y) * share;
    if (Math.abs(toX - this.x) < ARRIVED_PX && Math.abs(toY - this.y) < ARRIVED_PX) {
      this.x = toX;
      this.y = toY;
    }
    return true;
  }
}
