import type { ClearPicture } from '../tvs';
import type { Overlay } from './overlay';
import type { PanelId } from './structure';

/** Measuring makes the browser lay the page out, ms. */
const MEASURE_EVERY = 500;
/** Left free beside the panels, px. */
const GAP = { side: 16, top: 10 };
/** The picture moves under the results when they leave it this share of the height. */
const LEAST_BELOW = 0.3;

/** What the panels leave free of the picture. */
export class ClearArea {
  private readonly area: ClearPicture = { x0: 0, y0: 0, x1: 0, y1: 0 };
  private measuredAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly overlay: Overlay) {}

  measured(): ClearPicture {
    const now = performance.now();
    if (now - this.measuredAt > MEASURE_EVERY) {
      this.measuredAt = now;
      this.measure();
    }
    return this.area;
  }

  private measure(): void {
    const { area, overlay } = this;
    const { root, width, height } = overlay;
    const origin = root.getBoundingClientRect();
    const isWide = width > height;
    const boxOf = (id: PanelId, counts = true) => {
      const element = overlay.element(id);
      return counts && isRendered(element) ? element.getBoundingClientRect() : null;
    };
    const hasSide = Array.from(overlay.element('bc-side').children).some(
      (panel) => !(panel as HTMLElement).hidden,
    );
    const board = boxOf('bc-lb', isWide && !root.classList.contains('res'));
    const results = boxOf('bc-res');
    const hasRoomBelow = results && results.bottom - origin.top < height * (1 - LEAST_BELOW);
    const top = hasRoomBelow ? results : boxOf('bc-strip');
    const side = boxOf('bc-side', isWide && hasSide);
    area.x0 = board ? board.right - origin.left + GAP.side : 0;
    area.y0 = top ? top.bottom - origin.top + GAP.top : 0;
    area.x1 = side ? side.left - origin.left - GAP.side : width;
    area.y1 = height;
  }
}

export function isRendered(element: Element): boolean {
  return element.getBoundingClientRect().height > 0;
}
