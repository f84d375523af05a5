/**
 * Uncovers the picture after a cut: `left` falls from 1 by 3.2 a second, and twice that, capped at
 * 1, is the opacity: full for 0.16 s, gone after 0.31 s.
 */
const PER_SECOND = 3.2;

/** Covers the picture for a moment at a cut. */
export class Fade {
  private left = 0;
  private shown = '';

  constructor(private readonly element: HTMLElement | null | undefined) {}

  start(): void {
    this.left = 1;
  }

  update(dt: number): void {
    if (!this.element) return;
    this.left = Math.max(0, this.left - PER_SECOND * dt);
    const opacity = Math.min(1, 2 * this.left).toFixed(2);
    if (opacity === this.shown) return;
    this.shown = opacity;
    this.element.style.opacity = opacity;
  }
}
